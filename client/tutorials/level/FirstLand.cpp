#include "client/tutorials/level/FirstLand.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/pipes/PipePlan.hpp"
#include "engine/app/App.hpp"

namespace Gushmere::Client {

using namespace Engine;

void FirstLand::Created() {
    LevelConfig& rules = GetLevel().Config();
    CampaignManager::HelpDowsers(rules);
    rules.ElbowWrapPrice = Fix32::Neg1();
    // The player has only one wagon in this lesson, so rigs get more capacity to prevent spills.
    rules.RigOilCapacity = rules.RigOilCapacity * Fix32(3);
    rules.RigSpeedPrice = {};  // hides an upgrade that the player can't use yet
    GetLevel().SetOilPrice({Fix32(0.8)});
    GetLevel().SetCalendarStopped(true);
    const Well& well = GetLevel().Data().Wells[0];
    guided =
        LessonLocks::Of(GetScene()).Hold({.Saving = true, .Valves = true, .Wagons = true, .View = true, .Hints = true});
    pipes = LessonLocks::Of(GetScene()).Hold({.RequiredWell = &well});
    InputManager& keys = *InputManager::Instance();
    for (PlayerAction* action : {&keys.Cancel, &keys.OpenFinances}) restingKeys.push_back(action->Suspend());
    speedUp.emplace(keys.SpeedUp.Suspend());
    for (const char* id : {"buyDowser", "buyRig", "buySilo", "buyWagon", "upgradeWagons", "calendar", "fastForward"})
        Button(id).SetActive(false);
    Listen(GetLevel().DowserBought, [this](Level&, const EventArgs::DowserEventArgs& args) { dowser = &args.Dowser; });
    Listen(GetLevel().Data().Companies[0].CompanySoldOil, [this] { hasSold = true; });
}

// Assigns each wagon to the buyer, because the player can't do this yet.
void FirstLand::Update() {
    Lesson::Update();
    Company& buyer = GetLevel().Data().Companies[0];
    if (isSelling && WagonsOperating(GetLevel().Data(), buyer) < GetLevel().Data().Wagons.Count())
        GetLevel().SetWagonCompanyTask(buyer, Level::WagonCompanyAction::More);
}

Routine FirstLand::Teach() {
    const LevelData& land = GetLevel().Data();
    const GamePosition well = land.Wells[0].Position, meadow{-80, -20};
    BlockEverything();
    Say("mayor", "tut_level1start");
    co_await Answer();

    Button("buyDowser").SetActive(true);
    Routine dowsing = Place({.Who = "mayor",
                             .Button = "buyDowser",
                             .TakeWords = "tut_hud_dowser",
                             .PlaceWords = "tut_dowser",
                             .Place = meadow,
                             .IsDone = [this] { return dowser != nullptr; },
                             .Room = 250});  // the whole meadow
    co_await dowsing;
    PointAtNothing();
    StopPurchases();
    Say("mayor", "tut_dowser_time", Talk::Runs);
    co_await Until([this] { return dowser->Done; });
    Cheer();
    co_await RealSeconds{1.5f};  // gives the player time to see the success before the screen is darkened

    watching = {};
    Button("buyRig").SetActive(true);
    Routine rig =
        Place({"mayor", "buyRig", "tut_hud_rig", "tut_rig", {well.I, Fix32(-20)}, [&] { return !land.Rigs.Empty(); }});
    co_await rig;
    Routine pipe = LayPipe();
    co_await pipe;

    watching = {};
    Button("buyWagon").SetActive(true);
    Routine wagon = Place({.Who = "buyer_left",
                           .Button = "buyWagon",
                           .TakeWords = "tut_hud_wagon",
                           .PlaceWords = "tut_wagon",
                           .Place = {well.I - Fix32(40), Fix32(-20)},
                           .IsDone = [&] { return !land.Wagons.Empty(); },
                           .Room = 250});  // keeps the area around the rig bright, where the wagon can be placed
    co_await wagon;
    isSelling = true;
    if (IsPlacing("buyWagon")) {
        Say("buyer_left", "tut_wagon_cancel", Talk::Waits);
        PointAt(Button("buyWagon"));
        co_await Until([this] { return !IsPlacing("buyWagon"); });
        Cheer();
        EndStep();
    }
    StopPurchases();
    Routine sale = SellOil();
    co_await sale;

    Say("mayor", "tut_level1win");
    co_await Answer();
    SceneSwitcher::Instance()->LeaveFirstLesson();
}

// Closes the toolbar and forbids new pipes while the player should only watch. Otherwise, they could spend the money
// that the next steps need. Other buttons, such as the one for fast-forwarding, remain usable.
void FirstLand::StopPurchases() {
    PlacementMode::Of(GetScene()).End();
    watching = LessonLocks::Of(GetScene()).Hold({.Pipes = true, .Tools = true});
}

const Pipe* FirstLand::FindPipe() const {
    for (const Pipe& pipe : GetLevel().Data().Pipes) {
        if (!pipe.Destroyed && pipe.EndElbow().Well()) return &pipe;
    }
    return nullptr;
}

Routine FirstLand::LayPipe() {
    const GamePosition well = GetLevel().Data().Wells[0].Position;
    Elbow& joint = GetLevel().Data().Rigs[0].Elbow();
    const double price = PipePlan::Make(GetLevel(), joint, well).Price;
    constexpr float Reach = 15;  // half the width of the area that stays clickable, in game units
    CameraController& camera = CameraController::Of(GetScene());
    constexpr Vec2 Aside{11, 0};  // moves the view, so that the speech doesn't cover the joint and the well
    camera.ZoomIn(ToWorld({joint.Position.I, Fix32(10)}) + Aside);
    co_await Until([&] { return !camera.isZooming; });  // otherwise, the joint would move away under the finger
    while (!FindPipe()) {
        const auto isDragging = [this] { return !PlacementMode::Of(GetScene()).AllowsPipes(); };
        const bool isPlayerBusy = isDragging();
        if (!isPlayerBusy) Say("mayor", "tut_pipe", Talk::Runs);
        Pointer().HideMarks();
        Pointer().Mark(well, Reach);
        Ask({.Where = [=, at = joint.Position] { return LessonSpot(isPlayerBusy ? well : at); },
             .Gesture = isPlayerBusy ? "" : "TapDrag",
             .Reach = Reach,
             .KeepsTool = isPlayerBusy,
             .Price = [price] { return price; }});
        co_await Until([&] { return FindPipe() || isDragging() != isPlayerBusy; });
    }
    Cheer();
    EndStep();
    camera.ZoomOut();
    pipes = LessonLocks::Of(GetScene()).Hold({.Pipes = true});  // one is enough for this lesson
    StopPurchases();
    co_await Until([this] { return FindPipe()->Done; });
}

// Waits for the first sale and then teaches fast-forwarding, because now there is something to wait for.
Routine FirstLand::SellOil() {
    co_await Until([this] { return hasSold; });
    Button("fastForward").SetActive(true);
    speedUp.reset();
    PointAtNothing();
    Pointer().Show(Button("fastForward"), "Hold");
    SayText("mayor", Localization::GetString("tut_level1finish", {"amount", FormatPrice(REQUIRED_MONEY)}), Talk::Runs);
    // The lesson continues when the player has enough money or nothing left to sell. Otherwise a player who has bought
    // too many wagons could never finish it.
    const LevelData& land = GetLevel().Data();
    const auto isRich = [&] {
        return land.Money >= REQUIRED_MONEY || (land.Wells[0].Supply.Oil < 1 && !HasLiftedOil());
    };
    co_await Until([&] { return isRich() || GetLevelScript().isFastForwarding; });
    EndTask();
    co_await Until(isRich);
    BlockEverything();
    AllowClicksOn(Button("fastForward"));
    Learn("tut_fastforward");
    PlaySound("interface/lesson_won");
}

}  // namespace Gushmere::Client
