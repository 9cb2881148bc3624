#pragma once
#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// Who earned what in an online single game, the best first.
class MatchResult : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, rows), (Engine::Child<Engine::Button>, close))

    void Created() override;
    // Remembers that the player has seen it.
    void Show(int match, const std::string& server, Multiplayer::Models::SingleGameResult result);

private:
    void Watch(int match, const std::string& server, const Multiplayer::Models::SingleGameResult::PlayerResult& player);
};

}  // namespace Gushmere::Client
