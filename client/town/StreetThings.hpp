#pragma once
#include <functional>

#include "engine/render/MeshGraphic.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// A coin that flies to its target, even if the target moves, and then disappears.
class StartCoin : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, target), (float, duration, 0.5f),
                     (float, rotationSpeed, 20),  // radians per second
                     (float, arc))                // the height of the arc, in units

    std::function<void()> Arrived;

    void Start() override { startPosition = GetNode().GetWorldPosition(); }
    void Update() override;

private:
    float time = 0;
    Engine::Vec2 startPosition;
};

// Vertical strings that play a note when they are touched.
class BanjoStrings : public Engine::MeshGraphic {
public:
    // speed: a string vibrates for 3 / speed seconds
    GUSHMERE_DERIVED_MEMBERS(MeshGraphic, (int, strings, 4), (float, speed, 8),
                             // The amplitude of the vibration, relative to the string's length.
                             (float, distortion, 0.04f))

    void Created() override;
    void Start() override { Stretch(0); }
    void Update() override;
    bool IsSwinging() const { return active; }

private:
    void Pluck();
    void Stretch(float rise);
    bool active = false;
    float progress = 0;
};

}  // namespace Gushmere::Client
