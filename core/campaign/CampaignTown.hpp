#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/level/ConfigModifiers.hpp"
#include "core/records/Addition.hpp"

// The town's people, buildings and goods.
namespace Gushmere::Campaign {

struct CampaignGuy {
    GUSHMERE_MEMBERS((std::string, Name), (std::string, Color))
    std::string NameLocalizationID() const { return "guy_name_short_" + Name; }
};

struct CampaignBuilding {
    GUSHMERE_MEMBERS((std::string, Name), (std::string, Guy), (int32_t, Occasion))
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
    GUSHMERE_MEMBERS((std::string, Name), (CampaignGuy, Guy), (std::vector<SerializableModifier>, LevelConfigModifiers),
                     (std::vector<SerializableModifier>, CampaignConfigModifiers), (std::string, SpecialPowerLocTag))
};

struct CampaignUpgrade {
    GUSHMERE_MEMBERS((std::string, Name), (int32_t, Price), (std::string, Building),
                     (std::vector<std::string>, UpgradeRequirements),
                     (std::vector<SerializableModifier>, LevelConfigModifiers),
                     (std::vector<SerializableModifier>, AIConfigModifiers), (int32_t, AIPriority), (int32_t, Occasion))
    bool IsAvailable(const std::vector<std::string>& ownedUpgrades, int occasion) const;
    std::string IntroductionLocalization() const { return "introduce_upgrade_" + Name; }
    std::string NameLocalization() const { return "invention_name_" + Name; }
    std::string DescriptionLocalization() const { return "invention_text_" + Name; }
};

// The upgrades that a rival buys, with their priorities. Upgrades that aren't listed are never bought.
struct AIUpgradeProfile {
    struct UpgradePriority {
        GUSHMERE_MEMBERS((std::string, Name), (int32_t, Priority))
    };
    GUSHMERE_MEMBERS((std::vector<UpgradePriority>, Upgrades), (std::string, Name))
};

struct AIUpgradeModifier {
    GUSHMERE_MEMBERS((std::string, Name), (std::vector<SerializableModifier>, AIModifiers))
};

}  // namespace Gushmere::Campaign
