#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Returns the component with this id in the scene's layout. Throws if there is none, for example if an interface is
// tested without its level.
template <class T>
T& RequireInScene(Engine::Scene& scene, std::string_view id) {
    const Engine::Node* node = scene.Find(id);
    if (!node) throw std::logic_error("scene \"" + scene.GetName() + "\" has no \"" + std::string(id) + "\"");
    return node->Require<T>();
}

}  // namespace Gushmere::Client
