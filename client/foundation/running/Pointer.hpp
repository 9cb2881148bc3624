#pragma once
#include <algorithm>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/Node.hpp"

// What lies under the mouse or a finger, whatever scene it belongs to.
namespace Gushmere::Client {

// Whether that is a widget: then a touch isn't meant for the level.
inline bool IsPointerOverUIObject(const Engine::Touch& touch) {
    return GetRunningApp().Pointers.IsOverInterface(touch.Position);
}
inline bool IsPointerOverUIObject() {
    Engine::App& app = GetRunningApp();
    return app.Input.HasPointer() && app.Pointers.IsOverInterface(app.Input.GetPointer());
}
inline bool IsCursorOverObject() { return IsPointerOverUIObject(); }

// Topmost first.
inline std::vector<Engine::Node*> GetSceneObjectsUnderPointer(const Engine::Touch& touch) {
    return GetRunningApp().Pointers.GetNodesUnder(touch.Position);
}
inline std::vector<Engine::Node*> GetSceneObjectsOverPointer() {
    return GetRunningApp().Pointers.GetNodesUnder(GetRunningApp().Input.GetPointer());
}
inline bool IsPointerOverObject(const Engine::Touch& touch, const Engine::Node& node) {
    const auto under = GetSceneObjectsUnderPointer(touch);
    return std::find(under.begin(), under.end(), &node) != under.end();
}
inline bool IsPointerOverObject(const Engine::Node& node) {
    const auto under = GetSceneObjectsOverPointer();
    return std::find(under.begin(), under.end(), &node) != under.end();
}

// The topmost of its kind; null if there is none.
template <class T>
T* GetComponentUnderTouch(const Engine::Touch& touch) {
    return GetRunningApp().Pointers.FindUnder<T>(touch.Position);
}
template <class T>
T* GetComponentUnderPointer() {
    return GetRunningApp().Pointers.FindUnder<T>(GetRunningApp().Input.GetPointer());
}

}  // namespace Gushmere::Client
