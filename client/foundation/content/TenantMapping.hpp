#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"

namespace Gushmere::Client {

// The appearance of a character that players can choose or meet as a rival.
struct TenantMap {
    GUSHMERE_MEMBERS((std::string, tenantName), (std::string, localizationKey), (const Engine::Sound*, voice),
                     (const Engine::Sprite*, tokenSprite), (Engine::Color, tenantColor),
                     (Engine::Color, tenantSpeechColor),           // the colour of the character's speech bubbles
                     (Engine::Color, campaignOverviewMoneyColor),  // the colour of the character's line in charts
                     (std::string, pawnPrefab),                    // the name of the figure's template
                     (const Engine::Sprite*, portraitSprite),
                     (const Engine::Sprite*, auctionBubble),  // white pictures, which are tinted by code
                     (const Engine::Sprite*, speechBubble), (int, upgradeContainerBgSpriteIndex))
};

struct TenantMapping {
    GUSHMERE_MEMBERS((Engine::Color, tenantSelectedBorderColor),  // marks the tenant whose turn it is
                     (std::vector<TenantMap>, tenantMaps),
                     (TenantMap, freeSeat))  // shown for free seats in online campaigns

    const TenantMap* Find(std::string_view name) const {
        return name.empty() ? &freeSeat : FindIn(tenantMaps, &TenantMap::tenantName, name);
    }
    static const TenantMapping& Get() { return GetContent<TenantMapping>("tenants"); }
};

}  // namespace Gushmere::Client
