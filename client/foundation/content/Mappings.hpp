#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Tip.hpp"

// The looks of upgrades, artefacts and other objects, by their names in the rules. `Find` returns null for unknown
// names.
namespace Gushmere::Client {

struct InventionMap {
    GUSHMERE_MEMBERS((std::string, inventionName), (const Engine::Sprite*, inventionImage),
                     (std::string, tutorialReplay),  // the clip that demonstrates the upgrade in the shop
                     (const Engine::Sprite*, tutorialImage))
};

struct InventionMapping {
    GUSHMERE_MEMBERS((std::vector<InventionMap>, inventionMaps))
    const InventionMap* Find(std::string_view name) const {
        return FindIn(inventionMaps, &InventionMap::inventionName, name);
    }
    static const InventionMapping& Get() { return GetContent<InventionMapping>("inventions"); }
};

struct SpriteEntry {
    GUSHMERE_MEMBERS((std::string, key), (const Engine::Sprite*, value))
};

// Maps names to pictures, for artefacts and the stamps of reports.
struct SpriteMapping {
    GUSHMERE_MEMBERS((std::vector<SpriteEntry>, entries))
    const Engine::Sprite* Find(std::string_view key) const {
        const SpriteEntry* found = FindIn(entries, &SpriteEntry::key, key);
        return found ? found->value : nullptr;
    }
    static const SpriteMapping& OfArtefacts() { return GetContent<SpriteMapping>("artefacts"); }
};

struct CampaignColors {
    GUSHMERE_MEMBERS((Engine::Color, CanAffordTicket), (Engine::Color, CannotAffordTicket))
    const Engine::Color& GetPriceColor(bool canPay) const { return canPay ? CanAffordTicket : CannotAffordTicket; }
    static const CampaignColors& Get() { return GetContent<CampaignColors>("campaign_colors"); }
};

}  // namespace Gushmere::Client
