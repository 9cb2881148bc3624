#include <array>
#include <functional>

#include "client/app/LoadingScreenManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/mpcampaign/CampaignLoader.hpp"
#include "client/mpcampaign/YearWatch.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "client/online/PersonPage.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/screens/stocks/StockOfferInput.hpp"
#include "client/town/cards/MainStreetTenant.hpp"
#include "client/town/street/Jill.hpp"
#include "engine/maths/Random.hpp"
#include "engine/resources/Resources.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/OnlineGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Waits until all characters have finished speaking.
void FinishSpeeches(OnlineGame& game, int seconds) {
    for (int i = 0; i < seconds && game.App.FindScene("town"); ++i) {
        game.Hand.Wait(1);
        if (game.App.FindScene("town") && game.Street().guyManager->IsPanelOpen()) game.Hand.Click("okButton");
    }
}

bool IsMessageShown(OnlineGame& game, const char* text) {
    const auto labels = game.App.GetOverlay().GetRoot().GetAllBelow<Engine::Label>();
    return std::ranges::any_of(labels, [text](const Engine::Label* label) {
        return label->Text.find(Localization::GetString(text)) != std::string::npos;
    });
}

}  // namespace

TEST_CASE("A player who enters a town after its end is told the result, even if the ranks are missing") {
    for (const bool hasRanks : {true, false}) {
        CAPTURE(hasRanks);
        OnlineGame game(9);
        for (const int seat : {0, 1, 2}) {
            game.Campaign.Info(seat).KnockoutOccasion = game.Campaign.Status(seat).KnockoutOccasion = 9;
        }
        game.Campaign.Info(3).Stocks = 51;
        auto& ranks = game.Server["/campaign/12/endgamestats"];
        ranks.Status = 500;
        game.OpenTown();
        CHECK(OnlineTown::Now()->GetShownOccasion() == 9);
        game.Hand.Wait(1);
        if (hasRanks) ranks = {.Body = R"({"playerStats":[{"PlayerID":103,"Rank":1},{"PlayerID":100,"Rank":2}]})"};
        FinishSpeeches(game, hasRanks ? 15 : 60);
        CHECK((game.App.FindScene("town") != nullptr) == hasRanks);
        // Closes the farewell screen and the overview of all years.
        for (int screens = 0; game.App.FindScene("town") && screens < 2; ++screens) {
            REQUIRE(game.Street().GetOpenScreen());
            game.Street().GetOpenScreen()->Leave();
            game.Hand.Wait(1);
        }
        CHECK_FALSE(game.App.FindScene("town"));
        const auto& kept = SavefileHelper::Instance()->Progress().MpGameResults;
        CHECK(kept.contains(12) == hasRanks);
        if (hasRanks) CHECK((kept.at(12) == std::vector<MpGameResult>{{103, 1}, {100, 2}}));
        CHECK(game.Campaign.Campaigns.CampaignSave->MultiplayerData->SeenEndgameCinematic == hasRanks);
    }
}

TEST_CASE("With any clicks, the end of an online campaign is announced, and again after an early return") {
    const uint64_t first = ReadSeed(1);
    for (uint64_t seed = first; seed < first + 6; ++seed) {
        CAPTURE(seed);
        OnlineGame game(9);
        for (const int seat : {1, 2, 3}) {
            game.Campaign.Info(seat).KnockoutOccasion = game.Campaign.Status(seat).KnockoutOccasion = 9;
        }
        game.Campaign.Info(0).Stocks = 51;
        game.Server["/campaign/12/endgamestats"] = {.Body = R"({"playerStats":[{"PlayerID":100,"Rank":1}]})"};
        Engine::Random chance(seed);
        const auto isInTown = [&] { return game.App.FindScene("town") && !game.Street().IsCovered(); };
        const std::array<std::function<void()>, 5> deeds{
            [&] { game.Hand.Type(Engine::Key::Return); },
            [&] { game.Street().Visit(BuildingType::TOWNHALL); },
            [&] { game.Street().BuildingClicked(BuildingType::NONE); },
            [&] { game.Street().GetJill()->DisplayPanel(); },
            [&] { game.OpenTown(); },
        };
        bool isHeard = false;
        const auto listen = [&] {
            const auto& people = *game.Street().guyManager;
            isHeard |= people.IsPanelOpen() &&
                       people.guyPanel->Dialog->Text == Localization::GetString("narrative_preendgame_won_player_mp");
        };
        game.OpenTown();
        for (int i = 0; i < 12 && isInTown(); ++i) {
            chance.Choose(deeds)();
            game.Hand.Wait(chance.Range(0.f, 1.5f));
            if (isInTown()) listen();
        }
        if (isInTown()) game.Street().BuildingClicked(BuildingType::NONE);  // dismisses the last speaker
        for (int i = 0; i < 60 && isInTown(); ++i) {
            game.Hand.Wait(0.5f);
            if (!isInTown()) break;
            listen();
            if (game.Street().guyManager->IsPanelOpen()) game.Hand.Click("okButton");
        }
        CHECK(isHeard);
        CHECK(game.Campaign.Campaigns.CampaignSave->MultiplayerData->SeenEndgameCinematic);
        CHECK(SavefileHelper::Instance()->Progress().MpGameResults.contains(12));
    }
}

