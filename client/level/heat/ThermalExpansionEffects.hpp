#pragma once
#include <map>

#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// Shows waves from a ring of closed pipes towards the gas well that grows inside it.
class ThermalExpansionEffects : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, effectSpeed, 1))

    void Created() override;
    void Update() override;

private:
    void Show(const Well& well);
    std::map<const Well*, Engine::Handle<Engine::Node>> fans;
};

}  // namespace Gushmere::Client
