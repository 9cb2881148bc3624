#pragma once
#include <functional>

#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// Stands over every scene for as long as the disk refuses a save, and tells what else became of saves that were written
// meanwhile. RuntimeInitialization makes the one that there is.
class UnsavedNote : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, rect))
    void Created() override;
    void Update() override;

    // For every way out of a scene or the game: goes it at once where all is saved, else asks first. Never asks twice
    // at a time.
    static void Leave(std::function<void()> leave);
};

}  // namespace Gushmere::Client
