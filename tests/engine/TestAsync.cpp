/*
 * Checks routines, promises and the queue of the main thread. Walker adds a character to Steps at
 * each point it reaches, so one string shows how far a routine came and in which order. The use
 * count of its Guard shows whether stopped or finished routines have released what they held. The
 * hook for unhandled failures outlives a test, so the tests that set it also reset it.
 */
#include <memory>
#include <thread>

#include "tests/Test.hpp"
#include "tests/engine/Game.hpp"

using namespace Engine;

namespace {

class Walker : public Component {
public:
    std::string Steps;
    bool Open = false;
    Promise<int> Price;
    std::shared_ptr<int> Guard = std::make_shared<int>();

    // The parameter is taken by value, so the routine owns a share of the guard for as long as it
    // exists. This is what the use counts measure.
    Routine Inner(std::shared_ptr<int> held) {
        Steps += "i";
        co_await NextFrame{};
        Steps += "j";
        if (*held < 0) throw std::runtime_error("below");
    }
    Promise<std::string> Ask(std::string question, std::function<int(int)> add) {
        return Promise<std::string>::Resolved(question + std::to_string(add(1)));
    }
    Routine Walk(std::shared_ptr<int> held) {
        Steps += "1";
        co_await NextFrame{};
        Steps += "2";
        Routine inner = Inner(held);
        co_await inner;
        co_await Until([&] { return Open && held; });
        Steps += "3";
        co_await Seconds{0.1f};
        Steps += "4";
        Steps += std::to_string(co_await Price);
        // Forty characters usually exceed the space inside a std::string, so both arguments own
        // something that must stay valid through the call. The guard's value is still 0, so the
        // answer is the question followed by 1, of which only the first "?" is kept.
        Promise<std::string> answer = Ask(std::string(40, '?'), [held](int n) { return n + *held; });
        Steps += (co_await answer).substr(0, 1);
        try {
            *held = -1;
            // With -1 in the guard, Inner throws after its "j". The error must pass through
            // co_await into this routine's catch block, which adds "below".
            Routine again = Inner(held);
            co_await again;
        } catch (const std::exception& error) {
            Steps += error.what();
        }
    }
    Routine Loop() {
        while (true) {
            // StartRoutine runs the routine up to its first wait before it returns the handle.
            // Waiting first gives the test time to store that handle in self.
            co_await NextFrame{};
            Steps += ".";
            if (Steps.size() == 2) self.Stop();
        }
    }
    RoutineHandle self;
};

}  // namespace

TEST_CASE("a routine waits for frames, other routines, conditions, time and promises") {
    Game game;
    Scene& scene = game.App.OpenEmptyScene("walk");
    Walker& walker = scene.GetRoot().AddChild().Add<Walker>();
    const RoutineHandle walk = walker.StartRoutine(walker.Walk(walker.Guard));
    CHECK(walker.Steps == "1");  // the routine starts immediately
    game.Hand.Step(4);
    // The first frame adds "2" and "i", the second "j". After that, the routine waits until Open
    // is set, however many frames pass.
    CHECK(walker.Steps == "12ij");
    walker.Open = true;
    game.Hand.Step();
    CHECK(walker.Steps == "12ij3");
    scene.Clock.Scale = 0;
    game.Hand.Wait(1);
    CHECK(walker.Steps == "12ij3");  // with a time scale of 0, waits in scaled time don't end
    scene.Clock.Scale = 1;
    game.Hand.Wait(0.2f);
    CHECK(walker.Steps == "12ij34");
    walker.Price.Resolve(7);
    game.Hand.Step(3);
    // The promise adds 7 and the answer "?". Then the second Inner runs, fails after one more
    // frame and adds "ijbelow".
    CHECK(walker.Steps == "12ij347?ijbelow");
    CHECK_FALSE(walk.IsRunning());
    CHECK(walker.Guard.use_count() == 1);
}

TEST_CASE("a routine ends through its handle, when its node is hidden, and from inside, and releases everything") {
    Game game;
    Scene& scene = game.App.OpenEmptyScene("end");
    Node& node = scene.GetRoot().AddChild();
    Walker& walker = node.Add<Walker>();
    const auto held = walker.Guard;
    RoutineHandle walk = walker.StartRoutine(walker.Walk(held));
    // The test and the walker hold one share each, so anything above 2 belongs to the routine.
    CHECK(held.use_count() > 2);
    walk.Stop();
    CHECK(held.use_count() == 2);
    walk = walker.StartRoutine(walker.Walk(held));
    game.Hand.Step(4);  // the routine now waits inside a nested routine
    node.SetActive(false);
    CHECK_FALSE(walk.IsRunning());
    CHECK(held.use_count() == 2);
    node.SetActive(true);
    walker.Steps.clear();
    walker.self = walker.StartRoutine(walker.Loop());
    game.Hand.Step(5);
    // Five frames passed, but the routine stopped itself after the second dot.
    CHECK(walker.Steps == "..");
    walk = walker.StartRoutine(walker.Walk(held));
    node.Destroy();
    game.Hand.Step();
    // Destroying the node also ends the walker's own share, so only the test's is left.
    CHECK(held.use_count() == 1);
}

