#include "client/menus/hub/ResourceSliders.hpp"

#include <cmath>
#include <string>
#include <utility>

#include "client/foundation/content/ResourceAmounts.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Slider.hpp"

namespace Gushmere::Client {

constexpr const char* IconsAndNames[PrivateLevel::ResourceCount]{"oil",   "rock",      "gas",     "lava",
                                                                 "water", "hard_rock", "dynamite"};

void ShowResourceSliders(Engine::List& rows, PrivateLevel& level, std::function<void()> changed) {
    const auto there = level.GetResources();
    rows.Show(there.size(), [&rows, &level, there, changed = std::move(changed)](Engine::ListRow& row, size_t i) {
        const PrivateLevel::Resource resource = there[i];
        const std::string name = IconsAndNames[resource];
        row.Get<Engine::Image>("icon").ShowSprite("hud/" + name);
        const bool hasLava = resource == PrivateLevel::Gas && level.AreShared(resource, PrivateLevel::Lava);
        row.Get<Engine::Label>("name").Text = Localization::GetString(hasLava ? "intro_gas_lava" : "intro_" + name);
        auto& slider = row.Get<Engine::Slider>("slider");
        slider.Max = static_cast<float>(level.GetMaxAmount());
        slider.Value = static_cast<float>(level.GetAmount(resource));
        slider.Interactable = !level.GetArea().isBonusIsland;
        auto& amount = row.Get<Engine::Label>("amount");
        const auto tell = [&level, resource, &amount] {
            const int much = GetResourceLevel(level.GetSupply(resource), level.GetRange(resource));
            amount.Text = Localization::GetString("resource_amount_" + std::to_string(much));
        };
        tell();
        row.Listen(slider.Changed, [&level, resource, tell, changed](auto&, float value) {
            level.SetAmount(resource, static_cast<int>(std::lround(value)));
            changed();
            tell();
        });
    });
}

}  // namespace Gushmere::Client
