#include <cstdlib>
#include <map>

#include "client/app/TimeManager.hpp"
#include "client/hud/UICompanyScript.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/tutorials/level/FirstLand.hpp"
#include "core/level/LevelHash.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/Renderer.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/LevelGame.hpp"
#include "tools/gallery/game/level/Pupil.hpp"
#include "tools/gallery/game/level/School.hpp"

using namespace Gushmere::Client;

namespace {

// A new campaign in which all lessons are enabled.
struct School : LevelGame {
    explicit School(const std::string& language = "english", const SchoolYear& year = {})
        : LevelGame(language), Year(year.Year) {
        Scene = &year.Open();
        Hand.Step(3);
    }
    double GetSeconds() {
        if (auto* scene = App.FindScene("level")) seconds = scene->Clock.RealTime;
        return seconds;
    }

    // Returns whether the text with this key is being spoken.
    bool IsHeard(const char* key) {
        const Engine::Node& panel = *Scene->Find("speech/guyPanel");
        return panel.IsActive() && panel.Require<GuyPanel>().Dialog->Text == Localization::GetString(key);
    }

    // Performs one action of the simulated player in a lesson, or waits if there is nothing to do.
    void Learn() {
        if (Learner.Act()) return;
        Hand.Wait(0.25f);
        // Buys the rig that the lesson on the third land waits for. The simulated pupil doesn't know how, because only
        // earlier lessons explain it.
        if (Year != 2 || !IsInLesson(App) || !Data().Rigs.Empty()) return;
        TheLevel().CheatMoney(TheLevel().Config().RigPrice);
        TheLevel().BuyRig(Gushmere::Fix32(0));
    }

    // Saves the level, leaves it, and opens the campaign again.
    void ComeBack() {
        Engine::Scene& left = *App.FindScene("level");
        const TimeManager::Pause pause = TimeManager::Of(left).Hold();
        const std::shared_ptr<Gushmere::Level> before = Script().level;
        REQUIRE(Script().SaveLevelProgress());
        left.Close();
        Hand.Step(2);
        Campaigns.CampaignSave.reset();
        Scenes.ContinueCampaign("school");
        REQUIRE(Reaches("level"));
        // If the level was left before its first tick, it starts again from the beginning, so the states may differ.
        if (before->Data().CurrentTick > 0) CHECK(Gushmere::FirstDifference(before->Data(), Data()) == "");
        Hand.Step(3);
        if (before->Data().CurrentTick > 0) Hand.Click("resume");  // a continued level is paused until this click
    }

    const int Year;
    CampaignManager& Campaigns = *CampaignManager::Instance();
    Pupil Learner{App, Hand};
    double seconds = 0;
};

}  // namespace

TEST_CASE("A player without any knowledge finds and sells oil within three minutes") {
    for (const std::string language : {"english", "chinese"}) {
        School school(language);
        while (school.Campaigns.IsInitialTutorial()) {
            INFO(language << ", at " << school.GetSeconds() << " s: " << school.Learner.LastRead);
            REQUIRE(school.GetSeconds() < 180);
            school.Learn();
        }
        CHECK(school.Lines.empty());
    }
}

TEST_CASE("A player who follows a request isn't told to do something else first") {
    for (const int year : {0, 1}) {
        CAPTURE(year);
        School school("english", {year});
        int refusals = 0;
        const Base::Subscription refused =
            LessonPointer::Of(*school.Scene).Refused.Subscribe([&](auto&, const auto&) { ++refusals; });
        while (IsInLesson(school.App)) {
            REQUIRE(school.GetSeconds() < 400);
            school.Learn();
            INFO(school.Learner.LastRead);
            REQUIRE(refusals == 0);
        }
    }
}

TEST_CASE("A player without any knowledge can follow the lessons of the later years") {
    const SchoolYear years[] = {{1},
                                {2},
                                {5},
                                {21},
                                {3, {"mole"}},
                                {7, {"mole", "mole_diamond", "scanner"}},
                                {5, {"wagon_2"}},
                                {22, {"company_switch_left", "elbow_right"}}};
    for (const std::string language : {"english", "chinese"}) {
        for (const SchoolYear& year : years) {
            School school(language, year);
            while (IsInLesson(school.App)) {
                CAPTURE(year.Year);
                INFO(language << ", at " << school.GetSeconds() << " s: " << school.Learner.LastRead);
                REQUIRE(school.GetSeconds() < 240);
                school.Learn();
            }
            INFO(school.GetLines());
            CHECK(school.Lines.empty());
            CHECK(school.Campaigns.CampaignSave->TutorialData.CheckedUpgrades == year.Upgrades);
        }
    }
}

