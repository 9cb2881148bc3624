/*
 * Photographs the three kinds of share auction, each in a run that the player wins and one that
 * they lose. Open moves the campaign to a year with shares on sale and sets everybody's money, and
 * that money largely decides who wins. The pictures then play the auction by clicks, and their
 * waits are tuned to the animations. The Vantrel auction has no fixed length, so its picture polls
 * the screen instead.
 */
#include <string>

#include "client/foundation/texts/Localization.hpp"
#include "client/screens/stocks/DLCStockExchange.hpp"
#include "tools/gallery/game/town/Town.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Opens the town in the first year with a share auction, but not before the year `occasion`. Each rival has about
// `rivalMoney`.
TownScreen& Open(Gallery::Stage& stage, const std::string& campaign, const char* layout, int money, int rivalMoney,
                 int occasion = 4) {
    MainStreet& street = Gallery::OpenTown(stage, campaign, occasion, [&](Campaign::CampaignData& data) {
        while (data.GetStocks() < 1) ++data.Occasion;
        // Spreads the rivals so that they don't all stop at the same price: with 40000, the
        // tenants get 40000, 43700, 47400 and so on. The loop includes the player, so the player's
        // own sum must be set after it.
        for (Campaign::TenantData& tenant : data.Tenants) tenant.SetMoney(rivalMoney + 3700 * data.IndexOf(tenant));
        data.ActivePlayer().SetMoney(money);
    });
    TownScreen& screen = street.OpenScreen(layout);
    stage.Hand.Wait(2.5f);
    return screen;
}

}  // namespace

PICTURES(stocks_clock) {
    Open(stage, "gushmere", "screens/stocks_clock", 90000, 40000);
    stage.Save("ready");
    stage.Hand.Click("playerButton");
    stage.Hand.Wait(2);
    stage.Save("running");
    stage.Hand.Wait(3);
    // The button has two uses. The first click starts the clock, and this one, about five seconds
    // later, accepts the price.
    stage.Hand.Click("playerButton");
    stage.Hand.Wait(0.9f);
    stage.Save("paid");
    stage.Hand.Wait(4);
    stage.Save("won");
    if (!stage.IsWanted("lost") && !stage.IsWanted("late")) return;
    // With 400 against rivals who have at least 12000, the player can't get the shares.
    Open(stage, "gushmere", "screens/stocks_clock", 400, 12000);
    stage.Hand.Click("playerButton");
    stage.Hand.Wait(7);
    stage.Save("late");
    stage.Hand.Wait(15);
    stage.Save("lost");
}

PICTURES(stocks_sealed) {
    for (const bool wins : {true, false}) {
        Open(stage, "underground", "screens/stocks_sealed", wins ? 178900 : 40000, wins ? 60000 : 130000);
        stage.Hand.Click("offerField");
        // 999999 is more than the 178900 the player owns, so the field has to refuse it, and
        // "allInButton" then enters a valid offer. In the lost run, 12300 is affordable but far
        // below the rivals' means.
        stage.Hand.Type(wins ? "999999" : "12300");
        stage.Hand.Step(2);
        stage.Save(wins ? "refused" : "written");
        if (wins) stage.Hand.Click("allInButton");
        stage.Hand.Click("submissionButton");
        stage.Hand.Wait(1.1f);
        if (wins) stage.Save("opened");
        stage.Hand.Wait(3);
        if (wins) stage.Save("counting");
        stage.Hand.Wait(20);
        stage.Save(wins ? "won" : "lost");
    }
}

PICTURES(stocks_vantrel) {
    for (const bool wins : {true, false}) {
        TownScreen& screen = Open(stage, "vantrel", "screens/stocks_vantrel", wins ? 200000 : 3000, 60000);
        if (wins) stage.Save("welcome");
        stage.Hand.Click("navButton");
        const auto& button = stage.Hand.Find("bidButtons");
        // Looks for the localized text, so the check below works in whichever language the game
        // runs.
        const std::string twice = Localization::GetString("stockexchange_dlc_timer_2");
        bool hasCalledTwice = false;
        // Polls twice a second for at most 300 seconds. The auction counts as over once the bid
        // buttons disappear.
        for (int i = 0; i < 600 && button.IsActiveInScene(); ++i) {
            stage.Hand.Wait(0.5f);
            // The auction may have ended during the wait, and then there is nothing left to bid
            // on.
            if (!button.IsActiveInScene()) break;
            const bool canBid = stage.Hand.Find("confirmButton").Require<Engine::Button>().Interactable;
            if (i == 20) stage.Save(wins ? "bids" : "watching");
            // Bids at most once in seven rounds, or 3.5 seconds, which leaves the rivals time to
            // answer.
            if (wins && canBid && i % 7 == 6) stage.Hand.Click("confirmButton");
            const std::string& called = screen.GetNode().Find<Engine::Label>("leftText")->Text;
            // The second call is photographed once, and only in the run in which the player just
            // watches.
            if (wins || hasCalledTwice || called.find(twice) == std::string::npos) continue;
            hasCalledTwice = true;
            stage.Save("twice");
        }
        stage.Hand.Wait(0.9f);
        stage.Save(wins ? "paid" : "sold");
        stage.Hand.Wait(4);
        stage.Save(wins ? "won" : "lost");
    }
}
