#include "client/foundation/helpers/Money.hpp"
#include "client/screens/stocks/DLCStockExchange.hpp"
#include "client/screens/stocks/StockExchange.hpp"
#include "client/screens/stocks/StockExchangeBlind.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
namespace {

// A game in one of the rooms where stocks are sold, everybody with money in his purse.
struct StockGame : TownGame {
    explicit StockGame(const std::string& campaign, bool hasWindow = false, const std::string& language = "english")
        : TownGame(campaign, hasWindow, language) {
        while (Data().GetStocks() < 1) ++Data().Occasion;
        for (auto& tenant : Data().Tenants) tenant.SetMoney(30000 + 4000 * Data().IndexOf(tenant));
        Stocks = Data().GetStocks();
    }
    void Open(const std::string& room) {
        OpenTown();
        Screen = Street().OpenScreen("screens/stocks_" + room);
        Hand.Wait(2);
    }
    int CountStocks() {
        int all = 0;
        for (const auto& tenant : Data().Tenants) all += tenant.Stocks;
        return all;
    }
    int Stocks = 0;
    Engine::Handle<TownScreen> Screen;
};

}  // namespace

TEST_CASE("look2" * doctest::skip()) {
    StockGame game("vantrel", true, "chinese");
    game.Open("vantrel");
    game.Hand.Click("navButton");
    auto wait = [&](const char* name, size_t lines) {
        for (int i = 0; i < 400; ++i) {
            const auto& text = game.Screen->GetNode().Find<Engine::Label>("leftText")->Text;
            if (static_cast<size_t>(std::count(text.begin(), text.end(), '\n')) == lines && text.find("第") == 0) break;
            game.Hand.Wait(0.2);
        }
        game.Hand.Wait(0.3);
        game.Hand.Save(name);
    };
    wait("st_v1.png", 0);
    wait("st_v2.png", 1);
    wait("st_v3.png", 2);
    game.Hand.Wait(0.3);
    game.Hand.Save("st_v4.png");
}

TEST_CASE("look" * doctest::skip()) {
    const std::string language = std::getenv("LANGUAGE_") ? std::getenv("LANGUAGE_") : "english";
    {
        StockGame game("gushmere", true, language);
        game.Open("clock");
        game.Hand.Save("st_clock1.png");
        game.Hand.Click("playerButton");
        game.Hand.Wait(5);
        game.Hand.Save("st_clock2.png");
        game.Hand.Click("playerButton");
        game.Hand.Wait(0.9);
        game.Hand.Save("st_clock2b.png");
        game.Hand.Wait(5);
        game.Hand.Save("st_clock3.png");
    }
    {
        StockGame game("underground", true, language);
        game.Open("sealed");
        game.Hand.Click("offer/offerField");
        game.Hand.Type("23400");
        game.Hand.Step(2);
        game.Hand.Save("st_sealed1.png");
        game.Hand.Click("offer/submissionButton");
        game.Hand.Wait(1.5);
        game.Hand.Save("st_sealed2.png");
        game.Hand.Wait(15);
        game.Hand.Save("st_sealed3.png");
    }
    {
        StockGame game("vantrel", true, language);
        game.Open("vantrel");
        game.Hand.Save("st_vantrel1.png");
        game.Hand.Click("navButton");
        game.Hand.Wait(10);
        game.Hand.Save("st_vantrel2.png");
        for (int i = 0; i < 300 && game.Screen->GetNode().Find<Engine::Label>("leftText")->Text.find("\n") == std::string::npos; ++i) game.Hand.Wait(0.3);
        game.Hand.Wait(0.6);
        game.Hand.Save("st_vantrel2b.png");
        game.Hand.Wait(4);
        game.Hand.Save("st_vantrel3.png");
    }
}
