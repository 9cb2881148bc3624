#pragma once
#include <memory>

#include "client/devtools/clips/TutorialReplayMaker.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// In the level's world: what the clip's camera will see, its middle, and a round handle there that moves it.
class ClipFrame : public Engine::MeshGraphic {
public:
    std::shared_ptr<TutorialReplayMaker> Maker;  // set before it comes to life

    void Created() override;
    void Update() override;

private:
    Engine::Vec2 ToWorld(const Engine::PointerEvent& event) const;
    Engine::Vec2 lastMousePos;  // in the world
};

}  // namespace Gushmere::Client
