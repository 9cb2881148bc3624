#include <chrono>

#include "client/foundation/content/Rules.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/hints/LevelProblems.hpp"
#include "client/tutorials/level/LessonPointer.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "tests/client/LevelGame.hpp"
#include "tools/gallery/game/level/LessonSparks.hpp"
#include "tools/gallery/game/level/School.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Lecture : LevelGame {
    // Returns all messages until nobody speaks any more, for example "fred: Rock!..."
    std::vector<std::string> Listen() {
        std::vector<std::string> heard;
        GuyManager& guys = GuyManager::Of(*App.FindScene("level"));
        for (int silent = 0; silent < 6 && heard.size() < 40; ++silent) {
            Hand.Wait(0.25f);
            if (guys.HasActivePanel()) silent = 0;
            if (!guys.IsPanelOpen()) continue;
            const std::string& words = guys.guyPanel->Dialog->Text;
            for (const GuyMap& guy : GuyMapping::Get().guyMaps) {
                if (guys.IsOnStage(guy.guyID)) heard.push_back(guy.guyID + ": " + words);
            }
            Hand.Click(guys.guyPanel->OkButton->GetNode().GetPixelPosition());
        }
        return heard;
    }
    // Returns whether all messages of the lesson were shown in the right order.
    static bool Holds(const std::vector<std::string>& heard, const EventLesson& lesson) {
        auto next = heard.begin();
        for (const LessonLine& line : lesson.Lines) {
            const std::string text = Localization::GetString(line.Key);
            const std::string start = std::string(line.Who) + ": " + text.substr(0, text.find("@{"));
            next = std::find_if(next, heard.end(), [&](const std::string& one) { return one.starts_with(start); });
            if (next == heard.end()) return false;
        }
        return true;
    }
};

}  // namespace

TEST_CASE("Each event lesson is told when its event happens, by the right person, once per campaign") {
    for (const EventLesson& lesson : GetEventLessons()) {
        const std::string words = lesson.Lines.front().Key;
        if (std::getenv("ONLY") && words != std::getenv("ONLY")) continue;
        CAPTURE(words);
        Lecture game;
        LessonSparks::Begin(lesson);
        for (const bool isFirst : {true, false}) {
            CAPTURE(isFirst);
            game.OpenLevel();
            LessonSparks::TriggerLesson(lesson, game.TheLevel());
            const std::vector<std::string> heard = game.Listen();
            std::string all;
            for (const std::string& one : heard) all += one + "\n";
            CAPTURE(all);
            CHECK(Lecture::Holds(heard, lesson) == (isFirst || !*lesson.Key));
        }
        INFO(game.GetLines());
        CHECK(game.Lines.empty());
    }
}

TEST_CASE("A player who resumes a level hears only the lessons that weren't finished") {
    for (const char* words : {"mayorstip_body_30", "deep_mode_intro", "deep_mode_intro_stocks", "refinery_intro"}) {
        for (const bool hasHeard : {true, false}) {
            CAPTURE(words);
            CAPTURE(hasHeard);
            const auto lesson = std::ranges::find(GetEventLessons(), std::string_view(words),
                                                  [](const EventLesson& one) { return one.Lines.front().Key; });
            Lecture game;
            LessonSparks::Begin(*lesson);
            game.OpenLevel();
            if (hasHeard) CHECK(Lecture::Holds(game.Listen(), *lesson));
            game.Hand.Wait(8);                     // long enough for the first speaker to appear
            game.TheLevel().CheatMoney(Fix32(1));  // changes the level, because an untouched level isn't resumed
            REQUIRE(game.Script().SaveLevelProgress());
            game.App.FindScene("level")->Close();
            game.Hand.Step(2);
            game.Scenes.ContinueCampaign("school");
            REQUIRE(game.Reaches("level"));
            game.Hand.Step(3);
            game.Hand.Click("resume");
            const std::vector<std::string> heard = game.Listen();
            CHECK(Lecture::Holds(heard, *lesson) == !hasHeard);
            CHECK(heard.empty() == hasHeard);
        }
    }
}

