#pragma once
#include <span>

namespace Gushmere::Client {

// Brings up what the first scene relies on beyond language, input and volumes: the publisher's channel, the player's
// progress and login. Nothing here waits for a server. A step that fails is told to the player, and the others still
// run: else one fault would cost him more than its own part of the game.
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
