#pragma once
#include "base/Event.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Marks what cancels a placement when the finger lifts over it.
class CancelPlacementBuyButton : public Engine::Component {};

// What the player's finger is busy with in a level: a buy button that places its thing, or a joint from which a pipe is
// dragged. One at a time; who enters ends whoever was there. Ghost, camera and inset follow from it.
class PlacementMode {
public:
    static PlacementMode& Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<PlacementMode>(); }

    // What stands on the surface gives way to a pipe: who drags one has forgotten it.
    void Enter(Engine::Component& next, bool givesWay = false) {
        Set(next);
        givesWayToPipes = givesWay;
    }
    void Leave(const Engine::Component& from) {  // nothing if another has taken over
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
