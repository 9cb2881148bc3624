/*
 * Declares three editor windows, each of which owns a Menu with the loaded rules and itself keeps
 * little more than the texts typed into its fields.
 */
#pragma once
#include <string>

#include "client/devtools/Panels.hpp"
#include "client/devtools/rivals/CampaignChoice.hpp"
#include "client/devtools/rivals/RivalEditors.hpp"

// The editors for rivals, each for one campaign at a time. Closing an editor discards unsaved changes.
namespace Gushmere::Client {

class AiLevelConfigPanel : public Panel {
public:
    void Draw() override;
    // Loads when the panel is created. The constructor throws if no campaign has the chosen name.
    AiLevelConfigOverrideMenu Menu{ChosenCampaignName};

private:
    std::string search;
};

class AiUpgradeModifierPanel : public Panel {
public:
    void Draw() override;
    Engine::Vec2 GetSize() const override { return {720, 560}; }
    AiUpgradeModifierOverrideMenu Menu{ChosenCampaignName};
    std::string Filter;

private:
    void DrawUpgrade(AiUpgradeModifierOverrideMenu::Upgrade& upgrade);
    // Returns false if the modifier is to be removed, which is left to DrawUpgrade because it also
    // has to update OldNames.
    bool DrawModifier(const AiUpgradeModifierOverrideMenu::Upgrade& upgrade, SerializableModifier& modifier,
                      const std::string& oldName);
};

class AiUpgradeProfilePanel : public Panel {
public:
    void Draw() override;
    Engine::Vec2 GetSize() const override { return {480, 520}; }
    AiUpgradeProfileOverrideMenu Menu{ChosenCampaignName};

private:
    void DrawSelection();
    void DrawProfile(AiUpgradeProfileOverrideMenu::Profile& profile);
    std::string newName;
};

}  // namespace Gushmere::Client
