/*
 * Drives the Drillfest challenges, both single levels and whole campaigns, through the real menus
 * and the managers behind them, and checks medals, saves and limits. Each test builds its own
 * Fest, starts a challenge by pressing buttons or by calling StartDrillfest, and then edits the
 * campaign data or plays the level with a scripted style. What the game concludes is read back
 * from shown texts, from GetMedal and from GetCurrentChallenge. The campaign manager, the scene
 * switcher and the current challenge are reached through static calls, so the order of steps
 * within a test matters: a save, a return to the menu or a new campaign changes what the later
 * checks see.
 */
#include <map>
#include <set>

#include "client/app/SceneSwitcher.hpp"
#include "client/app/drillfest/DrillfestChallengeDefinition.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/campaign/TownState.hpp"
#include "client/level/LevelScript.hpp"
#include "client/saves/BackedUpFile.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/offers/PlayWagon.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreet.hpp"
#include "core/level/LevelHash.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "engine/render/Image.hpp"
#include "tests/client/menus/MenuGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// The two reference members are bound after the MenuGame base has been constructed, so whatever
// that constructor sets up is in place before Instance() and Get() are called.
struct Fest : MenuGame {
    // Ends with the Drillfest menu open in either case, so that the caller can press its buttons
    // straight away.
    void BackToMenu() {
        SceneSwitcher::Instance()->LoadMenu(MenuState::START);
        REQUIRE(Reaches("main_menu"));
        if (!IsShown("medalCount")) Press("drillfest");  // after a Drillfest level, this menu is already open
    }
    // Opens the campaign with this index. The menu lists the campaigns after the levels that are always available.
    void PressCampaign(int index) {
        // This count is the offset of the first campaign in the list. With four such levels,
        // campaign 0 is "challenges/4/choose" and campaign 1 is "challenges/5/choose".
        const auto before = std::ranges::count_if(All.levels, &DrillfestSeedChallenge::isAlwaysAvailable);
        Press("challenges/" + std::to_string(before + index) + "/choose");
    }
    // Compares the whole sentence, so a wrong total fails too. With 10 levels and 3 campaigns, one
    // medal must read "Medals won in 1 of 13 challenges".
    bool ShowsMedals(int won) {
        const std::string all = std::to_string(All.levels.size() + All.campaigns.size());
        return TextOf("medalCount") == "Medals won in " + std::to_string(won) + " of " + all + " challenges";
    }

    CampaignManager& Campaigns = *CampaignManager::Instance();
    const DrillfestChallenges& All = DrillfestChallenges::Get();
};

// Has a side effect: Occasion stays at 2 after the call, and a later save stores it. Using the
// same occasion each time means that different answers come from the campaign's rules and not from
// the date.
bool OffersLoan(Fest& game) {
    game.Campaigns.CampaignData()->Occasion = 2;
    const auto tickets = BuildingOffers::Of(BuildingType::BANK).GetTickets(*TownState::Now());
    return std::ranges::any_of(tickets, [](const TicketInfo& one) { return one.Label == "bank_loan"; });
}

}  // namespace

