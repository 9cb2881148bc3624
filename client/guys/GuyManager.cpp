#include "client/guys/GuyManager.hpp"

#include <algorithm>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "client/foundation/running/InputManager.hpp"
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

void GuyManager::Start() {
    primaryPanel = guyPanel;
    for (const auto& panel : {primaryPanel, secondaryPanel}) {
        if (!panel) continue;
        panel->GetNode().SetActive(false);
        panel->IsOnLand = IsInLevel();
        Listen(panel->OkButtonClicked, [this] { Answer(&GuyDialog::OkButtonCallback); });
        Listen(panel->CancelButtonClicked, [this] { Answer(&GuyDialog::CancelButtonCallback); });
    }
    if (ground) Listen(ground->Clicked, [this](Touchable&, const PointerEvent& event) { HandleClickOutside(event); });
    if (!keptAs.empty()) LoadExplanations();
    if (IsInLevel()) {
        Listen(LevelScript::Of(GetScene()).level->PositionedObjectBought, [this] {
            if (talk.GetSpeech()) workedAt = GetClock().RealTime;
        });
    }
    if (startsAtOnce) StartDequeue();
}

void GuyManager::QueueGuyDialog(GuyDialog dialog) {
    if (dialog.GuyID.empty()) throw std::invalid_argument("GuyID should have a value.");
    dialog.Guy = GuyMapping::Get().Find(dialog.GuyID);
    if (!dialog.Guy) throw std::invalid_argument("there is no character " + dialog.GuyID);
    if (dialog.Guy->guyPrefab.empty())
        throw std::invalid_argument("the character " + dialog.GuyID + " has no guyPrefab");
    talk.Queue(std::move(dialog));
}

void GuyManager::Answer(GuyDialog::Callback GuyDialog::*callback) {
    if (const GuyDialog* said = talk.GetSpeech()) Conversation::Call(*said, said->*callback);
    talk.Close();
}

// ---- Showing speakers

void GuyManager::Enter(const GuyDialog& next) {
    if (!next.WalkGuy) {
        Clear();
        return talk.Arrive(false);
    }
    if (!IsOnStage(next.GuyID)) {
        Clear();
        figureOnStage = &GetNode().AddTemplate<GuyAnimation>(figure);
        figureOnStage->guyID = next.GuyID;
        figureOnStage->figure->SetName(next.Guy->guyPrefab);
        figureOnStage->GetNode().SetPosition(next.Spawn);
        figureOnStage->GetNode().SetScale(next.Scale);
    }
    const bool walks = Distance(figureOnStage->GetNode().GetPosition(), next.Target) > 1;
    Conversation::Call(next, next.StartWalkCallback);
    // If the speaker needn't walk, the speech begins in the same frame, so that the player can't click anything between
    // two parts of a speech.
    if (!walks && !figureOnStage->IsWalking()) return talk.Arrive(false);
    figureOnStage->MoveToPoint(
        next.Target, [this, walks] { talk.Arrive(walks); }, movementSpeed * next.WalkSpeedFactor);
}

void GuyManager::Begin(const GuyDialog& now) {
    if (now.UnselectBuyButtons && talk.GetPress() != Conversation::Press::Nudges) PlacementMode::Of(GetScene()).End();
    if (now.PauseGame) pause = TimeManager::Of(GetScene()).HoldWorld();
    workedAt.reset();
}

void GuyManager::ShowWords(const GuyDialog& now) {
    guyPanel = now.UseSecondaryPanel && secondaryPanel ? secondaryPanel : primaryPanel;
    guyPanel->GetNode().SetActive(true);
    guyPanel->SetGuy(*now.Guy);
    guyPanel->Subject = now.Subject;
    guyPanel->Dialog->Text = now.Dialog;
    guyPanel->OkButton->GetNode().SetActive(now.HasOkButton);
    guyPanel->CancelButton->GetNode().SetActive(now.HasCancelButton);
    // A click beside the panel presses OK. This is disabled if the player has to choose an answer, or can continue to
    // play while the panel is open.
    if (guyPanel->inputBlocker) {
        guyPanel->inputBlocker->GetNode().SetActive(talk.GetPress() == Conversation::Press::Answers);
        guyPanel->inputBlocker->BlockClicksExcept(now.Asked ? now.Asked() : nullptr);
    }
    if (!now.HasCancelButton) Remember({now.Guy, now.Dialog});
    for (auto& frame : {guyPanel->goldFrameUp, guyPanel->goldFrameDown}) {
        if (frame) frame->SetActive(false);
    }
    guyPanel->UpdateSize();
    PlacePanel(now);
    const Camera* camera = now.ZoomOut ? GetScene().GetMainCamera() : nullptr;
    if (auto* level = camera ? camera->GetNode().Get<CameraController>() : nullptr)
        level->ZoomOut();  // only levels have this component; in towns, nothing happens
}