TEST_CASE("There is a pause between two lessons") {
    const std::pair<int, std::vector<const char*>> years[] = {{1, {"tut_oilprice", "tut_timelimit"}},
                                                              {2, {"tut_close_valve_1"}}};
    for (const auto& [year, lessons] : years) {
        School school("english", {year});
        std::map<std::string, double> silence;  // the seconds of silence before each text
        double lastSpeech = 0;
        bool wasSpeaking = false;
        const Base::Subscription frames = school.App.FrameBegan.Subscribe([&](auto&, float) {
            const Engine::Node& panel = *school.Scene->Find("speech/guyPanel");
            const double now = school.GetSeconds();
            if (panel.IsActive() && !wasSpeaking) silence[panel.Require<GuyPanel>().Dialog->Text] = now - lastSpeech;
            wasSpeaking = panel.IsActive();
            if (wasSpeaking) lastSpeech = now;
        });
        for (const char* lesson : lessons) {
            CAPTURE(lesson);
            const std::string words = Localization::GetString(lesson);
            while (!silence.contains(words)) {
                REQUIRE(school.GetSeconds() < 240);
                school.Learn();
            }
            CHECK(silence[words] >= 15);
        }
    }
}

TEST_CASE("A player who only does what the first year teaches makes a profit") {
    int sum = 0;
    for (const int land : {0, 1, 2, 3, 4, 5}) {
        School school("english", {1, {}, "gushmere", land});
        while (IsInLesson(school.App)) {
            INFO("at " << school.GetSeconds() << " s: " << school.Learner.LastRead);
            REQUIRE(school.GetSeconds() < 400);
            school.Learn();
        }
        Gushmere::Level& level = school.TheLevel();
        while (!level.Data().Done) level.DoTick();
        const int earned = level.Stats->CalcMoneyEarned();
        CAPTURE(land);
        CHECK(earned > 0);
        sum += earned;
    }
    CHECK(sum / 6 > 650);  // storing more oil than the wagons can sell in time would earn less
}

TEST_CASE("Time runs until a lesson speaks, and everything that looks clickable is clickable") {
    const SchoolYear years[] = {{0}, {1}, {2}, {5}, {3, {"mole"}}};
    for (const SchoolYear& year : years) {
        School school("english", year);
        float still = 0, blocked = 0, longestStill = 0, longestBlocked = 0;
        const auto isToolBlocked = [&](const Engine::Node& tool) {
            if (!tool.IsActiveInScene() || !tool.Require<Engine::Button>().Interactable) return false;
            const auto hit = school.App.Pointers.GetNodesUnder(tool.GetPixelPosition());
            return std::ranges::find(hit, &tool) == hit.end();
        };
        const Base::Subscription frames = school.App.FrameBegan.Subscribe([&](auto&, float seconds) {
            Engine::Scene* scene = school.App.FindScene("level");
            if (!scene || !IsInLesson(school.App)) return;
            const bool isSpeaking = GuyManager::Of(*scene).IsPanelOpen();
            still = !isSpeaking && scene->IsPaused() ? still + seconds : 0;
            blocked = !isSpeaking && isToolBlocked(*scene->Find("hud/buying/buyRig")) ? blocked + seconds : 0;
            longestStill = std::max(longestStill, still);
            longestBlocked = std::max(longestBlocked, blocked);
        });
        while (IsInLesson(school.App)) {
            REQUIRE(school.GetSeconds() < 400);
            school.Learn();
        }
        CAPTURE(year.Year);
        CHECK(longestStill < 0.5f);
        CHECK(longestBlocked < 0.5f);
    }
}

TEST_CASE("A player who returns the beginner's land is soon in town, although no days pass there") {
    School school;
    school.Learn();
    for (const char* pressed : {"pause", "endLevel", "okButton"}) {
        school.Hand.Click(pressed);
        school.Hand.Wait(0.5f);
    }
    for (int i = 0; i < 40 && !school.App.FindScene("town"); ++i) school.Hand.Wait(0.5f);
    CHECK(school.App.FindScene("town"));
}

