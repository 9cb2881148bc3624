#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"

namespace Gushmere::Client {

// Who advises in towns and levels, by the ids of the campaigns' rules.
struct GuyMap {
#define GUY_MAP_FIELDS(F)                                              \
    F(std::string, guyID, {})                                          \
    F(Engine::Color, color, {}) /* of his panel */                     \
    F(const Engine::Sprite*, portraitSprite, nullptr)                  \
    F(std::string, building, {})  /* where he works; empty: nowhere */ \
    F(std::string, guyPrefab, {}) /* a figure of the art */            \
    F(float, portraitOffset, 0)
    GUSHMERE_FIELDS(GUY_MAP_FIELDS)
#undef GUY_MAP_FIELDS

    std::string GetNameLocalizationKey() const { return "guy_name_short_" + guyID; }
};

struct GuyMapping {
#define GUY_MAPPING_FIELDS(F) F(std::vector<GuyMap>, guyMaps, {})
    GUSHMERE_FIELDS(GUY_MAPPING_FIELDS)
#undef GUY_MAPPING_FIELDS

    const GuyMap* Find(std::string_view guyID) const { return FindIn(guyMaps, &GuyMap::guyID, guyID); }
    static const GuyMapping& Get() { return GetContent<GuyMapping>("guys"); }
};

}  // namespace Gushmere::Client