TEST_CASE("A Drillfest level can be left and resumed, and a good result wins its medal") {
    Fest game;
    game.Press("drillfest");
    CHECK(game.ShowsMedals(0));
    game.Press("challenges/0/choose");
    REQUIRE(game.Reaches("level"));
    CHECK(game.Played().Data().SourceLevelGenInput->Seed == game.All.levels[0].GetSeed());
    game.Press("inDrillfestIndicatorButton");
    CHECK(game.TextOf("challengeName") == "First Gush");
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Step(2);
    CHECK_FALSE(game.IsShown("challengeName"));
    // Gives the run something to recognise: the resumed level must again have exactly this one
    // rig.
    REQUIRE(game.Played().BuyRig(Fix32(0)));
    game.Hand.Wait(1);
    // The result is looked up by tick further down. It holds the hash that the level should have
    // at that tick, so the resumed level can be compared at whichever tick it has reached.
    auto further = game.LeaveLevel(SingleGameSaveType::DrillfestChallenge);

    // Choosing the current challenge again has to ask just as choosing another one does, and both
    // times the text names the run that would be lost. Closing the question must keep that run,
    // because it is continued right after the loop.
    for (const char* next : {"challenges/0/choose", "challenges/1/choose"}) {
        game.Press(next);  // the game asks first, because the new challenge replaces the current one
        CHECK(game.TextOf("headerText") == "Start a new game?");
        CHECK(game.TextOf("bodyText").find("First Gush") != std::string::npos);
        game.Press("closeButton");
    }
    game.Press("continueChallenges/0/button");
    REQUIRE(game.Reaches("level"));
    CHECK(game.Played().Data().Rigs.Count() == 1);
    CHECK(HashLevel(game.Played().Data()) == further[game.Played().Data().CurrentTick]);
    CHECK(DrillfestChallengeDefinition::GetCurrentChallenge() == &game.All.levels[0]);

    PlayLevel(game.Played(), *FindPlayStyle("prospector"));
    REQUIRE(game.Reaches("report/excerpt"));
    game.Hand.Step(3);
    // Without this check, a missing medal would go unnoticed below, since a null picture equals a
    // null medal.
    REQUIRE(game.All.levels[0].GetMedal() != nullptr);
    CHECK(game.Hand.Find("wonMedal").Require<Engine::Image>().Picture == game.All.levels[0].GetMedal());
    game.Press("leaveButton");
    REQUIRE(game.Reaches("main_menu"));
    CHECK(DrillfestChallengeDefinition::GetCurrentChallenge() == nullptr);
    // Nothing has opened the Drillfest menu since the report, so this also shows that leaving the
    // level leads straight back to it.
    REQUIRE(game.IsShown("medalCount"));
    CHECK(game.ShowsMedals(1));
    CHECK_FALSE(game.IsShown("continueChallenges"));
    CHECK(game.Hand.Find("challenges/0/medal").Require<Engine::Image>().Picture == game.All.levels[0].GetMedal());
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Step(3);
    CHECK(game.IsShown("buttons"));
    CHECK(game.GetLines() == "");
}

TEST_CASE("A Drillfest campaign keeps its limits, has no lessons, and only brings its medal") {
    Fest game;
    game.Press("drillfest");
    game.PressCampaign(0);
    REQUIRE(game.Reaches("town"));
    const DrillfestCampaignChallenge& challenge = game.All.campaigns[0];
    // Compares addresses, so the current challenge must be the very entry of the list and not an
    // equal copy.
    CHECK(DrillfestChallengeDefinition::GetCurrentChallenge() == &challenge);
    CHECK(game.Campaigns.CampaignData()->ActivePlayer().Name == challenge.currentTenant);
    CHECK_FALSE(game.Campaigns.IsInitialTutorial());
    // Must come before the save below, because the call also moves the campaign to occasion 2, and
    // that is the state that gets saved.
    CHECK_FALSE(OffersLoan(game));
    CHECK(BuildingOffers::Of(BuildingType::BANK).GetSheetText(*TownState::Now()).starts_with("It’s Drillfest"));
    REQUIRE(game.Campaigns.SaveCurrentCampaign(false));

    // The same campaign with other limits is a different challenge. Playing it doesn't continue the current challenge
    // and can't win its medal.
    game.BackToMenu();
    CHECK(challenge.IsCurrentChallengeSave());
    CHECK_FALSE(game.All.campaigns[1].IsCurrentChallengeSave());
    game.PressCampaign(1);
    CHECK(game.IsShown("okButton"));  // the game asks first, because the current challenge would be lost
    game.Press("closeButton");

    // The restrictions of a challenge don't apply to an ordinary campaign that is started afterwards.
    SceneSwitcher::Instance()->BeginCampaign(game.Campaigns.FindCampaign("gushmere"), "", "gushmere");
    REQUIRE(game.Reaches("town"));
    CHECK(DrillfestChallengeDefinition::GetCurrentChallenge() == nullptr);
    CHECK(OffersLoan(game));

    // The ordinary campaign was begun under the save name "gushmere", so the challenge's own save
    // must still be there to continue.
    game.BackToMenu();
    game.Press("continueChallenges/0/button");
    REQUIRE(game.Reaches("town"));
    CHECK(DrillfestChallengeDefinition::GetCurrentChallenge() == &challenge);
    CHECK_FALSE(OffersLoan(game));
    Campaign::CampaignData& data = *game.Campaigns.CampaignData();
    data.Occasion = data.Campaign->GetMaxOccasions() + 1;
    data.ActivePlayer().Stocks = 60;
    data.ActivePlayer().SetMoney(-500);
    REQUIRE(game.Campaigns.SaveCurrentCampaign(false));
    CHECK(challenge.GetMedal() == challenge.mapping.front().medal);  // a medal that was won once is never taken away
    // One more than the highest entry's score, because a score has to exceed an entry to win its
    // medal. The last test in these cases checks the same limit for levels.
    data.ActivePlayer().SetMoney(challenge.mapping.back().score + 1);
    data.EndGameEvents.push_back({.Type = Campaign::EndGameEventType::PlayerWon});
    REQUIRE(data.PlayerWon());
    REQUIRE(game.Campaigns.SaveCurrentCampaign(false));
    SceneSwitcher::Instance()->BackToTown();
    MainStreet::Of(*game.App.FindScene("town")).EnterTown();
    game.Hand.Wait(2);
    CHECK(challenge.GetMedal() == challenge.mapping.back().medal);
    CHECK_FALSE(challenge.CanContinue());
    // The second campaign differs only in its limits, so this would fail if results were stored by
    // campaign alone.
    CHECK(game.All.campaigns[1].GetMedal() == nullptr);
    CHECK_FALSE(game.Saves.Progress().HasWonGushmere);
    CHECK(game.Saves.Progress().UnlockedAchievements.empty());
}

