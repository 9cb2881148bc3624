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

// What a node does. Override only what is needed; each call has its own guard, so an exception is logged and the others
// go on. The order of life:
//
//   Created      once, when fields are set and the node is first active
//   Enabled      each time the component becomes active
//   Start        once, before the first Update
//   FixedStep, Update, LateUpdate   each frame, while active
//   Layout       each frame, children before parents: for what places or sizes its children
//   Disabled     each time it ceases to be active
//   Destroyed    once, at the end of the frame; only after Created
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

    // Where it is; not in constructors, where there is no node yet.
    Node& GetNode() const { return *node; }
    Scene& GetScene() const;
    App& GetApp() const;
    const SceneClock& GetClock() const;

    void SetEnabled(bool enabled);
    bool IsEnabled() const { return enabled; }       // its own switch
    bool IsActive() const { return state.Enabled; }  // that, and its node and scene are active

    // Runs the first stretch at once. Ends with this component and whenever its node is hidden.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();
    void StopListening() { listening.End(); }  // ends all that Listen began

    // Subscribes for the life of this component. The handler takes (sender, args) or nothing, and may be a method:
    //   Listen(okButton->Clicked, &GlobalPopup::Close);
    template <class Sender, class Args, class Handler>
    void Listen(Base::Event<Sender, Args>& event, Handler handler) {
        listening += event.Subscribe([this, handler = std::move(handler)](Sender& sender, const Args& args) mutable {
            (void)this;  // only methods need it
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
        bool Created : 1 = false, Enabled : 1 = false, Started : 1 = false, Queued : 1 = false;
        // What the type overrides; the others are never called.
        bool HasFixedStep : 1 = true, HasUpdate : 1 = true, HasLateUpdate : 1 = true, HasLayout : 1 = true;
        bool IsGraphic : 1 = false, IsTouchable : 1 = false, Gone : 1 = false;
    };

    Node* node = nullptr;
    uint64_t age = 0;
    int rank = 0;
    bool enabled = true;
    State state;
    Base::Subscriptions listening;
};

}  // namespace Engine
