/*
 * Checks the way of a clip from a played level to a file and back to the screen. A level records
 * its own input; StoreReplay takes that recording, the options and FileName describe the cut, and
 * SaveReplay writes both or opens a popup with a question or a refusal. The tests read the files
 * back through ClipFiles and replay them, comparing hashes of the level's data to find any
 * difference. Author gives most tests a private copy of the content folder, while the test about
 * tips needs a whole data folder made of links.
 */
#include <unistd.h>

#include <cmath>
#include <nlohmann/json.hpp>

#include "client/devtools/clips/ClipFiles.hpp"
#include "client/devtools/clips/ClipPanel.hpp"
#include "client/devtools/clips/TutorialReplayMaker.hpp"
#include "client/level/LevelScript.hpp"
#include "client/tutorials/TutorialReplayWindow.hpp"
#include "core/level/LevelHash.hpp"
#include "core/level/Replay.hpp"
#include "core/records/Json.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Tests the clip maker. Copies the game's clips and tips first, because the tests change them.
struct Author : ClientGame {
    // The folder must be created first, because copy() doesn't create missing parents. Only valve
    // gets its recording copied; the other clips exist here just as entries in clips.json.
    Author() {
        namespace fs = std::filesystem;
        fs::create_directories(Content / "tutorialReplays");
        const fs::path source = App.Options.DataFolder / "content";
        fs::copy(source / "clips.json", Content / "clips.json");
        fs::copy(source / "tutorialReplays/valve.json", Content / "tutorialReplays/valve.json");
    }
    // Plays a level whose rules were changed by an upgrade and a campaign.
    std::unique_ptr<Level> Play(int ticks) {
        LevelConfig rules = GetLevelRules("vantrel");
        // 1005 / 10 = 100.5. Rules and shapes differ from the defaults, so a clip that failed to
        // store them would replay differently.
        rules.RigPrice = Fix32::Ratio(1005, 10);
        rules.PipeDrillSpeed = {Fix32(33), Fix32(44)};
        LevelGenConfig shapes = LevelGenConfig::Classic();
        shapes.CompanyAmount = 1;
        auto level = Level::Create(rules, shapes, LevelGame::SomeLand(), TenantLevelInput{2}, true, true, false,
                                   Level::LATEST_REPLAY_VERSION);
        // The price is set after the level was created and isn't part of its rules, so the clip
        // has to store it separately.
        level->Data().EstatePrice = 321;
        // Buys the rig at -7.5, then a pipe from its elbow to (7.75, 40). These purchases are part
        // of the recording, so the replay must repeat them.
        Rig* rig = level->BuyRig(Fix32::Ratio(-15, 2));
        REQUIRE(rig);
        REQUIRE(level->BuyPipe(rig->Elbow(), {Fix32::Ratio(31, 4), Fix32(40)}));
        for (int i = 0; i < ticks; ++i) level->DoTick();
        return level;
    }
    // Initialised before Maker, which needs it, and after the base class, which provides
    // UserFolder. The constructor's body copies the files only after Maker exists.
    std::filesystem::path Content = UserFolder / "content";
    TutorialReplayMaker Maker{Content};
};

uint64_t HashAt(const RecordedLevel& recorded, int tick) {
    const auto replay = Replay::FromData(recorded.Data, recorded.Price);
    // The argument is the last tick to be done, and ticks count from 0. For 600 it is 599, which
    // matches 600 calls of DoTick().
    replay->DoTicksUntil(tick - 1);
    return HashLevel(replay->Level().Data());
}

}  // namespace

TEST_CASE("A clip contains everything that its level was created from, and is one of the game's clips") {
    Author author;
    const auto level = author.Play(600);
    TutorialReplayMaker& maker = author.Maker;
    maker.StoreReplay(*level);
    // Storing a level sets the end of the cut to the number of ticks played.
    CHECK(maker.Options.EndTick == 600);
    maker.Options.StartTick = 100;
    maker.Options.CameraPosition = {-12.5f, -30};
    maker.Options.CameraZoom = 0.4f;
    maker.Options.ShowHud = true;
    maker.FileName = "my_clip-1";
    maker.SaveReplay();
    REQUIRE_FALSE(maker.GetPopup());

    const RecordedLevel read = ClipFiles::ReadRecording(author.Content, "my_clip-1");
    CHECK(read.Price == 321);
    // Compared as JSON, so that every stored rule counts and not only those that affected these
    // 600 ticks.
    CHECK(ToJson(read.Data->Configuration) == ToJson(level->Replay->Configuration));
    CHECK(HashAt(read, 600) == HashLevel(level->Data()));

    // A second maker starts with its own options, so the values checked below can only come from
    // the files.
    TutorialReplayMaker other(author.Content);
    other.FileName = "my_clip-1";
    other.OpenReplay();
    CHECK(other.Options.StartTick == 100);
    CHECK(other.Options.CameraPosition == Engine::Vec2{-12.5f, -30});
    CHECK(other.Options.CameraZoom == 0.4f);
    CHECK(other.Options.ShowHud);
    // The game's own list comes from its original data and stays as it was, so the copy has one
    // entry more.
    CHECK(ClipFiles::ReadCuts(author.Content).size() == ClipList::Get().size() + 1);
    CHECK(ClipFiles::IsCutByHand(author.Content, "my_clip-1"));
    CHECK_FALSE(ClipFiles::IsCutByHand(author.Content, "valve"));
}