TEST_CASE("A card opens its player's profile, but AIs have none; after a recording the profile opens again") {
    OnlineGame game(5);
    game.OpenTown();
    FinishSpeeches(game, 6);
    game.Server["/"] = {.Body = "{}"};
    const auto hasProfile = [&] { return !game.App.FindScene("town")->GetRoot().GetAllBelow<PersonPage>().empty(); };
    game.Hand.Click("cards/2/card");
    game.Hand.Step(2);
    CHECK_FALSE(hasProfile());
    game.Hand.Click("cards/1/card");
    game.Hand.Step(2);
    CHECK(hasProfile());
    game.Hand.Click(game.Street().GetOpenScreen()->GetNode().Find("closeButton")->GetPixelPosition());
    game.Hand.Step(2);
    CHECK_FALSE(hasProfile());
    auto& from = SceneSwitcher::Instance()->HandOver.PreReplayMenuState;
    from = PreReplayMenuState::ProfileMenuState(8, "Bo", ProfileMenuOpenedFrom::MP_TOWN);
    SceneSwitcher::Instance()->LoadScene("town");
    game.Hand.Step(4);
    CHECK(hasProfile());
    CHECK_FALSE(from);
}

TEST_CASE("A player whose seat was taken by an AI is told, and can leave the town") {
    OnlineGame game(9);
    game.Server["/campaign/12/status"] = {.Status = 404};
    game.OpenTown();
    game.Hand.Wait(10);
    CHECK_FALSE(game.App.FindScene("town"));
    CHECK(IsMessageShown(game, "mp_seat_lost"));
}

TEST_CASE("A player who is banned during a game is told, and can leave the town") {
    OnlineGame game(9);
    game.Server["/campaign/12/status"] = {.Body = "login_blocked", .Status = 403};
    game.OpenTown();
    game.Hand.Wait(10);
    CHECK_FALSE(game.App.FindScene("town"));
    CHECK(IsMessageShown(game, "login_blocked"));
}

TEST_CASE("While the land is prepared, but not while the player is asked, the screen shows that the game is waiting") {
    OnlineGame game(9);
    game.OpenTown();
    FinishSpeeches(game, 6);
    game.App.GetOverlay().GetRoot().AddTemplate("widgets/waiting_sign");
    Engine::Promise<Multiplayer::Models::OccasionData> answer;
    game.Campaign.Online.GetOccasionData = [&] { return answer; };
    const auto& waiting = MultiplayerManager::Instance()->SpinnerRequestCount;
    Gallery::FakeServer::Open(game.App, {}, "https://elsewhere.example");
    const CampaignSave& save = *CampaignManager::Instance()->CampaignSave;
    CloudSaver::Instance()->Found.Campaigns.push_back({"gushmere", save, save});
    auto& town = TownEvents::Of(*game.App.FindScene("town"));
    town.Raise(town.StartCampaignLevel);
    game.Hand.Wait(1);
    CHECK(waiting == 0);
    game.Hand.Click("cancelButton");
    game.Hand.Wait(5);
    CHECK(waiting == 1);
    CHECK(IsMessageShown(game, "webrequest_waiting"));
    answer.Reject(Engine::HttpError("no answer", {}));
    game.Hand.Step(2);
    CHECK(waiting == 0);
}