TEST_CASE("The first own land can be left at any moment and continues with its lesson") {
    for (const double first : {1, 8, 16, 24}) {
        CAPTURE(first);
        School school("english", {1});
        double next = school.GetSeconds() + first;
        int returns = 0;
        while (IsInLesson(school.App)) {
            INFO(school.Learner.LastRead);
            school.Learn();
            if (school.GetSeconds() < next) continue;
            school.ComeBack();
            next = school.GetSeconds() + 25;
            REQUIRE(++returns < 30);
        }
        CHECK(school.Data().LastMonth == 3);
        CHECK(school.Lines.empty());
    }
}

TEST_CASE("A player is told when to sell stored oil, but only if there is some") {
    for (const bool hasOil : {true, false}) {
        CAPTURE(hasOil);
        School school("english", {1});
        while (school.TheLevel().IsTimeHeld()) school.Learn();
        std::vector<std::string> heard;
        school.Learner.Reads = [&](const std::string& words) { heard.push_back(words); };
        const auto hears = [&](const char* words) {
            return std::ranges::count(heard, Localization::GetString(words)) > 0;
        };
        for (int i = 0; i < 6; ++i) {  // enough wagons to sell the stored oil in time
            school.TheLevel().CheatMoney(school.TheLevel().Config().WagonPrice);
            school.TheLevel().BuyWagon(Gushmere::Fix32(0));
        }
        for (int i = 0; i < 4; ++i)
            school.TheLevel().SetWagonCompanyTask(school.Data().Companies[0],
                                                  Gushmere::Level::WagonCompanyAction::Less);
        while (IsInLesson(school.App)) {
            if (!hasOil) {
                for (Gushmere::Well& well : school.Data().Wells) well.Supply.Oil = {};
                for (Gushmere::Rig& rig : school.Data().Rigs) rig.Supply.Oil = {};
                for (Gushmere::Wagon& wagon : school.Data().Wagons) wagon.Supply.Oil = {};
            }
            school.Learn();
        }
        CHECK(hears("tut_hud_silo") == hasOil);
        CHECK(hears("tut_companywagon_sell") == hasOil);
        CHECK(school.Scene->Find("hud/buySilo")->IsActive());
    }
}

TEST_CASE("The lesson about valves comes when oil flows through one") {
    School school("english", {2});
    while (school.Learner.LastRead != Localization::GetString("tut_company_right")) school.Learn();
    school.Learner.Act();
    Gushmere::Level& land = school.TheLevel();
    const Gushmere::Rig* rig = nullptr;
    const auto well = std::ranges::find_if(land.Data().Wells, [&](const auto& one) {
        return one.Supply.Oil > 0 && (rig = land.BuyRig(one.Position.I));  // null if there is no space for a rig
    });
    REQUIRE(rig);
    school.Hand.Wait(3);
    const Gushmere::Pipe* bought = land.BuyPipe(rig->Elbow(), well->Position);
    REQUIRE(bought);
    const Gushmere::Pipe& pipe = *bought;
    while (school.Learner.LastRead != Localization::GetString("tut_close_valve_1")) {
        REQUIRE(school.GetSeconds() < 240);
        school.Learn();
    }
    CHECK(pipe.Done);
}

TEST_CASE("The third land can be left and continues with the lessons that are still missing") {
    School school("english", {2});
    const auto& learnt = school.Campaigns.CampaignSave->TutorialData.CompletedTutorials;
    while (learnt.empty() || school.Data().Rigs.Empty()) school.Learn();
    school.ComeBack();
    school.Learner.LastRead.clear();
    const std::string opening = Localization::GetString("tut_year_half");
    while (IsInLesson(school.App)) {
        REQUIRE(school.GetSeconds() < 240);
        school.Learn();
        CHECK(school.Learner.LastRead != opening);
    }
    CHECK(school.Learner.LastRead == Localization::GetString("tut_close_valve_4", {"price", "¥20"}));
    school.Hand.Wait(2);
    school.ComeBack();
    school.Hand.Wait(1);
    CHECK_FALSE(IsInLesson(school.App));
}

