#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/hub/SelectUsername.hpp"
#include "tests/client/menus/OnlineClient.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("A player without a name is asked until they have a valid one") {
    OnlineClient game("Bob");
    const Models::PostHalvaneUser stranger{"77", "secret", "gushmere", ""};
    const auto logIn = [&] {
        game.Get(game.Server.Ask(Endpoints::RequestHalvaneUser, {}, stranger));
        game.Server.SetSession(
            game.Get(game.Server.Ask(Endpoints::AuthHalvaneUser, {}, {"77", "secret", "gushmere", ""})));
    };
    logIn();
    int goesOn = 0;
    const auto ask = [&] {
        SelectMultiplayerUsername(Engine::NoOwner, [&] { ++goesOn; });
        game.Hand.Step(2);
    };
    const auto answer = [&](const std::string& name) {
        game.Hand.Find("inputField").Require<Engine::TextField>().Set(name);
        game.Hand.Click("okButton");
        const int sent = game.Server.RequestCount;
        game.Settle();
        return sent;
    };
    const auto isTold = [&](const char* key) {
        return game.Hand.Find("noHeaderBodyText").Require<Engine::Label>().Text == Localization::GetString(key);
    };
    ask();
    for (const auto& [name, told, isSent] : {std::tuple{"Al", "username_wrong_length", 0},
                                             {"Ada \xF0\x9F\x98\x80", "username_invalid_characters", 0},
                                             {"1234", "register_username_only_numbers", 0},
                                             {"bob", "already_in_use", 1}}) {
        CAPTURE(name);
        CHECK(answer(name) == isSent);
        CHECK(isTold(told));
        CHECK(goesOn == 0);
    }
    answer("Zoe");
    CHECK(goesOn == 1);
    CHECK(game.Server.Session.Username == "Zoe");
    ask();
    CHECK(goesOn == 2);

    game.Server.Session.Username.clear();  // simulates a name that was chosen on another device
    ask();
    answer("Yve");
    CHECK(isTold("already_has_username"));
    CHECK(game.Server.Session.Username == "Zoe");
    CHECK(goesOn == 2);
}