TEST_CASE("promises can be chained, propagate errors, and skip continuations of destroyed objects") {
    std::string log;
    auto owner = std::make_unique<Tracked>();
    Promise<int> price;
    price.Then(owner.get(), [&](int) { log += "gone "; });
    // The returned promise is unwrapped, so the next step receives the text "<5>". Its error then
    // skips one continuation, Catch handles it, and the chain goes on normally, which gives
    // "<5>late on".
    price.Then(NoOwner, [&](int value) { return Promise<std::string>::Resolved("<" + std::to_string(value) + ">"); })
        .Then(NoOwner,
              [&](const std::string& text) {
                  log += text;
                  throw std::runtime_error("late");
              })
        .Then(NoOwner, [&] { log += "skipped"; })
        .Catch(NoOwner, [&](const std::exception& error) { log += error.what(); })
        .Then(NoOwner, [&] { log += " on"; });
    std::string ended;  // what still happens after a continuation was skipped
    // A skipped continuation neither succeeds nor fails: of what follows it, only Finally runs.
    // The three calls below cover a skip in the promise itself, in a promise returned by a
    // continuation, and in a member of All.
    const auto follow = [&](const Promise<>& skipped) {
        skipped.Then(NoOwner, [&] { ended += "then "; })
            .Finally(NoOwner, [&] { ended += "finally "; })
            .Catch(NoOwner, [&](const std::exception&) { ended += "catch "; });
    };
    follow(price.Then(owner.get(), [](int) {}));
    // The lambda runs after the owner is gone, so it carries a PromiseOwner made beforehand
    // instead of a pointer to the object.
    follow(price.Then(NoOwner, [gone = PromiseOwner(*owner)](int) { return Promise<>::Resolved().Then(gone, [] {}); }));
    follow(All({price.Then(owner.get(), [](int) {})}));
    owner.reset();
    price.Resolve(5);
    CHECK(log == "<5>late on");
    CHECK(ended == "finally finally finally ");
    CHECK_THROWS(price.Resolve(6));

    int unhandled = 0;
    SetUnhandledFailureHook([&](std::exception_ptr) { ++unhandled; });
    Promise<>::Rejected(std::runtime_error("nobody cares"));
    CHECK(unhandled == 1);
    Promise<int> a, b;
    std::vector<int> both;
    All(std::vector{a, b}).Then(NoOwner, [&](const std::vector<int>& values) { both = values; });
    // The results keep the order of the promises, not that of their completion: b finishes first,
    // yet the values are 1, 2.
    b.Resolve(2);
    CHECK(both.empty());
    a.Resolve(1);
    CHECK(both == std::vector{1, 2});
    Promise<> c, d;
    std::string reason;
    All({c, d}).Catch(NoOwner, [&](const std::exception& error) { reason = error.what(); });
    d.Reject(std::runtime_error("first"));
    // All reports the first failure. The second one is dropped, but it mustn't count as unhandled
    // either.
    c.Reject(std::runtime_error("second"));
    CHECK(reason == "first");
    CHECK(unhandled == 1);
    // The hook refers to a local variable, so it has to be removed before the test ends.
    SetUnhandledFailureHook({});
}

TEST_CASE("an error in a routine's awaited promise stays with the promise, even if the routine has ended") {
    Game game;
    int unhandled = 0;
    SetUnhandledFailureHook([&](std::exception_ptr) { ++unhandled; });
    {
        Walker& walker = game.App.OpenEmptyScene("wait").GetRoot().AddChild().Add<Walker>();
        walker.Open = true;
        const RoutineHandle walk = walker.StartRoutine(walker.Walk(walker.Guard));
        // This copy shares its state with the walker's promise and so remains usable after the
        // walker is destroyed.
        Promise<int> price = walker.Price;
        game.Hand.Wait(0.5f);
        REQUIRE(walker.Steps == "12ij34");
        walker.GetNode().Destroy();
        game.Hand.Step(2);
        CHECK(!walk.IsRunning());
        price.Reject(std::runtime_error("too late"));
    }
    // The routine was waiting for this promise when it ended, so the late failure counts as
    // handled.
    CHECK(unhandled == 0);
    SetUnhandledFailureHook({});
}

TEST_CASE("other threads reach the main thread through the queue, once per frame and in order") {
    Game game;
    std::string order;
    // The thread is joined at once, so everything is posted before the first check. Posting alone
    // must not run anything.
    std::thread([&] {
        game.App.MainThread.Post([&] {
            order += "a";
            // Posted while the queue is being processed, so it waits for the next frame: the first
            // one gives "ab", the second adds "c".
            game.App.MainThread.Post([&] { order += "c"; });
        });
        game.App.MainThread.Post([&] { order += "b"; });
    }).join();
    CHECK(order.empty());
    game.Hand.Step();
    CHECK(order == "ab");
    game.Hand.Step();
    CHECK(order == "abc");
}
