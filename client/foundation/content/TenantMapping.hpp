#pragma once
#include <string>
#include <vector>

#include "client/foundation/content/Content.hpp"

namespace Gushmere::Client {

// Who one can play, or play against, by the names of the campaigns' rules.
struct TenantMap {
#define TENANT_MAP_FIELDS(F)                                                         \
    F(std::string, tenantName, {})                                                   \
    F(std::string, localizationKey, {})                                              \
    F(const Engine::Sprite*, tokenSprite, nullptr)                                   \
    F(Engine::Color, tenantColor, {})                                                \
    F(Engine::Color, tenantSpeechColor, {})          /* of what he says */           \
    F(Engine::Color, campaignOverviewMoneyColor, {}) /* of his line in the charts */ \
    F(std::string, pawnPrefab, {})                   /* a figure of the art */       \
    F(const Engine::Sprite*, portraitSprite, nullptr)                                \
    F(const Engine::Sprite*, auctionBubble, nullptr) /* both are tinted by code */   \
    F(const Engine::Sprite*, speechBubble, nullptr)                                  \
    F(int, upgradeContainerBgSpriteIndex, 0)
    GUSHMERE_FIELDS(TENANT_MAP_FIELDS)
#undef TENANT_MAP_FIELDS
};

struct TenantMapping {
#define TENANT_MAPPING_FIELDS(F)                                                      \
    F(Engine::Color, tenantSelectedBorderColor, {}) /* of the one whose turn it is */ \
    F(std::vector<TenantMap>, tenantMaps, {})
    GUSHMERE_FIELDS(TENANT_MAPPING_FIELDS)
#undef TENANT_MAPPING_FIELDS

    const TenantMap* Find(std::string_view name) const { return FindIn(tenantMaps, &TenantMap::tenantName, name); }
    static const TenantMapping& Get() { return GetContent<TenantMapping>("tenants"); }
};

}  // namespace Gushmere::Client
