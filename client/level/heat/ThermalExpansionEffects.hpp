#pragma once
#include <map>

#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// Waves from a ring of closed pipes in to the gas well that grows within it.
class ThermalExpansionEffects : public LevelComponent {
public:
#define THERMAL_EXPANSION_EFFECTS_FIELDS(F) F(float, effectSpeed, 1)
    GUSHMERE_FIELDS(THERMAL_EXPANSION_EFFECTS_FIELDS)
#undef THERMAL_EXPANSION_EFFECTS_FIELDS

    void Created() override;
    void Update() override;

private:
    void Show(const Well& well);
    std::map<const Well*, Engine::Handle<Engine::Node>> fans;
};

}  // namespace Gushmere::Client
