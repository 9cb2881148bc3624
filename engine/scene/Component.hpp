#pragma once
#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

#include "base/Event.hpp"
#include "base/Fields.hpp"
#include "engine/async/Routine.hpp"
#include "engine/scene/Handle.hpp"

namespace Engine {

class App;
class Node;
class Scene;
struct SceneClock;

// Base class of everything that gives a node its behaviour. Override only the methods that you need. Exceptions are
// caught and logged for each call, so that other components still run. The methods are called in this order:
//
//   Created      once, when the fields are set and the node becomes active for the first time
//   Enabled      each time the component becomes active
//   Start        once, before the first Update
//   FixedStep, Update, LateUpdate   each frame, while active
//   Layout       each frame, children before parents; for components that arrange their children
//   Disabled     each time the component becomes inactive
//   Destroyed    once, at the end of the frame; only if Created was called
class Component : public Tracked {
public:
    Component() = default;
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;

    virtual void Created() {}
    virtual void Enabled() {}
    virtual void Start() {}
    virtual void FixedStep() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void Layout() {}
    virtual void Disabled() {}
    virtual void Destroyed() {}

    // The node of this component. Not available in constructors.
    Node& GetNode() const { return *node; }
    Scene& GetScene() const;
    App& GetApp() const;
    const SceneClock& GetClock() const;

    void SetEnabled(bool enabled);
    // Returns whether the component is enabled and belongs to an active node in an active scene.
    bool IsActive() const { return state.Active; }

    // Starts a routine and runs it up to its first wait. The routine ends when this component is destroyed or its node
    // is hidden.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();
    void StopListening() { listening.End(); }  // ends all subscriptions made with Listen

    // Subscribes until this component is destroyed. The handler takes (sender, args) or nothing, and may be a method:
    //   Listen(okButton->Clicked, &GlobalPopup::Close);
    template <class Sender, class Args, class Handler>
    void Listen(Base::Event<Sender, Args>& event, Handler handler) {
        listening += event.Subscribe([this, handler = std::move(handler)](Sender& sender, const Args& args) mutable {
            (void)this;  // avoids a warning, since `this` is only used if the handler is a method
            if constexpr (std::is_member_function_pointer_v<Handler>) {
                CallMethod(handler, sender, args);
            } else if constexpr (std::is_invocable_v<Handler&, Sender&, const Args&>) {
                handler(sender, args);
            } else {
                handler();
            }
        });
    }

private:
    friend class Node;
    friend class Scene;
    friend class DrawList;

    template <class Self, class Sender, class Args>
    void CallMethod(void (Self::*method)(), Sender&, const Args&) {
        (static_cast<Self*>(this)->*method)();
    }
    template <class Self, class Sender, class Args>
    void CallMethod(void (Self::*method)(Sender&, const Args&), Sender& sender, const Args& args) {
        (static_cast<Self*>(this)->*method)(sender, args);
    }

    struct State {
        bool Created : 1 = false, Active : 1 = false, Started : 1 = false, Queued : 1 = false;
        // Whether the type overrides these methods. Those that it doesn't override are never called.
        bool HasFixedStep : 1 = true, HasUpdate : 1 = true, HasLateUpdate : 1 = true, HasLayout : 1 = true;
        bool IsGraphic : 1 = false, IsTouchable : 1 = false, Gone : 1 = false;
    };

    Node* node = nullptr;
    uint64_t age = 0;
    bool enabled = true;
    State state;
    Base::Subscriptions listening;
};

}  // namespace Engine
