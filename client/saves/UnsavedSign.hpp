#pragma once
#include <functional>

#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// A sign that is visible in every scene while a save can't be written to disk. Also reports other problems of
// background saves. RuntimeInitialization creates the only instance.
class UnsavedSign : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, rect))
    void Created() override;
    void Update() override;

    // Calls `leave` immediately if everything has been saved. Otherwise asks the player whether to leave without
    // saving. Must be called before leaving a scene or the game.
    static void Leave(std::function<void()> leave);
};

}  // namespace Gushmere::Client
