#include <algorithm>
#include <random>
#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/UICompanyScript.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/ground/OpeningSign.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/hints/LevelHints.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "client/level/views/RigScript.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/ScreenArea.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/Test.hpp"
#include "tests/client/LevelGame.hpp"
#include "tests/core/level/PipeField.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Beginner : LevelGame {
    explicit Beginner(int money = 5000, bool knowsFirstSteps = true) {
        for (const char* step : {"Rig", "Pipe", "Wagon", "Buyer", "Gas"})
            App.Preferences.SetInt(std::string("Hints.First.") + step, knowsFirstSteps);
        Scenes.HandOver.LevelGenInput = SomeLand(money);
        // Skips the hint about the length of a year, which this player already knows.
        App.Preferences.SetInt("Hints.LastMonth", GetUsualRules(false).LastMonth);
        OpenLevel();
    }
    HintBalloon& Balloon() { return HintBalloon::Of(*Scene); }
    std::string Said() { return Balloon().IsShown() ? Balloon().words->Text : ""; }
    void Click(GamePosition at) {
        Hand.Press(Hand.ToPixels(ToWorld(at)));
        Hand.Step(2);
        Hand.Release(Hand.ToPixels(ToWorld(at)));
        Hand.Step(2);
    }
    void Resize(int width, int height) {
        App.Screen.Width = width;
        App.Screen.Height = height;
        App.Screen.SafeArea = {{0, 0}, {static_cast<float>(width), static_cast<float>(height)}};
        Hand.Step(2);
    }
    void SetOilPrice(double price) {  // the usual price is 1
        for (Company& buyer : Data().Companies) {
            buyer.OilEquilibrium = Fix32(1);
            buyer.OilAmplitudes = {Fix32(price - 1)};
            buyer.OilPeriods = {Fix32(1000000)};
            buyer.OilPhases = {Fix32(0.25)};
        }
    }
    std::vector<Well*> FindOil() {
        std::vector<Well*> found;
        for (Well& well : Data().Wells) {
            if (well.Supply.Oil > 0) found.push_back(&well);
        }
        std::ranges::sort(found, {}, [](const Well* well) { return well->Position.J; });
        return found;
    }
    void Drill(Elbow& from, GamePosition to) {
        Pipe* pipe = TheLevel().BuyPipe(from, to);
        REQUIRE(pipe);
        for (int i = 0; i < 20000 && !pipe->Done; ++i) TheLevel().DoTick();
        REQUIRE(pipe->Done);
    }
};

}  // namespace

TEST_CASE("A click on a joint shows how to drag, until the player does it") {
    Beginner game;
    const Elbow& foot = game.TheLevel().BuyRig(Fix32(0))->Elbow();
    game.Hand.Step(2);
    game.Click(foot.Position);
    CHECK(game.Said() == "Drag a pipe from here.");
    CHECK(game.Balloon().finger->GetNode().IsActive());
    game.Click({100, 100});
    CHECK(game.Said().empty());
}

TEST_CASE("A click on fast-forward explains that the button must be held") {
    Beginner game;
    const auto hold = [&](float seconds) {
        game.Hand.Press(*game.App.Pointers.FindVisibleCentre(*game.Scene->Find("hud/fastForward")));
        game.Hand.Wait(seconds);
        game.Hand.Release(*game.App.Pointers.FindVisibleCentre(*game.Scene->Find("hud/fastForward")));
        game.Hand.Step(2);
    };
    hold(0.1f);
    CHECK(game.Said() == "Hold the double arrow down, and time flies.");
    for (const auto* buyer : game.Scene->GetRoot().GetAllBelow<UICompanyScript>())
        CHECK_FALSE(
            Engine::GetScreenArea(*game.Balloon().balloon).Overlaps(Engine::GetScreenArea(buyer->wagonUp->GetNode())));
    game.Hand.Wait(8);
    CHECK(game.Said().empty());
    hold(1);
    hold(0.5f);
    CHECK(game.Said().empty());  // the player has understood the button
    hold(0.1f);
    CHECK(game.Said() == "Hold the double arrow down, and time flies.");
}

TEST_CASE("A player who solves one problem of a well by causing another is told about that, too") {
    Beginner game(50000);
    const Well& well = *game.FindOil()[0];
    game.Data().Ground.UncoverSquare(well.Position, Fix32(100), Fix32(100), Fix32(1000));
    Elbow& foot = game.TheLevel().BuyRig(well.Position.I)->Elbow();
    const GamePosition beside{well.Position.I + well.Radius + 10, well.Position.J};
    game.Drill(foot, beside);
    game.Hand.Step(2);
    REQUIRE(game.Said().starts_with("This pipe ends outside"));
    const Engine::Vec2 middle = game.ToWorld(well.Position);
    const auto seen = game.Hand.ToPixels(middle);
    CHECK_FALSE(Engine::GetScreenArea(*game.Balloon().balloon).Contains({seen.X, seen.Y}));
    game.Drill(*ElbowAt(game.Data(), game.TheLevel().Config(), beside),
               {well.Position.I - well.Radius - 10, well.Position.J});
    game.Hand.Wait(12);
    CHECK(game.Said().starts_with("Pipes drink only at their ends!"));
}

TEST_CASE("A hint at the end of a pipe that missed its well shows where to continue") {
    for (const bool isAbove : {true, false}) {
        CAPTURE(isAbove);
        Beginner game(50000);
        const Well& well = *game.FindOil()[0];
        const Fix32 away = well.Radius + 5;
        const GamePosition end =
            well.Position - (isAbove ? GamePosition(Fix32(0), away) : GamePosition(away, Fix32(0)));
        game.Drill(game.TheLevel().BuyRig(end.I)->Elbow(), end);
        game.Hand.Step(2);
        REQUIRE(game.Said().starts_with("This pipe ends outside"));
        const Engine::Rect words = Engine::GetScreenArea(*game.Balloon().balloon);
        const auto joint = game.Hand.ToPixels(game.ToWorld(end)), oil = game.Hand.ToPixels(game.ToWorld(well.Position));
        const Engine::Vec2 nearest{std::clamp(joint.X, words.Min.X, words.Max.X),
                                   std::clamp(joint.Y, words.Min.Y, words.Max.Y)};
        CHECK(Engine::Distance(nearest, {joint.X, joint.Y}) < 0.1f * static_cast<float>(game.App.Screen.Height));
        CHECK_FALSE(words.Contains({oil.X, oil.Y}));
    }
}

TEST_CASE("If another text is open, the hint about a missed well follows afterwards") {
    struct Case {
        float Longest, Read;  // how long the hint is shown and how long reading takes, both in seconds
    };
    for (const Case& one : {Case{0, 3.5f}, Case{15, 7}}) {
        CAPTURE(one.Longest);
        Beginner game(50000);
        const Well& well = *game.FindOil()[0];
        Elbow& foot = game.TheLevel().BuyRig(well.Position.I)->Elbow();
        game.Hand.Wait(1);
        game.Balloon().ShowHintBelow("hint_fast_forward", *game.Scene->Find("hud/fastForward"));
        game.Balloon().EndWhen([] { return false; }, one.Longest);
        game.Drill(foot, {well.Position.I, well.Position.J + well.Radius * 2});
        game.Hand.Wait(one.Read - 0.5f);
        CHECK(game.Said().starts_with("Hold"));
        game.Hand.Wait(0.8f);
        CHECK(game.Said().starts_with("Pipes drink only at their ends!"));
    }
}