TEST_CASE("A clip of a deep level continues correctly") {
    Author author;
    DeepModeLevelGenConfig shapes = DeepModeLevelGenConfig::Classic();
    // Differs from the classic shapes, so that a recording without its own configuration would be
    // noticed.
    shapes.StartDepthGemChance = Fix32::Half();
    const auto level = Level::Create(GetUsualRules(true), shapes, DeepModeLevelGenInput{.Seed = 7}, TenantLevelInput{},
                                     true, true, false, Level::LATEST_REPLAY_VERSION);
    for (int i = 0; i < 300; ++i) level->DoTick();
    author.Maker.StoreReplay(*level);
    author.Maker.FileName = "deep";
    author.Maker.SaveReplay();
    REQUIRE_FALSE(author.Maker.GetPopup());
    const RecordedLevel read = ClipFiles::ReadRecording(author.Content, "deep");
    CHECK(ToJson(*read.Data->DeepModeGenConfig) == ToJson(shapes));
    CHECK(HashAt(read, 300) == HashLevel(level->Data()));
}

TEST_CASE("A tip that names a new clip shows it immediately") {
    namespace fs = std::filesystem;
    // The process ID keeps test runs at the same time out of each other's folder.
    const fs::path folder = fs::temp_directory_path() / ("gushmere-clips-" + std::to_string(::getpid()));
    const auto link = [](const fs::path& from, const fs::path& to) {
        fs::create_directories(to);
        for (const auto& entry : fs::directory_iterator(from)) {
            // These two need real copies: writing through a link would change the game's own data.
            if (entry.path().filename() != "content" && entry.path().filename() != "clips.json")
                fs::create_symlink(entry.path(), to / entry.path().filename());
        }
    };
    Engine::AppOptions options = Game::Options(false, folder / "user", true, GameOptions().SortingLayers);
    // The options now point to the new folder, and data keeps the original one as the source of
    // the links.
    const fs::path data = std::exchange(options.DataFolder, folder / "data");
    link(data, options.DataFolder);
    link(data / "content", options.DataFolder / "content");
    // Removes just the link made above. A real folder takes its place, so the new recording is
    // created there and not in the original.
    fs::remove(options.DataFolder / "content/tutorialReplays");
    link(data / "content/tutorialReplays", options.DataFolder / "content/tutorialReplays");
    fs::copy(data / "content/clips.json", options.DataFolder / "content/clips.json");
    {
        // The app lives in an inner block, so it is gone before its folder is deleted.
        Engine::App app(options);
        Begin(app, {.Language = "english"});
        const Tip tip{.BodyLocalizationKey = "", .NameLocalizationKey = "", .Replay = "by_hand"};
        CHECK_FALSE(tip.IsReplay());
        // Held while saving adds a clip to the list, so the entry must remain valid and unchanged.
        const TutorialReplayData* shown = ClipList::Find("valve");
        // The land has to be handed over before LoadLevel, so that the saved clip has a known seed
        // to compare.
        SceneSwitcher::Instance()->HandOver.LevelGenInput = LevelGame::SomeLand();
        Engine::Scene& scene = SceneSwitcher::Instance()->LoadLevel();
        Engine::Hand(app).Step(60);
        TutorialReplayMaker maker(options.DataFolder / "content");
        maker.StoreReplay(*LevelScript::Of(scene).level);
        maker.FileName = tip.Replay;
        maker.SaveReplay();
        // True without a restart: the running game must notice the clip that has just been saved.
        REQUIRE(tip.IsReplay());
        CHECK(RecordedLevel::Load(tip.Replay).Data->GenInput->Seed == LevelGame::SomeLand().Seed);
        CHECK(shown->ReplayData == "valve");  // the open window still shows the previous clip
    }
    // Deletes the links themselves, not the files they point to.
    fs::remove_all(folder);
}

