#include "client/app/LeftLevel.hpp"
#include "client/app/MultiplayerSingleGame.hpp"
#include "client/app/drillfest/DrillfestChallengeDefinition.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/AreaDefinition.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/LevelHash.hpp"
#include "core/level/Replay.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "core/records/Json.hpp"
#include "tests/Processor.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/LevelGame.hpp"
#include "tests/client/level/ServerCheck.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Simulates a player who leaves levels of all kinds and continues them later. Each run has a different seed.
struct Leaver : LevelGame {
    Leaver() { Settings::ShowTutorials.Set(false); }

    // Plays until this fraction of the year has passed and the player has performed at least one action. Returns false
    // if the player ended the level.
    bool PlayOn(double share) {
        const std::shared_ptr<Level> kept = Script().level;
        Level& level = *kept;
        const PlayStyle& style = *FindPlayStyle(Seed % 2 ? "careless" : "refiner");
        ScriptedPlayer player(level, style);
        const double last = level.IsDeepMode() ? 100 : level.MonthEndTime(level.Data().LastMonth - 1).Double();
        while (!level.Data().Done && (player.Actions() == 0 || level.CurrentTime().Double() < last * share)) {
            player.Play();
            level.DoTick();
        }
        return !level.Data().Done;
    }
    // Closes the level and forgets everything that wasn't saved.
    void Leave() {
        App.FindScene("level")->Close();
        Hand.Step(2);
        Campaigns.CampaignSave.reset();
        Scenes.Reset();
    }
    // Changes all prices, as an update of the game might do.
    void ChangeRules() {
        for (Campaign::CampaignPtr& one : Campaigns.Campaigns) {
            auto changed = std::make_shared<Campaign::Campaign>(*one);
            changed->Config.RigPrice += Fix32(50);
            changed->DeepModeConfig.RigPrice += Fix32(50);
            one = std::move(changed);
        }
    }

    void BeginCampaign(const std::string& name) {
        Campaigns.CurrentSaveName = "mine";
        Campaigns.StartCampaign(Campaigns.FindCampaign(name), Seed, "");
        Scenes.Reset({GameType::Campaign});
    }
    void TakeLand() {
        auto& data = *Campaigns.CampaignData();
        std::vector<int> free;
        for (const auto& estate : data.Estates) {
            if (estate.AreaIndex == data.GetCurrentAreaIndex() && !estate.Played()) free.push_back(estate.ID);
        }
        data.ActivePlayer().CurrentEstateID = free.at(Seed % free.size());
    }
    std::optional<LevelProgressData> GetLeft(SingleGameSaveType type) {
        const auto save = SavefileHelper::Instance()->LoadSingleGameSave(type);
        return save ? save->LevelProgressData : std::nullopt;
    }

    uint64_t Seed = 1;
    CampaignManager& Campaigns = *CampaignManager::Instance();
};

struct Kind {
    std::string Name;
    std::function<void(Leaver&)> Begin, Return;
    bool IsOnline = false;  // online levels are verified by a server
};

void ReturnToCampaign(Leaver& game) { game.Scenes.ContinueCampaign("mine"); }

std::vector<Kind> CampaignKinds() {
    std::vector<Kind> kinds;
    for (const auto& campaign : CampaignManager::Instance()->Campaigns) {
        const std::string name = campaign->Name;
        if (name.ends_with("_online") || name.ends_with("_mpmap")) continue;
        for (const int occasion : {1, 2, 5, 9}) {
            kinds.push_back({name + ", year " + std::to_string(occasion),
                             [name, occasion](Leaver& game) {
                                 game.BeginCampaign(name);
                                 game.Campaigns.CampaignData()->Occasion = occasion;
                                 auto& player = game.Campaigns.CampaignData()->ActivePlayer();
                                 player.Diamonds = occasion % 2;
                                 for (const auto& one : game.Campaigns.Campaign()->Upgrades) {
                                     if (std::ssize(player.OwnedUpgrades) < occasion - 1)
                                         player.OwnedUpgrades.push_back(one.Name);
                                 }
                                 game.TakeLand();
                                 game.OpenLevel();
                             },
                             ReturnToCampaign});
        }
        for (const int occasion : campaign->DeepmodeOccassions) {
            kinds.push_back({name + ", deep in year " + std::to_string(occasion),
                             [name, occasion](Leaver& game) {
                                 game.BeginCampaign(name);
                                 game.Campaigns.CampaignData()->Occasion = occasion;
                                 game.Scenes.HandOver.Kind.DeepMode = true;
                                 game.OpenLevel();
                             },
                             ReturnToCampaign});
        }
        if (!campaign->BonusIslandInput) continue;
        kinds.push_back({name + ", its island",
                         [name](Leaver& game) {
                             game.BeginCampaign(name);
                             game.Campaigns.GiftedBonusIsland = true;
                             game.OpenLevel();
                         },
                         ReturnToCampaign});
    }
    kinds.push_back({"gushmere, the first land of a beginner",
                     [](Leaver& game) {
                         game.BeginCampaign("gushmere");
                         game.Campaigns.CampaignSave->TutorialData.BeginnerTutorialEnabled = true;
                         game.TakeLand();
                         game.OpenLevel();
                         CHECK(game.Data().Companies.Count() == 1);
                     },
                     ReturnToCampaign});
    return kinds;
}