TEST_CASE("If another text replaces the hint about a missed well too early, the hint is shown again") {
    Beginner game(50000);
    const Well& well = *game.FindOil()[0];
    game.Drill(game.TheLevel().BuyRig(well.Position.I)->Elbow(), {well.Position.I, well.Position.J + well.Radius * 2});
    game.Hand.Wait(1);
    REQUIRE(game.Said().starts_with("Pipes drink only at their ends!"));
    game.Hand.Click("buyWagon");
    game.Click({well.Position.I + 60, Fix32(-10)});
    REQUIRE(game.Said().starts_with("You’re holding the next wagon already."));
    game.Hand.Wait(8);
    CHECK(game.Said().starts_with("Pipes drink only at their ends!"));
    game.Hand.Wait(8);
    CHECK(game.Said().empty());
}

TEST_CASE("A pipe that ends beside its well is only to be continued where no rock is in the way") {
    for (const bool hasRock : {false, true}) {
        CAPTURE(hasRock);
        PipeField field;
        field.Well(0, 100, 20, Container::OilSupply(Fix64(100)));
        field.Data.Ground.UncoverRange({Fix32(0), Fix32(100)}, Fix32(200), Fix32(10));
        field.Pipe(field.Rig(0).Elbow(), field.Elbow(0, 70));
        if (hasRock) field.Rock(-30, 72, 30, 76);
        CHECK(FindIdleWell(*field.Level, {}).has_value() != hasRock);
    }
}

TEST_CASE("A pipe that has crossed a well is explained, even if rock stopped it, until another pipe is on its way") {
    for (const int rock : {1000, 135}) {
        CAPTURE(rock);
        PipeField field;
        field.Data.Money = Fix64(100000);
        field.Data.Ground.UncoverRange({Fix32(0), Fix32(100)}, Fix32(200), Fix32(10));
        field.Well(0, 100, 20, Container::OilSupply(Fix64(100)));
        field.Rock(-200, rock, 200, rock + 30);
        Elbow& foot = field.Rig(0).Elbow();
        REQUIRE(field.Level->BuyPipe(foot, {Fix32(0), Fix32(150)}));
        field.Ticks(3000);
        const auto idle = FindIdleWell(*field.Level, {});
        REQUIRE(idle);
        CHECK(std::string(idle->Words) == "hint_well_passed");
        REQUIRE(field.Level->BuyPipe(foot, {Fix32(10), Fix32(100)}));
        CHECK_FALSE(FindIdleWell(*field.Level, {}));
    }
}

TEST_CASE("A well explains why it doesn't flow: the pipe only crosses it, or another well has priority") {
    Beginner game(50000);
    game.App.Preferences.SetInt("Hints.Wells", 100);  // the player has often seen these hints on earlier lands
    const std::vector<Well*> wells = game.FindOil();
    REQUIRE(wells.size() >= 2);
    const Well &upper = *wells[0], &lower = *wells[1];
    Elbow& foot = game.TheLevel().BuyRig(upper.Position.I)->Elbow();
    const auto why = [&]() -> std::string {
        const auto idle = FindIdleWell(game.TheLevel(), {});
        return idle ? idle->Words : "";
    };
    SUBCASE("A pipe passes through the well") {
        game.Drill(foot, {upper.Position.I, upper.Position.J + upper.Radius * 2});
        CHECK(why() == "hint_well_passed");
        game.Hand.Step(2);
        CHECK(game.Said().starts_with("Pipes drink only at their ends!"));
        game.Hand.Wait(10);
        CHECK(game.Said().empty());  // the player has already seen this hint
    }
    SUBCASE("Two joints in one well") {
        game.Drill(foot, upper.Position);
        game.Drill(*ElbowAt(game.TheLevel().Data(), game.TheLevel().Config(), upper.Position),
                   {upper.Position.I, upper.Position.J + upper.Radius / 2});
        for (int i = 0; i < 100; ++i) game.TheLevel().DoTick();
        CHECK(why().empty());
    }
    SUBCASE("The pipe continues from one well to the next") {
        game.Drill(foot, upper.Position);
        CHECK(why().empty());
        game.Drill(*ElbowAt(game.TheLevel().Data(), game.TheLevel().Config(), upper.Position), lower.Position);
        for (int i = 0; i < 100; ++i) game.TheLevel().DoTick();
        CHECK(why() == "hint_well_waits");
        game.Data()
            .Wells[ElbowAt(game.TheLevel().Data(), game.TheLevel().Config(), upper.Position)->WellIndex]
            .Supply.Oil = {};
        for (int i = 0; i < 100; ++i) game.TheLevel().DoTick();
        CHECK(why() != "hint_well_waits");
    }
}

TEST_CASE("A planned pipe shows whether it reaches a well, and a missed well is reported immediately") {
    Beginner game(50000);
    Level& level = game.TheLevel();
    Well& well = *game.FindOil()[0];
    game.Data().Ground.UncoverSquare(well.Position, Fix32(100), Fix32(100), Fix32(1000));
    Elbow& foot = level.BuyRig(well.Position.I)->Elbow();
    const GamePosition middle = well.Position;
    const Fix32 rim = well.Radius;
    struct Case {
        GamePosition End;
        std::string Remark;
    };
    for (const Case& one : {Case{middle, ""}, Case{middle + GamePosition(Fix32(0), rim + 5), "pipe_through_oil"},
                            Case{middle + GamePosition(rim + 10, Fix32(0)), "pipe_beside_oil"},
                            Case{middle + GamePosition(rim + 40, Fix32(0)), ""}}) {
        CAPTURE(one.End);
        const PipePlan plan = PipePlan::Make(level, foot, one.End);
        CHECK(plan.Reached == (one.End == middle ? &well : nullptr));
        CHECK(plan.Missed == (one.Remark.empty() ? nullptr : &well));
        CHECK(std::string(plan.Remark ? plan.Remark : "") == one.Remark);
    }
    game.Drill(foot, middle + GamePosition(rim + 10, Fix32(0)));
    game.Hand.Step(2);
    CHECK(game.Said().starts_with("This pipe ends outside"));
}

TEST_CASE("A planned pipe warns that a buyer's joint doesn't accept oil, or that a closed buyer doesn't accept gas") {
    Beginner game(50000);
    Level& level = game.TheLevel();
    Well& well = *game.FindOil()[0];
    Company& buyer = game.Data().Companies[0];
    game.Drill(level.BuyRig(well.Position.I)->Elbow(), well.Position);
    Elbow& joint = *ElbowAt(game.Data(), level.Config(), well.Position);
    const auto plan = [&] { return PipePlan::Make(level, joint, game.Data().Elbows[buyer.elbowIndex].Position); };
    REQUIRE(plan().Remark == std::string("pipe_to_company"));
    CHECK(plan().IsUseless);
    well.Supply.Gas = Fix64(100);
    CHECK_FALSE(plan().IsUseless);
    game.Data().Companies[1].DealTaken = true;
    CHECK(plan().Remark == std::string("pipe_to_boarded_up"));
    CHECK(plan().IsUseless);
}

TEST_CASE("Hints about a well cover neither it nor the one below") {
    Beginner game;
    auto& wells = game.Data().Wells;
    Well &upper = wells[0], &lower = wells[1];
    upper.Position = {0, 50};
    lower.Position = {0, 110};
    upper.Radius = lower.Radius = Fix32(20);
    game.Data().Ground.UncoverSquare({0, 80}, Fix32(100), Fix32(160), Fix32(1000));
    HintBalloon& balloon = game.Balloon();
    balloon.SayAt("hint_well_passed", game.ToWorld(upper.Position), 2);
    CHECK(std::abs(balloon.balloon->GetPosition().X) > balloon.balloon->GetSize().X / 2);
}

