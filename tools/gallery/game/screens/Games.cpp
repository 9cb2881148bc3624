/*
 * Plays the small games of the town and opens the mayor's tips, taking pictures on the way. Open
 * starts a town with a given year and sum of money for each run and returns the typed screen,
 * which the pictures then drive by clicks and waits. Since the results must be the same each time,
 * the dice get a seed searched for in advance, and the card game looks at the next card before it
 * votes.
 */
#include "client/screens/games/DiceMinigame.hpp"
#include "client/screens/games/HigherLowerMiniGame.hpp"
#include "client/screens/tips/MayorsTips.hpp"
#include "tools/gallery/game/town/Town.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

// The layout must belong to the screen type, as the cast to a reference throws std::bad_cast
// otherwise. `change` runs after the money is set, so it can still override it.
template <class Screen>
static Screen& Open(Gallery::Stage& stage, const char* layout, int occasion, int money = 5000,
                    const std::function<void(Campaign::CampaignData&)>& change = {}) {
    MainStreet& street = Gallery::OpenTown(stage, "gushmere", occasion, [&](Campaign::CampaignData& data) {
        data.ActivePlayer().SetMoney(money);
        if (change) change(data);
    });
    auto& screen = dynamic_cast<Screen&>(street.OpenScreen(layout));
    stage.Hand.Wait(4);
    return screen;
}

// Chooses a seed for which the dice show this result if the player keeps none of them.
static void ChooseDice(Campaign::CampaignData& data, DiceTable::Result result) {
    // Tries the seeds 1, 2, 3 and so on, and leaves the first fitting one in the data. Nothing
    // else ends the loop, so the result must be one that the table can produce.
    for (data.DiceSeed = 1;; ++data.DiceSeed) {
        // The trial game runs on a copy made after the seed is set. The real data thus keeps the
        // seed but none of the effects of the trial throws.
        Campaign::CampaignData tried = data;
        DiceTable table(tried);
        while (!table.IsOver()) table.Throw();
        if (table.GetResult() == result) return;
    }
}

PICTURES(dice) {
    using enum DiceTable::Result;
    Open<DiceMinigame>(stage, "screens/dice", 5, 20);
    stage.Save("poor");
    for (const auto& [result, name] : {std::pair{Won, "won"}, {MoneyBack, "money-back"}, {Lost, "lost"}}) {
        // "throw" and "kept" are saved on the way to a result, so a wish for either must let the
        // games run too.
        if (!stage.IsWanted(name) && !stage.IsWanted("throw") && !stage.IsWanted("kept")) continue;
        auto& screen = Open<DiceMinigame>(stage, "screens/dice", 5, 5000,
                                          [&, wanted = result](auto& data) { ChooseDice(data, wanted); });
        while (true) {
            stage.Hand.Click("throwButton");
            stage.Hand.Wait(1.3f);
            if (result == Lost && screen.GetGame().Round() == 1) stage.Save("throw");
            stage.Hand.Wait(4);
            if (screen.hasFinished()) break;
            if (result == Lost && screen.GetGame().Round() == 1) {
                for (const int i : {0, 3}) screen.LockDice(i);
                stage.Hand.Wait(1);
                stage.Save("kept");
                // The seed was chosen for a game in which no dice are kept. The locks are there
                // for the picture alone and must go before the next throw, or the game could end
                // differently.
                for (const int i : {0, 3}) screen.UnlockDice(i);
            }
            stage.Hand.Click("nextRoundButton");
            stage.Hand.Wait(2);
        }
        stage.Save(name);
    }
}

PICTURES(higher_lower) {
    for (const bool wins : {true, false}) {
        auto& screen = Open<HigherLowerMiniGame>(stage, "screens/higher_lower", 7);
        if (wins) stage.Save("dealt");
        stage.Hand.Click("startButton");
        stage.Hand.Wait(2);
        const auto& game = dynamic_cast<const Campaign::HigherLowerLocal&>(screen.GetGame());
        while (!game.Ended()) {
            if (wins && game.CurrentTurn() == 2) stage.Save("guess");
            const bool isHigher = game.NextCard()->Rank > game.CurrentCard().Rank;
            // Votes correctly throughout if the player is to win, and otherwise just while the
            // turn is below 2. In a losing run at turn 2 with a higher card next, true == false
            // picks "voteLower", which is wrong on purpose. A card of equal rank counts as not
            // higher.
            stage.Hand.Click(isHigher == (wins || game.CurrentTurn() < 2) ? "voteHigher" : "voteLower");
            stage.Hand.Wait(4);
        }
        stage.Save(wins ? "won" : "lost");
    }
}

PICTURES(mayors_tips) {
    for (const int occasion : {6, 26}) {
        auto& screen = Open<MayorsTips>(stage, "screens/mayors_tips", occasion);
        stage.Save(occasion == 6 ? "few" : "many");
        // The single tips are shown in year 26 alone, because the screen of year 6 is there to
        // show a short list.
        if (occasion == 6) continue;
        screen.ShowTip(0);
        stage.Hand.Wait(2);
        stage.Save("clip");
        screen.ShowTip(9);
        stage.Save("picture");
    }
}