TEST_CASE("A problem is explained by each campaign's own characters, or not at all") {
    struct Case {
        const char *Mishap, *Campaign, *Heard;
    } const cases[] = {{"tut_rock", "gushmere", "fred: Rock!"},
                       {"tut_rock", "vantrel", "fred: Rock!"},
                       {"tut_rock", "underground", "dale: Too hard"},
                       {"tut_gas_spillage", "gushmere", "mayor: Pipe gas"},
                       {"tut_gas_spillage", "vantrel", "mayor2: Pipe gas"},
                       {"tut_diamond", "gushmere", "edward: A diamond!"},
                       {"tut_diamond", "vantrel", nullptr},
                       {"tut_lava_hit", "vantrel", "mayor2: Lava!"},
                       {"tut_lava_hit", "gushmere", nullptr}};
    for (const Case& one : cases) {
        CAPTURE(one.Mishap);
        CAPTURE(one.Campaign);
        const auto lesson = std::ranges::find(GetEventLessons(), std::string_view(one.Mishap), &EventLesson::Key);
        Lecture game;
        LessonSparks::Begin(*lesson, one.Campaign);
        game.OpenLevel();
        game.Listen();
        LessonSparks::TriggerLesson(*lesson, game.TheLevel());
        std::vector<std::string> heard = game.Listen();
        std::erase_if(heard, [](const std::string& words) {
            return words.starts_with("fred: Hold") || words.starts_with("fred: Low prices");
        });  // ignores the messages about building a rig
        REQUIRE(heard.size() == (one.Heard ? 1 : 0));
        if (one.Heard) CHECK(heard[0].starts_with(one.Heard));
    }
}

TEST_CASE("There are no event lessons online, outside campaigns, in replays, or after skipping lessons") {
    const EventLesson& spill = GetEventLessons().front();
    struct Case {
        const char* Name;
        void (*Change)(Lecture&);
        bool IsTaught = false;
    } const cases[] = {
        {"a campaign's year", [](Lecture&) {}, true},
        {"online",
         [](Lecture& game) {
             game.Scenes.HandOver.Kind = {GameType::OnlineCampaign};
             game.Scenes.HandOver.LevelGenInput = Lecture::SomeLand();
         }},
        {"a single game",
         [](Lecture& game) {
             game.Scenes.HandOver.Kind = {};
             game.Scenes.HandOver.LevelGenInput = Lecture::SomeLand();
         }},
        {"a replay",
         [](Lecture& game) {
             game.Scenes.HandOver.LevelGenInput = Lecture::SomeLand();
             game.Scenes.HandOver.LevelConfig = GetUsualRules(false);
             game.Scenes.HandOver.Watch({{100000, CommandIDs::TAKELOAN, -1, {}}}, Level::LATEST_REPLAY_VERSION);
         }},
        {"skipped", [](Lecture&) { CampaignManager::Instance()->CampaignSave->TutorialData.SkipTutorials = true; }},
        {"switched off", [](Lecture&) { Settings::ShowTutorials.Set(false); }},
    };
    for (const Case& one : cases) {
        CAPTURE(one.Name);
        Lecture game;
        LessonSparks::Begin(spill);
        one.Change(game);
        game.OpenLevel();
        game.Data().Money = Fix64(5000);
        LessonSparks::TriggerLesson(spill, game.TheLevel());
        CHECK(Lecture::Holds(game.Listen(), spill) == one.IsTaught);
    }
}

TEST_CASE("Event lessons wait until the guided lesson has finished a chapter") {
    Lecture game;
    game.Scene = &SchoolYear{2}.Open();
    game.Hand.Step(3);
    LessonSparks::TriggerLesson(GetEventLessons().front(), game.TheLevel());
    const std::vector<std::string> heard = game.Listen();
    REQUIRE(heard.size() == 3);
    CHECK(heard[0].starts_with("william"));
    CHECK(heard[1].starts_with("buyer_right"));
    CHECK(heard[2].starts_with("barney"));
    game.Hand.Wait(18);  // long enough for the message about a rig without pipes
    CHECK(game.Listen().at(0).starts_with("mayor"));
}

TEST_CASE("A speech begins although the player is placing wagons, and takes none of their clicks") {
    const auto lesson = std::ranges::find(GetEventLessons(), std::string_view("tut_gas_spillage"), &EventLesson::Key);
    Lecture game;
    LessonSparks::Begin(*lesson);
    game.OpenLevel();
    game.Listen();
    LessonSparks::TriggerLesson(*lesson, game.TheLevel());
    game.Data().Money = Fix64(5000);
    const int before = WagonCount(game.Data());
    game.Hand.Click("buyWagon");
    for (int i = 0; i < 12; ++i) {
        game.Hand.Click(Engine::Vec2{2, 1});
        game.Hand.Wait(0.6f);
    }
    CHECK(WagonCount(game.Data()) == before + 12);
    CHECK(GuyManager::Of(*game.Scene).IsPanelOpen());
}

