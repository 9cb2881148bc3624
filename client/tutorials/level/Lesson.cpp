#include "client/tutorials/level/Lesson.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/BuyButton.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/Finds.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/views/ElbowScript.hpp"
#include "client/tutorials/level/LevelTutorialManager.hpp"
#include "engine/app/App.hpp"
#include "engine/ui/Stack.hpp"

namespace Gushmere::Client {

using namespace Engine;

GuyDialog MakeLessonDialog(Component& owner, std::string_view who, std::string text, bool isLeft) {
    // The speaker enters from outside the visible area and stops inside it. Both are distances from the area's edge, in
    // world units.
    constexpr float Outside = 2, Inside = 18;
    const CameraController& camera = CameraController::Of(owner.GetScene());
    const float edge = isLeft ? camera.worldLeftEdge() : camera.worldRightEdge(), out = isLeft ? -1 : 1;
    GuyDialog dialog(std::string(who), {edge + out * Outside, 0}, {edge - out * Inside, 0}, &owner);
    dialog.Dialog = std::move(text);
    return dialog;
}

bool IsRightCornerTaken(Scene& scene) {
    const Node* gauge = scene.Find("hud")->Find("water");
    return gauge && gauge->IsActive();
}

void Lesson::Start() {
    // Removes this lesson at the end of the year, when the fog is removed.
    Listen(GetLevel().FogRemoverStarted, [this] { GetNode().Remove(*this); });
    quiet = LessonLocks::Of(GetScene()).Hold({.Hints = true});
    Listen(Pointer().Refused, [this] {
        if (GetNode().Get<Lesson>() == this) RefuseClick();
    });
    StartRoutine(Run());
}

// Updates the lesson in each frame. While its speaker is still on the way, the game isn't paused.
void Lesson::Update() {
    if (GetNode().Get<Lesson>() != this) return;  // another lesson has priority
    constexpr double Moment = 0.3;  // the maximum delay until a speaker who is already there begins, in seconds
    FollowText();
    if (IsComing() && GetClock().RealTime - announcedAt > Moment) pause = {};
    const GuyManager& guys = GuyManager::Of(GetScene());
    if (guys.IsGameContinued() && !IsStrict() && !(task && task->IsFree)) pause = {};
    // Fast-forwarding has no effect while a task pauses the game. If the player tries it, the lesson points out what to
    // do instead.
    const bool wantsTimeToPass = guys.IsFastForwarding();
    const bool isRefused =
        task && !IsComing() && !guys.guyPanel->OkButton->GetNode().IsActive() && GetScene().IsPaused();
    if (!std::exchange(wantedTimeToPass, wantsTimeToPass) && wantsTimeToPass && isRefused) RefuseClick();
}

// Makes sure that the player can use what the current task needs. This runs after all other updates of the frame,
// because they may have changed the tools or the view.
void Lesson::LateUpdate() {
    if (task && !IsComing()) KeepSubjectUsable();
}

// Shows the finger and the marks together with the text, but hides them while the player holds a tool that the task
// doesn't need.
void Lesson::FollowText() {
    using enum LessonPointer::Words;
    const bool isHidden = IsComing() || (task && HasOtherTool());
    Pointer().Follow(isHidden ? Coming : GuyManager::Of(GetScene()).IsPanelOpen() ? Open : None);
}

bool Lesson::HasOtherTool() const {
    const Component* tool = PlacementMode::Of(GetScene()).GetOwner();
    if (!tool || IsTaskBlocking()) return false;
    return task->Tool.empty() ? task->Gesture != "TapDrag" || !tool->GetNode().Get<ElbowScript>()
                              : !IsPlacing(task->Tool);
}

// Lends the player the price of the task, but only while the money can't be spent on anything else.
void Lesson::PayForTask() {
    if (!task->Price) return;
    const bool isUsed = task->Tool.empty() || IsPlacing(task->Tool);
    const bool isSafe = isUsed && !HasOtherTool() && !UpgradeButtonUI::Of(GetScene()).IsShown();
    (IsTaskBlocking() && Pointer().StopsTouches()) || isSafe ? Lend(task->Price(), task->IsFree) : TakeBackLoan();
}

// Restores the money, tools and view that the player needs for the current task, in case clicks have changed them.
void Lesson::KeepSubjectUsable() {
    PayForTask();
    if (!task->Where) return;
    const bool isPlayerBusy = !GetApp().Input.GetTouches().empty() || CameraController::Of(GetScene()).isZooming;
    if (isPlayerBusy || (IsTaskBlocking() ? !Pointer().StopsTouches() : HasOtherTool() && IsPlacingNow())) return;
    const LessonSpot spot = task->Where();
    // Deselects the current tool, unless the player needs it or is about to select another one, which replaces it.
    const bool isTool = spot.IsWidget && spot.Widget && spot.Widget->Get<BuyButton>();
    if (!isTool && !task->KeepsTool) PlacementMode::Of(GetScene()).End();
    if (!Pointer().LightsOnly(spot)) Aim(spot);
    if (!Pointer().IsInSight(spot)) ShowWholeLand();
}

bool Lesson::IsComing() const { return isSpeaking && !GuyManager::Of(GetScene()).IsPanelOpen(); }

// Called when the player clicks something that the lesson blocks. Draws attention to what the player should click
// instead, and to the text that explains it.
void Lesson::RefuseClick() {
    Pointer().Highlight();
    GetLevelScript().PlayAudioInvalidPlacement();
    const GuyManager& guys = GuyManager::Of(GetScene());
    if (guys.IsPanelOpen()) guys.guyPanel->Nudge();
}

bool Lesson::IsPlacingNow() const { return GuyManager::Of(GetScene()).IsPlayerPlacing(); }

bool Lesson::HasLiftedOil() const {
    const auto holds = [](const auto& thing) { return thing.Supply.Oil >= 1; };
    return std::ranges::any_of(GetLevel().Data().Rigs, holds) || std::ranges::any_of(GetLevel().Data().Wagons, holds);
}

bool Lesson::IsAnybodySpeaking() const {
    const GuyManager& guys = GuyManager::Of(GetScene());
    return guys.HasActivePanel() || guys.QueueActive();
}

bool Lesson::IsMyTurn(double secondsOfSilence) const {
    return !IsAnybodySpeaking() && LevelTutorialManager::Of(GetScene()).GetSecondsSinceSpeech() >= secondsOfSilence;
}

void Lesson::Disabled() {
    pause = {};
    if (GetScene().IsClosing()) return;
    TakeBackLoan();
    LessonPointer::Of(GetScene()).Clear();
    LessonPointer::Of(GetScene()).Follow(LessonPointer::Words::Open);
    GuyManager::Of(GetScene()).DismissSpeaker();
}

Routine Lesson::Run() {
    co_await Until([this] { return GetNode().Get<Lesson>() == this; });
    const Level& land = GetLevel();
    co_await Until([&] { return land.IsDeepMode() || land.Data().Companies[0].OilPrice() > Fix32::Zero(); });
    co_await Turn();
    Routine lesson = Teach();
    co_await lesson;
    Hush();
    GetNode().Remove(*this);
}

void Lesson::Say(std::string_view who, std::string_view key, Talk talk) {
    SayText(who, Localization::GetString(key), talk);
}

void Lesson::SayText(std::string_view who, std::string text, Talk talk) {
    const bool isLeft = IsSpeakerOnLeft();
    GuyDialog dialog = MakeLessonDialog(*this, who, std::move(text), isLeft);
    dialog.PauseGame = talk != Talk::Runs;
    dialog.HasOkButton = talk == Talk::Told;
    dialog.AllowsWork = talk == Talk::Told && Pointer().AllowsEverything();
    dialog.Stays = true;
    dialog.Subject = subject;
    if (Node* asked = Pointer().GetAskedWidget()) dialog.Asked = [thing = Handle<Node>(asked)] { return thing.Get(); };
    dialog.CloseDialogCallback = [this] { isSpeaking = false; };
    Hush();
    // Hides the hint that appeared after a click in the previous step.
    if (dialog.Dialog != lastWords) HintBalloon::Of(GetScene()).Hide();
    // If the next speaker belongs on the other side of the land, the previous speaker is sent away, so that nobody has
    // to walk across the land.
    if (std::exchange(isOnLeft, isLeft) != isLeft) GuyManager::Of(GetScene()).DismissSpeaker();
    lastWords = dialog.Dialog;
    announcedAt = GetClock().RealTime;
    isSpeaking = isLeading = true;
    if (!quiet) quiet = LessonLocks::Of(GetScene()).Hold({.Hints = true});
    if (talk == Talk::Runs) {
        pause = {};
    } else {
        dialog.OnOpenCallback = [this] { pause = TimeManager::Of(GetScene()).HoldWorld(); };
    }
    GuyManager::Of(GetScene()).QueueGuyDialog(std::move(dialog));
    FollowText();  // called now, so that the lesson's marks aren't wrong for one frame
}

void Lesson::Hush() {
    if (!isSpeaking) return;
    GuyManager::Of(GetScene()).RemoveQueuedDialog([this](const GuyDialog& one) { return one.Dialog == lastWords; });
}

Node& Lesson::Button(std::string_view id) const {
    Node* found = GetScene().Find("hud")->Find(id);
    if (!found) throw std::logic_error("the HUD has no \"" + std::string(id) + "\"");
    return *found;
}

void Lesson::HideButton(std::string_view id) const {
    Node& tools = *Button(id).GetParent();
    tools.ArrangeNow();
    tools.Require<Stack>().SetEnabled(false);
    Button(id).SetActive(false);
}

bool Lesson::IsPlacing(std::string_view button) const { return Button(button).Require<BuyButton>().IsPlacing(); }

void Lesson::Ask(Task next) {
    TakeBackLoan();
    task = std::move(next);
    subject = nullptr;
    Pointer().HideFinger();
    task->Where ? Aim(task->Where()) : Pointer().Free();
}

void Lesson::Aim(LessonSpot spot) {
    // The widget may have just become visible, so its parent must arrange it first.
    if (spot.IsWidget && spot.Widget->GetParent()) spot.Widget->GetParent()->ArrangeNow();
    const float reach = spot.IsWidget ? spot.Widget->GetRect().Height() / 2 : task->Reach;
    IsTaskBlocking() ? Pointer().BlockAllExcept(spot, reach) : Pointer().DarkenAllExcept(spot, reach);
    if (!task->Gesture.empty()) Pointer().Show(spot, task->Gesture, task->Size);
}

void Lesson::PointAt(LessonSpot spot, std::string_view gesture, float size) {
    const bool isOnlyShown = gesture == "Point";
    isRightBusy = !spot.IsWidget && spot.Place.I > Fix32::Zero() && spot.Place.J >= Fix32::Zero();
    Pointer().HideMarks();
    Ask({.Where = [spot] { return spot; }, .Gesture = gesture, .Size = size, .KeepsTool = isOnlyShown});
    if (spot.IsWidget && isOnlyShown) subject = spot.Widget->GetParent();
}

void Lesson::PointWithoutTask(LessonSpot spot) {
    PointAtNothing();
    Pointer().Show(spot, "Point");
}

void Lesson::PointAtNothing() {
    TakeBackLoan();
    task.reset();
    Pointer().Clear();
    subject = nullptr;
    isRightBusy = false;
}

bool Lesson::IsSpeakerOnLeft() const { return isRightBusy || IsRightCornerTaken(GetScene()); }

std::optional<GamePosition> Lesson::FindRoom(std::string_view button, GamePosition near, Fix32 margin) const {
    const BuyButton& tool = Button(button).Require<BuyButton>();
    const LevelConfig& rules = GetLevel().Config();
    const Fix32 half = rules.LevelHalfWidth;
    const auto fits = [&](Fix32 i) { return i > -half && i < half && tool.Fits({i, near.J}); };
    const auto leavesFinds = [&](Fix32 i) { return fits(i) && !BlocksFind(GetLevel(), i, rules.SiloHalfWidth); };
    std::optional<Fix32> room;
    if (tool.Command() == CommandIDs::BUYSILO) room = Client::FindRoom(near.I, half + half, leavesFinds, margin);
    if (!room) room = Client::FindRoom(near.I, half + half, fits, margin);
    return room ? std::optional(GamePosition(*room, near.J)) : std::nullopt;
}

Routine Lesson::Place(Placement what) {
    const BuyButton& tool = Button(what.Button).Require<BuyButton>();
    const auto find = [&]() -> LessonSpot {
        if (!tool.Fits(what.Place)) what.Place = FindRoom(what.Button, what.Place).value_or(what.Place);
        return what.Place;
    };
    const auto hasRoom = [&] { return tool.IsAvailable() && (what.IsAnywhere || tool.Fits(find().Place)); };
    while (!what.IsDone() && hasRoom()) {
        if (!IsStrict() && !what.IsFree && !IsPlacing(what.Button) && IsPlacingNow()) {
            SuspendTask();
            co_await Until([&] { return !IsPlacingNow() || IsPlacing(what.Button); });
            continue;
        }
        const bool isPlacing = IsPlacing(what.Button);
        SpeakNear(what.Place);  // prevents the speech from covering this place
        SayText(what.Who,
                Localization::GetStringWithOptionalValues(isPlacing ? what.PlaceWords : what.TakeWords, what.Values),
                isPlacing ? what.PlaceTalk : Talk::Waits);
        const auto isAhead = [&] { return what.IsDone() || IsPlacing(what.Button) != isPlacing || !hasRoom(); };
        Pointer().HideFinger();
        Pointer().HideMarks();
        co_await Until([&] { return !IsComing() || isAhead(); });
        if (isAhead()) continue;
        const auto price = [&] { return tool.PlacedPrice(); };
        if (isPlacing) {
            Ask({.Where = what.IsAnywhere ? std::function<LessonSpot()>() : find,
                 .Gesture = what.Gesture,
                 .Reach = what.Room,
                 .KeepsTool = true,
                 .Tool = what.Button,
                 .Price = price,
                 .IsFree = what.IsFree});
        } else {
            Ask({.Where = [&] { return LessonSpot(Button(what.Button)); },
                 .Tool = what.Button,
                 .Price = price,
                 .IsFree = what.IsFree});
        }
        co_await Until(isAhead);
        Cheer();
    }
    isRightBusy = false;
    EndStep();
}

void Lesson::BlockEverything() {
    TakeBackLoan();
    task.reset();
    Pointer().Clear();
    Pointer().BlockEverything();
}

// Hides the task's text and pointer, and lets the game continue while the player does something else first.
void Lesson::SuspendTask() {
    Hush();
    pause = {};
    PointAtNothing();
}

void Lesson::EndTask() {
    TakeBackLoan();
    task.reset();
    Pointer().HideFinger();
}

void Lesson::EndStep() {
    Hush();
    pause = {};
    subject = nullptr;
    IsStrict() ? BlockEverything() : PointAtNothing();
}

void Lesson::SuspendLesson() {
    SuspendTask();
    isLeading = false;
    quiet = {};
    GuyManager::Of(GetScene()).DismissSpeaker();
}

void Lesson::ShowWholeLand() const {
    CameraController& camera = CameraController::Of(GetScene());
    if (camera.isZoomedIn && GetApp().Input.GetTouches().empty()) camera.ZoomOut();
}

Routine Lesson::ShowFastForward() {
    Button("fastForward").SetActive(true);
    if (HasHeardText("tut_fastforward")) co_return;
    PointAt(Button("fastForward"), "Hold");
    Say("mayor", "tut_fastforward");
    co_await Until([this] { return !isSpeaking || GetLevelScript().isFastForwarding; });
    Hush();
    pause = {};
    Learn("tut_fastforward");
}

bool Lesson::HasHeardText(std::string_view words) {
    const auto& heard = CampaignManager::Instance()->CampaignSave->TutorialData.CompletedTutorials;
    return std::ranges::find(heard, words) != heard.end();
}

void Lesson::Learn(std::string_view words) { CampaignManager::Instance()->RecordHeardText(words); }

void Lesson::Lend(double price, bool isFree) {
    constexpr double Reserve = 500;  // a safety margin, because a scanner's price can rise within a frame
    const LevelData& data = GetLevel().Data();
    const double missing =
        std::ceil(isFree ? price + Reserve - data.LentMoney.Double() : price + 1 - data.Money.Double());
    if (missing > 0) GetLevel().LendMoney(Fix32(missing + (isFree ? Reserve : 0)));
}

void Lesson::TakeBackLoan() {
    const double lent = GetLevel().Data().LentMoney.Double();
    if (lent > 0) GetLevel().LendMoney(-Fix32(std::ceil(lent)));
}

}  // namespace Gushmere::Client
