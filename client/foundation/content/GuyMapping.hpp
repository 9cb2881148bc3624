#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"

namespace Gushmere::Client {

// The appearance of one speaking character, and the character's id in the campaigns' rules.
struct GuyMap {
    GUSHMERE_MEMBERS((std::string, guyID), (Engine::Color, color),  // the colour of the speech panel
                     (std::string, guyPrefab),                      // the name of the figure's template
                     (const Engine::Sprite*, portraitSprite), (float, portraitOffset), (const Engine::Sound*, voice))

    std::string GetNameLocalizationKey() const { return "guy_name_short_" + guyID; }
};

struct GuyMapping {
    GUSHMERE_MEMBERS((std::vector<GuyMap>, guyMaps))

    const GuyMap* Find(std::string_view guyID) const { return FindIn(guyMaps, &GuyMap::guyID, guyID); }
    static const GuyMapping& Get() { return GetContent<GuyMapping>("guys"); }
};

}  // namespace Gushmere::Client
