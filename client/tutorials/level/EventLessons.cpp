#include "client/tutorials/level/EventLessons.hpp"

#include <algorithm>
#include <cstring>
#include <utility>

#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/CompanyDealButton.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/tutorials/level/Lesson.hpp"
#include "client/tutorials/level/LevelTutorialManager.hpp"

namespace Gushmere::Client {

using namespace Engine;

static const std::vector<std::string>& GetTaught() {
    return CampaignManager::Instance()->CampaignSave.value().TutorialData.CompletedTutorials;
}

bool LessonCase::Owns(const char* upgrade) const { return Campaign.ActivePlayer().OwnsUpgrade(upgrade); }
bool LessonCase::HasTaught(std::string_view entry) const { return std::ranges::count(GetTaught(), entry) > 0; }

bool EventLesson::IsFor(const LessonCase& land) const {
    const bool isTold = In.empty() || In.contains(CampaignKind::Of(*land.Campaign.Campaign).SaveName);
    const bool isHere = isTold && (At == AnyDepth || (At == Deep) == land.Land.IsDeepMode());
    return isHere && (!*Key || !land.HasTaught(Key)) && (!Needs || land.Owns(Needs)) && (!If || If(land));
}

std::string EventLesson::GetEntry(const Campaign::CampaignData& campaign) const {
    return *Key ? Key : Lines.front().Key + ("@" + std::to_string(campaign.Occasion));
}

LessonCase EventLessons::GetCase() const { return {GetLevel(), *CampaignManager::Instance()->CampaignData()}; }

void EventLessons::Created() {
    const LessonCase land = GetCase();
    const bool isResumed = GetLevelScript().IsContinued();
    // All lessons are selected before any of them is shown, because some conditions depend on what was taught before.
    std::vector<const EventLesson*> chosen;
    for (const EventLesson& lesson : GetEventLessons()) {
        const bool wasHeard = isResumed && land.HasTaught(lesson.GetEntry(land.Campaign));
        if (lesson.IsFor(land) && !wasHeard) chosen.push_back(&lesson);
    }
    for (const EventLesson* lesson : chosen) Arm(*lesson);
    // Hides the buyers' contract offers until contracts have been explained.
    if (land.Campaign.Occasion >= CampaignKind::Of(*land.Campaign.Campaign).FirstDealYear) return;
    for (auto* offer : GetScene().GetRoot().GetAllBelow<CompanyDealButton>()) offer->GetNode().SetActive(false);
}

void EventLessons::Arm(const EventLesson& lesson) {
    if (!lesson.When && !lesson.Once) return Tell(lesson);
    armed.push_back(std::make_unique<Armed>(Armed{&lesson, {}}));
    if (lesson.When)
        lesson.When(GetLevel(), armed.back()->Listening, [this, &lesson](Fix32 side) { Tell(lesson, side); });
}

bool EventLessons::IsLessonRunning() const {
    const Lesson* lesson = GetNode().Get<Lesson>();
    return lesson && lesson->IsLeading();
}

void EventLessons::Update() {
    if (!waiting.empty() && !IsLessonRunning()) {
        for (GuyDialog& dialog : waiting) GuyManager::Of(GetScene()).QueueGuyDialog(std::move(dialog));
        waiting.clear();
    }
    const bool isPlayerBusy = PlacementMode::Of(GetScene()).IsActive() || UpgradeButtonUI::Of(GetScene()).IsShown();
    if (isPlayerBusy) {
        PointAtNothing();  // hides the finger, which would cover what the player is going to click
    } else if (open && open->At && !isPointing) {
        Point(*open);
    }
    const LessonCase land = GetCase();
    const auto isCalm = [this] {
        return !IsLessonRunning() && GuyManager::Of(GetScene()).IsSilent() &&
               LevelTutorialManager::Of(GetScene()).GetSecondsSinceSpeech() >= Lesson::Pause;
    };
    for (const auto& one : armed) {
        const EventLesson& lesson = *one->Lesson;
        if (!one->IsOver && lesson.Once && (!lesson.CanWait || isCalm()) && lesson.Once(land)) Tell(lesson);
    }
}

void EventLessons::Tell(const EventLesson& lesson, Fix32 side) {
    if (GetLevel().Data().Done) return;
    for (const auto& one : armed) {
        const bool isSame = one->Lesson == &lesson || (*lesson.Key && !std::strcmp(one->Lesson->Key, lesson.Key));
        if (!isSame || lesson.Again) continue;
        one->IsOver = true;
        one->Listening.End();
    }
    for (const LessonLine& line : lesson.Lines) Say(lesson, line, side);
}

void EventLessons::Say(const EventLesson& lesson, const LessonLine& line, Fix32 side) {
    // Buyers speak from their own houses. Other speakers stand aside, so that their text doesn't cover the subject.
    const std::string_view who = line.Who;
    const Node* subject = line.At ? line.At(GetScene()) : nullptr;
    if (subject && subject->GetSpace() == Space::World) side = Fix32(subject->GetWorldPosition().X);
    // The only buttons in the lower half belong to the water gauge, which is on the right.
    if (subject && subject->GetSpace() == Space::Screen &&
        subject->GetPixelPosition().Y < static_cast<float>(GetApp().Screen.Height) / 2)
        side = Fix32(1);
    const bool isLeft =
        who == "buyer_left" || (who != "buyer_right" && (side > 0 || (side == 0 && IsRightCornerTaken(GetScene()))));
    GuyDialog dialog = MakeLessonDialog(
        *this, line.Who, line.Words ? line.Words(GetCase(), line.Key) : Localization::GetString(line.Key), isLeft);
    dialog.PauseGame = dialog.HasOkButton = dialog.ZoomOut = dialog.AllowsWork = true;
    if (line.Words) dialog.GetUpdatedText = [this, &line] { return line.Words(GetCase(), line.Key); };
    dialog.OnOpenCallback = [this, &line] { Open(line); };
    dialog.CloseDialogCallback = [this, &lesson, &line] { Close(lesson, line); };
    dialog.IsStillRelevant = [this, &line] {
        return !(line.IsFollowed && line.IsFollowed(GetLevel())) && (!line.RefersToObject() || FindVisible(line));
    };
    if (line.Grows) dialog.IsDone = [this, &line] { return line.Grows(GetLevel()) > before; };
    if (line.At) dialog.Asked = [this, &line] { return line.At(GetScene()); };
    if (IsLessonRunning()) return waiting.push_back(std::move(dialog));
    GuyManager::Of(GetScene()).QueueGuyDialog(std::move(dialog));
}

void EventLessons::Open(const LessonLine& line) {
    open = &line;
    if (line.At) Point(line);
    if (line.Grows) before = line.Grows(GetLevel());
}

// Handles the end of a text, even if the text was skipped. The lesson is only marked as completed after its last text.
// Otherwise, it starts again the next time.
void EventLessons::Close(const EventLesson& lesson, const LessonLine& line) {
    if (open != &line) return;
    open = nullptr;
    PointAtNothing();
    const LessonCase now = GetCase();
    const std::string entry = lesson.GetEntry(now.Campaign);
    if (&line != &lesson.Lines.back() || now.HasTaught(entry)) return;
    CampaignManager::Instance()->RecordHeardText(entry);
    // This text also explains the switch to players who can make petrol. No lesson reads this entry, but saves have it.
    if (entry == "tut_company_switch" && now.Owns("refinery"))
        CampaignManager::Instance()->RecordHeardText("refinery_switch_intro");
}

void EventLessons::PointAtNothing() {
    if (!std::exchange(isPointing, false)) return;
    LessonPointer::Of(GetScene()).HideFinger();
    LessonPointer::Of(GetScene()).HideMarks();
}

// Returns the visible object at which the text points, or null.
Node* EventLessons::FindVisible(const LessonLine& line) const {
    Node* target = line.At(GetScene());
    return target && target->IsActiveInScene() ? target : nullptr;
}

// Points at the subject of the text, unless a guided lesson is using the finger.
void EventLessons::Point(const LessonLine& line) {
    LessonPointer& pointer = LessonPointer::Of(GetScene());
    Node* target = FindVisible(line);
    if (!target || pointer.IsFingerShown()) return;
    if (line.Gesture == std::string_view(LessonLine::Wedges)) {
        pointer.Mark(*target, target->GetRect().Height() / 2);
    } else {
        pointer.Show(*target, line.Gesture, line.Size);
    }
    isPointing = true;
}

}  // namespace Gushmere::Client
