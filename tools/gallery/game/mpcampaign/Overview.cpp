/*
 * Takes pictures of the campaign overview for short, medium and long online campaigns with two to
 * four players. A simulated campaign is cut down to the wanted number of players, opened in the
 * town, and its overview is then opened from the main street. The last game is also given extra
 * upgrades to show a crowded cell. The made-up ledger at the end needs no campaign, as its
 * template brings its own sample.
 */
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "client/town/street/MainStreet.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/town/OnlineCampaign.hpp"

using namespace Gushmere::Client;

namespace {

// Reduces the game to its first `players` players.
void Seat(Gallery::OnlineCampaign& game, int players) {
    auto& year = *game.Online.LastOccasionData;
    // Player ids are consecutive, so a first id of 1 and two players give 2 as the last id to
    // keep. The tenants have no id to compare and are cut by position, which requires them to be
    // in the same order as the players.
    const int last = Gallery::OnlineCampaign::FirstPlayerID + players - 1;
    std::erase_if(year.PlayerInfo, [&](const auto& one) { return one.PlayerID > last; });
    std::erase_if(game.Online.LastCampaignStatus->PlayerStatuses, [&](const auto& one) { return one.PlayerID > last; });
    game.Data().Tenants.erase(game.Data().Tenants.begin() + players, game.Data().Tenants.end());
    for (auto& recap : game.Recaps()) {
        std::erase_if(recap.PlayerRecaps, [&](const auto& one) { return one.PlayerID > last; });
        // The former winner of the auction may have been removed, so the highest remaining bid
        // wins. On a tie, the first of the highest bidders is taken. At least one player must
        // remain, as the result is dereferenced.
        const auto best =
            std::ranges::max_element(recap.PlayerRecaps, {}, [](const auto& one) { return one.StockBid; });
        recap.StockAuctionWinner = best->PlayerID;
    }
}

CampaignOverviewMenu& OpenOverview(Gallery::Stage& stage, int years, int players) {
    stage.Clear();
    // The game gets two more years than the picture is named after, so 8 becomes 10. Of the three
    // games below, the one with 20 years uses the definition gushmere_online.
    Gallery::OnlineCampaign game(years + 2, years > 16 ? "gushmere_online" : "gushmere_mpmap");
    Seat(game, players);
    // The third player has left, and the seat is free.
    if (players == 3) game.Info(2) = {.UserID = -1, .PlayerID = game.Info(2).PlayerID};
    game.Open();
    stage.Hand.Wait(1);
    MainStreet& street = MainStreet::Of(*stage.App.FindScene(SceneSwitcher::TownSceneName));
    // The cast throws if the street opens a different kind of screen, so a wrong layout name ends
    // the picture here.
    auto& overview = dynamic_cast<CampaignOverviewMenu&>(street.OpenScreen("mpcampaign/overview"));
    stage.Hand.Step(3);
    return overview;
}

}  // namespace

PICTURES(overview) {
    // The numbers become part of the names, as in 8_3_land for eight years and three players.
    for (const auto& [years, players] : {std::pair{1, 2}, {8, 3}, {20, 4}}) {
        const std::string game = std::to_string(years) + "_" + std::to_string(players) + "_";
        OpenOverview(stage, years, players);
        for (const char* page : {"land", "profits", "stocks", "upgrades"}) {
            stage.Hand.Click(std::string(page) + "Tab");
            stage.Hand.Step(3);
            stage.Save(game + page);
        }
        // The crowded page is taken from the last game alone, the one with four players.
        if (players < 4) continue;
        // Gives a player more upgrades than fit on the page.
        auto& recap = CampaignManager::Instance()->CampaignSave->MultiplayerData->OccasionRecaps.at(1);
        // Adds upgrades in the order of the campaign's rules until the player has nine. Fewer are
        // reached if the rules don't offer enough.
        for (const auto& upgrade : CampaignManager::Instance()->Campaign()->Upgrades) {
            if (recap.PlayerRecaps[1].BoughtUpgrades.size() < 9) {
                recap.PlayerRecaps[1].BoughtUpgrades.push_back(upgrade.Name);
            }
        }
        MainStreet& street = MainStreet::Of(*stage.App.FindScene(SceneSwitcher::TownSceneName));
        // The open overview was built before the upgrades were added, so it's closed and opened
        // again to show them.
        street.GetOpenScreen()->Close();
        stage.Hand.Step(2);
        auto& crowded = street.OpenScreen("mpcampaign/overview");
        stage.Hand.Step(2);
        stage.Hand.Click("upgradesTab");
        stage.Hand.Step(3);
        const auto icons = crowded.GetNode().FindAll("upgrades");
        // The changed entry is recap 1 and player 1, which with four players to a recap is cell 1
        // * 4 + 1 = 5. Another recap, player or number of players needs another index.
        Engine::Node& cell = *icons.at(5);
        // Rests the pointer on the last child of the cell, so the cell must not be empty. The
        // steps afterwards give the page time to react to the pointer.
        stage.Hand.Move(cell.GetChild(cell.ChildCount() - 1).GetPixelPosition());
        stage.Hand.Step(3);
        stage.Save("crowded");
    }
}

// A sample with random years, which was used to design the layout.
PICTURES(ledger_made_up) {
    stage.OpenCanvas().AddTemplate("mpcampaign/overview_sample");
    for (const char* page : {"land", "profits", "stocks", "upgrades"}) {
        // The template needs a few steps before its tabs can be clicked for the first time.
        stage.Hand.Step(3);
        stage.Hand.Click(std::string(page) + "Tab");
        stage.Hand.Step(3);
        stage.Save(page);
    }
}
