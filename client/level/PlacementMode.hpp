#pragma once
#include "base/Event.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Marks an area that cancels a placement when the object is dropped there.
class CancelPlacementBuyButton : public Engine::Component {};

// The action that currently uses the player's pointer: a buy button that is placing an object, or a joint from which a
// pipe is being dragged. There is only one at a time, and a new one ends the previous one. The preview, the camera and
// the magnifier depend on it.
class PlacementMode {
public:
    static PlacementMode& Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<PlacementMode>(); }

    // Makes `next` handle all clicks on the land. If `givesWay` is true, this ends when the player drags a pipe,
    // because they have probably forgotten the selected tool.
    void Enter(Engine::Component& next, bool givesWay = false) {
        givesWayToPipes = givesWay;
        Set(next);
    }
    void Leave(const Engine::Component& from) {  // ends the placement, unless it now belongs to another component
        if (IsOwnedBy(from)) Set({});
    }
    void End() { Set({}); }

    bool IsActive() const { return static_cast<bool>(owner); }
    bool AllowsPipes() const { return !IsActive() || givesWayToPipes; }
    bool IsOwnedBy(const Engine::Component& component) const { return owner == &component; }
    const Engine::Component* GetOwner() const { return owner.Get(); }
    Base::Event<PlacementMode, int> Changed;

private:
    void Set(Engine::Handle<Engine::Component> next) {
        if (owner == next) return;
        owner = next;
        Changed.Raise(*this, 0);
    }
    Engine::Handle<Engine::Component> owner;
    bool givesWayToPipes = false;
};

}  // namespace Gushmere::Client
