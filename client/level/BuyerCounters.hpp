#pragma once
#include <cmath>
#include <map>

#include "core/level/Level.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// The counters that hang over the grass beside the buyers. Nothing in the air covers their numbers.
struct BuyerCounters {
    static BuyerCounters& Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<BuyerCounters>(); }

    static constexpr float Reach = 5;         // from the middle, with half of what stands behind
    std::map<const Company*, float> Middles;  // where they are seen, in world units

    bool Cover(float x) const {
        for (const auto& [buyer, middle] : Middles)
            if (std::abs(x - middle) < Reach) return true;
        return false;
    }
};

}  // namespace Gushmere::Client