TEST_CASE("Hints cover neither their pipe nor the labels beside the buttons") {
    Beginner game(50000);
    game.Resize(800, 600);
    HintBalloon& balloon = game.Balloon();
    const auto covers = [&](const Engine::Rect& area) {
        return Engine::GetScreenArea(*balloon.balloon).Overlaps(area);
    };
    Elbow& foot = game.TheLevel().BuyRig(Fix32(0))->Elbow();
    for (const GamePosition end : {GamePosition{0, 150}, GamePosition{-120, 130}, GamePosition{120, 130}}) {
        CAPTURE(end);
        Pipe& pipe = *game.TheLevel().BuyPipe(foot, end);
        const Engine::Vec2 from = game.ToWorld(foot.Position), to = game.ToWorld(pipe.EndElbow().Position);
        balloon.SayAt("hint_widen_pipe", (from + to) / 2, 1.5f);
        for (float part = 0; part <= 1; part += 0.05f) {
            const Engine::PixelPoint on = game.Hand.ToPixels(from + (to - from) * part);
            CHECK_FALSE(covers(Engine::Rect::Around({on.X, on.Y}, {2, 2})));
        }
    }
    Engine::Node& gauge = *game.Scene->Find("hud/water");
    gauge.SetActive(true);
    gauge.Find("tooltipText")->SetActive(true);
    gauge.SetPosition(gauge.GetPosition() + Engine::Vec2{0, 200});  // makes room for a hint on all sides of the gauge
    game.Hand.Step(2);
    const Engine::Rect words = Engine::GetScreenArea(*gauge.Find("tooltipText"));
    balloon.SayAt("hint_well_waits", game.Scene->GetMainCamera()->ToWorld({words.Centre().X, words.Min.Y - 10}), 0.2f);
    CHECK_FALSE(covers(words));
}

TEST_CASE("Hints near a corner of the window leave its labels readable") {
    Beginner game;
    Engine::Node& gauge = *game.Scene->Find("hud/water");
    gauge.SetActive(true);
    gauge.Find("tooltipText")->SetActive(true);
    for (const auto& [width, height] : {std::pair(800, 600), std::pair(1280, 720), std::pair(960, 540)}) {
        game.Resize(width, height);
        const Engine::Rect text = Engine::GetScreenArea(*gauge.Find("tooltipText"));
        for (int right = 0; right < width / 2; right += 40) {
            for (int up = 20; up < height / 3; up += 30) {
                const Engine::PixelPoint pixel{static_cast<float>(width - right), static_cast<float>(up)};
                const Engine::Vec2 at = game.Scene->GetMainCamera()->ToWorld(pixel);
                for (const char* words :
                     {"hint_drag_pipe", "hint_well_waits", "hint_place_too_far", "hint_well_passed"}) {
                    const bool isDrag = std::string_view(words) == "hint_drag_pipe";
                    isDrag ? game.Balloon().ShowDrag(at, words) : game.Balloon().SayAt(words, at, 1.5f);
                    CAPTURE(width);
                    CAPTURE(right);
                    CAPTURE(up);
                    CAPTURE(words);
                    CHECK_FALSE(Engine::GetScreenArea(*game.Balloon().balloon).Overlaps(text));
                }
            }
        }
    }
}

TEST_CASE("While a pipe is dragged, a buyer's joint shows what it accepts, and hidden ground where oil comes from") {
    Beginner game;
    const Elbow* inlet = nullptr;
    for (const Elbow& elbow : game.Data().Elbows) {
        if (elbow.Company()) inlet = &elbow;
    }
    REQUIRE(inlet);
    Elbow& foot = game.TheLevel().BuyRig(Fix32(0))->Elbow();
    Elbow& joint = game.TheLevel().BuyPipe(foot, {0, 60})->EndElbow();
    PipePlanner& planner = PipePlanner::Of(*game.Scene);
    planner.Show(PipePlan::Make(game.TheLevel(), joint, inlet->Position), joint);
    CHECK(planner.note->GetNode().IsActive());
    planner.Show(PipePlan::Make(game.TheLevel(), joint, {0, 120}), joint);
    CHECK(planner.note->Text == Localization::GetString("pipe_into_the_dark"));
    joint.WellIndex = 0;  // the joint is now in a well, and new pipes must wait until this well is empty
    planner.Show(PipePlan::Make(game.TheLevel(), joint, {0, 120}), joint);
    // The planner's note must now give the reason why the new pipe has to wait.
    CHECK(planner.note->Text == Localization::GetString("pipe_waits"));
}

TEST_CASE("If wagons can't unload their oil, a hint explains how to send them to a buyer") {
    Beginner game;
    game.TheLevel().BuyWagon(Fix32(0));
    game.Hand.Wait(5);
    CHECK(game.Said().empty());  // no hint, because there is nothing to sell yet
    game.Data().Wagons[0].Supply.Oil = Fix64(20);
    SUBCASE("The hint is shown once") {
        game.Hand.Wait(5);
        CHECK(game.Said().starts_with("A loaded wagon has no buyer yet."));
        game.Hand.Wait(20);
    }
    SUBCASE("A second wagon is bought while the first one sells") {
        game.Hand.Wait(5);
        game.Balloon().Hide();
        game.TheLevel().SetWagonCompanyTask(game.Data().Companies[0], Level::WagonCompanyAction::More);
        game.TheLevel().BuyWagon(Fix32(100));
        Wagon& newest = game.Data().Wagons[1];
        newest.Supply.Oil = Fix64(1);
        game.Hand.Wait(5);
        CHECK(game.Said().empty());  // no hint, because the new wagon isn't full yet
        newest.Supply.Oil = Fix64(WagonOilStorage(game.Data(), game.TheLevel().Config()));
        game.Hand.Wait(5);
        CHECK(game.Said().starts_with("A loaded wagon has no buyer yet."));
        game.Hand.Wait(20);
    }
    SUBCASE("The wagon is sent while the hint is visible") {
        game.Hand.Wait(5);
        REQUIRE_FALSE(game.Said().empty());
        game.TheLevel().SetWagonCompanyTask(game.Data().Companies[0], Level::WagonCompanyAction::More);
        game.Hand.Step(2);
    }
    SUBCASE("The next wagon is already selected") {
        game.Hand.Wait(5);
        REQUIRE_FALSE(game.Said().empty());
        game.Hand.Click("buyWagon");
        const Company& buyer = *FindBestOilBuyer(game.TheLevel());
        for (const auto* one : game.Scene->GetRoot().GetAllBelow<UICompanyScript>()) {
            if (&one->Shown() == &buyer) game.Hand.Click(one->wagonUp->GetNode().GetWorldPosition());
        }
        CHECK(WagonsOperating(game.Data(), buyer) == 1);
        CHECK(game.Data().Wagons.Count() == 1);
        game.Hand.Step(2);
    }
    SUBCASE("The wagon is already on its way") {
        game.TheLevel().SetWagonCompanyTask(game.Data().Companies[0], Level::WagonCompanyAction::More);
        game.Hand.Wait(5);
    }
    CHECK(game.Said().empty());
}