TEST_CASE("An auction closes when its time is over, and no bid counts for the next one") {
    using Status = MultiplayerCampaign::PlayerStatus;
    struct Case {
        const char* Screen;
        int32_t Status::*Latest;
    };
    for (const auto& [screen, latest] : {Case{"screens/stocks_online", &Status::LatestStockOccasion},
                                         Case{"screens/land_auction_online", &Status::LatestLandOccasion}}) {
        CAPTURE(screen);
        OnlineGame game(9);
        game.OpenTown();
        FinishSpeeches(game, 6);
        game.Street().OpenScreen(screen);
        auto& town = TownEvents::Of(*game.App.FindScene("town"));
        town.Raise(town.Changed);
        game.Hand.Wait(1);
        REQUIRE(game.Street().GetOpenScreen());
        game.Campaign.Status(0).*latest = 9;
        town.Raise(town.Changed);
        game.Hand.Wait(1);
        CHECK_FALSE(game.Street().GetOpenScreen());
        CHECK(IsMessageShown(game, "mp_auction_over"));
    }
}

TEST_CASE("A bid that arrived without an answer isn't shown as another player's") {
    OnlineGame game(9);
    game.OpenTown();
    FinishSpeeches(game, 6);
    game.Campaign.Online.StockAuctionOffer = [](int, int) {
        return Engine::Promise<>::Rejected(Engine::HttpError("no answer", {}));
    };
    game.Street().OpenScreen("screens/stocks_online");
    auto& offer = *game.Street().GetOpenScreen()->GetNode().GetAllBelow<StockOfferInput>().at(0);
    offer.Submitted.Raise(offer, 100);
    game.Hand.Wait(1);
    game.Campaign.Status(0).LatestStockOccasion = 9;
    auto& town = TownEvents::Of(*game.App.FindScene("town"));
    town.Raise(town.Changed);
    game.Hand.Wait(1);
    CHECK_FALSE(game.Street().GetOpenScreen());
    CHECK_FALSE(IsMessageShown(game, "mp_auction_over"));
}

TEST_CASE("A player whose year expires during the level is told there") {
    struct Case {
        int Occasion;  // the year that the player has reached on the server
        int Status;
        const char* Text;
    };
    for (const auto& [occasion, status, text] :
         {Case{9, 200, nullptr}, Case{10, 200, "mp_year_over"}, Case{9, 404, "mp_seat_lost"}, Case{9, 500, nullptr}}) {
        CAPTURE(occasion);
        CAPTURE(status);
        OnlineGame game(9);
        game.Campaign.Status(0).PlayerOccasion = occasion;
        game.Server["/campaign/12/status"] = {.Body = ToJson(*game.Campaign.Online.LastCampaignStatus),
                                              .Status = status};
        SceneSwitcher::Instance()->Reset({GameType::OnlineCampaign});
        game.Campaign.Data().Occasion = 9;
        game.App.OpenEmptyScene("land").GetRoot().Add<YearWatch>();
        game.Hand.Wait(12);
        CHECK(game.App.FindScene("land")->IsPaused() == (text != nullptr));
        if (text) CHECK(IsMessageShown(game, text));
        game.TakeLines("");
    }
}

TEST_CASE("Reading in town isn't interrupted by connection errors, but ends after a time limit") {
    OnlineGame game(9);
    game.Server["/campaign/12/status"] = {.Status = 0, .Failure = Engine::HttpFailure::Unproven};
    game.OpenTown();
    FinishSpeeches(game, 6);
    game.Street().OpenScreen("mpcampaign/overview");
    game.Hand.Wait(90);
    REQUIRE(game.App.FindScene("town"));
    REQUIRE(game.Street().GetOpenScreen());
    game.Street().GetOpenScreen()->Leave();
    game.Hand.Wait(12);
    CHECK_FALSE(game.App.FindScene("town"));
    CHECK(IsMessageShown(game, "startup_other_answers"));
}