TEST_CASE("A clip only replaces another one, and the right one, after a question") {
    Author author;
    const auto level = author.Play(50);
    TutorialReplayMaker& maker = author.Maker;
    maker.StoreReplay(*level);
    const auto startOf = [&](const char* name) {
        // Reads the file anew each time, so it sees only what was really saved. The name must
        // exist, as the result is used without a check.
        return FindIn(ClipFiles::ReadCuts(author.Content), &TutorialReplayData::ReplayData, std::string_view(name))
            ->StartTick;
    };
    const int before = startOf("valve");
    maker.Options.StartTick = 7;
    maker.FileName = "valve";
    maker.SaveReplay();
    REQUIRE(maker.GetPopup());
    CHECK(maker.GetPopup()->HasCancelButton);
    // Closing the popup means no, so the stored start stays the same.
    maker.ClosePopup();
    CHECK(startOf("valve") == before);
    maker.SaveReplay();
    maker.FileName = "mole";  // typed while the previous clip is being saved
    maker.Options.StartTick = 9;
    const int mole = startOf("mole");
    // The answer belongs to the clip that the question was about, with its options at that moment:
    // valve gets 7 and not 9, and mole stays untouched.
    maker.PressOk();
    CHECK(startOf("valve") == 7);
    CHECK(startOf("mole") == mole);
}

TEST_CASE("Unsuitable recordings are reported, and no file is written") {
    Author author;
    TutorialReplayMaker& maker = author.Maker;
    maker.FileName = "new";
    maker.SaveReplay();  // does nothing, because no level has been recorded yet
    CHECK_FALSE(maker.GetPopup());
    const auto refuses = [&](const std::string& word) {
        maker.SaveReplay();
        REQUIRE(maker.GetPopup());
        CHECK(maker.GetPopup()->Text.find(word) != std::string::npos);
        // Confirming a refusal only closes the popup; it must not save after all.
        maker.PressOk();
        CHECK_FALSE(std::filesystem::exists(author.Content / "tutorialReplays/new.json"));
    };
    const auto level = author.Play(50);
    maker.StoreReplay(*level);
    // An empty name, a path, a space and a letter outside ASCII are all refused. Digits,
    // underscores and hyphens are allowed, as in my_clip-1 above.
    for (const char* name : {"", "../new", "ne w", "新"}) {
        maker.FileName = name;
        refuses("letters");
    }
    maker.FileName = "new";
    // The recording has 50 ticks, so a start at 50 would leave nothing to show.
    maker.Options.StartTick = 50;
    refuses("ends after");
    maker.OpenReplay();
    REQUIRE(maker.GetPopup());
    CHECK(maker.GetPopup()->Text == "No file with the name: new hase been found!");
}

TEST_CASE("An unsaved clip can be watched and restarted with other options") {
    Author author;
    const auto level = author.Play(400);
    author.Maker.StoreReplay(*level);
    Engine::Node& canvas = author.App.OpenEmptyScene("screen").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    Engine::Node& node = canvas.AddChild("window");
    node.SetSize({320, 180});
    node.Add<Engine::Image>();
    auto& window = node.Add<TutorialReplayWindow>();
    for (const int start : {20, 300}) {
        author.Maker.Options.StartTick = start;
        // The preview is made from the stored recording in memory, as nothing has been saved.
        auto preview = author.Maker.showReplay();
        REQUIRE(preview);
        window.SetReplayData(preview->Cut, preview->Recording);
        author.Hand.Step(5);
        const int tick = LevelScript::Of(*author.App.FindScene("clip")).level->Data().CurrentTick;
        // The clip must begin at its start tick and not at 0. The second round uses the same
        // window, so it must jump to 300 instead of continuing from about 20.
        CHECK((tick >= start && tick < start + 20));
    }
    CHECK(author.GetLines() == "");
}

TEST_CASE("A clip's frame is drawn around the centre of its level, and disappears with its panel") {
    LevelGame game;
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    auto& panel = dynamic_cast<ClipPanel&>(Panels::Begin().Open("Clip maker"));
    panel.Maker->Options.CameraPosition = {35, 5};
    game.Hand.Step(3);
    // Grabs the frame at its centre and moves it by (10, 5), which must move the camera position
    // by the same amount.
    game.Hand.Drag(Engine::Vec2{35, 5}, Engine::Vec2{45, 10});
    const Engine::Vec2 now = panel.Maker->Options.CameraPosition;
    CHECK(std::abs(now.X - 45) < 0.2f);
    CHECK(std::abs(now.Y - 10) < 0.2f);
    Panels::Begin().Close("Clip maker");
    // The frame may only disappear in the steps after closing, so they come before the search.
    game.Hand.Step(2);
    CHECK(game.App.FindScene("level")->GetRoot().FindAll("clipFrame").empty());
    CHECK(game.GetLines() == "");
}
