#include <memory>
#include <string>

#include "base/Event.hpp"
#include "tests/Test.hpp"

using Base::Event;
using Base::Subscription;

TEST_CASE("handlers are called in order, and only those that were subscribed when the event was raised") {
    std::string calls;
    int sender = 0;
    Event<int, int> event;
    Base::Subscriptions later;
    auto first = event.Subscribe([&](int&, const int& depth) {
        calls += 'a';
        if (depth > 0) event.Raise(sender, depth - 1);
        if (depth == 1) later += event.Subscribe([&](int&, const int&) { calls += 'c'; });
    });
    auto second = event.Subscribe([&](int&, const int&) { calls += 'b'; });
    event.Raise(sender, 1);
    CHECK(calls == "aabb");
    event.Raise(sender, 0);
    CHECK(calls == "aabbabc");
}

TEST_CASE("a handler is never called after it has been unsubscribed") {
    int sender = 0;
    int calls = 0;
    Event<int, int> event;
    auto owner = std::make_unique<Subscription>();
    auto killer = event.Subscribe([&](int&, const int&) { owner.reset(); });
    *owner = event.Subscribe([&](int&, const int&) { ++calls; });
    event.Raise(sender, 0);
    CHECK(calls == 0);
    killer.End();
    event.Raise(sender, 0);
    CHECK_FALSE(event);
}

TEST_CASE("an event's owner may be destroyed by one of its handlers") {
    int sender = 0;
    int calls = 0;
    auto event = std::make_unique<Event<int, int>>();
    auto first = event->Subscribe([&](int&, const int&) { event.reset(); });
    auto second = event->Subscribe([&](int&, const int&) { ++calls; });
    event->Raise(sender, 0);
    CHECK(calls == 1);
}