std::vector<Kind> SingleKinds() {
    std::vector<Kind> kinds;
    for (const AreaDefinition& area : AreaDefinitions::Get()) {
        const auto makeLevel = [&area](const Leaver& game) {
            SceneSwitcher::ServerLevel level;
            if (area.IsDeepMode) {
                level.Input = DeepModeLevelGenInput{game.Seed, area.startingMoney, 3, 3, area.provinceName};
            } else {
                LevelGenInput input = LevelGenInput::SampleInput(game.Seed);
                input.StartingMoney = area.startingMoney;
                input.Province = area.provinceName;
                level.Input = input;
            }
            const auto campaign = area.GetCampaign();
            level.Rules = area.GetLevelConfig(campaign, area.IsDeepMode);
            level.CampaignName = area.campaignConfig;
            for (const std::string& name : area.startingUpgrades) level.UpgradeNames += name + ",";
            level.Dynamites = area.startingDynamite;
            return level;
        };
        kinds.push_back({"a land of the menu: " + area.provinceName,
                         [&area, makeLevel](Leaver& game) {
                             const auto level = makeLevel(game);
                             game.Scenes.LoadSingleGame(level.Input, level.Rules,
                                                        area.GetStartingUpgrades(area.GetCampaign()),
                                                        {level.Dynamites});
                         },
                         [](Leaver& game) { CHECK(game.Scenes.ContinueSingleGame()); }});
        kinds.push_back({"a challenge: " + area.provinceName,
                         [makeLevel](Leaver& game) { game.Scenes.LoadChallenge(makeLevel(game), 12); },
                         [makeLevel](Leaver& game) {
                             const auto left = game.GetLeft(SingleGameSaveType::WeeklyChallenge);
                             game.Scenes.ContinueChallenge(left.value(), makeLevel(game), 12);
                         },
                         true});
        if (area.IsDeepMode) continue;
        kinds.push_back({"one land against others: " + area.provinceName,
                         [makeLevel](Leaver& game) {
                             auto level = makeLevel(game);
                             level.Dynamites = 0;
                             game.Scenes.LoadMultiplayerSingleGame(level, {});
                         },
                         [makeLevel](Leaver& game) {
                             auto level = makeLevel(game);
                             level.Dynamites = 0;
                             const auto left = game.GetLeft(SingleGameSaveType::MultiplayerSingleGame);
                             game.Scenes.ContinueMultiplayerSingleGame(left.value(), level, {});
                         },
                         true});
    }
    for (const DrillfestSeedChallenge& level : DrillfestChallenges::Get().levels) {
        kinds.push_back({"a land of the Drillfest: " + level.seedString, [&level](Leaver&) { level.StartDrillfest(); },
                         [&level](Leaver&) { level.ContinueDrillfest(); }});
    }
    return kinds;
}

}  // namespace

// The environment variable LEVELS=20 sets the number of seeds for each kind of level.
TEST_CASE("Levels of all kinds continue exactly as they were left, even if their definitions change") {
    const unsigned seeds = ReadNumber("LEVELS", 1);
    Leaver game;
    int left = 0, identical = 0;
    for (const auto& kinds : {CampaignKinds(), SingleKinds()}) {
        for (const Kind& kind : kinds) {
            for (uint64_t i = 0; i < seeds * 2; ++i) {
                game.Seed = 77 + i / 2;
                const double share = i % 2 ? 0.8 : 0.05;
                CAPTURE(kind.Name);
                CAPTURE(game.Seed);
                CAPTURE(share);
                // The previous result is sent when it is on the disk. If that fails, the game returns to the menu.
                SavefileHelper::Instance()->FinishWriting();
                game.Hand.Step(5);
                kind.Begin(game);
                REQUIRE(game.Reaches("level"));
                if (!game.PlayOn(share)) {
                    game.Hand.Step(3);
                    continue;
                }
                ++left;
                const std::shared_ptr<Level> before = game.Script().level;
                game.Leave();
                game.ChangeRules();
                kind.Return(game);
                INFO(game.GetLines());
                if (!game.Reaches("level")) {
                    FAIL_CHECK("it can't be gone on with");
                    continue;
                }
                Level& after = game.TheLevel();
                const std::string difference = FirstDifference(before->Data(), after.Data());
                CHECK(difference == "");
                CHECK(ToJson(before->Config()) == ToJson(after.Config()));
                identical += difference.empty();

                game.EndLevel();
                if (kind.IsOnline) CHECK(CheckAsServer(after) == GetShownProfit(after));
                game.Hand.Step(3);
            }
        }
    }
    MESSAGE(left << " levels left, " << identical << " identical");
}

