#pragma once
#include <functional>
#include <typeinfo>

#include "engine/async/Routine.hpp"
#include "engine/scene/Node.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Calls a function later, by the scene's scaled time: `timer = StartRoutine(ExecuteAfterSeconds(1, [this] { Hide();
// }));`. For other editions.
inline Engine::Routine ExecuteAfterSeconds(float seconds, std::function<void()> callback) {
    co_await Engine::Seconds{seconds};
    if (callback) callback();
}

template <class T>
T& GetOrAddComponent(Engine::Node& node) {
    T* there = node.Get<T>();
    return there ? *there : node.Add<T>();
}

// Registers a component that exists only once in a scene, so that others can find it without a search.
//
//   void MainStreet::Created() { RegisterSingleton(*this); ... }
//   static MainStreet& Of(Engine::Scene& scene) { return FindSingleton<MainStreet>(scene); }
template <class T>
void RegisterSingleton(T& component) {
    component.GetScene().Members.template Add<Engine::Handle<T>>(component);
}
template <class T>
T* TryFindSingleton(const Engine::Scene& scene) {
    const auto* found = scene.Members.template Get<Engine::Handle<T>>();
    return found ? found->Get() : nullptr;
}
[[noreturn]] void ThrowMissingInScene(const Engine::Scene& scene, const std::type_info& wanted);
template <class T>
T& FindSingleton(const Engine::Scene& scene) {
    if (T* found = TryFindSingleton<T>(scene)) return *found;
    ThrowMissingInScene(scene, typeid(T));
}

void WarnMissingInScene(const Engine::Component& owner, const std::type_info& wanted);
// Returns the first component of this type in the owner's scene, including hidden nodes. If there is none, logs a
// warning and returns null. For other editions.
template <class T>
T* FindDisabledSceneObjectOfType(const Engine::Component& owner) {
    const auto found = owner.GetScene().GetRoot().GetAllBelow<T>();
    if (!found.empty()) return found.front();
    WarnMissingInScene(owner, typeid(T));
    return nullptr;
}

}  // namespace Gushmere::Client
