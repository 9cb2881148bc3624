/*
 * Photographs the water map before, during and after test drilling, using estates on which the
 * campaign's rules allow a test.
 */
#include "client/campaign/CampaignManager.hpp"
#include "client/screens/water/WaterMap.hpp"
#include "tools/gallery/game/town/Town.hpp"

using namespace Gushmere::Client;

PICTURES(water_map) {
    MainStreet& street = Gallery::OpenTown(stage, "underground", 5);
    auto& map = dynamic_cast<WaterMap&>(street.OpenScreen("screens/water_map"));
    stage.Hand.Wait(2);
    stage.Save("choosing");
    std::vector<AuctionEstate*> dry;
    for (const auto& marker : map.map->GetEstates()) {
        if (WaterTests{*CampaignManager::Instance()->CampaignData()}.MayDrill(*marker->GetEstate()))
            dry.push_back(&*marker);
    }
    // Picks three estates spread over the list. There must be at least ten candidates, since at()
    // throws for a missing index.
    for (const size_t i : {1u, 5u, 9u}) map.ClickEstate(*dry.at(i));
    stage.Hand.Wait(0.3f);
    stage.Save("chosen");
    map.ConfirmDrilling();
    stage.Hand.Wait(0.8f);
    stage.Save("drilling");
    stage.Hand.Wait(3);
    stage.Save("known");
}
