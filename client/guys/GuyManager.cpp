#include "client/guys/GuyManager.hpp"

#include <algorithm>
#include <iterator>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "base/Log.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LevelScript.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(GuyManager);

namespace {

bool IsOutdated(const GuyDialog& dialog) { return dialog.MaySpeak && !dialog.MaySpeak(); }

}  // namespace

GuyManager& GuyManager::Of(Scene& scene) { return FindTheOne<GuyManager>(scene); }

void GuyManager::Created() { BeTheOne(*this); }

void GuyManager::Start() {
    guyPanel->GetNode().SetActive(false);
    Listen(guyPanel->OkButtonClicked, [this] {
        if (activeDialog) Call(*activeDialog, activeDialog->OkButtonCallback);
        OnCloseDialog();
    });
    Listen(guyPanel->CancelButtonClicked, [this] {
        if (activeDialog) Call(*activeDialog, activeDialog->CancelButtonCallback);
        OnCloseDialog();
    });
    if (ground) Listen(ground->Clicked, [this](Touchable&, const PointerEvent& event) { PressBeside(event); });
    if (!keptAs.empty()) Recall();
    if (startsAtOnce) StartDequeue();
}

// A fault in one callback must leave no dialog open for ever.
void GuyManager::Call(const GuyDialog& dialog, const GuyDialog::Callback& callback) {
    if (!callback || !dialog.Owner.IsAlive()) return;
    const GuyDialog::Callback kept = callback;  // it may end the dialog
    try {
        kept();
    } catch (const std::exception& error) {
        constexpr Base::Log log("GuyManager");
        log.Error("A callback of {}'s dialog failed: {}", dialog.GuyID, error.what());
    }
}

void GuyManager::QueueGuyDialog(GuyDialog dialog) {
    if (dialog.GuyID.empty()) throw std::invalid_argument("GuyID should have a value.");
    const auto says = [&](const GuyDialog& other) {
        return !dialog.Dialog.empty() && other.Dialog == dialog.Dialog && other.GuyID == dialog.GuyID;
    };
    if (ContainsDialog(says)) return;
    dialog.Guy = GuyMapping::Get().Find(dialog.GuyID);
    if (!dialog.Guy) throw std::invalid_argument("nobody is called " + dialog.GuyID);
    if (dialog.Guy->guyPrefab.empty()) throw std::invalid_argument("guyPrefab: " + dialog.GuyID);
    dialogQueue.push_back(std::move(dialog));
    Advance();
}

void GuyManager::StartDequeue() {
    hasStarted = true;
    Advance();
}

void GuyManager::Advance() {
    if (!hasStarted || isPresenting) return;
    DropOutdated();
    if (!hasStarted || isPresenting || dialogQueue.empty()) return;
    const bool isAnother = activeGuy && activeGuy->guyID != dialogQueue.front().GuyID;
    isAnother ? SendOff() : DequeueDialog();
}

void GuyManager::SendOff() {
    if (isPresenting || !activeGuy) return;
    isPresenting = isLeaving = true;
    activeGuy->MoveToPoint(
        activeDialog->Spawn, [this] { OnPreviousGuyGone(); }, movementSpeed);
}

bool GuyManager::ContainsDialog(const Test& test) const {
    return std::any_of(dialogQueue.begin(), dialogQueue.end(), test);
}

GuyAnimation& GuyManager::GetFigure() {
    if (activeGuy && activeGuy->guyID == activeDialog->GuyID) return *activeGuy;
    if (activeGuy) activeGuy->GetNode().Destroy();
    activeGuy = &GetNode().AddTemplate<GuyAnimation>(figure);
    activeGuy->guyID = activeDialog->GuyID;
    activeGuy->figure->SetName(activeDialog->Guy->guyPrefab);
    activeGuy->GetNode().SetPosition(activeDialog->Spawn);
    return *activeGuy;
}

