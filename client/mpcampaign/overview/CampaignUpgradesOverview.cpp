#include <algorithm>

#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

static const Sprite* GetPicture(const std::string& upgrade) {
    const InventionMap* invention = InventionMapping::Get().Find(upgrade);
    return invention ? invention->inventionImage : nullptr;
}

// Shows the players' upgrades, with a row for each player and a column for each year. Pointing at an upgrade shows its
// name. A plus sign stands for upgrades that don't fit into a cell.
class CampaignUpgradesOverview : public OverviewPage {
public:
    using Sprites = std::vector<const Sprite*>;
    GUSHMERE_MEMBERS((Child<Node>, content), (std::string, column, "mpcampaign/overview/upgrade_year"),
                     (std::string, cell, "mpcampaign/overview/upgrades"),
                     (std::string, icon, "mpcampaign/overview/upgrade"),
                     (std::string, item, "mpcampaign/overview/upgrade_name"), (int, slots, 6),
                     // The tooltip's container is drawn above the page, so that the page's edge doesn't cut off the
                     // text.
                     (Child<Node>, tooltipContainer), (Child<Node>, tooltipItemRoot),
                     (const Sprite*, upgradePlusSprite),
                     (Sprites, upgradeContainerBackgroundSprites))  // a cell's background depends on its player

    void Fill(const LedgerData& ledger) override {
        tooltipContainer->SetActive(false);
        int occasion = 0;
        for (const auto& players : GetPurchases(ledger.Years, ledger.Players, *ledger.Definition)) {
            Node& place = content->AddTemplate(column);
            place.Find<Label>("yearText")->Text = FormatYear(++occasion);
            for (size_t i = 0; i < players.size(); ++i) {
                Node& added = place.Find("cells")->AddTemplate(cell);
                const TenantMap* look = TenantMapping::Get().Find(ledger.Players[i].TenantName);
                const auto background = static_cast<size_t>(look ? look->upgradeContainerBgSpriteIndex : 0);
                added.Require<Image>().Picture = upgradeContainerBackgroundSprites.at(background);
                FillCell(added, players[i]);
            }
        }
    }

private:
    void FillCell(Node& place, const Purchases& bought) {
        place.Find<Label>("spendings")->Text = FormatMoney(bought.Spent);
        const size_t count = bought.Upgrades.size(), room = static_cast<size_t>(slots);
        for (size_t i = 0; i < std::min(count, room); ++i) {
            const bool isRest = count > room && i + 1 == room;
            const auto first = bought.Upgrades.begin() + static_cast<std::ptrdiff_t>(i);
            std::vector<std::string> named(first, isRest ? bought.Upgrades.end() : first + 1);
            Node& added = place.Find("upgrades")->AddTemplate(icon);
            added.Find<Image>("picture")->Picture = isRest ? upgradePlusSprite : GetPicture(named.front());
            Touchable& touched = added.Require<Touchable>();
            Listen(touched.Entered, [this, &added, named] { ShowTooltip(added, named); });
            Listen(touched.Left, [this] { tooltipContainer->SetActive(false); });
        }
    }

    void ShowTooltip(const Node& target, const std::vector<std::string>& upgrades) {
        while (tooltipItemRoot->ChildCount() > 0) tooltipItemRoot->GetChild(0).Destroy();
        for (const std::string& name : upgrades) {
            Node& line = tooltipItemRoot->AddTemplate(item);
            line.Find<Image>("picture")->Picture = GetPicture(name);
            line.Find<Label>("name")->Text = Localization::GetString("invention_name_" + name);
        }
        tooltipContainer->SetActive(true);
        tooltipContainer->ArrangeNow();
        // Places the tooltip above upgrades in the lower rows and below those in the upper rows, always within the
        // page.
        const Rect page = GetNode().GetRect();
        const Vec2 size = tooltipContainer->GetRect().Size();
        const Vec2 place = GetNode().FromPixels(target.GetPixelPosition());
        const float away = size.Y / 2 + target.GetRect().Height() / 2 + 8;
        const float side = (page.Width() - size.X) / 2;
        tooltipContainer->SetPosition({std::clamp(place.X - page.Centre().X, -side, std::max(side, -side)),
                                       place.Y - page.Centre().Y + (place.Y < page.Centre().Y ? away : -away)});
    }
};
ENGINE_COMPONENT(CampaignUpgradesOverview);

}  // namespace Gushmere::Client
