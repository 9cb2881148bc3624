#include "client/level/hints/FirstSteps.hpp"

#include <algorithm>
#include <string>
#include <utility>

#include "client/app/GameKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/level/Finds.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/hints/LevelProblems.hpp"
#include "client/level/pipes/PipePlan.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(FirstSteps);

constexpr float Longest = 15;  // the longest time that a hint stays visible, in seconds

static std::string GetKey(std::string_view step) { return "Hints.First." + std::string(step); }

void FirstSteps::Created() {
    Listen(GetLevel().RigBought, [this] { Learn("Rig"); });
    Listen(GetLevel().WagonBought, [this] { Learn("Wagon"); });
    Listen(GetLevel().PipeCreated, [this](Level&, const EventArgs::PipeEventArgs& args) {
        Listen(args.Pipe.PipeFinished, [this, &pipe = args.Pipe] {
            const Well* well = pipe.EndElbow().Well();
            if (well && well->Supply.Oil > 0) Learn("Pipe");
        });
    });
    Listen(GetLevel().WagonOperationChanged, [this](Level&, const EventArgs::WagonEventArgs& args) {
        const bool isByLesson = LessonLocks::Of(GetScene()).Any(&LessonLock::Wagons);
        if (!isByLesson && args.Wagon.Operation() != WagonOperation::Rig) Learn("Buyer");
    });
    Listen(PlacementMode::Of(GetScene()).Changed, &FirstSteps::HintAtSelection);
}

bool FirstSteps::NeedsNoHints() const {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    const bool isForBeginners = GameKind::Now().Type == GameType::Campaign && campaigns.CampaignSave &&
                                campaigns.CampaignSave->TutorialData.BeginnerTutorialEnabled;
    return !Settings::ShowTutorials.IsOn() || (isForBeginners && !campaigns.SkipTutorials()) ||
           SavefileHelper::Instance()->Progress().HasCompletedClassicTutorial;
}

bool FirstSteps::IsNeeded() const {
    if (GetLevel().IsReplay || GetLevel().IsDeepMode() || NeedsNoHints()) return false;
    constexpr const char* Steps[] = {"Rig", "Pipe", "Wagon", "Buyer"};
    return !std::ranges::all_of(Steps, [this](const char* step) { return Knows(step); });
}

bool FirstSteps::Knows(std::string_view step) const { return GetApp().Preferences.GetInt(GetKey(step)) > 0; }

void FirstSteps::Learn(std::string_view step) {
    if (!GetLevel().IsReplay && !Knows(step)) GetApp().Preferences.SetInt(GetKey(step), 1);
}

bool FirstSteps::TakeHint(std::string_view step) {
    constexpr double Again = 25;
    const double now = GetClock().RealTime;
    if (!IsNeeded() || Knows(step) || (told == step && now - toldAt < Again)) return false;
    told = step;
    toldAt = now;
    return true;
}

void FirstSteps::ShowNextHint() {
    if (GetLevel().IsDeepMode() || NeedsNoHints() || PlacementMode::Of(GetScene()).IsActive()) return;
    HintBalloon& balloon = HintBalloon::Of(GetScene());
    const LevelData& land = GetLevel().Data();
    if (land.Rigs.Empty()) return ShowHowToBuildRig();
    const bool hasOil = std::ranges::any_of(land.Rigs, [](const Rig& rig) { return rig.Supply.Oil > 1; });
    if (!hasOil) ShowHowToDrill();
    if (balloon.IsShown()) return;
    if (hasOil && land.Wagons.Empty() && TakeHint("Wagon")) {
        balloon.ShowHintBelow("hint_first_wagon", *GetScene().Find("hud/buying/buyWagon"));
        return balloon.EndWhen([&land] { return !land.Wagons.Empty(); }, Longest);
    }
    if (const Elbow* inlet = FindInletForGas(GetLevel()); inlet && !Knows("Gas")) {
        Learn("Gas");  // counts as learnt after one hint, because gas isn't essential
        balloon.SayAt("hint_gas", ToWorld(inlet->Position), HintBalloon::JointReach);
    }
}

