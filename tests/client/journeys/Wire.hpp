#pragma once
#include <chrono>
#include <functional>
#include <memory>
#include <random>
#include <thread>
#include <vector>

#include "engine/net/Http.hpp"

namespace Gushmere::Client {

// A simulated connection for games whose clock runs faster than real time: the game's clock stops while a request is
// being answered.
class Wire : public Engine::HttpTransport {
public:
    using Listener = std::function<void(const Engine::HttpRequest&)>;
    Listener Leaves;                  // called before the server receives a request
    Listener Answered;                // called before the game receives the answer
    std::mt19937* Trouble = nullptr;  // if set, some answers are delayed or lost, and some requests are sent twice

    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        Engine::HttpRequest request = call->Request;
        request.Retries = 0;
        if (Leaves) Leaves(request);
        const unsigned fate = Trouble ? (*Trouble)() % 40 : Fine;
        if (fate == Twice) network.Send(request).Catch(Engine::NoOwner, [](const std::exception&) {});
        ++underWay;
        network.Send(request)
            .Then(Engine::NoOwner,
                  [this, call, request, fate](const Engine::HttpResponse& answer) {
                      if (Answered) Answered(request);
                      --underWay;
                      if (fate == Lost) return call->Answer({.Body = "cut", .Failure = Engine::HttpFailure::Lost});
                      if (fate <= Late) return onTheWay.push_back({call, answer, (*Trouble)() % 600});
                      call->Answer(answer);
                  })
            .Catch(Engine::NoOwner, [this, call](const std::exception& error) {
                --underWay;
                call->Answer(dynamic_cast<const Engine::HttpError&>(error).Response);
            });
    }
    // Returns whether nothing has been sent or answered lately. An answer may lead to another request a frame later.
    bool IsQuiet() const { return quietSteps > 2; }
    void Step() override {
        constexpr std::chrono::duration<double> Frame{1 / 60.};
        quietSteps = underWay == 0 && onTheWay.empty() ? quietSteps + 1 : 0;
        const auto began = Clock::now();
        std::erase_if(onTheWay, [](Delayed& one) {
            if (one.Steps-- > 0) return false;
            one.Call->Answer(one.Answer);
            return true;
        });
        do {
            const auto now = Clock::now();
            network.Step(std::chrono::duration<float>(now - last).count());
            last = now;
            if (underWay > 0) std::this_thread::sleep_for(std::chrono::microseconds(300));
        } while (underWay > 0 && Clock::now() - began < Frame);
    }

private:
    static constexpr unsigned Lost = 0, Twice = 1, Late = 6, Fine = 100;
    struct Delayed {
        std::shared_ptr<Engine::HttpCall> Call;
        Engine::HttpResponse Answer;
        unsigned long Steps;
    };
    std::vector<Delayed> onTheWay;

    using Clock = std::chrono::steady_clock;
    Clock::time_point last = Clock::now();
    Engine::Http network;
    int underWay = 0, quietSteps = 0;
};

}  // namespace Gushmere::Client