TEST_CASE("Without lessons, each of the first steps is explained once") {
    Beginner game(50000, false);
    Level& level = game.TheLevel();
    const auto hears = [&](const std::string& words) {
        CAPTURE(words);
        for (int i = 0; i < 20 && !game.Said().starts_with(words); ++i) game.Hand.Wait(0.5f);
        CHECK_MESSAGE(game.Said().starts_with(words), game.Said());
        game.Balloon().Hide();
    };
    Well& well = *game.FindOil()[0];
    hears("There’s oil down there!");
    game.Hand.Click("buySilo");
    // Silos aren't explained yet, because there is no oil to store.
    CHECK(game.Said().starts_with("There’s oil down there!"));
    game.Hand.Click("buyRig");
    CHECK(game.Said().starts_with("Put it here"));
    game.Hand.Type(Engine::Key::Escape);
    Rig& rig = *level.BuyRig(well.Position.I);
    hears("Drag a pipe");
    game.Drill(rig.Elbow(), well.Position);
    rig.Supply.Oil = Fix64(20);
    hears("Oil is up!");
    level.BuyWagon(Fix32(0));
    REQUIRE(level.BuySilo(rig.Position + Fix32(rig.Position > 0 ? -90 : 90)));
    level.SetWagonCompanyTask(game.Data().Companies[0], Level::WagonCompanyAction::More);
    game.SetOilPrice(1.5);
    game.Hand.Wait(6);
    CHECK(game.Said().empty());  // no hint yet, because selling is right at this price
    SUBCASE("After some weeks the hint is shown at any price") {
        for (int day = 0; day < 25; ++day) {
            const Fix32 next = level.CurrentTime() + level.DayDuration();
            while (level.CurrentTime() < next) level.DoTick();
        }
        hears("Wagons without a buyer fill a silo");
        return;
    }
    game.SetOilPrice(0.5);
    hears("Wagons without a buyer fill a silo");
    well.Supply.Oil = {};
    well.Supply.Gas = Fix64(5000);
    hears("You’ve struck gas!");
    game.Hand.Wait(6);
    CHECK_FALSE(game.Said().starts_with("Wagons without"));
}

TEST_CASE("Beginners are only led to oil that pipes can already reach") {
    Beginner game(50000, false);
    Well& found = *game.Data().Dowsers[0].TargetWell();
    const Fix32 depth = found.Position.J;
    const auto hears = [&](const char* words) {
        for (int i = 0; i < 20 && !game.Said().starts_with(words); ++i) game.Hand.Wait(0.5f);
        return game.Said().starts_with(words);
    };
    found.Position.J = game.Data().CurrentGroundHeight + 20;
    CHECK(hears("That oil lies too deep for now."));
    game.Hand.Click("buyRig");
    CHECK_FALSE(game.Said().starts_with("Put it here"));
    game.Hand.Type(Engine::Key::Escape);
    game.TheLevel().BuyRig(game.Data().Dowsers[0].Position);
    CHECK_FALSE(hears("Drag a pipe"));
    found.Position.J = depth;
    CHECK(hears("Drag a pipe"));
}

TEST_CASE("A player whose wells are all empty is advised to search for more oil, if there is time") {
    for (const int last : {2, 12}) {
        CAPTURE(last);
        Beginner game(50000);
        game.Data().LastMonth = last;
        Well& well = *game.Data().Dowsers[0].TargetWell();
        Rig& rig = *game.TheLevel().BuyRig(well.Position.I);
        game.Drill(rig.Elbow(), well.Position);
        const auto isAdvised = [&] {
            game.Balloon().Hide();
            for (int i = 0; i < 20 && !game.Said().starts_with("Your wells are empty."); ++i) game.Hand.Wait(0.5f);
            return game.Said().starts_with("Your wells are empty.");
        };
        CHECK_FALSE(isAdvised());
        for (Well& other : game.Data().Wells) other.Supply.Oil = {};
        rig.Supply.Oil = {};
        for (Elbow& joint : game.Data().Elbows) joint.Supply.Oil = {};
        CHECK(isAdvised() == (last == 12));
    }
}

TEST_CASE("Hints below a button stay there, whatever is bought below them") {
    Beginner game(50000, false);
    game.Balloon().ShowHintBelow("hint_first_rig", *game.Scene->Find("hud/buying/buyRig"));
    const Engine::Rect before = Engine::GetScreenArea(*game.Balloon().balloon);
    const Engine::Vec2 there = game.Scene->GetMainCamera()->ToWorld({before.Centre().X, before.Centre().Y});
    for (const float beside : {-12.f, -6.f, 0.f, 6.f, 12.f})
        ParticleManager::Of(*game.Scene).EmitRefund(-50, there + Engine::Vec2{beside, -2});
    game.Hand.Wait(0.2f);
    CHECK(Engine::GetScreenArea(*game.Balloon().balloon) == before);
}

TEST_CASE("The arrow of a hint below a button points at this button in windows of any shape") {
    for (const auto& [width, height] : {std::pair{1280, 720}, {1440, 1080}, {2560, 1080}}) {
        Beginner game(50000, false);
        game.Resize(width, height);
        for (const char* name : {"buyRig", "fastForward"}) {
            CAPTURE(width);
            CAPTURE(name);
            Engine::Node& button = game.Hand.Find(name);
            game.Balloon().ShowHintBelow("hint_first_rig", button);
            game.Hand.Wait(0.2f);
            const Engine::Rect area = Engine::GetScreenArea(button);
            const Engine::Rect above{{area.Min.X, 0}, {area.Max.X, static_cast<float>(height)}};
            const auto points = [&](const char* arrow) {
                const Engine::Node& node = *game.Balloon().balloon->Find(arrow);
                return node.IsActive() && above.Contains(Engine::GetScreenArea(node).Centre());
            };
            CHECK((points("arrowUp") || points("arrowAside")));
        }
    }
}

TEST_CASE("A hint about the whole level leaves the clock of a full rig in sight") {
    Beginner game(50000);
    game.Resize(1280, 720);
    game.Data().ShowsWholeGround = true;  // moves the surface up to the toolbar
    game.Hand.Step(5);
    const auto showsClock = [&] {
        game.Balloon().ShowPermanentHint("hint_first_rig");
        const Engine::PixelPoint clock = game.Hand.ToPixels({-3.3f, 9.8f});
        return !Engine::GetScreenArea(*game.Balloon().balloon).Contains({clock.X, clock.Y});
    };
    Rig& rig = *game.TheLevel().BuyRig(Fix32(0));
    CHECK_FALSE(showsClock());  // without a full rig there's no clock, so the text may cover its place
    rig.OverflowTimer = Fix32(1);
    CHECK(showsClock());
}

TEST_CASE("The first steps aren't explained again on another device") {
    Beginner game(50000, false);
    game.Hand.Wait(6);
    REQUIRE(game.Said().starts_with("There’s oil down there!"));
    SavefileHelper::Instance()->Progress().HasCompletedClassicTutorial = true;
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    game.Hand.Wait(6);
    CHECK(game.Said().empty());
}

TEST_CASE("With full silos a hint suggests selling when the price is good or a rig spills") {
    for (const bool isRigFull : {false, true}) {
        CAPTURE(isRigFull);
        Beginner game(50000);
        Level& level = game.TheLevel();
        game.SetOilPrice(0.5);
        Rig& rig = *level.BuyRig(Fix32(0));
        Silo& silo = *level.BuySilo(Fix32(-100));
        level.BuyWagon(Fix32(50));
        silo.Supply.Oil = Fix64(silo.OilStorage());
        game.Data().Wagons[0].Supply.Oil = Fix64(5);
        game.Hand.Wait(6);
        CHECK(game.Said().empty());
        isRigFull ? void(rig.Supply.Oil = Fix64(level.Config().RigOilCapacity)) : game.SetOilPrice(1.5);
        for (int i = 0; i < 20 && game.Said().empty(); ++i) game.Hand.Wait(0.5f);
        CHECK(game.Said().starts_with("Your silos are full"));
        level.SetWagonCompanyTask(game.Data().Companies[0], Level::WagonCompanyAction::More);
        game.Hand.Wait(2);
        CHECK_FALSE(game.Said().starts_with("Your silos are full"));
    }
}

