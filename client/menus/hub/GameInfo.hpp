#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/menus/hub/LobbyTexts.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// A card with the settings of a game, beside the button that opened it. Any click closes the card.
class GameInfo : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Touchable>, away), (Engine::Child<Engine::Node>, card),
                     (Engine::Child<Engine::Image>, areaImage), (Engine::Child<Engine::Image>, cardPin),
                     (Engine::Child<Engine::List>, facts), (Engine::Child<Engine::Node>, waiting),
                     (Engine::Child<Engine::Node>, waitText))

    void Created() override;
    // Shows the card at once. Tell then adds the facts; those for an earlier card are ignored.
    void ShowAt(Engine::Node& button, const LobbyNote& note, int game);
    void Tell(int game, const std::vector<GameFact>& what);
    // Hides the spinner after a failed request. A campaign's card must keep its text "One moment …"; that of a single
    // game has no such text.
    void StopWaiting(int game) {
        if (game == shownGame) waiting->SetActive(false);
    }

private:
    void Place(size_t lines);
    Engine::Handle<Engine::Node> button;
    int shownGame = -1;
};

// Shows an invitation to a private game, with its settings and buttons to accept or decline.
class InvitePopup : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, dialogText), (Engine::Child<Engine::Image>, areaImage),
                     (Engine::Child<Engine::List>, facts), (Engine::Child<Engine::Button>, yesButton),
                     (Engine::Child<Engine::Button>, noButton), (Engine::Child<Engine::Button>, close))

    void Created() override;
    void Show(const LobbyNote::Invite& invite, std::function<void(bool accepts)> answer);

private:
    void Answer(bool accepts);
    std::function<void(bool)> answer;
};

std::string GetAreaPicture(const std::string& province);

}  // namespace Gushmere::Client
