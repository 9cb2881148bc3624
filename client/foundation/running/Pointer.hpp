#pragma once
#include <algorithm>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/Node.hpp"

// Finds objects under the mouse pointer or a finger, in all scenes. For other editions.
namespace Gushmere::Client {

// Returns whether the touch is on a widget, and therefore not meant for the level.
inline bool IsPointerOverUIObject(const Engine::Touch& touch) {
    return GetRunningApp().Pointers.IsOverInterface(touch.Position);
}
inline bool IsPointerOverUIObject() {
    Engine::App& app = GetRunningApp();
    return app.Input.HasPointer() && app.Pointers.IsOverInterface(app.Input.GetPointer());
}
inline bool IsCursorOverObject() { return IsPointerOverUIObject(); }

// Returns the nodes under a touch, with the topmost first.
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

// Returns the topmost component of this type under the touch, or null.
template <class T>
T* GetComponentUnderTouch(const Engine::Touch& touch) {
    return GetRunningApp().Pointers.FindUnder<T>(touch.Position);
}
template <class T>
T* GetComponentUnderPointer() {
    return GetRunningApp().Pointers.FindUnder<T>(GetRunningApp().Input.GetPointer());
}

}  // namespace Gushmere::Client