TEST_CASE("A player who stores oil is told in time how many days the wagons need") {
    Beginner game(50000);
    Level& level = game.TheLevel();
    Silo& silo = *level.BuySilo(Fix32(100));
    for (int i = 0; i < 3; ++i) level.BuyWagon(Fix32(i * 50));
    silo.Supply.Oil = Fix64(silo.OilStorage());
    game.Hand.Wait(6);
    CHECK(game.Said().empty());  // no hint while there is enough time to sell everything
    const double needed = EstimateSecondsToSell(level);
    while (level.MonthEndTime(12) - level.CurrentTime() > Fix32(needed * 1.1)) level.DoTick();
    game.Hand.Wait(6);
    CHECK(game.Said().starts_with("Your wagons need about"));
    const Fix32 begun = level.CurrentTime();
    Company& buyer = game.Data().Companies[FindBestOilBuyer(level) == &game.Data().Companies[0] ? 0 : 1];
    for (int i = 0; i < 3; ++i) level.SetWagonCompanyTask(buyer, Level::WagonCompanyAction::More);
    game.Hand.Step(2);
    CHECK_FALSE(game.Said().starts_with("Your wagons need about"));
    const auto isLeft = [&] {
        return silo.Supply.Oil > 0 ||
               std::ranges::any_of(game.Data().Wagons, [](const Wagon& one) { return one.Supply.Oil > 0; });
    };
    while (isLeft() && !game.Data().Done) level.DoTick();
    CHECK((level.CurrentTime() - begun).Double() == doctest::Approx(needed).epsilon(0.1));
}

TEST_CASE("A spilling rig beside full wagons explains that these have no buyer") {
    Beginner game(50000);
    Level& level = game.TheLevel();
    Rig& rig = *level.BuyRig(Fix32(0));
    Silo& silo = *level.BuySilo(Fix32(-100));
    for (int i = 0; i < 3; ++i) level.BuyWagon(Fix32(50 + i * 50));
    level.SetWagonCompanyTask(game.Data().Companies[0], Level::WagonCompanyAction::More);
    for (Wagon& wagon : game.Data().Wagons) wagon.Supply.Oil = Fix64(WagonOilStorage(game.Data(), level.Config()));
    silo.Supply.Oil = Fix64(silo.OilStorage());
    rig.Supply.Oil = Fix64(level.Config().RigOilCapacity);
    ParticleManager::Of(*game.Scene).Explain("Nothing found", {0, -20});  // a floating text doesn't delay the warning
    game.Hand.Wait(0.5f);
    CHECK(game.Said().starts_with("This rig is full, and 2 loaded wagons have nowhere to unload!"));
}

TEST_CASE("Sending a mole to a diamond shows who can teach moles to carry diamonds") {
    Beginner game;
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.CurrentSaveName = "mine";
    campaigns.StartCampaign(campaigns.FindCampaign("vantrel"), 77, "");
    game.Scenes.HandOver.LevelConfig.emplace(GetUsualRules(false)).MolePrice = Fix32(40);
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    game.Data().Diamonds.Add().Position = {0, 60};
    game.TheLevel().BuyMole({5, 65});
    CHECK(game.Said().empty());  // no hint, because the diamond is still hidden
    game.Data().Ground.UncoverSquare({0, 60}, Fix32(50), Fix32(50), Fix32(1000));
    game.TheLevel().BuyMole({200, 60});
    CHECK(game.Said().empty());
    game.TheLevel().BuyMole({5, 65});
    CHECK(game.Said().find("From 1906, Edward in town sells") != std::string::npos);
}

TEST_CASE("A pipe that crosses water explains the blue colour") {
    Beginner game;
    Well& well = *game.FindOil()[0];
    well.Supply = {};
    well.Supply.Water = Fix64(500);
    Rig& rig = *game.TheLevel().BuyRig(well.Position.I);
    game.Balloon().Hide();
    game.Drill(rig.Elbow(), well.Position + GamePosition(Fix32(0), well.Radius + 15));
    CHECK(game.Said().starts_with("The blue is water!"));
}

TEST_CASE("Numbers in hints are updated while they are visible") {
    Beginner game;
    int barrels = 949;
    game.Balloon().Announce("949");
    game.Balloon().SetTextUpdater([&] { return std::to_string(barrels); });
    barrels = 300;
    game.Hand.Step(2);
    CHECK(game.Said() == "300");
}

TEST_CASE("Speakers wait until an open menu is closed") {
    Beginner game;
    GuyManager& guys = GuyManager::Of(*game.Scene);
    MenuListener::Of(*game.Scene).OpenMenu("financeMenu");
    GuyDialog dialog("mayor", {0, 0}, {0, 0});
    dialog.Dialog = "The calendar!";
    dialog.PauseGame = dialog.HasOkButton = true;
    guys.QueueGuyDialog(dialog);
    game.Hand.Wait(3);
    CHECK_FALSE(guys.IsPanelOpen());
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Wait(3);
    CHECK(guys.IsPanelOpen());
}

TEST_CASE("A speech stays in the window when the view shows only the sky") {
    Beginner game;
    game.Resize(1280, 540);
    CameraController::Of(*game.Scene).ZoomIn({0, 1000});
    game.Hand.Wait(2);
    REQUIRE(game.Hand.ToPixels({0, 9}).Y < 0);  // the speaker's head is below the window
    GuyManager& guys = GuyManager::Of(*game.Scene);
    GuyDialog dialog("mayor", {0, 0}, {0, 0});
    dialog.Dialog = "The calendar!";
    dialog.HasOkButton = true;
    guys.QueueGuyDialog(dialog);
    game.Hand.Wait(1);
    REQUIRE(guys.IsPanelOpen());
    CHECK(Engine::GetScreenArea(guys.guyPanel->OkButton->GetNode()).Min.Y > 0);
}

TEST_CASE("A full rig explains its sign once") {
    Beginner game;
    game.TheLevel().BuyRig(Fix32(0))->Supply.Oil = Fix64(game.TheLevel().Config().RigOilCapacity);
    game.Hand.Wait(0.5f);
    CHECK(game.Said().starts_with("This rig is full!"));
    game.Hand.Wait(10);
    CHECK_FALSE(game.Said().starts_with("This rig is full!"));
}

TEST_CASE("The advice to add a wagon only mentions spills where there are any, and disappears when one was bought") {
    for (const bool spills : {true, false}) {
        CAPTURE(spills);
        Beginner game(50000);
        if (!spills) game.TheLevel().Config().RigTimer = Fix32::MaxValue();
        game.TheLevel().BuyRig(Fix32(0))->Supply.Oil = Fix64(game.TheLevel().Config().RigOilCapacity);
        if (!spills) {  // then the advice can wait until there is money for a wagon
            const Fix64 money = std::exchange(game.Data().Money, Fix64(0));
            game.Hand.Wait(0.5f);
            CHECK(game.Said() == "");
            game.Data().Money = money;
        }
        game.Hand.Wait(0.5f);
        CHECK(game.Said().find("wagon") != std::string::npos);
        CHECK((game.Said().find("spills") != std::string::npos) == spills);
        game.TheLevel().BuyWagon(Fix32(50));
        game.Hand.Step(2);
        CHECK(game.Said().find("This rig is full!") == std::string::npos);
    }
}