TEST_CASE("A player who has lost the seat is told on the way to town or to the level") {
    OnlineGame game(9);
    auto& online = game.Campaign.Online;
    const char* text = "mp_seat_lost";
    const auto openFromMenu = [&] {
        game.Server["/matchmaking/games"] = {.Body = "[]"};  // the player no longer takes part in any game
        CampaignLoader::Begin();
        online.LoadCampaign(12, InternalServerAddress, {}, {});
    };
    const auto loadTownAfter = [](std::function<Engine::Promise<>()> request) {
        LoadingScreenManager::Instance().AddLoadingPromise(std::move(request));
        SceneSwitcher::Instance()->LoadTownMultiplayer();
    };
    SUBCASE("from the menu to town") { openFromMenu(); }
    SUBCASE("from the menu to an unfinished level") {
        game.Server["/campaign/12/status"] = {.Status = 404};
        auto& level = game.Campaign.Campaigns.CampaignSave->LevelProgressData.emplace();
        level.Occasion = 9;
        level.Commands.emplace_back();
        game.Campaign.Campaigns.SaveCurrentCampaign(false);
        openFromMenu();
    }
    SUBCASE("from a level to town") {
        game.Server["/campaign/12/status"] = {.Status = 404};
        loadTownAfter([&] { return online.GetCampaignStatus().Then(Engine::NoOwner, [](const auto&) {}); });
    }
    SUBCASE("to the next level") {
        game.Server["/campaign/12/estate"] = {.Status = 404};
        text = "loading_screen_error";
        loadTownAfter([&] { return online.GetCurrentEstateLevelConfig().Then(Engine::NoOwner, [](const auto&) {}); });
    }
    game.Hand.Wait(2);
    CHECK(IsMessageShown(game, text));
}

TEST_CASE("Players have the same portrait everywhere, and AIs have that of their character") {
    OnlineGame game(9);
    auto& looks = *CosmeticsManager::Instance();
    looks.SetCosmeticIds(8, {});
    auto& onBoard = game.App.OpenEmptyScene("board").GetRoot().AddTemplate<FrameCosmeticData>("widgets/portrait");
    onBoard.UpdateCosmetics(8);
    const auto* usual = onBoard.tenant->Picture;
    looks.SetCosmeticIds(8, {3, 12});
    game.OpenTown();
    const auto faces = [&] {
        std::vector<const Engine::Sprite*> all;
        for (const char* card : {"cards/1", "cards/2"}) {
            all.push_back(game.Hand.Find(card).GetAllBelow<MainStreetTenant>().front()->frameImage->Picture);
        }
        return all;
    };
    const auto portrait = [&](const std::string& who) { return game.App.Resources.GetSprite("portrait/" + who); };
    CHECK(faces() == std::vector{portrait("kofi"), portrait(game.Campaign.Info(2).TenantName)});
    looks.SetCosmeticIds(8, {1, 12});
    game.Hand.Step(2);
    CHECK(faces().front() == portrait("gus"));
    looks.SetCosmeticIds(8, {});
    game.Hand.Step(2);
    CHECK(faces().front() == usual);
}

TEST_CASE("Data of a lost answer is requested again") {
    OnlineGame game(9);
    game.OpenTown();
    FinishSpeeches(game, 6);
    auto& online = game.Campaign.Online;
    game.Server["/campaign/12/status"] = {.Body = ToJson(*online.LastCampaignStatus)};
    auto& town = TownEvents::Of(*game.App.FindScene("town"));
    const auto answer = online.GetOccasionData;
    online.GetOccasionData = [] {
        return Engine::Promise<Multiplayer::Models::OccasionData>::Rejected(std::runtime_error("lost"));
    };
    game.Server["/campaign/12/2/loanmoney"] = {.Status = 400};
    const int64_t money = game.Player().Money();
    town.Raise(town.IncreaseLoan, LoanEventArgs{2});
    game.Hand.Wait(1);
    CHECK(game.Player().Money() > money);
    online.GetOccasionData = answer;
    game.Hand.Wait(10);
    CHECK(game.Player().Money() == money);

    // Simulates a restarted server that answers slowly. The player's next decision must be sent without waiting for the
    // town's other requests.
    online.GetOccasionData = [] { return Engine::Promise<Multiplayer::Models::OccasionData>(); };
    town.Raise(town.IncreaseLoan, LoanEventArgs{2});
    game.Hand.Wait(1);
    auto& buying = game.Server["/campaign/12/buyupgrade"] = {.Body = "{}"};
    town.Raise(town.UpgradeBought, UpgradeBoughtEventArgs{*game.Campaign.Data().Campaign->FindUpgrade("mole")});
    game.Hand.Step(2);
    CHECK(buying.TimesAsked == 1);
}

