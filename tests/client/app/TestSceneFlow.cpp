#include <algorithm>
#include <functional>
#include <set>
#include <stdexcept>

#include "client/app/LevelOptions.hpp"
#include "client/app/LoadingScreenManager.hpp"
#include "client/app/LoadingTips.hpp"
#include "client/app/RuntimeInitialization.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/TimeManager.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/LevelScript.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/records/Json.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/net/Http.hpp"
#include "engine/text/Label.hpp"
#include "engine/text/RichText.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Flow : ClientGame {
    Flow() { Settings::SkipLoadingScreen.Set(false); }
    bool IsOpen(const char* name) const {
        const Engine::Scene* scene = App.FindScene(name);
        return scene && scene->IsActive();
    }
    SceneSwitcher& Scenes = *SceneSwitcher::Instance();
};

LevelConfig ClassicRules() { return GetUsualRules(false); }

}  // namespace

TEST_CASE("The loading screen opens a level when everything is loaded and the player continues") {
    Flow game;
    Engine::Promise<> answer;
    LoadingScreenManager::Instance().AddLoadingPromise([&] {
        // The scene loader has reset the values of the previous game.
        CHECK(game.Scenes.HandOver.Kind.Type == GameType::SingleGame);
        CHECK(game.Scenes.HandOver.EstateCost == 0);
        game.Scenes.HandOver.LevelGenInput = MakeLevelInput(3, "snow");
        return answer;
    });
    game.Scenes.HandOver.EstateCost = 5;
    game.Scenes.LoadSingleGame();
    game.Hand.Wait(1);
    CHECK_THROWS(game.Hand.Click("continueObject"));
    answer.Resolve();
    game.Hand.Wait(1);
    CHECK_FALSE(game.IsOpen("level"));
    game.Hand.Click("continueObject");
    game.Hand.Step(2);
    REQUIRE(game.IsOpen("level"));
    CHECK(LevelScript::Of(*game.App.FindScene("level")).province == "snow");
    CHECK_FALSE(game.App.GetOverlay().Find("loadingScreen")->IsActive());
    CHECK(game.Lines == std::vector<std::string>{});
}

TEST_CASE("Loading errors are shown, and the player returns to the previous screen") {
    for (const bool isOffline : {true, false}) {
        CAPTURE(isOffline);
        Flow game;
        game.Scenes.LoadExcerpt(false);
        game.Hand.Step();
        LoadingScreenManager::Instance().AddLoadingPromise([&]() -> Engine::Promise<> {
            if (isOffline) return Engine::Promise<>::Rejected(Engine::HttpError("nobody answers", {}));
            throw std::runtime_error("a broken save");
        });
        game.Scenes.LoadSingleGame();
        game.Hand.Wait(1);
        CHECK_FALSE(game.App.FindScene("level"));
        const std::string text = game.Hand.Find("noHeaderBodyText").Require<Engine::Label>().Text;
        CHECK((text.find("server") != std::string::npos) == isOffline);
        game.Hand.Click("okButton");
        game.Hand.Step(2);
        CHECK(game.IsOpen("report/excerpt"));
        CHECK_FALSE(game.App.GetOverlay().Find("loadingScreen")->IsActive());
        CHECK(game.TakeLines(isOffline ? "didn't send" : "loading a scene") == 1);
    }
}

TEST_CASE("A player who leaves the loading screen early isn't told about its errors") {
    Flow game;
    Engine::Promise<> answer;
    LoadingScreenManager::Instance().AddLoadingPromise([&] { return answer; });
    game.Scenes.LoadSingleGame();
    answer.Reject(std::runtime_error("no line"));
    answer = {};
    game.Scenes.LoadMenu(MenuState::START);
    game.Hand.Wait(1);
    game.Hand.Click("continueObject");
    game.Hand.Step(2);
    CHECK(game.IsOpen(SceneNames::MenuSceneName));
    CHECK(game.Lines == std::vector<std::string>{});
}

TEST_CASE("The menu's music continues in the start screen, and ends when a game begins") {
    Flow game;
    const auto hasMusicAfter = [&](std::function<void()> leave) {
        game.App.MainThread.Post(std::move(leave));  // within a frame, as after a press
        game.Hand.Step();
        game.App.Audio.Render(2);  // music that has been stopped fades out
        return std::ranges::max(game.App.Audio.Render(2)) > 0;
    };
    CHECK(hasMusicAfter([&] { game.Scenes.LoadScene(SceneNames::MenuSceneName); }));
    CHECK(hasMusicAfter([&] { game.Scenes.LoadStartupScreen(false); }));
    CHECK(hasMusicAfter([&] { game.Scenes.LoadScene(SceneNames::MenuSceneName); }));
    CHECK_FALSE(hasMusicAfter([&] { game.Scenes.LoadSingleGame(); }));
}