TEST_CASE("The hint about a spilling rig suggests something that helps immediately") {
    struct Case {
        const char* What;
        int Wagons;
        void (*Prepare)(Beginner&);
        Relief Helps;
    } const cases[] = {
        {"no wagons", 0, [](Beginner&) {}, Relief::Wagon},
        {"all wagons are full", 10, [](Beginner&) {}, Relief::Sell},
        {"the wagons will fill the only silo", 10,
         [](Beginner& game) {
             Silo& silo = *game.TheLevel().BuySilo(Fix32(150));
             silo.Supply.Oil = Fix64(silo.OilStorage() - 60);
         },
         Relief::Sell},
        {"nobody buys oil", 10,
         [](Beginner& game) {
             for (Company& buyer : game.Data().Companies) buyer.CurrentProduct = ResourceType::Petrol;
         },
         Relief::Store},
        {"all wagons are selling", 3,
         [](Beginner& game) {
             for (int i = 0; i < 3; ++i)
                 game.TheLevel().SetWagonCompanyTask(game.Data().Companies[0], Level::WagonCompanyAction::More);
         },
         Relief::Wagon},
        {"no money for a wagon", 0, [](Beginner& game) { game.Data().Money = Fix64(25); }, Relief::Shut},
        {"no money at all", 0, [](Beginner& game) { game.Data().Money = Fix64(5); }, Relief::None},
    };
    for (const Case& one : cases) {
        CAPTURE(one.What);
        Beginner game(50000);
        Level& level = game.TheLevel();
        Rig& rig = *level.BuyRig(Fix32(0));
        for (int i = 0; i < one.Wagons; ++i) level.BuyWagon(Fix32(0));
        one.Prepare(game);
        for (int i = 0; i < 600; ++i) {
            rig.Supply.Oil = Fix64(rig.OilCapacity());
            level.DoTick();
        }
        CHECK(FindRelief(level) == one.Helps);
    }
}

TEST_CASE("Fast-forwarding stops at a spilling rig until it is solved or the player continues") {
    Beginner game;
    Rig& rig = *game.TheLevel().BuyRig(Fix32(0));
    const Engine::PixelPoint button = game.Hand.FindVisibleCentre("fastForward");
    const auto flies = [&] { return game.Scene->Clock.Scale > 1; };
    const auto fill = [&](float part) {
        for (int i = 0; i < 30; ++i) {
            rig.Supply.Oil = Fix64(rig.OilCapacity()) * Fix64(part);
            game.Hand.Step();
        }
    };
    game.Hand.Press(button);
    fill(0);
    CHECK(flies());
    while (flies() && rig.TotalSpillage == 0) fill(1);
    CHECK(rig.TotalSpillage == 0);
    CHECK_FALSE(flies());
    SUBCASE("A wagon empties the rig") { fill(0); }
    SUBCASE("The player presses the button again") {
        game.Hand.Release(button);
        fill(1);
        game.Hand.Press(button);
        fill(1);
    }
    CHECK(flies());
}

TEST_CASE("A click that buys nothing explains why") {
    Beginner game(50000);
    Level& level = game.TheLevel();
    Rig& rig = *level.BuyRig(Fix32(0));
    const Pipe& pipe = *level.BuyPipe(rig.Elbow(), {0, 100});
    while (!pipe.Done) level.DoTick();
    game.Hand.Step(2);
    const GamePosition middle{0, 50};
    const auto widen = [&] {
        REQUIRE(level.UpgradePipe(game.Data().Pipes[0]));
        game.Hand.Step(2);
    };
    while (!PipeIsMaxTier(level.Config(), pipe)) {
        widen();
        if (pipe.Tier + 2 == level.Config().PipeUnitPrice.Count()) {
            game.Click(middle);
            CHECK(game.Said() == "This pipe is being made wider already.");
        }
        while (pipe.Upgrading) level.DoTick();
    }
    game.Hand.Wait(1);
    game.Click(middle);
    CHECK(game.Said() == "This pipe is as wide as pipes get.");
    while (!RigIsMaxSpeedTier(level.Config(), rig)) REQUIRE(level.UpgradeRigSpeed(rig));
    game.Hand.Wait(1);
    game.Click({0, -50});
    CHECK(game.Said() == "There’s nothing more to buy for this one.");
    while (!HasMaxWagonTier(game.Data(), level.Config())) REQUIRE(level.BuyWagonUpgrade());
    game.Hand.Wait(1);
    game.Hand.Press(game.Hand.FindVisibleCentre("upgradeWagons"));
    game.Hand.Release(game.Hand.FindVisibleCentre("upgradeWagons"));
    game.Hand.Step(2);
    CHECK(game.Said() == "Wagons don’t come any larger");
}

TEST_CASE("Of several spilling rigs one shows the costs, and no signs overlap") {
    Beginner game;
    std::vector<Rig*> rigs;
    for (const int place : {-150, -100, 200}) rigs.push_back(game.TheLevel().BuyRig(Fix32(place)));
    game.Hand.Step(2);
    game.TheLevel().Config().RigSpillageChance = Fix32(0);  // prevents random spills, so that the rigs stay full
    game.TheLevel().Stats->SpillageFine = Fix64(533);
    const auto spills = [&](const Rig* rig) { return rig->OverflowTimer >= game.TheLevel().Config().RigTimer; };
    while (!std::ranges::all_of(rigs, spills)) {
        for (Rig* rig : rigs) rig->Supply.Oil = Fix64(rig->OilCapacity());
        game.TheLevel().DoTick();
    }
    game.Hand.Step(2);
    std::vector<Engine::Rect> plates;
    for (const RigScript* rig : game.Scene->GetRoot().GetAllBelow<RigScript>()) {
        if (rig->words->IsActive()) plates.push_back(Engine::GetScreenArea(*rig->words->Find("plate")));
    }
    REQUIRE(plates.size() == 2);
    CHECK_FALSE(plates[0].Overlaps(plates[1]));
}

TEST_CASE("Wagons that wait for petrol are mentioned; more wagons aren't suggested") {
    Beginner game;
    Level& level = game.TheLevel();
    Company& buyer = game.Data().Companies[0];
    buyer.CurrentProduct = ResourceType::Petrol;
    level.BuyWagon(Fix32(0));
    level.SetWagonCompanyTask(buyer, Level::WagonCompanyAction::More);
    level.BuyRig(Fix32(0))->Supply.Oil = Fix64(level.Config().RigOilCapacity);
    game.Hand.Wait(0.5f);
    CHECK(game.Said().starts_with("This rig is full, and your empty wagons wait for petrol!"));
}

TEST_CASE("A hint doesn't interrupt another one, but follows it") {
    Beginner game;
    HintBalloon& balloon = game.Balloon();
    balloon.Announce("News");
    game.Hand.Step(2);
    const auto isSeen = [&] { return balloon.GetNode().GetOpacity() > 0; };
    CHECK(isSeen());
    Engine::Node& panel = *game.Scene->Find("speech/guyPanel");
    panel.SetActive(true);
    game.Hand.Wait(8);
    CHECK_FALSE(isSeen());
    panel.SetActive(false);
    game.Hand.Step(2);
    CHECK(isSeen());
}

TEST_CASE("A player without money is told the remaining options, until they take out a loan") {
    Beginner game(0);
    game.Hand.Wait(10);
    CHECK(game.Said().starts_with("No money"));
    SUBCASE("A menu opens") {
        MenuListener::Of(*game.Scene).OpenMenu("financeMenu");
        game.Hand.Step(2);
    }
    SUBCASE("The player takes out a loan") {
        game.TheLevel().TakeLoan();
        game.Hand.Wait(5);
    }
    CHECK(game.Said().empty());
}

