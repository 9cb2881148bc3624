#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/level/ConfigModifiers.hpp"
#include "core/records/Addition.hpp"

// The town's people, buildings and goods.
namespace Gushmere::Campaign {

// clang-format off
#define GUSHMERE_CAMPAIGN_GUY_FIELDS(F) \
    F(std::string, Name, {}) \
    F(std::string, Color, {})

#define GUSHMERE_CAMPAIGN_BUILDING_FIELDS(F) \
    F(std::string, Name, {}) \
    F(std::string, Guy, {}) \
    F(int32_t, Occasion, 0)

#define GUSHMERE_CAMPAIGN_TENANT_FIELDS(F) \
    F(std::string, Name, {}) \
    F(CampaignGuy, Guy, {}) \
    F(std::vector<SerializableModifier>, LevelConfigModifiers, {}) \
    F(std::vector<SerializableModifier>, CampaignConfigModifiers, {}) \
    F(std::string, SpecialPowerLocTag, {})

#define GUSHMERE_CAMPAIGN_UPGRADE_FIELDS(F) \
    F(std::string, Name, {}) \
    F(int32_t, Price, 0) \
    F(std::string, Building, {}) \
    F(std::vector<std::string>, UpgradeRequirements, {}) \
    F(std::vector<SerializableModifier>, LevelConfigModifiers, {}) \
    F(std::vector<SerializableModifier>, AIConfigModifiers, {}) \
    F(int32_t, AIPriority, 0) \
    F(int32_t, Occasion, 0)

#define GUSHMERE_UPGRADE_PRIORITY_FIELDS(F) \
    F(std::string, Name, {}) \
    F(int32_t, Priority, 0)

#define GUSHMERE_AI_UPGRADE_PROFILE_FIELDS(F) \
    F(std::vector<UpgradePriority>, Upgrades, {}) \
    F(std::string, Name, {})

#define GUSHMERE_AI_UPGRADE_MODIFIER_FIELDS(F) \
    F(std::string, Name, {}) \
    F(std::vector<SerializableModifier>, AIModifiers, {})
// clang-format on

struct CampaignGuy {
    GUSHMERE_FIELDS(GUSHMERE_CAMPAIGN_GUY_FIELDS)
    std::string NameLocalizationID() const { return "guy_name_short_" + Name; }
};

struct CampaignBuilding {
    GUSHMERE_FIELDS(GUSHMERE_CAMPAIGN_BUILDING_FIELDS)
    const std::string& NameLocalization() const { return Name; }
    std::string ConstructionLocalization() const { return "narrative_iab_" + Name; }
    std::string IntroductionLocalization() const { return "narrative_new_" + Name; }
    std::string WelcomeLocalization() const { return "narrative_welcome_" + Name; }
    std::string LostLocalization() const { return WelcomeLocalization() + "_loser"; }
    std::string WonLocalization() const { return WelcomeLocalization() + "_winner"; }
    std::string AfterIslandLocalization() const { return WelcomeLocalization() + "_afterisland"; }
};

// A character for the player or for a rival.
struct CampaignTenant {
    GUSHMERE_FIELDS(GUSHMERE_CAMPAIGN_TENANT_FIELDS)
};

struct CampaignUpgrade {
    GUSHMERE_FIELDS(GUSHMERE_CAMPAIGN_UPGRADE_FIELDS)
    bool IsAvailable(const std::vector<std::string>& ownedUpgrades, int occasion) const;
    std::string IntroductionLocalization() const { return "introduce_upgrade_" + Name; }
    std::string NameLocalization() const { return "invention_name_" + Name; }
    std::string DescriptionLocalization() const { return "invention_text_" + Name; }
};

// The upgrades that a rival buys, with their priorities. Upgrades that aren't listed are never bought.
struct AIUpgradeProfile {
    struct UpgradePriority {
        GUSHMERE_FIELDS(GUSHMERE_UPGRADE_PRIORITY_FIELDS)
    };
    GUSHMERE_FIELDS(GUSHMERE_AI_UPGRADE_PROFILE_FIELDS)
};

struct AIUpgradeModifier {
    GUSHMERE_FIELDS(GUSHMERE_AI_UPGRADE_MODIFIER_FIELDS)
};

}  // namespace Gushmere::Campaign
