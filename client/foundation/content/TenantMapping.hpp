#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"

namespace Gushmere::Client {

// Who one can play, or play against, by the names of the campaigns' rules.
struct TenantMap {
    GUSHMERE_MEMBERS((std::string, tenantName), (std::string, localizationKey), (const Engine::Sound*, voice),
                     (const Engine::Sprite*, tokenSprite), (Engine::Color, tenantColor),
                     (Engine::Color, tenantSpeechColor),           // of what he says
                     (Engine::Color, campaignOverviewMoneyColor),  // of his line in the charts
                     (std::string, pawnPrefab),                    // a figure of the art
                     (const Engine::Sprite*, portraitSprite),
                     (const Engine::Sprite*, auctionBubble),  // both are tinted by code
                     (const Engine::Sprite*, speechBubble), (int, upgradeContainerBgSpriteIndex))
};

struct TenantMapping {
    GUSHMERE_MEMBERS((Engine::Color, tenantSelectedBorderColor),  // of the one whose turn it is
                     (std::vector<TenantMap>, tenantMaps),
                     (TenantMap, freeSeat))  // of an online campaign: nobody plays there yet, so it has no name

    const TenantMap* Find(std::string_view name) const {
        return name.empty() ? &freeSeat : FindIn(tenantMaps, &TenantMap::tenantName, name);
    }
    static const TenantMapping& Get() { return GetContent<TenantMapping>("tenants"); }
};

}  // namespace Gushmere::Client