TEST_CASE("Without loans in a campaign, its levels have none either, and their costs can't be spent in town") {
    Fest game;
    game.All.campaigns[0].StartDrillfest();
    REQUIRE(game.Reaches("town"));
    Campaign::CampaignData& data = *game.Campaigns.CampaignData();
    // Builds the configuration anew at each call, so that changes to Occasion made between the
    // checks take effect.
    const auto rules = [&] { return data.CreateLevelConfig(data.ActivePlayer()); };
    // Fetches the tickets again each time, because CanPay depends on the money at that moment. The
    // list must not be empty, as front() would then be undefined.
    const auto canBuy = [&] {
        const auto tickets = BuildingOffers::Of(BuildingType::STABLE).GetTickets(*TownState::Now());
        REQUIRE_FALSE(tickets.empty());
        return tickets.front().CanPay;
    };
    const int price = data.Campaign->FindUpgrade("wagon_2")->Price;
    // The money that must remain for the next level: the lowest bid for land plus the starting
    // money. If the wagon costs 3000 and this sum is 5000, then 7999 is refused and 8000 is just
    // enough.
    const int land = data.Campaign->LandAuctionConfig.BidStart + data.ActivePlayerLevelStartingMoney();
    data.Occasion = 2;
    data.ActivePlayer().CurrentEstateID = -1;
    CHECK(rules().LoanUnitAmount == 0);
    data.ActivePlayer().SetMoney(price + land - 1);
    CHECK_FALSE(canBuy());
    data.ActivePlayer().SetMoney(price + land);
    CHECK(canBuy());
    // Occasion 2 above lies within the period without loans, and this is the first occasion after
    // noLoansPeriod, so the same rules must now allow them.
    data.Occasion = game.All.campaigns[0].noLoansPeriod + 1;
    CHECK(rules().LoanUnitAmount > 0);
}

TEST_CASE("After victory in a Drillfest campaign the player can still visit the island") {
    Fest game;
    const auto& all = game.All.campaigns;
    const auto challenge = std::ranges::find(all, "vantrel_drillfest", &DrillfestCampaignChallenge::campaignConfig);
    REQUIRE(challenge != all.end());
    challenge->StartDrillfest();
    REQUIRE(game.Reaches("town"));
    Campaign::CampaignData& data = *game.Campaigns.CampaignData();
    // Moves the campaign past its last occasion, so CanContinue can't be true merely because there
    // are years left to play.
    data.Occasion = data.Campaign->GetMaxOccasions() + 1;
    data.ActivePlayer().Stocks = 60;
    game.Campaigns.CampaignSave->IsYearNew = false;
    REQUIRE(game.Campaigns.SaveCurrentCampaign(false));
    CHECK_FALSE(challenge->CanContinue());
    // Owning one of each artifact is the only change between the two saves, so it alone must turn
    // CanContinue from false to true.
    for (const auto& one : data.Campaign->Artifacts) data.ActivePlayer().Artifacts[one.Name] = 1;
    REQUIRE(game.Campaigns.SaveCurrentCampaign(false));
    CHECK(challenge->CanContinue());
}