TEST_CASE("A finished level is recorded when its player comes back") {
    Leaver game;
    game.BeginCampaign("gushmere");
    game.Campaigns.CampaignData()->Occasion = 5;
    game.TakeLand();
    game.OpenLevel();
    game.PlayOn(0.5);
    game.Leave();
    auto save = SavefileHelper::Instance()->LoadCampaign("mine");
    auto& left = *save->LevelProgressData;
    ReplayData shorter = UnpackOrigin(left.Origin);
    shorter.Configuration.LastMonth = 3;
    left.Origin = PackOrigin(shorter);
    REQUIRE(SavefileHelper::Instance()->SaveCampaign(*save, "mine"));
    ReturnToCampaign(game);
    CHECK(game.Reaches("report/excerpt"));
    CHECK(game.Campaigns.CampaignData()->Occasion == 6);
    CHECK_FALSE(SavefileHelper::Instance()->LoadCampaign("mine")->LevelProgressData);
}

TEST_CASE("Input that was held down when the game ended isn't continued: refineries don't overheat") {
    LevelGame game;
    ReplayData source;
    source.Configuration = GetLevelRules("underground");
    source.GenConfig = LevelGenConfig::Classic();
    source.GenInput = LevelGenInput::SampleInput(42);
    source.TenantLevelInput.emplace();
    source.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    source.Configuration.SiloConversionPrice = source.Configuration.RefineryPrice = Fix32(1);
    source.LastTick = -1;
    const auto played = Replay::FromData(std::make_shared<ReplayData>(source), 0)->ResumePlaying();
    played->CheatMoney(Fix32(9000));
    Silo* silo = nullptr;
    for (int i = -200; i < 200 && !silo; i += 20) silo = played->BuySilo(Fix32(i));
    REQUIRE(silo);
    REQUIRE(played->ConvertSiloToRefinery(*silo));
    played->DoTick();
    played->SetRefineryBoosted(played->Data().Refineries[0], true);
    const auto back = LeftLevel(std::make_shared<ReplayData>(*played->Replay), 0).Resume();
    CHECK_FALSE(back->Data().Refineries[0].Boosted);
    // The resumed level must have recorded the command, which takes effect in the next tick.
    CHECK(back->Replay->Commands.back().CommandID == CommandIDs::REFINERYSETBOOSTED);
}

TEST_CASE("A level without an end pauses after an hour without its player, and only then") {
    LevelGame game;
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    game.TheLevel().SetCalendarStopped(true);
    for (const bool isPlayed : {true, false}) {
        CAPTURE(isPlayed);
        for (int i = 0; i < 50'000; ++i) game.TheLevel().DoTick();
        if (isPlayed) REQUIRE(game.TheLevel().BuyRig(Fix32(0)));
        game.Hand.Step(2);
        CHECK_FALSE(game.App.FindScene("level")->IsPaused());
    }
    for (int i = 0; i < 50'000; ++i) game.TheLevel().DoTick();
    game.Hand.Step(2);
    CHECK(game.App.FindScene("level")->IsPaused());
}

TEST_CASE("Resuming a level of many hours never blocks the window, and one that no calendar allows is set aside") {
    for (const int ticks : {1'000'000, 9'000'000}) {  // 14 hours, five days
        CAPTURE(ticks);
        Leaver game;
        game.Scenes.Reset({GameType::SingleGame});
        game.OpenLevel();
        game.TheLevel().SetCalendarStopped(true);
        game.Hand.Wait(1);
        game.Leave();
        auto save = SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::SingleGame).value();
        save.LevelProgressData->LastTick = ticks;
        REQUIRE(SavefileHelper::Instance()->SaveSingleGameSave(save));

        REQUIRE(game.Scenes.ContinueSingleGame());
        double longest = 0;
        const auto isOpen = [&] { return game.App.FindScene("level") && game.App.FindScene("level")->IsActive(); };
        for (int i = 0; i < 2000 && !isOpen(); ++i) {
            const double begun = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
            game.Hand.Step();
            longest = std::max(longest, ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - begun);
        }
        CHECK(longest < 0.5);
        const bool isSetAside = ticks > 1'000'000;
        CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().size() == isSetAside);
        if (!isSetAside) CHECK(game.Data().CurrentTick >= ticks);
        game.TakeLines("longer than a level can last");
    }
}
