#pragma once
#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Node.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A message in town that says whether the game was saved on disk and on the server.
class GameSaveAnim : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, rect), (Engine::Child<Engine::Label>, text))

    // Shows whether the game was saved on disk and, once `cloud` is settled, on the server. The promise is already
    // resolved if nobody is logged in.
    static void ShowSaveAnim(bool isSaved, const Engine::Promise<>& cloud);

private:
    void PlaySaveAnimation(const char* textKey) { StartRoutine(Slide(textKey)); }
    Engine::Routine Slide(const char* textKey);
};

}  // namespace Gushmere::Client