TEST_CASE("The end of the lease is announced at the beginning, a month before, and on the day") {
    Beginner game;
    CHECK(game.Said().empty());
    LevelConfig& rules = game.Scenes.HandOver.LevelConfig.emplace(GetUsualRules(false));
    rules.LastMonth = 3;
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    CHECK(game.Said() == "The land is yours until 31 Mar.");
    game.Data().LastMonth = 2;
    game.Hand.Step(1);
    CHECK(game.Said() == "The land is yours until 28 Feb.");
    game.Data().LastMonth = 3;
    game.Hand.Wait(8);
    CHECK(game.Said().empty());
    const auto goOn = [&](const auto& until) {
        while (!until()) game.TheLevel().DoTick();
        game.Hand.Step(2);
    };
    goOn([&] { return game.TheLevel().CurrentDate().Month == 3; });
    CHECK(game.Said().starts_with("This is your last month!"));
    SUBCASE("The player stays to the end") {
        const Fix32 end = game.TheLevel().MonthEndTime(3) - rules.FogRemoverDuration;
        goOn([&] { return game.TheLevel().CurrentTime() >= end; });
        CHECK(game.Said().starts_with("Your lease is ending!"));
    }
    SUBCASE("The player gives the land back") {
        game.TheLevel().EndNow();
        game.Hand.Step(2);
        CHECK(game.Said().starts_with("The land is the mayor’s again."));
    }
}

TEST_CASE("A player who has bought a month isn't asked to leave before its end") {
    Beginner game;
    LevelConfig& rules = game.Scenes.HandOver.LevelConfig.emplace(GetUsualRules(false));
    rules.LastMonth = 3;
    rules.StartingDiamonds = 1;
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    game.Hand.Wait(8);
    REQUIRE(game.TheLevel().UseDiamond());
    while (game.TheLevel().CurrentDate().Month < 3) game.TheLevel().DoTick();
    game.Hand.Step(2);
    CHECK(game.Said() == "The land is yours until 30 Apr.");
}

TEST_CASE("The last hint, about the end of the lease, comes a month later even if other steps are missing") {
    Beginner game(5000, false);
    game.App.Preferences.SetInt("Hints.LastMonth", 0);
    const auto hears = [&] {
        for (int i = 0; i < 40 && !game.Said().starts_with("The land is yours until"); ++i) game.Hand.Wait(0.5f);
        return game.Said().starts_with("The land is yours until");
    };
    CHECK_FALSE(hears());
    while (game.TheLevel().CurrentDate().Month == 1) game.TheLevel().DoTick();
    CHECK(hears());
}

TEST_CASE("Land returned in the last days of a month isn't reported as expired") {
    Beginner game;
    game.Scenes.HandOver.LevelConfig.emplace(GetUsualRules(false)).LastMonth = 3;
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    while (game.TheLevel().CurrentDate().Day < 28) game.TheLevel().DoTick();
    game.TheLevel().RevokeLease();
    game.TheLevel().EndNow();
    game.Hand.Step(2);
    CHECK(game.Said().starts_with("The land is the mayor’s again."));
}

TEST_CASE("A click where nothing can be placed explains why, until the next click") {
    Beginner game;
    game.Scenes.HandOver.LevelConfig.emplace(GetUsualRules(false)).MolePrice = Fix32(40);
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    game.TheLevel().BuyRig(Fix32(0));
    struct Case {
        const char* Button;
        GamePosition At;
        const char* Why;
    };
    for (const Case& one : {Case{"buyMole", {100, -10}, "That goes into the earth, not on top."},
                            Case{"buyRig", {0, 150}, "That stands on top, not in the earth."},
                            Case{"buyRig", {0, 0}, "There’s no room just here, but further left there is."}}) {
        game.Hand.Click(one.Button);
        game.Click(one.At);
        CHECK(game.Said() == one.Why);
        game.Hand.Click(one.Button);
        CHECK(game.Said().empty());
    }
}

TEST_CASE("Dragging a pipe with a wagon selected builds the pipe or explains why not") {
    Beginner game;
    const Engine::PixelPoint foot =
        game.Hand.ToPixels(game.ToWorld(game.TheLevel().BuyRig(Fix32(0))->Elbow().Position));
    game.Hand.Click("buyWagon");
    game.Hand.Drag(foot, foot + Engine::PixelPoint{0, -150});
    CHECK(game.Data().Pipes.Count() == 1);
    CHECK(game.Data().Wagons.Empty());
    CHECK(game.Said().empty());
    game.Hand.Drag(foot, game.Hand.FindVisibleCentre("buyRig"));
    CHECK(game.Data().Pipes.Count() == 1);
    CHECK(game.Said().starts_with("No pipe:"));
    game.Hand.Press(foot);
    game.Hand.Move(foot + Engine::PixelPoint{-100, -100});
    game.Scene->Find("speech/guyPanel")->SetActive(true);  // a speaker appears while the player is dragging
    game.Hand.Step(2);
    game.Hand.Release(foot + Engine::PixelPoint{-100, -100});
    game.Hand.Step(2);
    CHECK(game.Data().Pipes.Count() == 2);
}

TEST_CASE("A drag that begins under a new hint builds the pipe; a later one explains where to release") {
    for (const bool isLate : {true, false}) {
        CAPTURE(isLate);
        Beginner game;
        const Engine::PixelPoint foot =
            game.Hand.ToPixels(game.ToWorld(game.TheLevel().BuyRig(Fix32(0))->Elbow().Position));
        const Engine::PixelPoint goal = foot + Engine::PixelPoint{0, -120};
        auto& panel = game.Scene->Find("speech/guyPanel")->Require<GuyPanel>();
        panel.GetNode().SetActive(true);
        const Engine::Vec2 middle = panel.GetNode().GetParent()->FromPixels(goal);
        panel.GetNode().SetPosition(middle - Engine::Vec2{0, panel.Root->GetRect().Height() / 2});
        game.Hand.Wait(isLate ? 0.3f : 1.5f);
        game.Hand.Drag(foot, goal);
        CHECK(game.Data().Pipes.Count() == (isLate ? 1 : 0));
    }
}

TEST_CASE("A drag from a joint always ends in a pipe or an explanation") {
    for (unsigned seed = 1; seed <= ReadNumber("LANDS", 8); ++seed) {
        CAPTURE(seed);
        std::mt19937 random(seed);
        const auto draw = [&](int least, int most) {
            return least + static_cast<int>(random() % static_cast<unsigned>(most - least));
        };
        Beginner game(seed % 3 == 0 ? 700 : 50000);
        Level& level = game.TheLevel();
        for (const int i : {-150, 0, 150}) {
            if (Rig* rig = level.BuyRig(Fix32(i))) level.BuyPipe(rig->Elbow(), {i + draw(-40, 40), draw(40, 110)});
        }
        for (int i = 0; i < 3000; ++i) level.DoTick();
        game.Hand.Wait(0.2f);
        for (int drag = 0; drag < 10; ++drag) {
            const auto joints = static_cast<unsigned>(game.Data().Elbows.Count());
            const Elbow& from = game.Data().Elbows[static_cast<int>(random() % joints)];
            const GamePosition to = drag % 2 == 0 ? game.Data().Elbows[static_cast<int>(random() % joints)].Position
                                                  : GamePosition{draw(-390, 390), draw(-20, 240)};
            const Engine::PixelPoint start = game.Hand.ToPixels(game.ToWorld(from.Position));
            // Skips gestures that are only taps, and drags that begin on a button.
            if (to == from.Position || game.App.Pointers.IsOverInterface(start)) continue;
            CAPTURE(drag);
            game.Balloon().Hide();
            const int before = game.Data().Pipes.Count();
            game.Hand.Drag(start, game.Hand.ToPixels(game.ToWorld(to)));
            game.Hand.Step(2);
            CHECK((game.Data().Pipes.Count() > before || !game.Said().empty()));
        }
    }
}

