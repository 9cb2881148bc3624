#pragma once
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Base {

namespace Detail {
struct EventSlot {
    virtual ~EventSlot() = default;
    bool Alive = true;
};
}  // namespace Detail

// Keeps a handler subscribed to an event. Once the subscription is destroyed, the handler is never called again.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::shared_ptr<Detail::EventSlot> slot) : slot(std::move(slot)) {}
    Subscription(Subscription&&) noexcept = default;
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) {
            End();
            slot = std::move(other.slot);
        }
        return *this;
    }
    ~Subscription() { End(); }

    void End() {
        if (slot) slot->Alive = false;
        slot.reset();
    }
    explicit operator bool() const { return slot && slot->Alive; }

private:
    std::shared_ptr<Detail::EventSlot> slot;
};

// The subscriptions of one owner, which end together.
class Subscriptions {
public:
    Subscriptions& operator+=(Subscription subscription) {
        list.push_back(std::move(subscription));
        return *this;
    }
    void End() { list.clear(); }

private:
    std::vector<Subscription> list;
};

// Calls its handlers synchronously, in order of subscription. A handler that is added while the event is being raised
// is first called the next time. A handler may raise the same event again. An event without subscribers only takes the
// memory of two pointers. Test for subscribers before you build expensive arguments: `if (RigBought)
// RigBought.Raise(*this, {rig, price});`
template <class Sender, class Args>
class Event {
public:
    using Handler = std::function<void(Sender&, const Args&)>;

    Event() = default;
    Event(Event&&) noexcept = default;
    Event& operator=(Event&&) noexcept = default;
    // Copying an event doesn't copy its subscribers.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    [[nodiscard]] Subscription Subscribe(Handler handler) {
        if (!handlers) handlers = std::make_shared<Handlers>();
        if (handlers->Depth == 0) handlers->Prune();
        auto slot = std::make_shared<Slot>();
        slot->Call = std::move(handler);
        handlers->List.push_back(slot);
        return Subscription(std::move(slot));
    }

    explicit operator bool() const { return handlers && !handlers->List.empty(); }

    void Raise(Sender& sender, const Args& args) const {
        if (!handlers) return;
        const std::shared_ptr<Handlers> raised = handlers;  // a copy, since a handler may destroy the event's owner
        const DepthGuard guard(*raised);
        const size_t count = raised->List.size();
        for (size_t i = 0; i < count; ++i) {
            const std::shared_ptr<Slot> slot = raised->List[i];
            if (slot->Alive) slot->Call(sender, args);
        }
    }

private:
    struct Slot : Detail::EventSlot {
        Handler Call;
    };
    struct Handlers {
        std::vector<std::shared_ptr<Slot>> List;
        int Depth = 0;
        void Prune() {
            std::erase_if(List, [](const auto& slot) { return !slot->Alive; });
        }
    };
    struct DepthGuard {
        explicit DepthGuard(Handlers& raised) : raised(raised) { ++raised.Depth; }
        ~DepthGuard() {
            if (--raised.Depth == 0) raised.Prune();
        }
        Handlers& raised;
    };
    std::shared_ptr<Handlers> handlers;
};

}  // namespace Base
