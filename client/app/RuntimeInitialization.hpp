#pragma once
#include <span>

namespace Gushmere::Client {

// Initialises everything that the first scene needs in addition to language, input and volumes: the publisher's
// channel, the player's progress and the login. It never waits for a server. If a step fails, the player gets a message
// and the remaining steps continue.
class RuntimeInitialization {
public:
    struct Step {
        const char* Name;
        void (*Run)();
    };
    static void Run();
    static void Run(std::span<const Step> steps);
};

}  // namespace Gushmere::Client