void GuyManager::ReplaceText(const GuyDialog& now) {
    guyPanel->Dialog->Text = now.Dialog;
    guyPanel->UpdateSize();
}

void GuyManager::End() {
    guyPanel->GetNode().SetActive(false);
    pause = {};
    workedAt.reset();
}

void GuyManager::Leave(const GuyDialog& last, Vec2 place) {
    figureOnStage->MoveToPoint(
        place, [this] { talk.RemoveSpeaker(); }, movementSpeed * last.WalkSpeedFactor);
}

void GuyManager::Clear() {
    if (figureOnStage) figureOnStage->GetNode().Destroy();
    figureOnStage = nullptr;
}

// ---- Earlier explanations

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

// Returns a text that identifies the current land and language. Stored explanations can't be reused on another land or
// in another language.
std::string GuyManager::GetLand() const {
    const auto& recording = LevelScript::Of(GetScene()).level->Replay;
    if (!recording) return {};
    const uint64_t seed = recording->IsDeepMode() ? recording->DeepModeGenInput->Seed : recording->GenInput->Seed;
    return std::to_string(seed) + ' ' + Localization::LanguageName;
}

void GuyManager::LoadExplanations() {
    std::istringstream kept(GetApp().Preferences.GetString(keptAs));
    std::string line;
    if (!std::getline(kept, line) || line.empty() || line != GetLand()) return;
    while (std::getline(kept, line)) {
        const size_t end = std::min(line.find('\t'), line.size());
        const GuyMap* guy = GuyMapping::Get().Find(line.substr(0, end));
        if (guy && end < line.size()) explained.push_back({guy, line.substr(end + 1)});
    }
}

// ---- The effect of clicks

// Returns what the player is doing. Holding the fast-forward button doesn't count as clicking.
Conversation::Player GuyManager::GetPlayerState() const {
    const Input& input = GetApp().Input;
    const bool isTouching = std::ranges::any_of(input.GetTouches(), [](const Touch& one) {
        return one.Phase != TouchPhase::Ended && one.Phase != TouchPhase::Canceled;
    });
    const bool holdsButton = IsInLevel() && LevelScript::Of(GetScene()).isFastForwarding;
    return {.Now = GetClock().RealTime,
            .IsOnLand = IsInLevel(),
            .IsInMenu = TimeManager::Of(GetScene()).BlocksPointer(),
            .IsPressing = isTouching && !holdsButton,
            .IsMoving = !input.GetTouches().empty() || input.GetPointer() != pointer,
            .HasTool = PlacementMode::Of(GetScene()).IsActive(),
            .IsWindowOpen = MayInterrupt && !MayInterrupt()};
}

// Returns whether buttons for buying should look disabled, because a speech prevents clicks on them.
bool GuyManager::BlocksBuying() const {
    const GuyDialog* said = talk.GetSpeech();
    if (!said || said->Asked || talk.GetPress() == Conversation::Press::Nudges) return false;
    return said->UnselectBuyButtons || (guyPanel->inputBlocker && guyPanel->inputBlocker->StopsTouches());
}

// A click on the empty street confirms a speech. On land, a click on the empty ground highlights the button that closes
// it, unless the player is building or moving the view.
void GuyManager::HandleClickOutside(const PointerEvent& event) {
    if (!IsInLevel()) {
        if (talk.WasRead() && !GetPlayerState().IsWindowOpen) guyPanel->HandleClickOutside(event);
        return;
    }
    const bool isPlayerBusy = GetApp().Pointers.IsDrag(event) || PlacementMode::Of(GetScene()).IsActive();
    if (talk.GetPress() == Conversation::Press::Nudges && !isPlayerBusy) guyPanel->Nudge();
}

// Closes a speech when the player has done what the speaker asks for, or when the player fast-forwards.
void GuyManager::WatchTask(const GuyDialog& said) {
    const bool isPlayerBusy = said.Asked && PlacementMode::Of(GetScene()).IsActive();
    if (isPlayerBusy && guyPanel->inputBlocker) guyPanel->inputBlocker->Unblock();
    if (said.IsDone && said.IsDone()) return talk.Close();
    if (talk.GetPress() == Conversation::Press::Nudges && IsFastForwarding()) guyPanel->ConfirmIfRead();
}

