#include "client/screens/recaps/RecapReplay.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/publisher/RichPresence.hpp"
#include "core/level/BinaryRecords.hpp"

namespace Gushmere::Client {

void OpenReplay(const Multiplayer::Models::EstateReplay& replay, const LevelRecapRow& row) {
    const Campaign::Campaign& definition = *CampaignManager::Instance()->Campaign();
    auto land = replay.LevelGenInput;
    const int area = definition.ProvinceOrder(land.Province);
    std::vector<Campaign::SaloonOffer> offers;
    for (const auto& taken : replay.SaloonOffers) {
        const auto* deal = Campaign::FindSaloonOfferDefinition(definition.SaloonOffers, taken.Name);
        if (!deal) continue;
        std::vector<Fix32> variations;
        for (const int32_t raw : taken.ModifierVariationsRaw) variations.push_back(Fix32::FromRaw(raw));
        offers.emplace_back(0, *deal, area, taken.Group, Fix32::FromRaw(taken.PriceVariationRaw),
                            std::move(variations));
    }
    std::vector<Campaign::CampaignUpgrade> upgrades;
    for (const std::string& name : replay.Upgrades) {
        if (const auto* upgrade = definition.FindUpgrade(name)) upgrades.push_back(*upgrade);
    }
    const std::string name = MultiplayerCampaign::Instance()->GetUserName(row.Info);
    Social::IRichPresence& presence = Social::RichPresence::GetProvider();
    presence.SetDetailParameter(Social::DetailParameter::Replay);
    presence.SetUsernameParameter(name);
    land.Province = definition.GetProvince(replay.Occasion);
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.LoadReplay({replay.ReplayVersion, LevelCommandListFromBase64(replay.ReplayCommandsBase64), land.Price,
                       ReplayInfo::CreateMultiplayerInfo(name, row.Occasion)},
                      land.ToLevelGenInput(definition), definition.Config, upgrades, offers);
    scenes.ResumeRecapOccasionAfterReplay = row.Occasion;
}

}  // namespace Gushmere::Client