void GuyManager::DequeueDialog() {
    // Those that come last let the others pass.
    const auto next =
        std::find_if(dialogQueue.begin(), dialogQueue.end(), [](const auto& one) { return !one.AlwaysLast; });
    const auto taken = next == dialogQueue.end() ? dialogQueue.begin() : next;
    activeDialog = std::move(*taken);
    dialogQueue.erase(taken);
    isPresenting = true;
    isLeaving = false;
    if (!activeDialog->WalkGuy) {
        if (activeGuy) activeGuy->GetNode().Destroy();
        activeGuy = nullptr;
        return ActivatePanel();
    }
    GuyAnimation& guy = GetFigure();
    hasCome = activeDialog->PauseGame && Distance(guy.GetNode().GetPosition(), activeDialog->Target) > 1;
    Call(*activeDialog, activeDialog->StartWalkCallback);
    guy.MoveToPoint(
        activeDialog->Target, [this] { ActivatePanel(); }, movementSpeed * activeDialog->Haste);
}

void GuyManager::ActivatePanel() {
    if (!isPresenting || isLeaving) return;  // he was told to hush on his way
    if (IsOutdated(*activeDialog)) return OnCloseDialog();
    const bool interrupts = activeDialog->HasOkButton || activeDialog->UnselectBuyButtons || hasCome;
    const bool isInMenu = TimeManager::Of(GetScene()).StopsHand();
    isWaiting = isInMenu || IsPlayerPressing() || (interrupts && IsPlayerBusy());
    if (isWaiting) return;
    if (activeDialog->UnselectBuyButtons && !LetsWork()) PlacementMode::Of(GetScene()).End();
    if (activeDialog->PauseGame) pause = TimeManager::Of(GetScene()).HoldClock();
    Call(*activeDialog, activeDialog->OnOpenCallback);
    if (!isPresenting || isLeaving || activeDialog->Dialog.empty()) return;
    guyPanel->GetNode().SetActive(true);
    guyPanel->SetGuy(*activeDialog->Guy);
    guyPanel->Subject = activeDialog->Subject;
    guyPanel->Dialog->Text = activeDialog->Dialog;
    guyPanel->OkButton->GetNode().SetActive(activeDialog->HasOkButton);
    guyPanel->CancelButton->GetNode().SetActive(activeDialog->HasCancelButton);
    // A touch beside the window means OK; but not where there is a choice, or the game goes on.
    if (guyPanel->inputBlocker) {
        guyPanel->inputBlocker->GetNode().SetActive(activeDialog->IsOnlyTold() && !LetsWork());
        guyPanel->inputBlocker->Cover(activeDialog->Asked ? activeDialog->Asked() : nullptr);
    }
    if (!activeDialog->HasCancelButton) Remember({activeDialog->Guy, activeDialog->Dialog});
    for (auto& frame : {guyPanel->goldFrameUp, guyPanel->goldFrameDown}) {
        if (frame) frame->SetActive(false);
    }
    guyPanel->textArrow->GetNode().SetActive(activeDialog->WalkGuy || activeDialog->Mouth);
    guyPanel->UpdateSize();
    PlacePanel();
    const Camera* camera = activeDialog->ZoomOut ? GetScene().GetMainCamera() : nullptr;
    if (auto* level = camera ? camera->GetNode().Get<CameraController>() : nullptr)
        level->ZoomOut();  // towns have none
}

void GuyManager::Remember(Explanation explanation) {
    constexpr size_t Most = 3;
    std::erase_if(explained, [&](const Explanation& one) { return one.Text == explanation.Text; });
    explained.push_back(std::move(explanation));
    if (explained.size() > Most) explained.pop_front();
    if (keptAs.empty()) return;
    std::string kept = GetLand();
    for (const Explanation& one : explained) kept += '\n' + one.Guy->guyID + '\t' + one.Text;
    GetApp().Preferences.SetString(keptAs, kept);
}

// And in which language it was spoken: words that are kept aren't translated.
std::string GuyManager::GetLand() const {
    const auto& recording = LevelScript::Of(GetScene()).level->Replay;
    if (!recording) return {};
    const uint64_t seed = recording->IsDeepMode() ? recording->DeepModeGenInput->Seed : recording->GenInput->Seed;
    return std::to_string(seed) + ' ' + Localization::LanguageName;
}

void GuyManager::Recall() {
    std::istringstream kept(GetApp().Preferences.GetString(keptAs));
    std::string line;
    if (!std::getline(kept, line) || line.empty() || line != GetLand()) return;
    while (std::getline(kept, line)) {
        const size_t end = std::min(line.find('\t'), line.size());
        const GuyMap* guy = GuyMapping::Get().Find(line.substr(0, end));
        if (guy && end < line.size()) explained.push_back({guy, line.substr(end + 1)});
    }
}

