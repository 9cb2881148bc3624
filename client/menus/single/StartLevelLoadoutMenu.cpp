#include "client/menus/single/StartLevelLoadoutMenu.hpp"

#include <stdexcept>

#include "base/Log.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "core/campaign/ConfigEdits.hpp"
#include "core/records/JsonFields.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(StartLevelLoadoutMenu);

void StartLevelLoadoutMenu::Created() {
    upgradeEffects = ReadEffects(GetApp().Resources.GetText("rules/upgrade_effects"));
    Listen(startButton->Clicked, &StartLevelLoadoutMenu::StartLevel);
    Listen(close->Clicked, [this] { GetNode().Destroy(); });
}

std::vector<UpgradeEffectDefinition> StartLevelLoadoutMenu::ReadEffects(std::string_view text) {
    auto effects = JsonFields::Parse<std::vector<UpgradeEffectDefinition>>(text, false);
    bool isValid = true;
    for (const UpgradeEffectDefinition& effect : effects) {
        for (const SerializableModifier& modifier : effect.Modifiers) {
            if (!modifier.Type.empty()) continue;
            isValid = false;
            Base::Log("StartLevelLoadoutMenu")
                .Error("Upgrade contains a modifier with an empty type. Upgrade: {} Modifier: {}", effect.Name,
                       modifier.Name);
        }
    }
    if (!isValid) throw std::runtime_error("Not all upgrades are valid");
    return effects;
}

void StartLevelLoadoutMenu::Init(const SceneSwitcher::LevelInput& input, LevelConfig& rules) {
    levelInput = input;
    baseConfig = &rules;
    deepModeText->SetActive(std::holds_alternative<DeepModeLevelGenInput>(input));
    upgradeRoot->Show(upgradeEffects.size(), [this](ListRow& row, size_t i) {
        const UpgradeEffectDefinition& effect = upgradeEffects[i];
        row.Get<Label>("label").Text = Localization::GetString("invention_name_" + effect.Name);
        const InventionMap* look = InventionMapping::Get().Find(effect.Name);
        row.Get<Image>("picture").Picture = look ? look->inventionImage : nullptr;
        Toggle& toggle = row.Get<Toggle>(".");
        toggle.On = effect.Enabled;
        row.Listen(toggle.Changed, [this, i](Toggle&, bool on) { upgradeEffects[i].Enabled = on; });
    });
    SetAllUpgradesEnabled(true);
}

void StartLevelLoadoutMenu::SetAllUpgradesEnabled(bool enabled) {
    for (UpgradeEffectDefinition& effect : upgradeEffects) effect.Enabled = enabled;
    upgradeRoot->Refill();
}

void StartLevelLoadoutMenu::SetUpgradeEnabled(std::string_view upgradeTag, bool enabled) {
    for (UpgradeEffectDefinition& effect : upgradeEffects) {
        if (effect.Name == upgradeTag) effect.Enabled = enabled;
    }
    upgradeRoot->Refill();
}

void StartLevelLoadoutMenu::StartLevel() {
    for (const UpgradeEffectDefinition& effect : upgradeEffects) {
        if (effect.Enabled) Campaign::ApplyEdits(*baseConfig, effect.Modifiers);
    }
    const bool isDeep = std::holds_alternative<DeepModeLevelGenInput>(levelInput);
    SceneSwitcher::Instance()->LoadLevel(levelInput, *baseConfig, TenantLevelInput{isDeep ? 50 : 0});
}

}  // namespace Gushmere::Client
