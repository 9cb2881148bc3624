#include <fstream>

#include "client/app/LoadingScreenManager.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/GameSaveAnim.hpp"
#include "client/campaign/LandPicture.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/SaveTexts.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/mpcampaign/CampaignLoader.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/town/street/MainStreet.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/level/LevelHash.hpp"
#include "tests/client/LevelGame.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Campaigner : LevelGame {
    void Begin(const char* campaign, bool hasTutorials = false) {
        Settings::ShowTutorials.Set(hasTutorials);
        Campaigns.CurrentSaveName = "mine";
        Campaigns.StartCampaign(Campaigns.FindCampaign(campaign), 77, "");
        Scenes.Reset({GameType::Campaign});
    }
    Campaign::CampaignData& CampaignData() { return *Campaigns.CampaignData(); }
    Campaign::TenantData& Player() { return CampaignData().ActivePlayer(); }
    void TakeLand() {
        const auto free = std::ranges::find_if(CampaignData().Estates, [&](const Campaign::Estate& estate) {
            return estate.AreaIndex == CampaignData().GetCurrentAreaIndex() && !estate.Played();
        });
        Player().CurrentEstateID = free->ID;
    }
    void Work() {
        if (TheLevel().IsDeepMode()) {
            Elbow& top = TheLevel().Data().Elbows[0];
            REQUIRE(TheLevel().BuyPipe(top, top.Position + GamePosition(Fix32(0), Fix32(60))));
        } else {
            TheLevel().BuyRig(Fix32(0));
            TheLevel().BuyWagon(Fix32(60));
        }
        Hand.Wait(3);
    }
    // Closes the level like a player who quits, and continues from the saved file.
    void LeaveAndLoad() {
        App.FindScene("level")->Close();
        Hand.Step(2);
        Campaigns.CampaignSave.reset();
        Scenes.ContinueCampaign("mine");
    }

    CampaignManager& Campaigns = *CampaignManager::Instance();
    SavefileHelper& Saves = *SavefileHelper::Instance();
};

}  // namespace

TEST_CASE("If lessons are switched off after a campaign has begun, a normal level replaces the beginner's") {
    Campaigner game;
    game.Begin("gushmere", true);
    REQUIRE(game.Campaigns.IsInitialTutorial());
    SetBool("Settings.ShowTutorials", false);
    CHECK_FALSE(game.Campaigns.IsInitialTutorial());
    game.TakeLand();
    SetBool("Settings.ShowTutorials", true);  // enabled too late: the land was already chosen without the tutorial
    game.OpenLevel();
    CHECK(game.TheLevel().ReplayRecordingEnabled);
    CHECK(game.TheLevel().Data().EstatePrice == game.Player().GetCurrentEstate(game.CampaignData())->Price);
}

TEST_CASE("A save contains the progress of its year") {
    Campaigner game;
    game.Begin("gushmere");
    const CampaignSave untouched = *game.Campaigns.CampaignSave;
    game.TakeLand();
    game.OpenLevel();
    game.Work();
    game.Hand.Wait(15);
    const auto date = game.TheLevel().CurrentDate();
    REQUIRE(date.Month == 1);
    REQUIRE(LevelScript::Of(*game.App.FindScene("level")).SaveLevelProgress());
    const auto played = game.Saves.PeekCampaign("mine");
    REQUIRE(played);
    CHECK(DescribePlay(*played) ==
          DescribePlay(untouched) + ", day " + std::to_string(date.Day) + " on its land, rigs: 1");
    CHECK(HasMoreProgress(*played, untouched));
    CHECK_FALSE(HasMoreProgress(untouched, *played));
}

TEST_CASE("With lessons switched off in the beginner's level, it still doesn't count") {
    Campaigner game;
    game.Begin("gushmere", true);
    game.OpenLevel();
    REQUIRE_FALSE(game.TheLevel().ReplayRecordingEnabled);
    SetBool("Settings.ShowTutorials", false);
    game.EndLevel();
    REQUIRE(game.Reaches("town"));
    CHECK(game.CampaignData().Occasion == 1);
}

