#pragma once
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"

namespace Gushmere::Client {

// Who has bought which inventions: a row a player, a column a year. What is pointed at or held is named; a plus stands
// for those that have no room.
class CampaignUpgradesOverview : public OverviewPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, content), (std::string, column, "mpcampaign/overview/upgrade_year"),
                     (std::string, cell, "mpcampaign/overview/upgrades"),
                     (std::string, icon, "mpcampaign/overview/upgrade"),
                     (std::string, item, "mpcampaign/overview/upgrade_name"), (int, slots, 6),
                     (Engine::Child<Engine::Node>, tooltipContainer),  // over the page, whose edge would cut it off
                     (Engine::Child<Engine::Node>, tooltipItemRoot), (const Engine::Sprite*, upgradePlusSprite))

    void Fill(const LedgerData& ledger) override;

private:
    void FillCell(Engine::Node& place, const Purchases& bought);
    void ShowTooltip(const Engine::Node& target, const std::vector<std::string>& upgrades);
};

}  // namespace Gushmere::Client