TEST_CASE("A pipe that isn't longer than its joint is reported as too short") {
    Beginner game;
    game.Resize(1920, 1080);
    const Engine::PixelPoint foot =
        game.Hand.ToPixels(game.ToWorld(game.TheLevel().BuyRig(Fix32(0))->Elbow().Position));
    SUBCASE("The pointer moves directly to the end") { game.Hand.Drag(foot, foot + Engine::PixelPoint{0, -11}); }
    SUBCASE("The pointer moves away and back") {
        game.Hand.Press(foot);
        game.Hand.Move(foot + Engine::PixelPoint{0, -90});
        game.Hand.Move(foot + Engine::PixelPoint{0, -5});
        game.Hand.Release(foot + Engine::PixelPoint{0, -5});
        game.Hand.Step(2);
    }
    CHECK(game.Data().Pipes.Empty());
    CHECK(game.Said() == "Too short");
    game.Balloon().Hide();
    game.Hand.Press(foot);
    game.Hand.Move(foot + Engine::PixelPoint{0, -11});
    game.Hand.Wait(0.5f);  // No hint appears after a long press, because the player may have wanted to close the valve.
    game.Hand.Release(foot + Engine::PixelPoint{0, -11});
    CHECK(game.Said().empty());
}

TEST_CASE("Placing an object without enough money explains it") {
    Beginner game(10);
    game.Hand.Click("buyWagon");
    game.Click({0, -10});
    CHECK(game.Data().Wagons.Empty());
    CHECK(game.Said() == "You can’t pay for that yet.");
}

TEST_CASE("The mouse wheel explains itself after it has sent a wagon") {
    Beginner game;
    game.TheLevel().BuyWagon(Fix32(0));
    game.Hand.Turn(game.Hand.ToPixels(game.ToWorld({Fix32(100), Fix32(100)})), 1);
    CHECK(WagonsOperating(game.Data(), game.Data().Companies[1]) == 1);
    CHECK(game.Said().starts_with("The mouse wheel"));
    game.OpenLevel();
    game.TheLevel().BuyWagon(Fix32(0));
    game.Hand.Turn(game.Hand.ToPixels(game.ToWorld({Fix32(100), Fix32(100)})), 1);
    CHECK(game.Said().empty());  // one explanation is enough for all lands
}

TEST_CASE("Widening a full pipe is only suggested where it increases the profit") {
    Beginner game(50000);
    Level& level = game.TheLevel();
    Well& well = *game.FindOil()[0];
    Rig& rig = *level.BuyRig(well.Position.I);
    game.Drill(rig.Elbow(), well.Position);
    well.Supply.Oil = Fix64(100000);
    for (int i = 0; i < 20; ++i) level.DoTick();
    rig.Supply.Oil = Fix64(1);
    CHECK(FindFullPipe(level));
    // The rig is filling up because wagons are missing, so a larger pipe wouldn't help.
    rig.Supply.Oil = Fix64(rig.OilCapacity()) * Fix64(0.6);
    CHECK_FALSE(FindFullPipe(level));
    rig.Supply.Oil = Fix64(1);
    well.Supply.Oil = Fix64(500);  // the well will be empty long before the lease ends
    CHECK_FALSE(FindFullPipe(level));
    well.Supply.Oil = Fix64(100000);
    const auto waitUntil = [&](int secondsLeft) {
        while (level.MonthEndTime(level.Data().LastMonth) - level.CurrentTime() > Fix32(secondsLeft)) {
            rig.Supply.Oil = Fix64(1);
            level.DoTick();
        }
        rig.Supply.Oil = Fix64(1);
    };
    waitUntil(60);
    CHECK(FindFullPipe(level));
    waitUntil(5);  // Five seconds before the end, an upgrade isn't worthwhile, because it closes the pipe for a while.
    CHECK_FALSE(FindFullPipe(level));
}

TEST_CASE("A ring of pipes explains why its gas doesn't grow, and is silent while it grows") {
    LevelConfig rules = PipeField::Rules();
    rules.ThermalGasGrowth = Fix32(1);
    PipeField field(rules);
    field.Data.Ground.UncoverRange({Fix32(0), Fix32(150)}, Fix32(200), Fix32(10));
    Well& well = field.Well(0, 150, 10, Container::GasSupply(Fix64(100)));
    Elbow &left = field.Elbow(-60, 110), &right = field.Elbow(60, 110), &low = field.Elbow(0, 220);
    const auto said = [&] {
        field.Level->FindThermalGrowth();
        const auto ring = FindIdleRing(*field.Level);
        return ring ? std::string(ring->Words) : "";
    };
    field.Pipe(left, right);
    field.Pipe(right, low);
    CHECK(said() == "");  // no hint, because the ring is still open at the bottom
    field.Pipe(low, left);
    left.Closed = right.Closed = true;
    CHECK(said() == "hint_ring_open");
    low.Closed = true;
    CHECK(said() == "");
    well.SetThermalGrowthPossible(false);
    CHECK(said() == "hint_ring_full");
    well.SetThermalGrowthPossible(true);
    field.Pipe(low, field.Elbow(2, 145));
    well.SetThermalGrowthPossible(false);
    CHECK(said() == "hint_ring_pipe");
    field.Data.Pipes[3].Destroyed = true;
    well.SetThermalGrowthPossible(true);
    field.Well(20, 130, 5, Container::GasSupply(Fix64(100)));
    CHECK(said() == "hint_ring_shared");
}

TEST_CASE("Loaded wagons that no refinery accepts don't cause the suggestion to buy more") {
    LevelConfig rules = PipeField::Rules();
    rules.RefineryOilStorage = Fix32(100);
    PipeField field(rules);
    Refinery& refinery = field.Data.Refineries.Add(*field.Level, Fix32(0), 0);
    Wagon& wagon = field.Data.Wagons.Add(*field.Level, Fix32(50));
    wagon.Supply.Oil = Fix64(50);
    CHECK_FALSE(FindCrowdedRefinery(*field.Level));
    refinery.OilSupply = Fix64(100);
    CHECK(FindCrowdedRefinery(*field.Level) == &refinery);
    wagon.SetOperation(WagonOperation::Left);
    CHECK_FALSE(FindCrowdedRefinery(*field.Level));
}

TEST_CASE("A player who has unintentionally deselected a wagon is told when trying to place it") {
    Beginner game;
    game.App.Preferences.SetInt("Hints.Next", 100);
    game.Hand.Click("buyWagon");
    game.Click({0, -10});
    game.Hand.Click("buyWagon");
    CHECK(game.Said().empty());
    game.Click({50, -10});
    CHECK(game.Data().Wagons.Count() == 1);
    CHECK(game.Said().starts_with("Your hands are empty."));
}

TEST_CASE("A short lease doesn't mention ground that opens after its end") {
    Beginner game;
    for (const int last : {3, 12}) {
        CAPTURE(last);
        game.Scenes.HandOver.LevelConfig.emplace(GetUsualRules(false)).LastMonth = last;
        game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
        game.OpenLevel();
        auto& sign = LevelScript::Of(*game.Scene).GetNode().AddTemplate<OpeningSign>("level/opening_sign");
        sign.ShowAt({Fix32(0), Fix32(300)});
        CHECK(sign.words->Text == (last == 3 ? "Too deep for this lease" : "Too deep until 1 Jul"));
    }
}
