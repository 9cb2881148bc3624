#pragma once
#include <chrono>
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
    void Created() override { rect->SetActive(false); }
    void Update() override;

    // Calls `leave` as soon as everything has been saved. If that fails, asks the player whether to leave without
    // saving. Must be called before leaving a scene or the game.
    static void Leave(std::function<void()> leave);
    // How long Leave stops the window while the disk is busy. After that, it shows that the game is waiting.
    static inline std::chrono::milliseconds Patience{50};
};

}  // namespace Gushmere::Client
