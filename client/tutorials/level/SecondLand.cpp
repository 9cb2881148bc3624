#include "client/tutorials/level/SecondLand.hpp"

#include <algorithm>
#include <tuple>

#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/BuyButton.hpp"
#include "client/hud/UICompanyScript.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/hints/LevelHints.hpp"
#include "client/level/hints/LevelProblems.hpp"
#include "client/level/pipes/PipePlan.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"

namespace Gushmere::Client {

using namespace Engine;

void SecondLand::Created() {
    if (GetLevel().Data().CurrentTick == 0) Prepare();
    LessonLocks::Of(GetScene()).LockForLevel({.Valves = true});
    if (!HasHeardText("tut_companywagon_assignment")) idleWagons = LessonLocks::Of(GetScene()).Hold({.Wagons = true});
    if (GetLevel().IsTimeHeld()) Button("calendar").SetActive(false);
    if (!HasHeardText("tut_fastforward")) Button("fastForward").SetActive(false);
    for (const Dowser& hired : GetLevel().Data().Dowsers) dowser = &hired;
    Listen(GetLevel().DowserBought, [this](Level&, const EventArgs::DowserEventArgs& args) { dowser = &args.Dowser; });
    Listen(GetLevel().Data().Companies[0].CompanySoldOil, [this] { hasSold = true; });
}

void SecondLand::Prepare() {
    Level& level = GetLevel();
    // Sets an oil price that is high at first and falls soon after the calendar has started.
    const Fix32 month = level.DayDuration() * level.Config().Calendar[0];
    level.SetOilPrice(
        {Fix32(0.77), Fix32(0.26), month * Fix32(2.8), Fix32(0.36), Fix32(0.15), month * Fix32(5.2), Fix32(0.73)});
    level.SetCalendarStopped(true);
}

// Restarts the calendar when the lesson ends, even if the lesson was interrupted.
void SecondLand::Disabled() {
    if (!GetScene().IsClosing()) GetLevel().SetCalendarStopped(false);
    Lesson::Disabled();
}

void SecondLand::Start() {
    // Hides this button until the lesson explains it. When a level is continued, buttons that were already explained
    // stay visible.
    if (!HasHeardText("tut_hud_silo") && GetLevel().IsTimeHeld()) HideButton("buySilo");
    Lesson::Start();
}

Routine SecondLand::Teach() {
    if (dowser && dowser->Done) SpeakNear({dowser->Position, Fix32(-20)});  // the oil is below the dowser
    if (!HasHeardText("tut_panning")) {
        Routine looking = LookAround();
        co_await looking;
    }
    if (!HasHeardText("tut_level2start")) {
        Say("mayor", "tut_level2start");
        co_await Answer();
        Learn("tut_level2start");
    }
    SuspendLesson();
    Routine search = FindOil();
    co_await search;
    if (!HasHeardText("tut_companywagon_assignment")) {
        Routine meeting = MeetBuyer();
        co_await meeting;
    }
    if (!HasHeardText("tut_oilprice")) {
        Routine price = ExplainPrice();
        co_await price;
    }
    if (GetLevel().IsTimeHeld()) {
        Routine sale = WatchSale();
        co_await sale;
        Button("calendar").SetActive(true);
        PointAt(Button("calendar"), "Point");
        Say("mayor", "tut_timelimit");
        co_await Answer();
        GetLevel().SetCalendarStopped(false);
    }
    LevelHints::Of(GetScene()).SkipLeaseHint();
    Routine waiting = ShowFastForward();
    co_await waiting;
    SuspendLesson();
    if (!HasHeardText("tut_companywagon_sell")) {
        Routine storing = ExplainStores();
        co_await storing;
    }
}

// Returns a visible position that the speaker doesn't cover, whatever the zoom level.
GamePosition SecondLand::FindBareGround() const {
    const Rect view = CameraController::Of(GetScene()).GetCamera().GetView();
    const float side = IsSpeakerOnLeft() ? 1.f : -1.f;
    return GushmereHelper::Of(GetScene())
        .ToGamePosition(view.Centre() + Vec2{side * view.Width() * 0.25f, -view.Height() * 0.2f});
}

// Returns the position at the surface that the lesson asks the player to zoom in on: a dowser if possible, because bare
// earth looks the same everywhere. The speech doesn't cover this position.
GamePosition SecondLand::FindZoomTarget() const {
    const Fix32 away(IsSpeakerOnLeft() ? 60 : -60);
    const bool isVisible = dowser && dowser->Done && Fix32::Abs(dowser->Position) >= Fix32::Abs(away) &&
                           (dowser->Position > Fix32::Zero()) == IsSpeakerOnLeft();
    return {isVisible ? dowser->Position : FindBareGround().I, Fix32::Zero()};
}

Routine SecondLand::LookAround() {
    CameraController& camera = CameraController::Of(GetScene());
    double begun = 0, clickedAt = 0;  // when the current step began, and when the player last clicked
    int clicks = 0;                   // the number of clicks on bare ground in this step
    const auto countClick = [&](auto&, const PointerEvent& event) {
        if (camera.GetCamera().ToWorld(event.Position).Y >= 0) return;  // on the surface, the player may be building
        ++clicks;
        clickedAt = GetClock().RealTime;
    };
    const Base::Subscription listening = GuyManager::Of(GetScene()).ground->Clicked.Subscribe(countClick);
    // The game also continues after two clicks that were too slow for a double tap or made with a tool, because the
    // player has understood the idea.
    const auto isStuck = [&] {
        constexpr double Slow = 0.6;
        if (clicks >= 2 && GetClock().RealTime - clickedAt > Slow) return true;
        return !IsPlacingNow() && (GetClock().RealTime - begun > 25 || GetApp().Input.GetWheel().Y != 0);
    };
    const auto begin = [&] {
        begun = GetClock().RealTime;
        clicks = 0;
    };
    // How close to the target a gesture must be, in game units. ReachClose applies after zooming in.
    constexpr float Reach = 90, ReachClose = 50;
    Say("mayor", "tut_zoom_intro");
    co_await Answer();
    PlacementMode::Of(GetScene()).End();  // ends a placement, because the view can't be moved during one
    Ask({.Where = [this] { return LessonSpot(FindZoomTarget()); }, .Gesture = "DoubleTap", .Reach = Reach});
    Say("mayor", "tut_zoom_in", Talk::Waits);
    begin();
    co_await Until([&] { return camera.isZoomedIn || isStuck(); });
    PlacementMode::Of(GetScene()).End();
    if (!camera.isZoomedIn) camera.ZoomIn(ToWorld(FindZoomTarget()));
    co_await Until([&] { return !camera.isZooming; });
    Cheer();
    const auto bareGround = [this] { return LessonSpot(FindBareGround()); };
    Ask({.Where = bareGround, .Gesture = "SwipeDoubleAxis", .Reach = ReachClose});
    Say("mayor", "tut_panning", Talk::Waits);
    begin();
    co_await Until([&] { return camera.isPanning || !camera.isZoomedIn || isStuck(); });
    EndTask();
    co_await RealSeconds{1};
    Cheer();
    Learn("tut_panning");
    if (camera.isZoomedIn) {
        PointAtNothing();
        Say("mayor", "tut_zoom_outro");
        co_await Answer();
        Ask({.Where = bareGround, .Gesture = "DoubleTap", .Reach = ReachClose});
        Say("mayor", "tut_zoom_out", Talk::Waits);
        begin();
        co_await Until([&] { return !camera.isZoomedIn || isStuck(); });
        if (camera.isZoomedIn) camera.ZoomOut();
        Cheer();
    }
    EndStep();
    if (GetApp().Input.IsMouse()) co_return;
    Say("mayor", "tut_pinch_zoom");
    co_await Answer();
}

// Guides the player from the search for oil to the first wagon. The player has done these steps before and only gets
// help if nothing happens.
Routine SecondLand::FindOil() {
    constexpr double Patience = 12, WithTheLost = 1.5;
    const LevelData& land = GetLevel().Data();
    const auto getTool = [this] {  // returns the selected tool of the toolbar; null while a pipe is being dragged
        const Component* owner = PlacementMode::Of(GetScene()).GetOwner();
        return owner ? owner->GetNode().Get<BuyButton>() : nullptr;
    };
    double price = 0;  // of the suggested purchase
    const auto progress = [&] {
        const bool isPoor = (land.Money - land.LentMoney).Double() < price;
        return std::tuple(land.Dowsers.Count(), dowser && dowser->Done, land.Rigs.Count(), land.Pipes.Count(),
                          land.Wagons.Count(), getTool(), CameraController::Of(GetScene()).isZoomedIn, isPoor);
    };
    bool isLost = false;
    while (land.Wagons.Empty()) {
        price = 0;
        const auto before = progress();
        const double end = GetClock().RealTime + (isLost ? WithTheLost : Patience);
        PointAtNothing();
        suggestedPipe = {};
        co_await Until([&] { return progress() != before || GetClock().RealTime > end; });
        if (progress() != before || IsAnybodySpeaking()) continue;
        isLost = true;
        if (const std::optional<Move> move = FindMove()) {
            Suggest(*move);
            price = move->Price;
        }
        const auto suggested = progress();
        co_await Until([&] { return progress() != suggested; });
    }
    PointAtNothing();  // removes the finger that pointed at the things to buy
    suggestedPipe = {};
    co_await Turn();
}

std::optional<SecondLand::Move> SecondLand::FindMove() const {
    const LevelData& land = GetLevel().Data();
    const LevelConfig& rules = GetLevel().Config();
    const auto move = [this](const char* button, Fix32 near, Fix32 price) {
        const GamePosition wanted{near, Fix32(-20)};
        return Move{button, FindRoom(button, wanted).value_or(wanted), {}, price.Double()};
    };
    const auto isOnOil = [](const Pipe& pipe) { return !pipe.Destroyed && pipe.EndElbow().Well(); };
    if (std::ranges::any_of(land.Pipes, isOnOil))
        return move("buyWagon", land.Rigs[0].Position + Fix32(40), rules.WagonPrice);
    if (!land.Rigs.Empty()) return FindPipe();
    if (!dowser) return Move{"buyDowser", {-80, -20}, {}, rules.DowserPrice.Double()};
    if (!dowser->Done) return {};
    return move("buyRig", dowser->Position, rules.RigPrice);
}

// Returns the shortest pipe from an existing joint to oil.
std::optional<SecondLand::Move> SecondLand::FindPipe() const {
    Level& level = GetLevel();
    std::optional<Move> best;
    for (Elbow& joint : level.Data().Elbows) {
        if (joint.Destroyed || !joint.Done || joint.Company()) continue;
        for (const Well& well : level.Data().Wells) {
            const auto length = [&](GamePosition from) { return Distance(ToWorld(from), ToWorld(well.Position)); };
            if (well.Supply.Oil <= 0 ||
                (best && length(joint.Position) >= Distance(ToWorld(best->From), ToWorld(best->To))))
                continue;
            const PipePlan plan = PipePlan::Make(level, joint, well.Position);
            if (!plan.Refusal) best = Move{"", joint.Position, well.Position, static_cast<double>(plan.Price)};
        }
    }
    return best;
}

void SecondLand::Suggest(const Move& move) {
    ShowWholeLand();
    const bool isPipe = move.Button.empty(), isPlacing = !isPipe && IsPlacing(move.Button);
    const LessonSpot spot = isPipe || isPlacing ? LessonSpot(move.From) : LessonSpot(Button(move.Button));
    Ask({.Where = [spot] { return spot; },
         .Gesture = isPipe ? "TapDrag" : "Tap",
         .KeepsTool = isPlacing,
         .Tool = move.Button,
         .Price = [price = move.Price] { return price; }});
    if (!isPipe) return;
    Pointer().Mark(move.To, 15);
    // If the game lends money for this pipe, the player can only drill to the suggested well.
    if (move.Price > GetLevel().Data().Money.Double())
        suggestedPipe = LessonLocks::Of(GetScene()).Hold({.RequiredWell = WellAt(GetLevel().Data(), move.To)});
}

Node& SecondLand::FindInBuyer(std::string_view id) const {
    return *GetScene().GetRoot().GetAllBelow<UICompanyScript>().front()->GetNode().Find(id);
}

Routine SecondLand::MeetBuyer() {
    const LevelData& land = GetLevel().Data();
    const Company& buyer = land.Companies[0];
    ShowWholeLand();
    // The number of wagons that can pay for themselves within the lease.
    constexpr int Enough = 4;
    const Fix32 beside = land.Rigs.Empty() ? Fix32(0) : land.Rigs[0].Position + Fix32(40);
    const auto place = FindRoom("buyWagon", {beside, Fix32(-20)}).value_or(GamePosition(beside, Fix32(-20)));
    Routine wagons = Place({.Who = "mayor",
                            .Button = "buyWagon",
                            .TakeWords = "tut_more_wagons",
                            .PlaceWords = "tut_more_wagons_place",
                            .Place = place,
                            .IsDone = [&] { return land.Wagons.Count() >= Enough; },
                            .Room = 70,
                            .Values = {"count", std::to_string(Enough)}});
    co_await wagons;
    PlacementMode::Of(GetScene()).End();
    idleWagons = {};
    PointAt(FindInBuyer("wagonUp"));
    Say("buyer_left", "tut_companywagon_assignment", Talk::Waits);
    co_await Until([&] { return WagonsOperating(GetLevel().Data(), buyer) >= land.Wagons.Count(); });
    Cheer();
    Learn("tut_companywagon_assignment");
    SuspendLesson();
}

// Waits while the player watches the wagons earn money.
Routine SecondLand::WatchSale() {
    constexpr double Patience = 40;
    co_await Until([this] { return IsMyTurn(hasSold ? Pause : Patience); });
}

// Explains the price after the first sale, when the player has seen money come in.
Routine SecondLand::ExplainPrice() {
    Routine sale = WatchSale();
    co_await sale;
    ShowWholeLand();
    PointAt(FindInBuyer("board"), "Point");
    Say("buyer_left", "tut_oilprice");
    co_await Answer();
    Learn("tut_oilprice");
    SuspendLesson();
}

// Explains how to store oil while the price is low, unless there wouldn't be enough time to sell it later. Waits until
// the player has oil and has played for a while without explanations.
Routine SecondLand::ExplainStores() {
    if (!HasHeardText("tut_hud_silo")) {
        const Company& buyer = GetLevel().Data().Companies[0];
        // Calm: seconds without any speech before the lesson begins. Slump: how many days a low price may last.
        constexpr double Calm = 10, Slump = 30;
        const Fix32 low(0.55);
        co_await Until([&] { return buyer.OilPrice() <= low; });
        co_await Until([&] { return buyer.OilPrice() > low || (HasLiftedOil() && IsMyTurn(Calm)); });
        Button("buySilo").SetActive(true);
        if (buyer.OilPrice() > low || IsTimeToSell(GetLevel(), Slump * GetLevel().DayDuration().Double())) co_return;
        Learn("tut_hud_silo");
    }
    Routine storing = StoreOil();
    co_await storing;
    SuspendLesson();
    Routine selling = SellStore();
    co_await selling;
}

Routine SecondLand::StoreOil() {
    const LevelData& land = GetLevel().Data();
    ShowWholeLand();
    Button("buySilo").SetActive(true);
    if (const auto place = FindRoom("buySilo", {-50, -20}, Fix32(30))) {
        Routine silo =
            Place({"mayor", "buySilo", "tut_hud_silo", "tut_silo", *place, [&] { return !land.Silos.Empty(); }});
        co_await silo;
    } else {
        Say("mayor", "tut_silo_fail");
        co_await Answer();
    }
    if (HasHeardText("tut_companywagon_unassign")) co_return;
    if (WagonsOperating(land, land.Companies[0]) > 0) {  // no advice if the player has already recalled the wagons
        PointAt(FindInBuyer("wagonDown"));
        Say("mayor", "tut_companywagon_unassign", Talk::Waits);
        co_await Until([&] { return WagonsOperating(land, land.Companies[0]) == 0; });
        Cheer();
    }
    Learn("tut_companywagon_unassign");
}

// Waits until the oil price is high again, or until there is only just enough time left to sell everything. Then
// reminds the player to sell.
Routine SecondLand::SellStore() {
    const Company& buyer = GetLevel().Data().Companies[0];
    co_await Until([&] { return buyer.OilPrice() >= Fix32(0.85) || IsTimeToSell(GetLevel()); });
    co_await Turn();
    const int before = WagonsOperating(GetLevel().Data(), buyer);
    if (before == GetLevel().Data().Wagons.Count()) co_return;
    ShowWholeLand();
    PointAt(FindInBuyer("wagonUp"));
    Say("mayor", "tut_companywagon_sell", Talk::Waits);
    co_await Until([&] { return WagonsOperating(GetLevel().Data(), buyer) >= GetLevel().Data().Wagons.Count(); });
    Cheer();
    Learn("tut_companywagon_sell");
}

}  // namespace Gushmere::Client
