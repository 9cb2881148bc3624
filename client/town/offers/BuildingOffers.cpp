#include "client/town/offers/BuildingOffers.hpp"

#include <stdexcept>

#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {

const BuildingOffers& BuildingOffers::Of(BuildingType type) {
    static const Bank bank(BuildingType::BANK);
    static const TownHall townHall(BuildingType::TOWNHALL);
    static const InventionBuilding factory(BuildingType::FACTORY), stable(BuildingType::STABLE),
        workshop(BuildingType::WORKSHOP), shed(BuildingType::SHED);
    static const WaterBuilding water(BuildingType::WATER);
    static const Saloon saloon(BuildingType::SALOON), saloon2(BuildingType::SALOON2), saloon3(BuildingType::SALOON3);
    static const Balloon balloon(BuildingType::BALLOON);
    static const Underground underground(BuildingType::UNDERGROUND);
    for (const BuildingOffers* one :
         std::initializer_list<const BuildingOffers*>{&bank, &townHall, &factory, &stable, &workshop, &shed, &water,
                                                      &saloon, &saloon2, &saloon3, &balloon, &underground}) {
        if (one->type == type) return *one;
    }
    throw std::out_of_range("there is no building " + std::to_string(static_cast<int>(type)));
}

std::string BuildingOffers::GetSheetText(const TownState& town) const {
    const Campaign::CampaignBuilding* building = town.Find(type);
    if (!building) return {};
    const auto say = [](const std::string& key) { return Localization::GetString(key); };
    const Campaign::CampaignData& data = town.Data;
    if (town.Online && town.Online->PlayerWon()) return say(building->WonLocalization());
    if (town.Online && town.Online->PlayerLost()) return say(building->LostLocalization());
    if (town.GetStage(type) != BuildingStage::Open) return say(building->ConstructionLocalization());
    if (!town.Online && data.PlayerLost()) return say(building->LostLocalization());
    if (town.Online || !data.PlayerWon()) {
        return say(town.IsNew(type) ? building->IntroductionLocalization() : building->WelcomeLocalization());
    }
    const bool sawIsland = data.BonusIslandPlayed && town.IsClassic();
    return say(sawIsland ? building->AfterIslandLocalization() : building->WonLocalization());
}

}  // namespace Gushmere::Client
