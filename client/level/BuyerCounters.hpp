#pragma once
#include <cmath>
#include <map>

#include "core/level/Level.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// The wagon controls above the surface beside each buyer. Signs and floating texts must not cover their numbers.
struct BuyerCounters {
    static BuyerCounters& Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<BuyerCounters>(); }

    static constexpr float Reach = 5;         // half the controls' width plus half a building's
    std::map<const Company*, float> Middles;  // the centre of each buyer's controls, in world units

    bool Cover(float x) const {
        for (const auto& [buyer, middle] : Middles)
            if (std::abs(x - middle) < Reach) return true;
        return false;
    }
};

}  // namespace Gushmere::Client
