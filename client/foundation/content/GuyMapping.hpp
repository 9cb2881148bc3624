#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"

namespace Gushmere::Client {

// Who advises in towns and levels, by the ids of the campaigns' rules.
struct GuyMap {
    GUSHMERE_MEMBERS((std::string, guyID), (Engine::Color, color),  // of his panel
                     (std::string, guyPrefab),                      // a figure of the art
                     (const Engine::Sprite*, portraitSprite), (float, portraitOffset), (const Engine::Sound*, voice))

    std::string GetNameLocalizationKey() const { return "guy_name_short_" + guyID; }
};

struct GuyMapping {
    GUSHMERE_MEMBERS((std::vector<GuyMap>, guyMaps))

    const GuyMap* Find(std::string_view guyID) const { return FindIn(guyMaps, &GuyMap::guyID, guyID); }
    static const GuyMapping& Get() { return GetContent<GuyMapping>("guys"); }
};

}  // namespace Gushmere::Client
