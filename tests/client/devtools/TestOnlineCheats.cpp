#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/devtools/campaigns/TownCheats.hpp"
#include "client/foundation/running/Settings.hpp"
#include "engine/net/Http.hpp"
#include "tests/client/menus/OnlineClient.hpp"

using namespace Gushmere::Client;

namespace {

struct OnlineDeveloper : OnlineClient {
    OnlineDeveloper() : OnlineClient("") {
        App.Http.SetTransport(
            Gushmere::Server::InsideAddress,
            Gushmere::Server::MakeInsideServer(App.Options.UserFolder / "server", App.Options.DataFolder, {}, true));
        LogIn("Ada");
        Settings::ShowTutorials.Set(false);
    }
    auto& Data() { return *CampaignManager::Instance()->CampaignData(); }
};

}  // namespace

TEST_CASE("An online campaign on the internal server can be skipped to its end game") {
    OnlineDeveloper game;
    MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    game.Get(game.Server.Ask(Endpoints::FindRoom));
    const auto match = game.Get(game.Server.Ask(Endpoints::GetActiveCampaigns)).at(0);
    game.Get(online.LoadCampaign(match.ID, match.CampaignServerUrl, match.QueueType, {}));
    REQUIRE(game.Until([&] { return game.App.FindScene("town") != nullptr; }));
    CHECK(online.UserNameMap.contains(game.Server.Session.UserID));
    game.Settle();

    const int years = game.Data().Campaign->GetMaxOccasions();
    for (int year = 1; year <= years && !online.IsEndgame() && !online.FindWinner(); ++year) {
        CAPTURE(year);
        REQUIRE(game.Data().Occasion == year);
        const Engine::Handle<Engine::Scene> lastYear = game.App.FindScene("town");
        const int before = game.Data().ActivePlayer().Money();
        TownCheats::CheatMoney();  // provides money for bids
        game.Settle();
        CHECK(game.Data().ActivePlayer().Money() > before);
        TownCheats::DebugSkipLevel();
        REQUIRE(game.Until([&] { return !lastYear && game.App.FindScene("town"); }));
        game.Settle();
    }
    CHECK((online.IsEndgame() || online.FindWinner()));
    if (!online.FindWinner()) {
        const int final = game.Data().Occasion;
        TownCheats::DebugSkipAuctions();
        CHECK(game.Until([&] {
            return online.FindWinner() ||
                   online.IsAuctionOver(final, &MultiplayerCampaign::PlayerStatus::LatestStockOccasion);
        }));
    }
    INFO(game.GetLines());
    CHECK(game.GetLines().find("[Engine]") == std::string::npos);
}
