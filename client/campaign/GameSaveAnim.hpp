#pragma once
#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Node.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A note that slides in, in the town, once it is known where the game was saved.
class GameSaveAnim : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, rect), (Engine::Child<Engine::Label>, text))

    // `cloud` is the copy to the server; it holds where nobody is logged in.
    static void ShowSaveAnim(bool isSaved, const Engine::Promise<>& cloud);

private:
    void PlaySaveAnimation(const char* textKey);
    Engine::Routine Slide(const char* textKey);
};

}  // namespace Gushmere::Client