TEST_CASE("Fast-forwarding on the first land doesn't skip the message about its success") {
    School school;
    const Engine::Node& button = *school.Scene->Find("hud/fastForward");
    while (!button.IsActive()) school.Learn();
    school.Hand.Wait(0.5f);
    school.Hand.Press(button.GetPixelPosition());
    while (school.Data().Money < FirstLand::REQUIRED_MONEY) school.Hand.Step();
    school.Hand.Wait(8);
    school.Hand.Release(button.GetPixelPosition());
    school.Hand.Wait(3);
    CHECK(school.IsHeard("tut_level1win"));
    school.Hand.Click(button.GetPixelPosition());  // stops fast-forwarding
    school.Hand.Wait(1);
    CHECK(school.IsHeard("tut_level1win"));
}

TEST_CASE("A player who continues to send wagons to Augusta still hears her explanation of the price") {
    School school("english", {1});
    while (!school.IsHeard("tut_companywagon_assignment")) school.Learn();
    const auto& buyer = *school.Scene->GetRoot().GetAllBelow<UICompanyScript>().front();
    const auto press = [&](const Engine::Node& node) {
        school.Hand.Click(*school.App.Pointers.FindVisibleCentre(node));
        school.Hand.Wait(0.3f);
    };
    while (!school.IsHeard("tut_oilprice")) press(buyer.wagonUp->GetNode());
    for (int i = 0; i < 5; ++i) press(buyer.wagonUp->GetNode());
    CHECK(school.IsHeard("tut_oilprice"));
    school.Hand.Click("okButton");
    school.Hand.Step();
    CHECK_FALSE(school.IsHeard("tut_oilprice"));
}

TEST_CASE("No day passes before the mayor has explained it, and afterwards fast-forwarding works") {
    for (const bool hasLearnt : {true, false}) {
        CAPTURE(hasLearnt);
        School second("english", {1});
        if (hasLearnt) second.Campaigns.CampaignSave->TutorialData.CompletedTutorials = {"tut_fastforward"};
        const auto& calendar = *second.Scene->Find("hud/calendar");
        while (!calendar.IsActive()) {
            second.Learn();
            REQUIRE(second.TheLevel().CurrentDate().Day == 1);
        }
        while (second.TheLevel().CurrentDate().Day < 3) second.Learn();
        CHECK(second.Scene->Find("hud/fastForward")->IsActive());
    }
}

TEST_CASE("Spills cost nothing during the lesson about selling") {
    School school("english", {1});
    Gushmere::Rig& rig = *school.TheLevel().BuyRig(Gushmere::Fix32(0));
    for (int i = 0; i < 200; ++i) {
        rig.Supply.Oil = Gushmere::Fix64(school.TheLevel().Config().RigOilCapacity);
        for (int tick = 0; tick < 5; ++tick) school.TheLevel().DoTick();
        school.Hand.Step();
    }
    REQUIRE(IsInLesson(school.App));
    CHECK(school.TheLevel().Stats->SpillageFine == 0);
}

TEST_CASE("Without money the player can still try a new tool for free") {
    for (const int own : {0, 10, 500, 501, 1000, 1001}) {
        CAPTURE(own);
        SchoolYear year{7, {own % 2 == 0 ? "mole" : "scanner"}};
        // Also tests an underground level. The message must be on the left there, because the gauge for drilling water
        // is in the right corner.
        if (own >= 1000) year = {10, {"water_drill_1", year.Upgrades[0]}, "underground"};
        School school("english", year);
        school.TheLevel().CheatMoney(Gushmere::Fix32(own) - Gushmere::Fix32(school.Data().Money.Double()));
        // Until the speaker has arrived, the player can buy anything, but mustn't spend the money that is lent for the
        // lesson's tool.
        while (!school.Scene->Find("speech/guyPanel")->IsActive()) {
            REQUIRE(std::floor(school.Data().Money.Double()) == own);
            school.Hand.Step();
        }
        const auto& people = GuyManager::Of(*school.Scene);
        while (school.Data().LentMoney.Double() == 0) {
            REQUIRE(school.GetSeconds() < 120);
            people.guyPanel->OkButton->GetNode().IsActiveInScene() ? school.Learn() : school.Hand.Step();
        }
        CHECK(LessonPointer::Of(*school.Scene).StopsTouches());  // by then, nothing else can be bought
        bool sawExpense = false;
        while (IsInLesson(school.App)) {
            REQUIRE(school.GetSeconds() < 240);
            school.Learn();
            const auto words = school.Scene->Find("particles")->GetAllBelow<Engine::Label>();
            sawExpense = sawExpense || !words.empty();
        }
        CHECK_FALSE(sawExpense);
        CHECK(school.Data().Moles.Count() + school.Data().Scanners.size() == 1);
        CHECK(std::floor(school.Data().Money.Double()) == own);
    }
}

