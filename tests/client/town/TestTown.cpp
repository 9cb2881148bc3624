#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("look" * doctest::skip()) {
    for (const char* name : {"gushmere"}) {
        TownGame game(name, true, std::getenv("L") ? std::getenv("L") : "english");
        game.Data().Occasion = 5;
        game.Player().Diamonds = 1;
        game.OpenTown();
        game.Hand.Wait(1);
        game.Hand.Save(std::string("") + name + ".png");
        for (const char* b : {"bank", "townhall", "workshop", "saloon"}) {
            game.Visit(b);
            game.Hand.Save(std::string("") + name + "_" + b + ".png");
        }
        game.Hand.Click("1/button");
        game.Hand.Wait(1);
        game.Hand.Save(std::string("ticket.png"));
    }
}
