#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Tip.hpp"

// How things of the rules look, by their names there. `Find` is null for what isn't listed.
namespace Gushmere::Client {

struct InventionMap {
    GUSHMERE_MEMBERS((std::string, inventionName), (const Engine::Sprite*, inventionImage),
                     (std::string, tutorialReplay),  // a clip of what it does, shown when it is bought
                     (const Engine::Sprite*, tutorialImage))
    const Engine::Sprite* GetImage() const { return tutorialImage ? tutorialImage : inventionImage; }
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

// Artefacts, stamps of reports: a picture a name.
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
    static const CampaignColors& Get() { return GetContent<CampaignColors>("campaign_colors"); }
};

}  // namespace Gushmere::Client