TEST_CASE("The start screen names the developer and the publisher in the language that was chosen there") {
    Flow game;
    game.Scenes.LoadStartupScreen(false);
    game.Hand.Step(2);
    LanguageSettings::Instance()->SetLanguage("chinese");
    const auto& label = game.Hand.Find("publishingInfoStartScreen").Require<Engine::Label>();
    CHECK(label.Text.starts_with(Localization::GetString("publishing_info")));
}

TEST_CASE("A report closes to the place from which its level was opened") {
    struct Case {
        GameType Type;
        std::optional<PreReplayMenuState> Before;
        const char* Scene;
        MenuState Page;
    };
    using enum ProfileMenuOpenedFrom;
    const auto profile = [](ProfileMenuOpenedFrom from) {
        return PreReplayMenuState::ProfileMenuState(1, "Anna", from);
    };
    for (const Case& one :
         {Case{GameType::Plain, {}, "main_menu", MenuState::START},
          Case{GameType::OnlineGame, {}, "main_menu", MenuState::MULTIPLAYER},
          Case{GameType::Campaign, {}, "town", MenuState::LOGIN},
          Case{GameType::Plain, PreReplayMenuState::ChallengeMenuState(), "main_menu", MenuState::START},
          Case{GameType::Plain, PreReplayMenuState::LeaderBoardMenuState(LeaderBoardTab::TOP_SCORE, 2, 1), "main_menu",
               MenuState::CHALLENGE},
          Case{GameType::OnlineGame, PreReplayMenuState::SingleGameMatchRecap(8), "main_menu", MenuState::MULTIPLAYER},
          Case{GameType::Plain, profile(LEADERBOARD), "main_menu", MenuState::CHALLENGE},
          Case{GameType::Plain, profile(MP_MENU), "main_menu", MenuState::MULTIPLAYER},
          Case{GameType::Plain, profile(MP_TOWN), "town", MenuState::LOGIN}}) {
        Flow game;
        game.Scenes.MenuState = MenuState::LOGIN;
        game.Scenes.HandOver.Kind = {one.Type};
        game.Scenes.HandOver.PreReplayMenuState = one.Before;
        if (one.Before) game.Scenes.HandOver.Watch({}, Level::LATEST_REPLAY_VERSION);
        game.Scenes.CloseExcerpt();
        CHECK(game.Scenes.MenuState == one.Page);  // the value is kept until the menu has read it
        game.Hand.Step(2);
        CHECK(game.App.FindScene(one.Scene));
    }
}

TEST_CASE("Upgrades are applied once, in the campaign's order") {
    Flow game;
    const auto campaign = CampaignManager::Instance()->FindCampaign("gushmere");
    const std::string first = campaign->Upgrades[0].Name, second = campaign->Upgrades[1].Name;
    LevelConfig expected = ClassicRules();
    SceneSwitcher::ApplyUpgrades(expected, std::span(campaign->Upgrades).first(2));
    CHECK(ToJson(expected) != ToJson(ClassicRules()));
    const auto apply = [](const std::string& names) {
        LevelConfig rules = ClassicRules();
        SceneSwitcher::ApplyUpgradesToLevelConfig(rules, names, "gushmere");
        return ToJson(rules);
    };
    CHECK(apply(second + "," + first + "," + second + ",nonsense") == ToJson(expected));
    CHECK(apply(first + ", " + second) == apply(first));
    CHECK(apply("") == ToJson(ClassicRules()));
    LevelConfig rules;
    CHECK_THROWS(SceneSwitcher::ApplyUpgradesToLevelConfig(rules, first, "nowhere"));
}

TEST_CASE("An interrupted challenge continues with its rules, inputs and commands") {
    Flow game;
    game.App.Preferences.SetInt("Settings.SkipLoadingScreen", 1);
    const SceneSwitcher::ServerLevel given{MakeLevelInput(7, "fertile"), ClassicRules(), "", "gushmere", 2};
    game.Scenes.LoadChallenge(given, 12);
    game.Hand.Step(5);
    const auto running = [&]() -> Level& { return *LevelScript::Of(*game.App.FindScene("level")).level; };
    REQUIRE(running().BuyRig(Fix32(0)));
    game.Hand.Step(20);
    const auto money = running().Data().Money;
    game.Scenes.LoadMenu(MenuState::CHALLENGE);
    CHECK_FALSE(game.Scenes.HandOver.Kind.IsChallenge());
    game.Hand.Step();
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::WeeklyChallenge);
    REQUIRE(save);
    game.Scenes.ContinueChallenge(*save->LevelProgressData, given, 12);
    game.Hand.Step(4);
    CHECK(game.Scenes.HandOver.Kind.GetSaveType() == SingleGameSaveType::WeeklyChallenge);
    CHECK(running().Data().Rigs.Count() == 1);
    CHECK(running().Data().Money == money);
    CHECK(running().Data().TenantLevelInput->OwnedDynamites == 2);
}