TEST_CASE("Without money and loans, the same challenge can be restarted") {
    Fest game;
    const DrillfestCampaignChallenge& challenge = game.All.campaigns[0];
    challenge.StartDrillfest();
    // Remembered before any change, because the return to exactly this amount is how the restart
    // is recognised later.
    const int purse = game.Campaigns.CampaignData()->ActivePlayer().Money();
    game.Campaigns.CampaignData()->Occasion = 2;  // skips the first year, in which the land is free
    CHECK_FALSE(AllowedStart(*TownState::Now()).CanRestart);
    // Leaves exactly 10, whatever the challenge started with: a purse of 5000 gets -4990 added.
    game.Campaigns.CampaignData()->ActivePlayer().AddMoney(10 - purse);
    REQUIRE(game.Reaches("town"));
    game.Hand.Wait(2);
    Jill& jill = *MainStreet::Of(*game.App.FindScene("town")).GetJill();
    const Engine::Label& sign = *jill.GetNode().Find<Engine::Label>("buildingNametag/buildingName");
    CHECK(sign.Text == "Begin again");
    const auto earn = [&](int amount) {  // simulates money from sales
        game.Campaigns.CampaignData()->ActivePlayer().AddMoney(amount);
        // The money is changed directly in the data, so the event is raised by hand to let the
        // town react, and the wait gives the sign time to follow.
        TownEvents& town = TownEvents::Of(jill.GetScene());
        town.Raise(town.Changed);
        game.Hand.Wait(0.5f);
    };
    // 10 becomes 9010, which is enough to go on, and the next call brings it back to 10. The sign
    // must follow in both directions.
    earn(9000);
    CHECK(sign.Text == "No land yet");
    earn(-9000);
    jill.DisplayPanel();
    REQUIRE(jill.IsPanelOpen());
    // The restart destroys this Jill, which leaves the plain reference dangling. A handle can
    // still be asked afterwards whether its object exists.
    const Engine::Handle<Jill> before = jill;
    jill.Confirm();
    REQUIRE(game.Until([&] { return game.Campaigns.CampaignData()->ActivePlayer().Money() == purse; }));
    REQUIRE(game.Reaches("town"));
    CHECK_FALSE(before);  // null, because the town was closed and then opened anew
    CHECK(DrillfestChallengeDefinition::GetCurrentChallenge() == &challenge);
    CHECK(game.Campaigns.CurrentSaveName == SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE);
}

TEST_CASE("A run that can't be loaded doesn't leave an unfinished challenge") {
    Fest game;
    SceneSwitcher::Instance()->LoadMenu(MenuState::START);
    // Nothing has been started in this test, so there is no run to continue, and the game has to
    // show a message instead.
    game.All.levels[0].ContinueDrillfest();
    REQUIRE(game.Until([&] { return game.IsShown("okButton"); }));
    game.Press("okButton");
    REQUIRE(game.Reaches("main_menu"));
    game.All.campaigns[0].ContinueDrillfest();
    game.Press("okButton");
    CHECK(DrillfestChallengeDefinition::GetCurrentChallenge() == nullptr);
    // The campaign manager is asked for its challenge separately, so both answers must be null
    // after the failed attempt.
    CHECK(game.Campaigns.DrillfestChallenge() == nullptr);
}

