/*
 * Everything here reaches the scene through the node pointer, so apart from SetEnabled and
 * StartRoutine, which check it, these methods need a node.
 */
#include "engine/scene/Component.hpp"

#include "engine/scene/Node.hpp"
#include "engine/scene/Scene.hpp"

namespace Engine {

Scene& Component::GetScene() const { return node->GetScene(); }
App& Component::GetApp() const { return GetScene().GetApp(); }
const SceneClock& Component::GetClock() const { return GetScene().Clock; }

void Component::SetEnabled(bool next) {
    if (enabled == next) return;
    enabled = next;
    // Without a node only the flag changes; Node::RefreshComponent reads it later.
    if (node) node->RefreshComponent(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!node || !node->IsActiveInScene()) return {};  // a hidden node can't run routines
    return GetScene().routines.Start(*this, std::move(routine));
}

void Component::StopRoutines() { GetScene().routines.StopAllOf(*this); }

}  // namespace Engine