TEST_CASE("A challenge generated before a rule change plays by the old rules") {
    Flow game;
    game.App.Preferences.SetInt("Settings.SkipLoadingScreen", 1);
    constexpr int PreviousVersion = Level::LATEST_REPLAY_VERSION - 1;
    game.Scenes.LoadChallenge({MakeLevelInput(7, "fertile"), ClassicRules(), "", "gushmere", 0, PreviousVersion}, 12);
    game.Hand.Step(5);
    const Level& level = *LevelScript::Of(*game.App.FindScene("level")).level;
    CHECK(level.ReplayVersion == PreviousVersion);
    CHECK(level.Replay->ReplayVersion == PreviousVersion);
}

TEST_CASE("A level that couldn't be resumed doesn't replace the next one") {
    Flow game;
    game.Scenes.LoadExcerpt(false);
    game.Hand.Step();
    LevelProgressData left;
    left.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    left.TenantLevelInput = TenantLevelInput{};
    LoadingScreenManager::Instance().AddLoadingPromise(
        [] { return Engine::Promise<>::Rejected(std::runtime_error("no line")); });
    game.Scenes.ContinueChallenge(left, {MakeLevelInput(7, "fertile"), ClassicRules(), "", "gushmere"}, 12);
    game.Hand.Wait(1);
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    REQUIRE(game.IsOpen("report/excerpt"));
    game.App.Preferences.SetInt("Settings.SkipLoadingScreen", 1);
    game.Scenes.LoadSingleGame(MakeLevelInput(8, "snow"), ClassicRules(), {}, {});
    game.Hand.Step(5);
    CHECK(LevelScript::Of(*game.App.FindScene("level")).province == "snow");
}

TEST_CASE("Loading tips match the player's progress and the campaign") {
    Flow game;
    const auto has = [](const char* name) {
        const auto tips = GetLoadingTips();
        return std::ranges::any_of(tips, [&](const Tip* tip) { return tip->NameLocalizationKey == name; });
    };
    GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    CHECK(has("tip_name_dowser"));
    CHECK_FALSE(has("tip_name_dynamite"));  // this tip belongs to the underground campaign
    CHECK_FALSE(has("tip_name_deal"));      // this tip belongs to the Vantrel campaign
    progress.HighestUndergroundArea = progress.HighestVantrelArea = 0;
    CHECK(has("tip_name_dynamite"));
    CHECK(has("tip_name_deal"));
    CHECK(has("tip_name_auction"));
    game.Scenes.HandOver.LevelGenInput.emplace();
    CHECK_FALSE(has("tip_name_auction"));  // single lands have no auction
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(campaigns.FindCampaign("vantrel"), 1, "");
    game.Scenes.HandOver.Kind = {GameType::Campaign};
    CHECK(has("tip_name_auction"));
    CHECK_FALSE(has("tip_name_dynamite"));
    CHECK(has("tip_name_deal"));
    campaigns.StartCampaign(campaigns.FindCampaign(CampaignManager::GUSHMERE), 1, "");
    CHECK_FALSE(has("tip_name_early"));  // the tip is about something beginners can't do yet
    campaigns.CampaignSave->TutorialData.SkipTutorials = true;
    CHECK(has("tip_name_early"));
    campaigns.CampaignSave->TutorialData.SkipTutorials = false;
    campaigns.CampaignData()->Occasion = 5;
    CHECK(has("tip_name_early"));
    CHECK_FALSE(has("tip_name_mole"));  // this tip only appears after the tool was bought
    campaigns.CampaignData()->ActivePlayer().OwnedUpgrades.push_back("mole");
    CHECK(has("tip_name_mole"));
}

TEST_CASE("No loading tip is repeated before all have been shown") {
    Flow game;
    const size_t all = GetLoadingTips().size();
    std::vector<const Tip*> told;
    for (size_t i = 0; i <= all; ++i) {
        Engine::Random random;  // a new random generator each time, as after restarts of the game
        told.push_back(ChooseLoadingTip(random));
    }
    CHECK(told.front()->ComesFirst);
    CHECK(told[all] != told[all - 1]);
    told.pop_back();
    CHECK(std::set(told.begin(), told.end()).size() == all);
}

TEST_CASE("An error in one startup step is reported and doesn't affect the other steps") {
    ClientGame game;
    static int runs = 0;
    constexpr RuntimeInitialization::Step steps[] = {{"one", [] { ++runs; }},
                                                     {"two", [] { throw std::runtime_error("a <b>broken</b> disk"); }},
                                                     {"three", [] { ++runs; }}};
    RuntimeInitialization::Run(steps);
    CHECK(runs == 2);
    game.Hand.Step();
    const std::string text = game.Hand.Find("noHeaderBodyText").Require<Engine::Label>().Text;
    CHECK(text.ends_with(Engine::PlainText("a <b>broken</b> disk")));
    CHECK(game.TakeLines("Initialization exception: two") == 1);
}

