#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Tip.hpp"

// How things of the rules look, by their names there. `Find` is null for what isn't listed.
namespace Gushmere::Client {

struct InventionMap {
#define INVENTION_MAP_FIELDS(F)                                                              \
    F(std::string, inventionName, {})                                                        \
    F(const Engine::Sprite*, inventionImage, nullptr)                                        \
    F(std::string, tutorialReplay, {}) /* a clip of what it does, shown when it is bought */ \
    F(const Engine::Sprite*, tutorialImage, nullptr)
    GUSHMERE_FIELDS(INVENTION_MAP_FIELDS)
#undef INVENTION_MAP_FIELDS
    const Engine::Sprite* GetImage() const { return tutorialImage ? tutorialImage : inventionImage; }
};

struct InventionMapping {
#define INVENTION_MAPPING_FIELDS(F) F(std::vector<InventionMap>, inventionMaps, {})
    GUSHMERE_FIELDS(INVENTION_MAPPING_FIELDS)
#undef INVENTION_MAPPING_FIELDS
    const InventionMap* Find(std::string_view name) const {
        return FindIn(inventionMaps, &InventionMap::inventionName, name);
    }
    static const InventionMapping& Get() { return GetContent<InventionMapping>("inventions"); }
};

struct SpriteEntry {
#define SPRITE_ENTRY_FIELDS(F) F(std::string, key, {}) F(const Engine::Sprite*, value, nullptr)
    GUSHMERE_FIELDS(SPRITE_ENTRY_FIELDS)
#undef SPRITE_ENTRY_FIELDS
};

// Artefacts, stamps of reports: a picture a name.
struct SpriteMapping {
#define SPRITE_MAPPING_FIELDS(F) F(std::vector<SpriteEntry>, entries, {})
    GUSHMERE_FIELDS(SPRITE_MAPPING_FIELDS)
#undef SPRITE_MAPPING_FIELDS
    const Engine::Sprite* Find(std::string_view key) const {
        const SpriteEntry* found = FindIn(entries, &SpriteEntry::key, key);
        return found ? found->value : nullptr;
    }
    static const SpriteMapping& OfArtefacts() { return GetContent<SpriteMapping>("artefacts"); }
};

struct CampaignColors {
#define CAMPAIGN_COLORS_FIELDS(F) F(Engine::Color, CanAffordTicket, {}) F(Engine::Color, CannotAffordTicket, {})
    GUSHMERE_FIELDS(CAMPAIGN_COLORS_FIELDS)
#undef CAMPAIGN_COLORS_FIELDS
    static const CampaignColors& Get() { return GetContent<CampaignColors>("campaign_colors"); }
};

}  // namespace Gushmere::Client