TEST_CASE("What a lesson pays for is neither charged nor listed, and the result is what the money counter showed") {
    for (const SchoolYear& year : {SchoolYear{1}, {2}, {7, {"mole"}}, {7, {"scanner"}}}) {
        for (const int own : {50, 3000}) {
            CAPTURE(year.Year);
            CAPTURE(own);
            School school("english", year);
            Gushmere::Level& level = school.TheLevel();
            level.CheatMoney(Gushmere::Fix32(own) - Gushmere::Fix32(school.Data().Money.Double()));
            while (IsInLesson(school.App)) {
                INFO("at " << school.GetSeconds() << " s: " << school.Learner.LastRead);
                REQUIRE(school.GetSeconds() < 400);
                school.Learn();
            }
            Gushmere::LevelStats result = *level.Stats;
            result.CalcSpendings();
            CHECK(result.SpentOnElbowClose + result.SpentOnMole + result.SpentOnScanner == 0);
            // In one of the lessons, `Learn` gives the player the money for a rig.
            const double before = own + (year.Year == 2 ? level.Config().RigPrice.Double() : 0);
            const double shown = (school.Data().Money - school.Data().LentMoney).Double();
            CHECK(std::abs(shown - before - result.CalcMoneyEarned()) <= 1);
        }
    }
}

TEST_CASE("A player may do something else before following a request") {
    School school("english", {1});
    while (!school.IsHeard("tut_companywagon_assignment")) school.Learn();
    school.TheLevel().CheatMoney(school.TheLevel().Config().RigPrice);
    const int rigs = school.Data().Rigs.Count();
    school.Hand.Wait(2);
    school.Hand.Click("buyRig");
    school.Hand.Wait(0.3f);
    const auto& land = GushmereHelper::Of(*school.Scene);
    for (int place = -200; place <= 200 && school.Data().Rigs.Count() == rigs; place += 40) {
        school.Hand.Click(school.Scene->GetMainCamera()->ToPixels(land.ToWorldPosition({place, -20})));
        school.Hand.Wait(0.3f);
    }
    CHECK(school.Data().Rigs.Count() == rigs + 1);
    while (IsInLesson(school.App)) {
        REQUIRE(school.GetSeconds() < 400);
        school.Learn();
    }
}

TEST_CASE("A pipe can end behind a speech") {
    School school("english", {2});
    const Engine::Node& panel = *school.Scene->Find("speech/guyPanel");
    while (!panel.IsActive()) school.Hand.Step();
    school.Hand.Wait(2);
    const Engine::Node& window = *panel.Require<GuyPanel>().Root;
    const Gushmere::GamePosition behind =
        GushmereHelper::Of(*school.Scene)
            .ToGamePosition(school.Scene->GetMainCamera()->ToWorld(*school.App.Pointers.FindVisibleCentre(window)));
    Gushmere::Level& level = school.TheLevel();
    level.CheatMoney(Gushmere::Fix32(2000));
    const Gushmere::Rig* rig = nullptr;
    for (int aside = 0; !rig && aside < 200; aside += 10) rig = level.BuyRig(behind.I - Gushmere::Fix32(aside));
    REQUIRE(rig);
    school.Hand.Step(2);
    const auto toPixels = [&](Gushmere::GamePosition place) {
        return school.Scene->GetMainCamera()->ToPixels(GushmereHelper::Of(*school.Scene).ToWorldPosition(place));
    };
    school.Hand.Drag(toPixels(rig->Elbow().Position), toPixels(behind), 20);
    CHECK(panel.IsActive());
    CHECK(school.Data().Pipes.Count() == 1);
}