void FirstSteps::ShowHowToBuildRig() {
    const LevelData& land = GetLevel().Data();
    constexpr int MostDowsers = 3;  // the number of dowsers after which no more are suggested
    const bool isFound = FindOilSpot(GetLevel()).has_value();
    const bool isTooDeep = std::ranges::any_of(land.Dowsers, &Dowser::TargetWell);
    const bool isSearching = std::ranges::any_of(land.Dowsers, [](const Dowser& dowser) { return !dowser.Done; });
    if (!isFound && (isSearching || land.Dowsers.Count() >= MostDowsers || IsSearchFutile(GetLevel()))) return;
    if (!TakeHint("Rig")) return;
    HintBalloon& balloon = HintBalloon::Of(GetScene());
    balloon.ShowHintBelow(isFound     ? "hint_first_rig"
                          : isTooDeep ? "hint_other_dowser"
                                      : "hint_first_dowser",
                          *GetScene().Find(isFound ? "hud/buying/buyRig" : "hud/buying/buyDowser"));
    balloon.EndWhen([this] { return Holds("buyRig") || Holds("buyDowser") || !GetLevel().Data().Rigs.Empty(); },
                    Longest);
}

bool FirstSteps::Holds(std::string_view button) const {
    const Component* owner = PlacementMode::Of(GetScene()).GetOwner();
    return owner && &owner->GetNode() == GetScene().Find("hud/buying/" + std::string(button));
}

// Gives a hint that fits the selected tool, for players who select one before any oil has been found.
void FirstSteps::HintAtSelection() {
    if (!IsNeeded() || Knows("Rig")) return;
    if (Holds("buyRig")) return ShowWhereToBuild();
    if (!Holds("buySilo") && !Holds("buyWagon")) return;
    told = {};
    ShowHowToBuildRig();
}

void FirstSteps::ShowWhereToBuild() {
    const auto oil = FindOilSpot(GetLevel());
    if (!oil) return;
    constexpr float Figure = 2;
    HintBalloon& balloon = HintBalloon::Of(GetScene());
    const Level& level = GetLevel();
    const auto fits = [&](Fix32 i) { return RigFits(level.Data(), level.Config(), i); };
    const Fix32 place = FindRoom(*oil, level.Config().LevelHalfWidth, fits).value_or(*oil);
    balloon.SayAt("hint_first_rig_place", {ToWorld(place), 0}, Figure);
    balloon.EndWhen([this] { return !Holds("buyRig"); }, Longest);
}

// Explains how to drag a pipe from a rig and, if it hasn't reached the oil, how to continue it.
void FirstSteps::ShowHowToDrill() {
    LevelData& land = GetLevel().Data();
    const auto show = [this](const Elbow& joint, const char* words, const std::optional<Find>& find) {
        const Vec2 from = ToWorld(joint.Position);
        HintBalloon& balloon = HintBalloon::Of(GetScene());
        balloon.ShowDrag(from, words, find ? ToWorld(find->Oil->Position) - from : Vec2{0, -1});
        balloon.EndWhen([this] { return !PlacementMode::Of(GetScene()).AllowsPipes(); }, Longest);
    };
    const Elbow* bare = FindBareRig(GetLevel());
    if (std::exchange(wasBare, bare) && bare) {  // the player has had time to begin a pipe, but hasn't
        const auto find = GetFindOfRig(GetLevel(), *bare->Rig());
        if ((find && !IsInOpenGround(GetLevel(), *find->Oil)) || !TakeHint("Pipe")) return;
        return show(*bare, "hint_first_pipe", find);
    }
    Elbow* end = nullptr;
    for (Pipe& pipe : land.Pipes) {
        if (!pipe.Destroyed && !pipe.Done) return;
        if (!pipe.Destroyed && CanBranchElbow(GetLevel().Config(), pipe.EndElbow())) end = &pipe.EndElbow();
    }
    // Shows nothing if a pipe has missed its well, because another hint explains that.
    const bool hasMissed = FindIdleWell(GetLevel(), {}).has_value();
    if (!end || end->Well() || hasMissed) return;
    const auto find = FindNearest(GetLevel(), end->Position.I);
    if (find && HasFreeWay(GetLevel(), *end, *find->Oil) && TakeHint("Pipe")) show(*end, "hint_dig_on", find);
}

}  // namespace Gushmere::Client