TEST_CASE("The reset asks for confirmation, and isn't undone by another device's copy") {
    Fest game;
    const DrillfestSeedChallenge& level = game.All.levels[0];
    const DrillfestCampaignValues limits = game.All.campaigns[0].GetValues();
    // The setup has a level score, a challenge save and an ordinary save. The copy is taken before
    // the reset, so it still contains what the reset is going to delete.
    game.Saves.DrillfestScores().RecordSeedScore(level.GetSeed(), 50000);
    game.Campaigns.StartCampaign(game.Campaigns.FindCampaign("gushmere_drillfest"), 7, "", &limits);
    game.Saves.SaveCampaign(*game.Campaigns.CampaignSave, SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE);
    game.Saves.SaveCampaign(*game.Campaigns.CampaignSave, "gushmere");
    const CloudSaveData copy = game.Saves.GetCloudSaveData({});

    game.Press("drillfest");
    game.Press("drillfestMenu/reset");
    game.Press("cancelButton");
    CHECK(level.GetMedal() != nullptr);
    game.Press("drillfestMenu/reset");
    game.Press("okButton");
    CHECK(game.ShowsMedals(0));
    CHECK_FALSE(game.IsShown("continueChallenges"));

    // Brings in the results from before the reset. The score and the challenge save must stay
    // deleted, while the ordinary campaign was never part of the reset.
    game.Saves.StoreCloudSaveData(copy);
    CHECK(level.GetMedal() == nullptr);
    CHECK_FALSE(game.Saves.CampaignSaveExists(SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE));
    CHECK(game.Saves.CampaignSaveExists("gushmere"));

    // The other device learns of the reset and deletes its own results. Results after the reset count on both devices.
    game.Saves.DrillfestScores().RecordSeedScore(level.GetSeed(), 4000);
    const CloudSaveData later = game.Saves.GetCloudSaveData({});
    REQUIRE(game.Saves.FinishWriting());  // the game must not be writing these files at the same time
    // Recreates the state of a device that hasn't heard of the reset, with an old save at the
    // place of the challenge campaign.
    BackedUpFile(game.UserFolder / "userdata/0/campaignsaves/ChallengeCampaign.bytes")
        .Write(BytesOf(copy.CampaignSaves.front()));
    // Must happen before the next helper is constructed. Otherwise it could read this device's
    // progress, which already includes the reset.
    for (const char* file : {"saves.json", "saves_backup.json"}) std::filesystem::remove(game.UserFolder / file);
    SavefileHelper other;
    other.DrillfestScores() = *copy.DrillfestSaveData;
    other.StoreCloudSaveData(later);
    // The old 50000 is higher but dates from before the reset, so the later 4000 has to replace
    // it. Simply keeping the best score would fail here.
    CHECK(*other.DrillfestScores().FindSeedScore(level.GetSeed()) == 4000);
    CHECK_FALSE(other.CampaignSaveExists(SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE));
}

TEST_CASE("Medals depend on more than the score, and match what such players achieve") {
    Fest game;
    std::set<uint64_t> seeds;
    for (const DrillfestSeedChallenge& level : game.All.levels) {
        CAPTURE(level.challengeName);
        CHECK(seeds.insert(level.GetSeed()).second);  // seeds must differ, since scores are stored by seed
        REQUIRE(level.mapping.size() == 3);
        std::map<std::string_view, int> earned;
        int best = 0;
        for (const PlayStyle& style : PlayStyles()) {
            // Each style gets a fresh level made from the same rules and input, so the results
            // differ only through the way of playing.
            const auto land = Level::Create(level.GetRules(), LevelGenConfig::Classic(), level.GetInput(),
                                            TenantLevelInput{}, false, true, false, Level::LATEST_REPLAY_VERSION);
            earned[style.Name] = PlayLevel(*land, style);
            best = std::max(best, earned[style.Name]);
        }
        // In the order of the medals, from lowest to highest. The last is the best result of all
        // styles, whichever achieved it. A style name that doesn't exist would yield 0 here, and
        // the checks below would then fail.
        const int wanted[]{earned["careless"], earned["sound"], best};
        for (size_t i = 0; i < 3; ++i) {
            // Allows less than 15 percent of deviation either way: if a style earns 10000, the
            // medal's score must lie between 8500 and 11500.
            CHECK(level.mapping[i].score < wanted[i] * 1.15);
            CHECK(level.mapping[i].score > wanted[i] * 0.85);
        }
        DrillfestSaveData& scores = game.Saves.DrillfestScores();
        // Reaching an entry's score isn't enough, it has to be exceeded. If the second entry is
        // 20000, then 20000 still gives the first medal and 20001 gives the second.
        scores.RecordSeedScore(level.GetSeed(), level.mapping[1].score);
        CHECK(level.GetMedal() == level.mapping[0].medal);
        scores.RecordSeedScore(level.GetSeed(), level.mapping[1].score + 1);
        CHECK(level.GetMedal() == level.mapping[1].medal);
    }
}