// Lets the player build something during a speech. The paused game continues a moment after the player has done so, to
// show the result.
void GuyManager::WatchWork() {
    const bool isBlocking = guyPanel->inputBlocker && guyPanel->inputBlocker->StopsTouches();
    const bool isWorking = talk.GetSpeech() && PlacementMode::Of(GetScene()).IsActive() && !isBlocking;
    guyPanel->LetPlayerWork(isWorking);
    if (isWorking && workedAt) workedAt = GetClock().RealTime;
    if (IsGameContinued()) pause = {};
}

bool GuyManager::IsGameContinued() const {
    constexpr double Patience = 2;
    return workedAt && GetClock().RealTime - *workedAt > Patience;
}

bool GuyManager::IsFastForwarding() const {
    return IsInLevel() && (LevelScript::Of(GetScene()).isFastForwarding || InputManager::Instance()->SpeedUp.IsPressed);
}

void GuyManager::EndExplanation() {
    if (talk.GetPress() == Conversation::Press::Nudges) talk.Close();
}

void GuyManager::EmptyQueueAndClosePanel() {
    talk.Remove([](const GuyDialog&) { return true; });
}

void GuyManager::LateUpdate() {
    talk.Step();
    pointer = GetApp().Input.GetPointer();
    if (IsInLevel()) WatchWork();
    if (const GuyDialog* said = talk.GetSpeech()) WatchTask(*said);
    if (const GuyDialog* said = talk.GetSpeech()) PlacePanel(*said);
}

PixelPoint GuyManager::ToPixels(Vec2 place) const {
    const Vec2 at = GetNode().GetTransform() * place;
    if (GetNode().GetSpace() == Space::Screen) return {at.X, at.Y};
    return GetScene().GetMainCamera()->ToPixels(at);
}

// Places the panel below the speaker's feet or, if there isn't enough room, above the head. In levels, the panel
// doesn't cover the toolbar.
void GuyManager::PlacePanel(const GuyDialog& said) {
    if (!GetScene().GetMainCamera()) return;
    constexpr float Margin = 24, Arrow = 40, Toolbar = 140;
    const Node& canvas = *guyPanel->GetNode().GetParent();
    const auto onCanvas = [&](Vec2 place) { return canvas.FromPixels(ToPixels(place)); };
    Node* mouth = said.Mouth.Get();
    const Vec2 size = guyPanel->Root->GetSize();
    const Vec2 head = mouth ? GetNode().FromPixels(mouth->GetPixelPosition()) - said.Target
                            : Vec2{0, said.WalkGuy ? guyHeight * said.Scale : 0};
    const Node* inset =
        guyPanel->scopedView && guyPanel->scopedView->IsActiveInScene() ? &*guyPanel->scopedView : nullptr;
    const Vec2 foot = inset ? canvas.FromPixels(inset->GetPixelPosition()) : onCanvas(said.Target);
    const Rect& room = canvas.GetRect();
    const Vec2 crown = onCanvas(said.Target + head);
    const float above = crown.Y + Arrow, below = foot.Y - Arrow - size.Y;
    const bool isBelow = below > room.Min.Y + Margin || (IsInLevel() && above + size.Y > room.Max.Y - Toolbar);
    const float left = room.Min.X + size.X / 2 + Margin, right = room.Max.X - size.X / 2 - Margin;
    const float y = std::max(isBelow ? below : above, room.Min.Y + Margin);  // the speaker may be below the window
    guyPanel->GetNode().SetPosition(Vec2{std::clamp(foot.X, left, std::max(left, right)), y} - room.Min);
    // An arrow to a speaker who is still beyond the window's side would lie flat along the panel's edge.
    const bool isInWindow = foot.X >= room.Min.X && foot.X <= room.Max.X;
    guyPanel->textArrow->GetNode().SetActive(isInWindow && (said.WalkGuy || mouth));
    if (mouth) return guyPanel->AddArrow(*mouth);
    if (!figureOnStage) return;
    figureOnStage->speechAnchor->SetPosition(isBelow ? Vec2{} : head / said.Scale);
    guyPanel->AddArrow(*figureOnStage->speechAnchor);
}

}  // namespace Gushmere::Client