TEST_CASE("A campaign level can be left, resumed, finished and recorded") {
    for (const bool isForBeginners : {false, true}) {
        CAPTURE(isForBeginners);
        Campaigner game;
        game.Begin("gushmere", isForBeginners);
        game.Campaigns.CampaignSave->TutorialData.IsInitialTutorial = false;
        Settings::ShowTutorials.Set(false);  // otherwise the lessons would start again
        game.TakeLand();
        game.OpenLevel();
        CHECK(game.TheLevel().Data().Companies.Count() == (isForBeginners ? 1 : 2));
        game.Work();
        const uint64_t left = HashLevel(game.TheLevel().Data());
        game.LeaveAndLoad();
        REQUIRE(game.Reaches("level"));
        CHECK(game.TheLevel().Data().Rigs.Count() == 1);
        CHECK(HashLevel(game.TheLevel().Data()) == left);

        const int money = game.Player().Money();
        game.EndLevel();
        const int profit = game.TheLevel().Stats->CalcMoneyEarned();
        CHECK(profit < 0);
        CHECK(game.Player().Money() == money + profit);
        CHECK(game.CampaignData().Occasion == 2);
        game.Hand.Step(5);
        CHECK(game.App.FindScene("report/excerpt"));

        const auto saved = game.Saves.LoadCampaign("mine");
        REQUIRE(saved);
        CHECK(saved->CampaignData->Occasion == 2);
        CHECK(saved->CampaignData->ActivePlayer().Money() == money + profit);
        CHECK_FALSE(saved->LevelProgressData);
        REQUIRE(saved->LastLevelStats);
        CHECK(saved->LastLevelStats->CalcMoneyEarned() == profit);

        // A player who quits during the report still gets all the news afterwards, but only once.
        const auto comeBack = [&](const char* from) {
            game.App.FindScene(from)->Close();
            game.Hand.Step(2);
            game.Campaigns.CampaignSave.reset();
            game.Scenes.ContinueCampaign("mine");
            REQUIRE(game.Reaches("town"));
            game.Hand.Step(3);
            return MainStreet::Of(*game.App.FindScene("town")).GetOpenScreen() != nullptr;
        };
        CHECK(comeBack("report/excerpt"));
        game.Saves.FinishWriting();
        LevelStats& lastYear = *game.Campaigns.CampaignSave->LastLevelStats;
        RestoreLandPicture(lastYear);
        CHECK_FALSE(lastYear.Screenshot.empty());
        lastYear.Screenshot.clear();
        ++lastYear.LastDayStatsTracked;  // another year doesn't get this picture
        RestoreLandPicture(lastYear);
        CHECK(lastYear.Screenshot.empty());
        MainStreet& street = MainStreet::Of(*game.App.FindScene("town"));
        for (int i = 0; i < 60 && !street.IsCalm(); ++i) {
            game.Hand.Type(Engine::Key::Escape);
            game.Hand.Wait(0.5f);
        }
        CHECK_FALSE(comeBack("town"));
    }
}

TEST_CASE("The report names the price of its own land in each year, and the bank does so later") {
    for (const char* campaign : {"gushmere", "vantrel", "underground"}) {
        CAPTURE(campaign);
        Campaigner game;
        game.Begin(campaign);
        for (const int price : {1000, 4000}) {
            game.TakeLand();
            Campaign::Estate& land = *game.Player().GetCurrentEstate(game.CampaignData());
            land.Price = price;
            land.TenantName = game.Player().Name;
            game.Scenes.Reset({GameType::Campaign});
            game.OpenLevel();
            game.Work();
            game.LeaveAndLoad();
            REQUIRE(game.Reaches("level"));
            game.EndLevel();
            REQUIRE(game.Reaches("report/excerpt"));
            game.Hand.Step(2);
            const std::string named = "The land cost " + FormatMoney(price);
            const auto getRemark = [&] { return game.Hand.Find("landRemark").Require<Engine::Label>().Text; };
            CHECK(getRemark().starts_with(named));
            game.Scenes.LoadScene("town").GetRoot().AddTemplate("Prefabs/LevelExcerpt");
            game.TakeLand();  // next year's land isn't in this report
            game.Hand.Step(2);
            CHECK(getRemark().starts_with(named));
        }
    }
}