TEST_CASE("A requested action is possible during the speech, whose text stays until it is done") {
    const EventLesson& spill = GetEventLessons().front();
    Lecture game;
    const std::string words = Localization::GetString(spill.Lines.front().Key, {"ground", "deserts"});
    LessonSparks::Begin(spill);
    game.OpenLevel();
    game.Listen();
    LessonSparks::TriggerLesson(spill, game.TheLevel());
    game.Data().Money = Fix64(5000);
    const GuyManager& guys = GuyManager::Of(*game.Scene);
    const auto isHeard = [&] { return guys.IsPanelOpen() && guys.guyPanel->Dialog->Text == words; };
    for (int i = 0; i < 60 && !isHeard(); ++i) game.Hand.Wait(0.25f);
    REQUIRE(isHeard());
    game.Hand.Wait(3);  // gives the player time to read
    const int before = WagonCount(game.Data());
    game.Hand.Click("buyWagon");
    game.Hand.Wait(1);
    CHECK(isHeard());
    game.Hand.Click(Engine::Vec2{2, 1});
    game.Hand.Step(3);
    CHECK(WagonCount(game.Data()) == before + 1);
    CHECK_FALSE(isHeard());
    game.OpenLevel();  // opens the same level again, as after a restart of the game
    const auto isRemembered = [&] {
        return std::ranges::count(GuyManager::Of(*game.Scene).GetRecentExplanations(), words,
                                  &GuyManager::Explanation::Text);
    };
    CHECK(isRemembered() == 1);
    LanguageSettings::Instance()->SetLanguage("chinese");
    game.OpenLevel();
    CHECK(isRemembered() == 0);
    LanguageSettings::Instance()->SetLanguage("english");
}

TEST_CASE("A speaker points at the object of the text again after the player has worked, and skips missing objects") {
    const auto lesson = std::ranges::find(GetEventLessons(), std::string_view("tut_wagonspeed"), &EventLesson::Key);
    for (const bool isThere : {true, false}) {
        CAPTURE(isThere);
        Lecture game;
        LessonSparks::Begin(*lesson);
        game.OpenLevel();
        game.Listen();
        game.Data().Money = Fix64(5000);
        game.Scene->Find("hud/buying/upgradeWagons")->SetActive(isThere);
        LessonSparks::TriggerLesson(*lesson, game.TheLevel());
        const GuyManager& guys = GuyManager::Of(*game.Scene);
        for (int i = 0; i < 60 && !guys.IsPanelOpen(); ++i) game.Hand.Wait(0.25f);
        REQUIRE(guys.IsPanelOpen());
        CHECK(guys.guyPanel->Dialog->Text.starts_with("All your wagons") == isThere);
        const LessonPointer& pointer = LessonPointer::Of(*game.Scene);
        CHECK(pointer.IsFingerShown() == isThere);
        if (!isThere) continue;
        game.Hand.Click("buyWagon");
        game.Hand.Step(2);
        CHECK_FALSE(pointer.IsFingerShown());
        game.Hand.Type(Engine::Key::Escape);
        game.Hand.Step(2);
        CHECK(pointer.IsFingerShown());
    }
}

TEST_CASE("With loaded wagons a player is told to sell, not to buy another wagon") {
    const EventLesson& spill = GetEventLessons().front();
    Lecture game;
    LessonSparks::Begin(spill);
    game.OpenLevel();
    game.Listen();
    game.Data().Money = Fix64(5000);
    Level& level = game.TheLevel();
    level.BuyWagon(Fix32(0))->Supply.Oil = Fix64(WagonOilStorage(game.Data(), level.Config()));
    LessonSparks::TriggerLesson(spill, level);
    const GuyManager& guys = GuyManager::Of(*game.Scene);
    for (int i = 0; i < 60 && !guys.IsPanelOpen(); ++i) game.Hand.Wait(0.25f);
    REQUIRE(guys.IsPanelOpen());
    CHECK(guys.guyPanel->Dialog->Text == Localization::GetString("tut_spillage_wagons", {"ground", "deserts"}));
    game.Hand.Wait(1);
    const auto finger = LessonPointer::Of(*game.Scene).GetFingerPoint();
    game.Hand.Click(finger);
    game.Hand.Step(3);
    CHECK(WagonsOperating(game.Data(), *FindBestOilBuyer(level)) == 1);
    CHECK_FALSE(guys.IsPanelOpen());
}