// What a click can't reach looks so.
bool GuyManager::BlocksBuying() const {
    if (!IsPanelOpen() || !activeDialog || activeDialog->Asked || LetsWork()) return false;
    const bool isVeiled = guyPanel->inputBlocker && guyPanel->inputBlocker->StopsTouches();
    return activeDialog->UnselectBuyButtons || (activeDialog->IsOnlyTold() && isVeiled);
}

// Whoever drags something or answers another isn't interrupted, nor whoever presses one thing after the other: the next
// press would fall into what somebody begins to say.
bool GuyManager::IsPlayerBusy() const {
    constexpr double Moment = 1.5, Patience = 8;
    const double now = GetClock().RealTime;
    const bool goesOn = IsInLevel() && now - pressedAt < Moment && now - waitsSince < Patience;
    return IsPlayerPressing() || goesOn || IsPlayerPlacing() || (MayInterrupt && !MayInterrupt());
}

// Or dragging; not whoever only lets time fly.
bool GuyManager::IsPlayerPressing() const {
    return !GetApp().Input.GetTouches().empty() && !(IsInLevel() && LevelScript::Of(GetScene()).isFastForwarding);
}

bool GuyManager::IsPlayerPlacing() const {
    constexpr double Rest = 2;  // then he has put down all that he wanted
    return PlacementMode::Of(GetScene()).IsActive() && GetClock().RealTime - placedAt < Rest;
}

void GuyManager::WatchHand() {
    const Input& input = GetApp().Input;
    const double now = GetClock().RealTime;
    if (IsPlayerPressing() && !IsPanelOpen()) pressedAt = now;
    if (!isWaiting) waitsSince = now;
    const bool isMoving = !input.GetTouches().empty() || input.GetPointer() != pointer;
    if (isMoving && PlacementMode::Of(GetScene()).IsActive()) placedAt = now;
    pointer = input.GetPointer();
}

// Where only ground lies the words show how to end them; but not to who builds there, or looks around.
void GuyManager::PressBeside(const PointerEvent& event) {
    const bool isDrag =
        (event.Position - event.PressedAt).Length() > Pointers::DragThreshold * GetApp().Screen.Dpi / 96;
    if (!isPresenting || !IsPanelOpen() || !LetsWork() || isDrag || PlacementMode::Of(GetScene()).IsActive()) return;
    guyPanel->Nudge();
}

// He may have taken by its key what he was asked to take. Whoever wants time to fly has heard enough.
void GuyManager::WatchTask() {
    const bool isAtIt = activeDialog->Asked && PlacementMode::Of(GetScene()).IsActive();
    if (isAtIt && guyPanel->inputBlocker) guyPanel->inputBlocker->Lift();
    if (activeDialog->IsDone && activeDialog->IsDone()) return OnCloseDialog();
    if (LetsWork() && LevelScript::Of(GetScene()).isFastForwarding) guyPanel->InputBlockerClicked();
}

void GuyManager::LateUpdate() {
    WatchHand();
    if (isWaiting) ActivatePanel();
    if (isPresenting && IsPanelOpen()) WatchTask();
    if (isPresenting && IsPanelOpen()) PlacePanel();
}

PixelPoint GuyManager::ToPixels(Vec2 place) const {
    const Vec2 at = GetNode().GetTransform() * place;
    if (GetNode().GetSpace() == Space::Screen) return {at.X, at.Y};
    return GetScene().GetMainCamera()->ToPixels(at);
}