TEST_CASE("A running campaign keeps its original rules") {
    Campaigner game;
    SUBCASE("the rules are stored in its save") {
        auto former = *game.Campaigns.FindCampaign("vantrel");
        former.Upgrades.resize(3);
        former.Config.RigPrice = Fix32(777);
        former.AIConfig.RigsMax = Fix32(9);
        game.Campaigns.CurrentSaveName = "mine";
        game.Campaigns.StartCampaign(std::make_shared<const Campaign::Campaign>(former), 77, "hamish");
        for (int times = 0; times < 2; ++times) {
            REQUIRE(game.Campaigns.SaveCurrentCampaign(false));
            game.Campaigns.CampaignSave.reset();
            REQUIRE(game.Campaigns.LoadCampaign("mine"));
            CHECK(game.Campaigns.Campaign()->Upgrades.size() == 3);
            CHECK(game.Campaigns.Campaign()->AIConfig.RigsMax == Fix32(9));
            CHECK(game.CampaignData().CreateLevelConfig(game.Player()).RigPrice == Fix32(777));
        }
    }
    SUBCASE("a save with an unknown story isn't opened and isn't deleted") {
        auto foreign = *game.Campaigns.FindCampaign("gushmere");
        foreign.Story = "moon";
        game.Begin("gushmere");
        game.Campaigns.CampaignSave->Definition = Campaign::PackDefinition(foreign);
        REQUIRE(game.Campaigns.SaveCurrentCampaign(false));
        game.Campaigns.CampaignSave.reset();
        CHECK_FALSE(game.Campaigns.LoadCampaign("mine"));
        CHECK(game.Saves.CampaignSaveExists("mine"));
    }
    SUBCASE("a save that only names its rules uses the current rules with this name") {
        Client::CampaignSave named;
        named.CampaignData = Campaign::CampaignData::GenerateCampaignData(game.Campaigns.FindCampaign("vantrel"), 77);
        REQUIRE(game.Saves.SaveCampaign(named, "mine"));
        REQUIRE(game.Campaigns.LoadCampaign("mine"));
        CHECK(game.Campaigns.Campaign()->Name == "vantrel");
    }
}

TEST_CASE("Deep levels and the bonus island resume where they were left") {
    for (const bool isIsland : {false, true}) {
        CAPTURE(isIsland);
        Campaigner game;
        game.Begin(isIsland ? "gushmere" : "underground");
        if (isIsland) {
            game.Campaigns.GiftedBonusIsland = true;
        } else {
            game.CampaignData().Occasion = game.CampaignData().Campaign->DeepmodeOccassions.at(0);
            game.Scenes.HandOver.Kind.DeepMode = true;
        }
        game.OpenLevel();
        CHECK(game.TheLevel().IsDeepMode() == !isIsland);
        CHECK(game.Script().province ==
              (isIsland ? "island" : game.TheLevel().Data().SourceDeepModeLevelGenInput->Province));
        game.Work();
        const uint64_t left = HashLevel(game.TheLevel().Data());
        game.LeaveAndLoad();
        REQUIRE(game.Reaches("level"));
        CHECK(HashLevel(game.TheLevel().Data()) == left);
        CHECK(game.CampaignData().IsPlayingBonusIsland == isIsland);
        CHECK_FALSE(game.Campaigns.GiftedBonusIsland);
    }
}

