#pragma once
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"

namespace Gushmere::Client {

// Shows the players' upgrades, with a row for each player and a column for each year. Pointing at an upgrade shows its
// name. A plus sign stands for upgrades that don't fit into a cell.
class CampaignUpgradesOverview : public OverviewPage {
public:
    using Sprites = std::vector<const Engine::Sprite*>;
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, content), (std::string, column, "mpcampaign/overview/upgrade_year"),
                     (std::string, cell, "mpcampaign/overview/upgrades"),
                     (std::string, icon, "mpcampaign/overview/upgrade"),
                     (std::string, item, "mpcampaign/overview/upgrade_name"), (int, slots, 6),
                     // The tooltip's container is drawn above the page, so that the page's edge doesn't cut off the
                     // text.
                     (Engine::Child<Engine::Node>, tooltipContainer), (Engine::Child<Engine::Node>, tooltipItemRoot),
                     (const Engine::Sprite*, upgradePlusSprite),
                     (Sprites, upgradeContainerBackgroundSprites))  // a cell's background depends on its player

    void Fill(const LedgerData& ledger) override;

private:
    void FillCell(Engine::Node& place, const Purchases& bought);
    void ShowTooltip(const Engine::Node& target, const std::vector<std::string>& upgrades);
};

}  // namespace Gushmere::Client