// A late answer describes the state at the time of its request.
TEST_CASE("Late answers don't undo the player's decisions") {
    using Year = Multiplayer::Models::OccasionData;
    struct Case {
        const char* Name;
        std::function<void(OnlineGame&, TownEvents&)> Decide;
        std::function<void(Year&)> Book;  // applies the player's decision to the server's data
    };
    const std::vector<Case> cases{
        {"buys",
         [](OnlineGame& game, TownEvents& town) {
             town.Raise(town.UpgradeBought,
                        UpgradeBoughtEventArgs{*game.Campaign.Data().Campaign->FindUpgrade("mole")});
         },
         [](Year& year) { year.PlayerOwnedUpgrades = {"mole"}, year.PlayerMoney -= 100; }},
        {"borrows", [](OnlineGame&, TownEvents& town) { town.Raise(town.IncreaseLoan, LoanEventArgs{2}); },
         [](Year& year) { year.PlayerLoanUnits = 2, year.PlayerMoney += 2000; }},
        {"bids", [](OnlineGame& game, TownEvents&) { game.Campaign.Online.SendStockBid(9, 5000); },
         [](Year& year) { year.PlayerMoney -= 5000; }}};
    for (const auto& [name, decide, book] : cases) {
        CAPTURE(name);
        OnlineGame game(9);
        game.OpenTown();
        FinishSpeeches(game, 6);
        auto& online = game.Campaign.Online;
        std::vector<std::pair<Engine::Promise<Year>, Year>> asked;
        Year atServer = *online.LastOccasionData;
        online.GetOccasionData = [&] { return asked.emplace_back(Engine::Promise<Year>(), atServer).first; };
        online.StockAuctionOffer = [](int, int) { return Engine::Promise<>::Resolved(); };
        const auto answer = [&](size_t which) {
            online.LastOccasionData = asked.at(which).second;
            asked.at(which).first.Resolve(asked.at(which).second);
            game.Hand.Step(2);
        };
        game.Server["/campaign/12/status"] = {.Body = ToJson(*online.LastCampaignStatus)};
        game.Server["/campaign/12"] = {.Body = "{}"};
        game.Hand.Wait(9);
        REQUIRE(asked.size() == 1);

        auto& town = TownEvents::Of(*game.App.FindScene("town"));
        decide(game, town);
        book(atServer);
        game.Hand.Step(3);
        const auto look = [&] {
            return std::tuple(game.Player().OwnedUpgrades, game.Player().LoanUnits, game.Player().Money());
        };
        const auto decided = look();
        answer(0);
        CHECK(look() == decided);
        game.Hand.Wait(1);
        REQUIRE(asked.size() > 1);
        for (size_t i = 1; i < asked.size(); ++i) answer(i);
        CHECK(std::get<2>(look()) == atServer.PlayerMoney);

        // The game must not request the land before it has received the server's latest data, because the level depends
        // on this data.
        game.Server["/campaign/12/estate"] = {.Status = 404};
        atServer.PlayerOwnedUpgrades = {"rig_speed_2"};
        const size_t before = asked.size();
        town.Raise(town.StartCampaignLevel);
        game.Hand.Step(2);
        CHECK(game.Server["/campaign/12/estate"].TimesAsked == 0);
        REQUIRE(asked.size() == before + 1);
        answer(before);
        CHECK(game.Player().OwnedUpgrades == atServer.PlayerOwnedUpgrades);
        CHECK(game.Server["/campaign/12/estate"].TimesAsked == 1);
    }
}

TEST_CASE("The player's own pawn moves immediately, even during a slow request") {
    OnlineGame game(9);
    game.OpenTown();
    auto& status = game.Server["/campaign/12/status"];
    status = {.Body = ToJson(*game.Campaign.Online.LastCampaignStatus), .IsLate = true};
    for (int i = 0; i < 12 && status.TimesAsked == 0; ++i) game.Hand.Wait(1);
    REQUIRE(status.TimesAsked == 1);
    game.Campaign.Online.Moved.Raise(game.Campaign.Online, 12);
    game.Hand.Wait(1);
    status.IsLate = false;
    game.Hand.Wait(0.2f);
    CHECK(status.TimesAsked == 2);
    game.Hand.Wait(0.5f);  // waits until the other requests are finished
    CHECK(status.TimesAsked > 2);
}