TEST_CASE("Loans are settled at the end of the year, not by deep levels or the island") {
    struct {
        const char* Campaign;
        bool IsDeep, IsIsland;
    } const cases[] = {{"underground", true, false}, {"vantrel", false, true}, {"vantrel", false, false}};
    for (const auto& [campaign, isDeep, isIsland] : cases) {
        CAPTURE(campaign);
        CAPTURE(isIsland);
        Campaigner game;
        game.Begin(campaign);
        game.CampaignData().Occasion = isDeep ? game.CampaignData().Campaign->DeepmodeOccassions.at(0) : 3;
        game.Scenes.HandOver.Kind.DeepMode = isDeep;
        game.Campaigns.GiftedBonusIsland = isIsland;
        if (!isDeep && !isIsland) game.TakeLand();
        game.Player().LoanUnits = 3;
        LevelStats lastYear;
        lastYear.SpentOnRig = Fix64(77);
        game.Campaigns.CampaignSave->LastLevelStats = lastYear;
        const int debt = game.CampaignData().GetTenantDebt(game.Player()), money = game.Player().Money();
        game.OpenLevel();
        game.EndLevel();
        const bool isYearOver = !isDeep && !isIsland;
        CHECK(game.Player().LoanUnits == (isYearOver ? 0 : 3));
        const auto saved = game.Saves.LoadCampaign("mine");
        REQUIRE(saved);
        CHECK(saved->LastOccasionDebt == (isYearOver ? debt : 0));
        CHECK(game.Player().Money() == money + static_cast<int>(game.Player().LastProfit) - saved->LastOccasionDebt);
        // The report that the bank shows is only replaced if the level has ended the year.
        CHECK((saved->LastLevelStats->SpentOnRig == Fix64(77)) == !isYearOver);
        game.Hand.Step(5);
        game.Scenes.CloseExcerpt();
        REQUIRE(game.Reaches("town"));
        game.Hand.Step(3);
        // No rival played on the island, so the window that compares their profits mustn't open.
        CHECK((MainStreet::Of(*game.App.FindScene("town")).GetOpenScreen() != nullptr) == !isIsland);
    }
}

TEST_CASE("An untouched bonus island is offered again") {
    Campaigner game;
    game.Begin("gushmere");
    game.Campaigns.GiftedBonusIsland = true;
    game.OpenLevel();
    game.LeaveAndLoad();
    CHECK(game.Reaches("town"));
    CHECK_FALSE(game.CampaignData().BonusIslandPlayed);
}

TEST_CASE("A damaged bonus island is offered again, or continues from its last save") {
    Campaigner game;
    game.Begin("gushmere");
    game.Campaigns.GiftedBonusIsland = true;
    game.OpenLevel();
    game.Work();
    game.Script().SaveLevelProgress();
    Level& level = game.TheLevel();
    const Base::Subscription fault =
        level.LastMonthStarted.Subscribe([](auto&, auto&) { throw std::runtime_error("a fault in the rules"); });
    const Fix32 start = level.MonthEndTime(level.Data().LastMonth - 1) - level.Config().TickDelay * 5;
    while (level.CurrentTime() < start) level.DoTick();
    game.Hand.Wait(2);
    CHECK(game.TakeLines("a fault in the rules") == 1);
    game.Hand.Click("okButton");
    CHECK_FALSE(game.CampaignData().BonusIslandPlayed);
    CHECK_FALSE(game.CampaignData().IsPlayingBonusIsland);
    game.Campaigns.SaveCurrentCampaign(false);
    game.Hand.Step(2);
    game.App.FindScene("town")->Close();
    game.Scenes.ContinueCampaign("mine");
    REQUIRE(game.Reaches("level"));
    CHECK(game.Script().province == "island");
    CHECK(game.CampaignData().BonusIslandPlayed);
}

TEST_CASE("A recorded level isn't saved again") {
    Campaigner game;
    game.Begin("gushmere");
    game.TakeLand();
    game.OpenLevel();
    game.Work();
    game.EndLevel();
    game.Script().SaveLevelProgress();
    game.App.Screen.HasFocus = false;
    game.Hand.Step();
    CHECK_FALSE(game.Saves.LoadCampaign("mine")->LevelProgressData);
}