TEST_CASE("After startup the player is logged in, and the log only contains refusals by servers") {
    ClientGame game;
    SavefileHelper::Instance()->SaveLoginSession(
        {.Token = "open sesame", .Username = "Anna", .Expiration = {DateTime::MaxTicks}});
    RuntimeInitialization::Run();
    CHECK(MultiplayerManager::Instance()->LoggedIn());
    CHECK(MultiplayerManager::Instance()->Session.Username == "Anna");
    Engine::Promise<>::Rejected(Engine::HttpError("no answer", {}));
    CHECK(game.Lines == std::vector<std::string>{});
    Engine::HttpResponse refusal;
    refusal.Status = 500;
    Engine::Promise<>::Rejected(Engine::HttpError("status 500 (GET http://server/game)", refusal));
    CHECK(game.TakeLines("Exception on request uri: status 500 (GET http://server/game)") == 1);
    Engine::SetUnhandledFailureHook({});
}

TEST_CASE("Machine sounds stop while the game is paused") {
    ClientGame game;
    Engine::Audio& audio = game.App.Audio;
    const Engine::Sound* drill = audio.GetSound("level/dynamite_fuse");
    audio.Play(drill, {.Loops = true, .PlaysWhilePaused = false});
    const auto isHeard = [&] {
        audio.Render(0.2f);
        const std::vector<float> sound = audio.Render(0.2f);
        return std::ranges::any_of(sound, [](float one) { return one != 0; });
    };
    Engine::Scene& scene = game.App.OpenEmptyScene("level");
    CHECK(isHeard());
    TimeManager::Pause menu = TimeManager::Of(scene).Hold(), intro = TimeManager::Of(scene).Hold();
    CHECK_FALSE(isHeard());
    menu = {};
    CHECK_FALSE(isHeard());
    scene.Close();
    game.Hand.Step();
    intro = {};
    CHECK(isHeard());
}

TEST_CASE("A campaign begins in its town, with the name of its save") {
    Flow game;
    CampaignManager& campaigns = *CampaignManager::Instance();
    const auto definition = campaigns.FindCampaign("gushmere");
    game.Scenes.HandOver.Kind = {GameType::OnlineGame};  // a value left over from the previous game
    game.Scenes.BeginCampaign(definition, definition->PossibleTenants[1].Name, "gushmere");
    game.Hand.Step(2);
    CHECK(game.App.FindScene("town"));
    CHECK(campaigns.IsInitialTutorial());
    CHECK(campaigns.CampaignData()->ActivePlayer().Name == definition->PossibleTenants[1].Name);
    CHECK_THROWS(game.Scenes.BeginCampaign(definition, "nobody", "other"));
    CHECK(campaigns.CurrentSaveName == "gushmere");
    CHECK_THROWS(game.Scenes.LoadTownMultiplayer());
}

TEST_CASE("A challenge's recording plays; if it is invalid, the player stays on the page") {
    Flow game;
    game.App.Preferences.SetInt("Settings.SkipLoadingScreen", 1);
    game.Scenes.LoadExcerpt(false);
    const LevelCommand rig{2, CommandIDs::BUYRIG, -1, {Fix32(0)}};
    Multiplayer::Models::GetChallengeReplay replay;
    replay.ReplayCommandsBase64 = ToBase64(std::vector{rig});
    replay.LevelInput.Seed = 7;
    replay.LevelInput.Province = "fertile";
    replay.LevelInput.OilSupply = 20000;
    replay.LevelInput.StartingMoney = 3000;
    replay.LevelInput.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    replay.LevelInput.LevelConfig = ToJson(ClassicRules());
    auto broken = replay;
    broken.ReplayCommandsBase64 = "bm90aGluZw==";
    CHECK_THROWS(game.Scenes.LoadChallengeReplay(broken, {}));
    broken = replay;
    broken.LevelInput.LevelConfig = "{";
    CHECK_THROWS(game.Scenes.LoadChallengeReplay(broken, {}));
    game.Hand.Step(2);
    CHECK(game.IsOpen("report/excerpt"));
    CHECK_FALSE(game.Scenes.HasReplay());
    game.Scenes.LoadChallengeReplay(replay, ReplayInfo::CreateChallengeInfo("Anna", {}, {}));
    game.Hand.Step(20);
    const Level& level = *LevelScript::Of(*game.App.FindScene("level")).level;
    CHECK(level.IsReplay);
    CHECK(level.Data().Rigs.Count() == 1);
}