TEST_CASE("Money that a lesson lends can't be spent on anything else") {
    School school("english", {1});
    Gushmere::Level& level = school.TheLevel();
    while (school.Data().Dowsers.Empty()) school.Learn();
    level.CheatMoney(-Gushmere::Fix32(school.Data().Money.Double()));
    const int dowsers = school.Data().Dowsers.Count();
    const auto& land = GushmereHelper::Of(*school.Scene);
    // Tries to hire dowsers, although the money is only lent for a rig.
    for (int place = -300; place <= 300; place += 30) {
        school.Hand.Wait(5);
        school.Hand.Click("buyDowser");
        school.Hand.Wait(0.3f);
        school.Hand.Click(school.Scene->GetMainCamera()->ToPixels(land.ToWorldPosition({place, -20})));
    }
    CHECK(school.Data().Dowsers.Count() == dowsers);
    CHECK(school.Data().Rigs.Empty());
}

// Simulates a player who clicks, drags and cancels at random places, and opens everything that can be opened.
static void PressRandomly(School& school, Engine::Random& random) {
    const auto point = [&] {
        return Engine::PixelPoint{random.Range(0.f, static_cast<float>(school.App.Screen.Width)),
                                  random.Range(0.f, static_cast<float>(school.App.Screen.Height))};
    };
    // The buttons that leave the level. The simulated player avoids them.
    constexpr std::string_view WaysOut[] = {"skip", "endLevel", "saveAndQuit", "withdrawLease", "endNow"};
    const auto isWayOut = [&](Engine::PixelPoint at) {
        const auto& hits = school.App.Renderer.HitTest(at);
        for (const Engine::Node* node = hits.empty() ? nullptr : hits.front().At; node; node = node->GetParent()) {
            if (std::ranges::find(WaysOut, node->GetId()) != std::end(WaysOut)) return true;
        }
        return false;
    };
    for (int i = 0; i < 12; ++i) {
        const Engine::PixelPoint from = point(), to = point();
        if (isWayOut(from) || isWayOut(to)) continue;
        switch (random.Range(0, 7)) {
            case 0:
                school.Hand.Drag(from, to, random.Range(1, 20));
                break;
            case 1:
                school.Hand.Type(Engine::Key::Escape);
                break;
            case 2:
                school.Hand.Type(static_cast<Engine::Key>(random.Range(1, 60)));
                break;
            case 3:
                school.Learner.Act();
                break;
            case 4:
                school.Hand.Wait(random.Value());
                break;
            case 5:
                for (int turns = random.Range(1, 5); turns > 0; --turns) {
                    school.Hand.Turn(from, random.Chance(0.5f) ? 1.f : -1.f);
                    school.Hand.Step(random.Range(1, 4));
                }
                break;
            default:
                school.Hand.Click(from);
        }
    }
    // Closes any menu that the random clicks have left open.
    for (int i = 0; i < 5 && school.App.FindScene("level"); ++i) {
        auto& menus = MenuListener::Of(*school.App.FindScene("level"));
        if (!menus.AnyMenuOpen()) break;
        menus.CloseAll();
        school.Hand.Step(2);
    }
}

// The environment variable RUNS=1000 sets the number of lessons.
TEST_CASE("After any random click the player is led back to the lesson") {
    const unsigned runs = ReadNumber("RUNS", 24);
    const SchoolYear years[] = {{0}, {1}, {2}, {5}, {3, {"mole"}}, {7, {"scanner"}}};
    for (unsigned run = 0; run < runs; ++run) {
        School school("english", years[run % std::size(years)]);
        CAPTURE(school.Year);
        Engine::Random random(ReadSeed(run + 1));
        const int fumbles = random.Range(1, 25);
        for (int i = 0; i < fumbles && IsInLesson(school.App); ++i) {
            for (int calm = random.Range(0, school.Year == 0 ? 12 : 4); calm > 0; --calm) {
                school.Learn();
            }
            if (IsInLesson(school.App)) PressRandomly(school, random);
        }
        const double limit = school.GetSeconds() + 240;
        while (IsInLesson(school.App)) {
            INFO("run " << run << ", at " << school.GetSeconds() << " s: " << school.Learner.LastRead);
            INFO(school.GetLines());
            REQUIRE(school.GetSeconds() < limit);
            school.Learn();
        }
        INFO("run " << run);
        INFO(school.GetLines());
        // Ignores warnings about pipes that begin at a buyer's inlet, which the rules correctly refuse.
        std::erase_if(school.Lines, [](const std::string& line) { return line.find("Trying to build") != line.npos; });
        CHECK(school.Lines.empty());
    }
}