TEST_CASE("A result that can't be written to a full disk is written later") {
    Campaigner game;
    game.Begin("gushmere");
    game.TakeLand();
    game.OpenLevel();
    game.Work();
    const auto folder = game.App.Options.UserFolder / "userdata/0/campaignsaves";
    REQUIRE((game.Script().SaveLevelProgress() && game.Saves.FinishWriting()));
    std::filesystem::remove_all(folder);
    std::ofstream(folder) << "in the way";
    game.EndLevel();
    game.Hand.Step(5);
    CHECK(game.App.FindScene("report/excerpt"));
    CHECK(game.CampaignData().Occasion == 2);
    CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GameSaveAnim>().size() == 1);
    std::filesystem::remove(folder);
    CHECK(game.Campaigns.SaveCurrentCampaign(true));
    CHECK(game.Saves.LoadCampaign("mine")->CampaignData->Occasion == 2);
}

TEST_CASE("A level is saved for the campaign that was open when loading began") {
    Campaigner game;
    game.Begin("vantrel");
    Engine::Promise<> answer;
    LoadingScreenManager::Instance().AddLoadingPromise([&] { return answer; });
    game.Scenes.LoadCampaignEstate();
    game.Hand.Step(5);
    game.Begin("gushmere");
    game.TakeLand();
    answer.Resolve();
    REQUIRE(game.Reaches("level"));
    game.Work();
    CHECK(game.Script().SaveLevelProgress());
    CHECK(game.Saves.LoadCampaign("mine")->LevelProgressData);
}

TEST_CASE("A campaign with a level from a newer version isn't changed") {
    Campaigner game;
    game.Begin("gushmere");
    game.TakeLand();
    game.OpenLevel();
    game.Work();
    game.Script().SaveLevelProgress();
    game.Campaigns.CampaignSave->LevelProgressData->ReplayVersion = Level::LATEST_REPLAY_VERSION + 1;
    game.Campaigns.SaveCurrentCampaign(false);
    REQUIRE(game.Saves.FinishWriting());
    const auto file = game.App.Options.UserFolder / "userdata/0/campaignsaves/mine.bytes";
    const auto size = std::filesystem::file_size(file);
    game.Scenes.ContinueCampaign("mine");
    CHECK_FALSE(game.Saves.SaveCampaign(*game.Campaigns.CampaignSave, "mine"));
    CHECK(std::filesystem::file_size(file) == size);
    game.App.FindScene("level")->Close();
    game.Hand.Step();
    CHECK(game.TakeLines("must not be lost") == 2);
}

TEST_CASE("An online level is recorded immediately and kept until the server has accepted it") {
    struct {
        const char* Name;
        bool IsAccepted, IsLate;  // IsLate: the answer arrives after another campaign was opened
    } const cases[] = {{"accepted", true, false},
                       {"refused", false, false},
                       {"accepted late", true, true},
                       {"refused late", false, true}};
    for (const auto& [name, isAccepted, isLate] : cases) {
        CAPTURE(name);
        Campaigner game;
        auto& server = Gallery::FakeServer::Open(game.App, {});
        MultiplayerCampaign::Instance()->CampaignServerUrl = InternalServerAddress;
        auto& submission = server["/campaign/8/submitgame"];
        submission.IsLate = true;
        game.Begin("gushmere");
        game.Campaigns.MultiplayerGameID = 8;
        game.Scenes.HandOver.Kind = {GameType::OnlineCampaign};
        game.Scenes.HandOver.LevelGenInput = LevelGenInput::SampleInput(3);
        game.Scenes.HandOver.EstateCost = 500;
        game.OpenLevel();
        game.Work();
        const int money = game.Player().Money();
        game.EndLevel();
        CHECK(game.Player().Money() == money + game.Campaigns.CampaignSave->LastLevelStats->CalcMoneyEarned());
        CHECK(game.CampaignData().Occasion == 2);
        game.StepAndSave(5);
        CHECK(submission.TimesAsked == 1);
        REQUIRE(game.App.FindScene("report/excerpt"));
        CHECK(game.Hand.Find("landRemark").Require<Engine::Label>().Text.starts_with("The land cost ¥500"));
        if (isLate) game.Begin("vantrel");
        submission = {.Status = isAccepted ? 200 : 500};
        game.Hand.Step(2);
        CHECK(game.Saves.LoadMultiplayerCampaign(8).LevelProgressData.has_value() == !isAccepted);
        // The report can stay open, because the town sends the result again if the server hasn't confirmed it.
        CHECK(game.App.FindScene("report/excerpt"));
    }
}

