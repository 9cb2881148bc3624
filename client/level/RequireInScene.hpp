#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// The one that the scene's layout has under this id; throws where there is none, as in a HUD without its level.
template <class T>
T& RequireInScene(Engine::Scene& scene, std::string_view id) {
    const Engine::Node* node = scene.Find(id);
    if (!node) throw std::logic_error("scene \"" + scene.GetName() + "\" has no \"" + std::string(id) + "\"");
    return node->Require<T>();
}

}  // namespace Gushmere::Client
