/*
 * Photographs the artefact market for collections that are nearly empty, half full and one short
 * of complete. Open writes the finds, the money and three offers into the campaign data.
 */
#include "client/screens/underground/UndergroundScript.hpp"
#include "tools/gallery/game/town/Town.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

// Opens the screen for a player who has found this many artefacts of each kind.
static void Open(Gallery::Stage& stage, int occasion, const std::vector<int>& found, int money) {
    MainStreet& street = Gallery::OpenTown(stage, "vantrel", occasion, [&](Campaign::CampaignData& data) {
        const auto& all = data.Campaign->Artifacts;
        // The numbers follow the order of the campaign's artefact list, which must be at least as
        // long as `found`.
        for (size_t i = 0; i < found.size(); ++i) data.ActivePlayer().Artifacts[all.at(i).Name] = found[i];
        data.ActivePlayer().SetMoney(money);
        using enum Campaign::ArtifactOfferType;
        // Buy and Sell are meant from the trader's side: a player without a boot is offered one
        // for 800. `found` needs at least four entries, as indices 1 to 3 are read here.
        data.ArtifactMarketOffers = {
            {"revolver", 1450, found.at(3) > 0 ? Buy : Sell, false, "artefact_seller_1"},
            {"boot", 800, found.at(1) > 0 ? Buy : Sell, false, "artefact_seller_2"},
            {"ammonite", 1200, found.at(2) > 0 ? Buy : Sell, occasion > 20, "artefact_seller_3"}};
    });
    street.OpenScreen("screens/underground");
    stage.Hand.Wait(3);
}

PICTURES(underground) {
    Open(stage, 2, {0, 1, 0, 0}, 900);
    stage.Save("empty");
    Open(stage, 13, {2, 0, 1, 1, 0, 3, 0, 1}, 12500);
    stage.Save("half");
    stage.Hand.Click("pocket_watch");
    stage.Hand.Wait(0.5f);
    stage.Save("thing");
    Open(stage, 24, {1, 0, 1, 2, 1, 3, 1, 1, 1, 1, 1, 1}, 45000);
    stage.Hand.Click("offer2/trade");  // buys the last missing artefact
    stage.Hand.Wait(0.4f);
    stage.Save("bought");
    stage.Hand.Wait(2);
    stage.Save("complete");
}