TEST_CASE("A lesson's marks disappear while they would cover the words of an offer") {
    Lecture game;
    game.OpenLevel();
    game.Hand.Wait(1);
    auto& pointer = LessonPointer::Of(*game.Scene);
    auto& offers = UpgradeButtonUI::Of(*game.Scene);
    const GamePosition place(Fix32(0), Fix32(20));
    pointer.Mark(place, 10);
    const Engine::Node& mark = pointer.marks->GetChild(0);
    game.Hand.Step(2);
    CHECK(mark.GetOpacity() == 1);
    offers.Show({.Description = [] { return std::string("Wider pipe"); },
                 .Price = [] { return 74; },
                 .BuyCallback = [] { return false; },
                 .IsOffered = [] { return true; },
                 .Owner = game.Scene->GetRoot(),
                 .TargetPosition = GushmereHelper::Of(*game.Scene).ToWorldPosition(place)});
    game.Hand.Step(2);
    REQUIRE(offers.IsShown());
    CHECK(mark.GetOpacity() == 0);
    offers.Hide();
    game.Hand.Step(2);
    CHECK(mark.GetOpacity() == 1);
}

TEST_CASE("In deep mode the last affordable pipe is drilled to its end; then Boyd speaks, and the report follows") {
    const auto end = std::ranges::find(GetEventLessons(), std::string_view("tut_deep_mode_end"), &EventLesson::Key);
    Lecture game;
    LessonSparks::Begin(*end);
    game.OpenLevel();
    game.Listen();
    Level& level = game.TheLevel();
    Elbow& top = level.Data().Elbows[0];
    const Pipe* pipe = level.BuyPipe(top, top.Position + GamePosition(Fix32(0), Fix32(60)));
    REQUIRE(pipe);
    level.Data().Money = {};
    game.Hand.Wait(0.5f);
    REQUIRE_FALSE(pipe->Done);
    CHECK_FALSE(game.Scene->IsPaused());
    const Engine::Node& report = *game.Scene->Find("hud/menus/depthMenu");
    while (!pipe->Done && !pipe->Destroyed) game.Hand.Step();
    game.Hand.Wait(1.5f);
    CHECK_FALSE(report.IsActiveInScene());
    CHECK(Lecture::Holds(game.Listen(), *end));
    CHECK(report.IsActiveInScene());
}

TEST_CASE("A speech about water is never half above the gauge: it stands aside from it, or the gauge disappears") {
    for (const char* key : {"tut_water_hit_upgrade", "tut_water_hit_upgrade_deep"}) {
        CAPTURE(key);
        const auto lesson = std::ranges::find(GetEventLessons(), std::string_view(key), &EventLesson::Key);
        Lecture game;
        LessonSparks::Begin(*lesson);
        game.OpenLevel();
        game.Listen();
        LessonSparks::FindWater(game.TheLevel(), -20);  // on the left, where the speech would cover it
        const GuyManager& guys = GuyManager::Of(*game.Scene);
        for (int wait = 0; wait < 60 && !guys.IsPanelOpen(); ++wait) game.Hand.Wait(0.25f);
        REQUIRE(guys.IsPanelOpen());
        game.Hand.Step(2);
        const Engine::Node& gauge = *game.Scene->Find("hud/water");
        CHECK(IsUnderSpeech(gauge) == (gauge.GetOpacity() == 0));
        if (lesson->Lines[0].At) CHECK_FALSE(IsUnderSpeech(gauge));
        game.Listen();
        CHECK(gauge.GetOpacity() == 1);
    }
}

// Skipped by default. Run this test with --no-skip on a single core.
TEST_CASE("With all event lessons active, a frame of a busy level takes at most 2 ms" * doctest::skip()) {
    for (const bool isTaught : {false, true}) {
        Lecture game;
        const auto underground =
            std::ranges::find(GetEventLessons(), std::string_view("refinery_broken"), &EventLesson::Key);
        LessonSparks::Begin(*underground);  // prepares the land on which most lessons take place
        CampaignManager::Instance()->CampaignSave->TutorialData.SkipTutorials = !isTaught;
        game.OpenLevel();
        game.Listen();
        PlayStyle style = *FindPlayStyle("prospector");
        style.LeavesEarly = false;
        ScriptedPlayer player(game.TheLevel(), style);
        while (game.Data().CurrentTick < 5000) {
            player.Play();
            game.TheLevel().DoTick();
        }
        game.Listen();
        constexpr int Frames = 600;
        const auto start = std::chrono::steady_clock::now();
        game.Hand.Step(Frames);
        const std::chrono::duration<double, std::milli> spent = std::chrono::steady_clock::now() - start;
        MESSAGE((isTaught ? "with lessons: " : "without: "), spent.count() / Frames, " ms a frame");
        CHECK(spent.count() / Frames < 2);
    }
}
