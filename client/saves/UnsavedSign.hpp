#pragma once
#include <functional>

#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// Is visible in every scene while the disk refuses a save, and reports other problems of background saves.
// RuntimeInitialization creates the only instance.
class UnsavedSign : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, rect))
    void Created() override;
    void Update() override;

    // Must be called for every exit from a scene or the game. Calls `leave` immediately if everything has been saved,
    // and otherwise asks the player once.
    static void Leave(std::function<void()> leave);
};

}  // namespace Gushmere::Client