TEST_CASE("A player who returns to an online campaign is connected to its server") {
    Campaigner game;
    CampaignLoader::Begin();
    MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    auto& answer = Gallery::FakeServer::Open(game.App, {})["/serverselector/gameserver"];
    online.CampaignServerUrl = "before";
    const auto comeBack = [&] {
        for (const bool hasFocus : {false, true}) {
            game.App.Screen.HasFocus = hasFocus;
            game.Hand.Step(2);
        }
    };
    answer.Body = R"({"ServerAddress":"elsewhere"})";
    game.Begin("gushmere");
    comeBack();
    CHECK(online.CampaignServerUrl == "before");
    game.Campaigns.MultiplayerGameID = 8;
    game.Scenes.HandOver.Kind = {GameType::OnlineCampaign};
    comeBack();
    CHECK(online.CampaignServerUrl == "elsewhere");
    answer = {.Body = R"({"ServerAddress":"too late"})", .IsLate = true};
    comeBack();
    game.Campaigns.MultiplayerGameID = 9;
    answer.IsLate = false;
    game.Hand.Step(2);
    CHECK(online.CampaignServerUrl == "elsewhere");
}

TEST_CASE("If a level can't be resumed, the town opens and a copy of the save is kept") {
    Campaigner game;
    game.Begin("gushmere");
    game.TakeLand();
    game.OpenLevel();
    game.Work();
    game.Script().SaveLevelProgress();
    auto& progress = *game.Campaigns.CampaignSave->LevelProgressData;
    progress.Commands.push_back({1, CommandIDs::UPGRADESILO, 44, {}});  // the command's silo doesn't exist
    progress.Commands.front().Age = 0;
    std::ranges::stable_sort(progress.Commands, {}, &LevelCommand::Age);
    game.Campaigns.SaveCurrentCampaign(false);
    game.App.FindScene("level")->Close();
    game.Scenes.ContinueCampaign("mine");
    game.Hand.Wait(3);  // until the message about the level is open
    game.Hand.Click("okButton");
    CHECK(game.Reaches("town"));
    CHECK(game.TakeLines("The level can't be shown") == 1);
    CHECK_FALSE(game.Saves.LoadCampaign("mine")->LevelProgressData);
    const auto copy = game.App.Options.UserFolder / "userdata/0/campaignsaves/mine.corrupted";
    CHECK(std::filesystem::exists(copy));
}

TEST_CASE("The guided first level brings only experience") {
    Campaigner game;
    game.Begin("gushmere", true);
    game.OpenLevel();
    CHECK(game.TheLevel().Data().Companies.Count() == 1);
    CHECK(game.TheLevel().Data().Wells.Count() == 1);
    const int money = game.Player().Money();
    game.Work();
    game.App.FindScene("level")->Close();
    game.Hand.Step(2);
    CHECK_FALSE(game.Saves.CampaignSaveExists("mine"));
    game.OpenLevel();
    game.EndLevel();
    CHECK(game.Reaches("town"));
    CHECK_FALSE(game.Campaigns.IsInitialTutorial());
    CHECK(game.Player().Money() == money);
    CHECK(game.CampaignData().Occasion == 1);
}

