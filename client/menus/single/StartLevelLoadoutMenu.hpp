#pragma once
#include <string>
#include <vector>

#include "client/app/SceneSwitcher.hpp"
#include "core/level/ConfigModifiers.hpp"
#include "engine/scene/Component.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// An entry of data/rules/upgrade_effects.json, which defines how an upgrade changes a level's rules.
struct UpgradeEffectDefinition {
    std::string Name;  // the name of the upgrade
    std::vector<std::string> UpgradeRequirements;
    std::vector<SerializableModifier> Modifiers;
    GUSHMERE_SHOW(Name, UpgradeRequirements, Modifiers)

    bool Enabled = true;
};

// Lets developers choose the upgrades for a level. Initially all are selected.
//
//   canvas.AddTemplate<StartLevelLoadoutMenu>("menus/single/loadout").Init(input, rules);
class StartLevelLoadoutMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, upgradeRoot), (Engine::Child<Engine::Node>, deepModeText),
                     (Engine::Child<Engine::Button>, startButton), (Engine::Child<Engine::Button>, close))

    // Shows a level's upgrades for the player to choose from. `baseConfig` will be changed and must exist until the
    // level starts.
    void Init(const SceneSwitcher::LevelInput& input, LevelConfig& baseConfig);
    void SetAllUpgradesEnabled(bool enabled);
    void SetUpgradeEnabled(std::string_view upgradeTag, bool enabled);
    void StartLevel();

    void Created() override;

    // Parses the effects of upgrades. Throws if a modifier has no type.
    static std::vector<UpgradeEffectDefinition> ReadEffects(std::string_view text);

private:
    std::vector<UpgradeEffectDefinition> upgradeEffects;
    SceneSwitcher::LevelInput levelInput;
    LevelConfig* baseConfig = nullptr;
};

}  // namespace Gushmere::Client
