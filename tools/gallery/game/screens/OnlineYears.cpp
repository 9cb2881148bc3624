#include "client/screens/recaps/YearRecap.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/net/Http.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/town/OnlineCampaign.hpp"

using namespace Gushmere::Client;

namespace {

MainStreet& OpenYear(Gallery::Stage& stage, int occasion) {
    stage.Clear();
    Gallery::OnlineCampaign(occasion).Open();
    stage.Hand.Wait(3);
    return MainStreet::Of(*stage.App.FindScene(SceneSwitcher::TownSceneName));
}

}  // namespace

PICTURES(stocks_online) {
    const std::pair<const char*, int> years[]{{"first", 7}, {"middle", 9}, {"final", 17}, {"last_final", 18}};
    for (const auto& [state, occasion] : years) {
        if (!stage.IsWanted(state) && occasion != 9) continue;
        OpenYear(stage, occasion).OpenScreen("screens/stocks_online");
        stage.Hand.Wait(1);
        stage.Save(state);
        if (occasion != 9) continue;
        MultiplayerCampaign::Instance()->StockAuctionOffer = [](int) {
            return Engine::Promise<>::Rejected(Engine::HttpError("no answer", {}));
        };
        stage.Hand.Click("allInButton");
        stage.Hand.Click("submissionButton");
        stage.Hand.Wait(0.5f);
        stage.Save("refused");
        stage.ClosePopups();
    }
}

PICTURES(recap_stocks) {
    auto& recap = dynamic_cast<YearRecap&>(OpenYear(stage, 9).OpenScreen("screens/recaps/year"));
    recap.Show({.Occasion = 8, .Page = RecapPage::Stocks});
    stage.Hand.Wait(1.1f);
    stage.Save("intro");
    stage.Hand.Wait(3.5f);
    stage.Save("counting");
    stage.Hand.Wait(20);
    stage.Save("sold");
}

PICTURES(recap_level) {
    auto& recap = dynamic_cast<YearRecap&>(OpenYear(stage, 9).OpenScreen("screens/recaps/year"));
    recap.Show({.Occasion = 2});
    stage.Hand.Wait(3.7f);
    stage.Save("dropping");
    stage.Hand.Wait(8);
    stage.Save("done");
}

PICTURES(recap_land) {
    auto& recap = dynamic_cast<YearRecap&>(OpenYear(stage, 9).OpenScreen("screens/recaps/year"));
    recap.Show({.Occasion = 8, .Page = RecapPage::Land});
    stage.Hand.Wait(5);
    stage.Save("walking");
    stage.Hand.Wait(8);
    stage.Save("done");
}