// Below who speaks if there is room, else above him.
void GuyManager::PlacePanel() {
    if (!GetScene().GetMainCamera()) return;
    constexpr float Margin = 24, Arrow = 40;
    const Node& canvas = *guyPanel->GetNode().GetParent();
    const auto onCanvas = [&](Vec2 place) { return canvas.FromPixels(ToPixels(place)); };
    Node* mouth = activeDialog->Mouth.Get();
    const Vec2 size = guyPanel->Root->GetSize();
    const Vec2 head = mouth ? GetNode().FromPixels(mouth->GetPixelPosition()) - activeDialog->Target
                            : Vec2{0, activeDialog->WalkGuy ? guyHeight : 0};
    const Node* inset =
        guyPanel->scopedView && guyPanel->scopedView->IsActiveInScene() ? &*guyPanel->scopedView : nullptr;
    const Vec2 foot = inset ? canvas.FromPixels(inset->GetPixelPosition()) : onCanvas(activeDialog->Target);
    const Rect& room = canvas.GetRect();
    const bool isBelow = foot.Y - Arrow - size.Y > room.Min.Y + Margin;
    const float left = room.Min.X + size.X / 2 + Margin, right = room.Max.X - size.X / 2 - Margin;
    const float y = isBelow ? foot.Y - Arrow - size.Y : onCanvas(activeDialog->Target + head).Y + Arrow;
    guyPanel->GetNode().SetPosition(Vec2{std::clamp(foot.X, left, std::max(left, right)), y} - room.Min);
    if (mouth) return guyPanel->AddArrow(*mouth);
    if (!activeGuy) return;
    activeGuy->speechAnchor->SetPosition(isBelow ? Vec2{} : head);
    guyPanel->AddArrow(*activeGuy->speechAnchor);
}

void GuyManager::OnCloseDialog() {
    if (!isPresenting || isLeaving) return;
    isLeaving = true;
    isWaiting = false;
    guyPanel->GetNode().SetActive(false);
    pause = {};
    Call(*activeDialog, activeDialog->CloseDialogCallback);
    if (hasStarted) DropOutdated();
    // He stays if he has more to say.
    const bool hasNext = hasStarted && !dialogQueue.empty();
    if (hasNext && dialogQueue.front().GuyID == activeDialog->GuyID) return DequeueDialog();
    if (!activeDialog->WalkGuy || !activeGuy) return OnPreviousGuyGone();
    if (activeDialog->Stays) {
        isPresenting = isLeaving = false;
        return Advance();
    }
    activeGuy->MoveToPoint(
        activeDialog->Exit.value_or(activeDialog->Spawn), [this] { OnPreviousGuyGone(); },
        movementSpeed * activeDialog->Haste);
}

void GuyManager::OnPreviousGuyGone() {
    if (activeDialog->WalkGuy) Call(*activeDialog, activeDialog->EndWalkCallback);
    if (activeGuy) activeGuy->GetNode().Destroy();
    activeGuy = nullptr;
    isPresenting = isLeaving = false;
    Advance();
}

void GuyManager::DropOutdated() { Drop(IsOutdated); }

// Dialogs that are dropped unheard still report their end to whoever queued them.
void GuyManager::Drop(const Test& test) {
    std::deque<GuyDialog> kept, dropped;
    for (GuyDialog& dialog : dialogQueue) (test(dialog) ? dropped : kept).push_back(std::move(dialog));
    dialogQueue = std::move(kept);
    for (const GuyDialog& dialog : dropped) Call(dialog, dialog.CloseDialogCallback);
}

void GuyManager::RemoveQueuedDialog(const Test& test) {
    Drop(test);
    if (isPresenting && !isLeaving && test(*activeDialog)) OnCloseDialog();
}

std::vector<GuyDialog> GuyManager::TakeSpeeches() {
    const auto hasWords = [](const GuyDialog& dialog) { return !dialog.Dialog.empty(); };
    std::vector<GuyDialog> taken;
    const bool isSpeaking = isPresenting && !isLeaving && hasWords(*activeDialog);
    if (isSpeaking) taken.push_back(*activeDialog);
    std::ranges::copy_if(dialogQueue, std::back_inserter(taken), hasWords);
    std::erase_if(dialogQueue, hasWords);
    if (isSpeaking) {
        activeDialog->CloseDialogCallback = nullptr;
        OnCloseDialog();
    }
    return taken;
}

void GuyManager::ChangeText(const Test& test, const std::string& text) {
    for (GuyDialog& waiting : dialogQueue) {
        if (test(waiting)) waiting.Dialog = text;
    }
    if (!isPresenting || isLeaving || !test(*activeDialog)) return;
    activeDialog->Dialog = text;
    if (!IsPanelOpen()) return;
    guyPanel->Dialog->Text = text;
    guyPanel->UpdateSize();
}

void GuyManager::EndExplanation() {
    if (isPresenting && IsPanelOpen() && LetsWork()) OnCloseDialog();
}

void GuyManager::EmptyQueueAndClosePanel() {
    Drop([](const GuyDialog&) { return true; });
    OnCloseDialog();
}

}  // namespace Gushmere::Client
