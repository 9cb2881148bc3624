#pragma once
#include <memory>

#include "client/devtools/clips/TutorialReplayMaker.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/MeshGraphic.hpp"

namespace Gushmere::Client {

// Shows in the level which area the clip's camera will see, with a handle in the middle for moving the area.
class ClipFrame : public Engine::MeshGraphic {
public:
    std::shared_ptr<TutorialReplayMaker> Maker;  // must be set before the component starts

    void Created() override;
    void Update() override;

private:
    Engine::Vec2 ToWorld(const Engine::PointerEvent& event) const;
    Engine::Vec2 lastMousePos;  // in world coordinates
};

}  // namespace Gushmere::Client