TEST_CASE("A character's modifiers only affect their own campaign") {
    Campaigner game;
    for (const Campaign::CampaignPtr& shared : game.Campaigns.Campaigns) {
        for (const Campaign::CampaignTenant& tenant : shared->PossibleTenants) {
            game.Campaigns.StartCampaign(shared, 5, tenant.Name);
            CHECK(game.Player().Name == tenant.Name);
            CHECK(game.Campaigns.Campaign() != shared.get());
        }
    }
    CHECK_THROWS(game.Campaigns.StartCampaign(game.Campaigns.FindCampaign("gushmere"), 5, "nobody"));
    CHECK(game.Lines == std::vector<std::string>{});
}

TEST_CASE("The town shows where the game was saved") {
    struct {
        bool IsSaved, HasCloud, IsCopied;
        const char* Text;
    } const cases[] = {{true, false, true, "The game is saved."},
                       {true, true, true, "The game is saved, here and on the server."},
                       {true, true, false, "The game is saved, but only on this device."},
                       {false, true, true, "The game couldn’t be saved."}};
    for (const auto& [isSaved, hasCloud, isCopied, text] : cases) {
        CAPTURE(text);
        Campaigner game;
        game.Begin("gushmere");
        if (!isSaved) game.Campaigns.CurrentSaveName.clear();
        Engine::Promise<> copy;
        MultiplayerManager::Instance()->BaseURL = "https://games.example.org";
        MultiplayerManager::Instance()->Session.Token = hasCloud ? "somebody" : "";
        if (hasCloud) game.Saves.WriteCloud = [&] { return copy; };
        CHECK(game.Campaigns.SaveCurrentCampaign(true) == isSaved);
        CHECK(game.Saves.FinishWriting());  // the note only appears when the save is on the disk
        isCopied ? copy.Resolve() : copy.Reject(std::runtime_error("no line"));
        game.Hand.Step(2);
        const Engine::Scene& overlay = game.App.GetOverlay();
        const auto notes = overlay.GetRoot().GetAllBelow<GameSaveAnim>();
        REQUIRE(notes.size() == 1);
        CHECK(notes[0]->rect->GetPosition().Y == 0);
        game.App.OpenEmptyScene("town");
        game.Hand.Wait(0.6f);
        CHECK(notes[0]->text->Text == text);
        CHECK(notes[0]->rect->GetPosition().Y == notes[0]->rect->GetSize().Y);
        game.Hand.Wait(1);
        CHECK(overlay.GetRoot().GetAllBelow<GameSaveAnim>().empty());
    }
}

TEST_CASE("A restarted level is the same land without any changes") {
    Campaigner game;
    game.Begin("gushmere");
    game.Campaigns.GiftedBonusIsland = true;
    game.OpenLevel();
    const uint64_t fresh = HashLevel(game.TheLevel().Data());
    game.Work();
    bool wasTold = false;
    const Base::Subscription told = game.Script().LevelResetEvent.Subscribe([&](auto&, auto&) { wasTold = true; });
    game.Script().ResetScene();
    CHECK(wasTold);
    CHECK(HashLevel(game.TheLevel().Data()) == fresh);
    CHECK(game.TheLevel().ReplayRecordingEnabled);
}

TEST_CASE("Developers can change the rules of a deep run") {
    Campaigner game;
    game.Scenes.HandOver.DeepModeLevelGenInput = DeepModeLevelGenInput{.Seed = 3,
                                                                       .StartingMoney = 4000,
                                                                       .RockSupplyPerCheckpoint = 1,
                                                                       .WaterSupplyPerCheckpoint = 1,
                                                                       .Province = "deepmode"};
    game.Scenes.configOverrides.GetOverrides<LevelConfig>()["RigPrice"] = Fix32(17);
    game.Scenes.configOverrides.GetOverrides<DeepModeLevelGenInput>()["StartingMoney"] = 1234;
    game.OpenLevel();
    CHECK(game.TheLevel().Config().RigPrice == Fix32(17));
    CHECK(game.TheLevel().Data().SourceDeepModeLevelGenInput->StartingMoney == 1234);
}
