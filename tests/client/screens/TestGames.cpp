#include <algorithm>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/screens/games/DiceMinigame.hpp"
#include "client/screens/games/HigherLowerMiniGame.hpp"
#include "client/screens/tips/MayorsTips.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct SaloonGame : TownGame {
    explicit SaloonGame(int occasion = 5, const std::string& campaign = "gushmere") : TownGame(campaign) {
        Data().Occasion = occasion;
        Player().SetMoney(5000);
    }
    template <class Screen>
    Screen& Open(const char* layout) {
        OpenTown();
        auto& screen = dynamic_cast<Screen&>(Street().OpenScreen(layout));
        Hand.Wait(4);
        return screen;
    }
    Campaign::CampaignData Saved() { return *SavefileHelper::Instance()->LoadCampaign("mine")->CampaignData; }
    // Chooses the first seed that leads to this result if the player keeps no dice.
    void ChooseDice(DiceTable::Result result, int round) {
        for (uint64_t seed = 1;; ++seed) {
            Data().DiceSeed = seed;
            Campaign::CampaignData tried = Data();
            DiceTable table(tried);
            while (!table.IsOver()) table.Throw();
            if (table.GetResult() != result || table.Game.Round() != round) continue;
            return;
        }
    }
};

}  // namespace

TEST_CASE("Costs and results of a throw are saved with it, before they are shown") {
    struct Case {
        DiceTable::Result Result;
        int Round, Worth;  // Worth: the change of the player's money, as a multiple of the stake
    };
    using enum DiceTable::Result;
    for (const auto& [result, round, worth] : {Case{Won, 1, 2}, {Won, 3, 2}, {MoneyBack, 3, 0}, {Lost, 3, -1}}) {
        CAPTURE(round);
        CAPTURE(worth);
        SaloonGame game;
        game.ChooseDice(result, round);
        const int stake = *GetDiceStake(game.Data());
        auto& screen = game.Open<DiceMinigame>("screens/dice");
        for (int i = 1; i <= round; ++i) {
            game.Hand.Click("throwButton");
            game.Hand.Step();
            CHECK(game.Saved().ActivePlayer().Money() == 5000 + stake * (i == round ? worth : -1));
            CHECK(game.Saved().DiceGamesPlayed == 1);
            game.Hand.Wait(6);
            if (i == round) break;
            screen.Leave();  // leaving has no effect while the stake is on the table
            game.Hand.Click("nextRoundButton");
            game.Hand.Wait(2);
        }
        CHECK(screen.purse->money->Text == FormatMoney(game.Player().Money()));
        CHECK(AchievementManager::Instance()->HasAchievement("ach_dice_win") == (result == Won));
        game.Hand.Type(Engine::Key::Return);
        game.Hand.Step(2);
        CHECK_FALSE(game.Street().GetOpenScreen());
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("Another game of dice must be paid for, up to the maximum number of games") {
    SaloonGame game;
    game.ChooseDice(DiceTable::Result::Lost, 3);
    game.Data().DiceGamesPlayed = game.Data().Campaign->MaxDiceGamesPerOccassion - 2;
    const int stake = *GetDiceStake(game.Data());
    auto& screen = game.Open<DiceMinigame>("screens/dice");
    for (int round = 1; round <= 3; ++round) {
        if (round > 1) game.Hand.Click("nextRoundButton");
        game.Hand.Wait(2);
        game.Hand.Click("throwButton");
        game.Hand.Wait(6);
    }
    CHECK(game.Player().Money() == 5000 - stake);
    game.Hand.Click("restartButton");
    game.Hand.Wait(1);
    CHECK(game.Player().Money() == 5000 - stake);
    CHECK(screen.GetGame().Round() == 0);
    game.Hand.Click("throwButton");
    game.Hand.Wait(6);
    CHECK(game.Player().Money() == 5000 - 2 * stake);
    CHECK(screen.GetGame().Round() == 1);
    CHECK(game.GetLines() == "");
}

TEST_CASE("An interrupted game of dice continues without another payment") {
    SaloonGame game;
    game.ChooseDice(DiceTable::Result::Won, 3);
    const int stake = *GetDiceStake(game.Data());
    game.Data().DiceGamesPlayed = game.Data().Campaign->MaxDiceGamesPerOccassion - 1;
    for (int round = 1; round <= 3; ++round) {
        auto& screen = game.Open<DiceMinigame>("screens/dice");
        if (round > 1) {
            game.Hand.Wait(3);
            CHECK(screen.GetGame().Round() == round - 1);
            CHECK(screen.roundText->Text.find(std::to_string(round - 1)) != std::string::npos);
            CHECK_FALSE(screen.closeButton->GetNode().IsActive());
            game.Hand.Click("nextRoundButton");
            game.Hand.Wait(2);
        }
        game.Hand.Click("throwButton");
        game.Hand.Step();
        const auto thrown = screen.GetGame().ThrownDice;
        game.App.FindScene("town")->Close();
        game.Hand.Step(2);
        REQUIRE(game.Campaigns.LoadCampaign("mine"));
        const auto& left = game.Campaigns.CampaignSave->DiceOnTable;
        CHECK(left.has_value() == (round < 3));
        if (left) CHECK(left->Thrown == thrown);
        CHECK(TownState::Now()->IsDue(Due::Dice) == (round < 3));
    }
    CHECK(game.Player().Money() == 5000 + 2 * stake);
    CHECK(game.GetLines() == "");
}

TEST_CASE("Selected dice stay, and the others are thrown again") {
    SaloonGame game;
    game.ChooseDice(DiceTable::Result::Lost, 3);
    auto& screen = game.Open<DiceMinigame>("screens/dice");
    game.Hand.Click("throwButton");
    game.Hand.Wait(6);
    const std::vector<int> first = screen.GetGame().ThrownDice;
    const auto touch = [&](const Engine::Handle<Dice>& die) {
        game.Hand.Click(die->button->GetNode().GetPixelPosition());
        game.Hand.Wait(0.5f);
    };
    for (const auto& die : screen.cup->placedDice) touch(die);
    CHECK_FALSE(screen.nextRoundButton->Interactable);  // at least one die must be thrown
    CHECK(screen.dealer->cardGuyText->Text.starts_with("All five?"));
    touch(screen.lockedDice[2]);
    touch(screen.lockedDice[1]);
    CHECK(screen.countText->Text == std::to_string(first[0] + first[3] + first[4]));
    for (size_t i = 0; i < first.size(); ++i) {  // each die must be in exactly one place
        CHECK(screen.cup->placedDice[i]->GetNode().IsActive() == (i == 1 || i == 2));
    }
    game.Hand.Click("nextRoundButton");
    game.Hand.Wait(2);
    game.Hand.Click("throwButton");
    CHECK(screen.GetGame().LockedInDice == std::vector{first[0], first[3], first[4]});
    CHECK(screen.GetGame().ThrownDice.size() == 2);
    CHECK(game.GetLines() == "");
}

TEST_CASE("Each of Zephan's tickets opens its own table, which leads back to the street") {
    SaloonGame game(9);
    for (const auto& [ticket, isDice] : {std::pair{"0/button", false}, {"1/button", true}}) {
        game.OpenTown();
        game.Visit("saloon");
        game.Hand.Click(ticket);
        game.Hand.Step(2);
        game.Hand.Click("confirmButton");
        game.Hand.Wait(2);
        REQUIRE(game.Street().GetOpenScreen());
        CHECK((dynamic_cast<DiceMinigame*>(game.Street().GetOpenScreen()) != nullptr) == isDice);
        isDice ? game.Hand.Type(Engine::Key::Escape) : game.Hand.Click("closeButton");
        game.Hand.Step(2);
        CHECK_FALSE(game.Street().GetOpenScreen());
    }
    CHECK(game.Player().Money() == 5000);
    CHECK(game.GetLines() == "");
}

TEST_CASE("After a game, the player is back in the saloon") {
    SaloonGame game(9);
    game.OpenTown();
    game.Visit("saloon");
    for (const TicketAction action : {TicketAction::PlayDice, TicketAction::PlayHigherLower}) {
        game.Street().Do({.Label = "", .Action = action});
        game.Hand.Wait(1);
        REQUIRE(game.Street().GetOpenScreen());
        game.Street().GetOpenScreen()->Leave();
        game.Hand.Wait(3);
        CHECK(game.Street().panel->IsShowing(BuildingType::SALOON));
    }
}

TEST_CASE("Players without money or remaining games can't throw dice") {
    SaloonGame game;
    const int stake = *GetDiceStake(game.Data());
    game.Player().SetMoney(stake - 1);
    CHECK_FALSE(DiceTable(game.Data()).Throw());
    game.Player().SetMoney(stake);
    CHECK(DiceTable(game.Data()).MayThrow());
    game.Data().DiceGamesPlayed = game.Data().Campaign->MaxDiceGamesPerOccassion;
    CHECK_FALSE(DiceTable(game.Data()).Throw());
    game.Data().DiceGamesPlayed = 0;
    game.Data().Occasion = 1000;  // so late that there is no price for a game of dice
    CHECK_FALSE(GetDiceStake(game.Data()));
    CHECK(game.Player().Money() == stake);
}

TEST_CASE("Without loans, a player who needs the stake for their land is told so") {
    for (const auto& [screen, button] : {std::pair{"dice", "throwButton"}, {"higher_lower", "startButton"}}) {
        CAPTURE(screen);
        SaloonGame game;
        auto limited = std::make_shared<Campaign::Campaign>(*game.Data().Campaign);
        limited->YearsWithoutLoans = game.Data().Occasion;
        game.Data().Campaign = limited;
        game.Player().SetMoney(game.Data().ActivePlayerLevelStartingMoney());
        game.Open<TownScreen>((std::string("screens/") + screen).c_str());
        game.Hand.Click(button);
        game.Hand.Step(2);
        CHECK(game.Hand.Find("buttonTip").Require<ButtonTipBox>().name->Text == Localization::GetString("fest_purse"));
    }
}

TEST_CASE("A card game is paid for once, continues after an interruption, and is saved with each guess") {
    SaloonGame game;
    const int cost = static_cast<int>(game.Data().GetHigherLowerCost());
    const int prize = static_cast<int>(game.Data().GetHigherLowerPrize());
    const int count = game.Data().Campaign->NumHigherLowerCards;
    for (const bool isWon : {true, false}) {
        CAPTURE(isWon);
        if (!isWon) {
            game.Data().HigherLowerPlayed = false;
            ++game.Data().Occasion;
        }
        game.Player().SetMoney(5000);
        game.Open<HigherLowerMiniGame>("screens/higher_lower");
        game.Hand.Click("startButton");
        CHECK(game.Saved().ActivePlayer().Money() == 5000 - cost);
        const int turns = isWon ? count - 1 : 1;
        for (int turn = 0; turn < turns; ++turn) {
            // Simulates a player who leaves the game after each turn and loads the campaign again.
            game.Campaigns.LoadCampaign("mine");
            auto& screen = game.Open<HigherLowerMiniGame>("screens/higher_lower");
            const int now = screen.GetGame().CurrentCard().Rank;
            CHECK(screen.GetGame().CurrentTurn() == turn);
            const int next = dynamic_cast<const Campaign::HigherLowerLocal&>(screen.GetGame()).NextCard()->Rank;
            game.Hand.Click((next > now) == isWon ? "voteHigher" : "voteLower");
            CHECK(SavefileHelper::Instance()->LoadCampaign("mine")->higherLowerIndex == turn + 1);
            game.Hand.Wait(4);
        }
        CHECK(game.Saved().ActivePlayer().Money() == 5000 - cost + (isWon ? prize : 0));
        CHECK(game.Saved().HigherLowerPlayed);
        game.Hand.Type(Engine::Key::Return);
        game.Hand.Step(2);
        CHECK_FALSE(game.Street().GetOpenScreen());
    }
    CHECK(game.GetLines() == "");
}

TEST_CASE("The last condition of a tip determines whether it can be read") {
    SaloonGame game;
    const int area = game.Data().GetCurrentAreaIndex();
    struct Case {
        int Area, Occasion;
        const char* Upgrade;
        bool IsLocked;
    };
    for (const auto& [needed, occasion, upgrade, isLocked] : {Case{-1, -1, "", false},
                                                              {area, -1, "", false},
                                                              {area + 1, -1, "", true},
                                                              {area + 1, 5, "", false},
                                                              {0, 6, "", true},
                                                              {area + 1, 6, "mole", false},
                                                              {0, 0, "scanner", true}}) {
        CAPTURE(needed);
        CAPTURE(occasion);
        CAPTURE(upgrade);
        game.Player().OwnedUpgrades = {"mole"};
        Tip tip;
        tip.UnlockGushmereArea = needed;
        tip.unlockOccasion = occasion;
        tip.UnlockUpgrade = upgrade;
        CHECK(IsLocked(tip, game.Data(), &Tip::UnlockGushmereArea) == isLocked);
    }
    // Sets the year after the last one, when no land is left.
    game.Data().Occasion = game.Data().Campaign->GetMaxOccasions() + 1;
    Tip last;
    last.UnlockGushmereArea = 3;
    CHECK_FALSE(IsLocked(last, game.Data(), &Tip::UnlockGushmereArea));
}

TEST_CASE("Tips are shown one after the other; reading all of them unlocks an achievement") {
    SaloonGame game(12);
    for (const auto& upgrade : game.Data().Campaign->Upgrades) game.Player().OwnedUpgrades.push_back(upgrade.Name);
    game.Campaigns.CampaignSave->OpenedMayorsTips = {true};  // the format of a save from an older version
    auto& screen = game.Open<MayorsTips>("screens/mayors_tips");
    game.Hand.Click("boughtEnvelope");
    game.Hand.Step(2);
    CHECK_FALSE(screen.leftButton->GetNode().IsActive());
    int read = 1;
    for (; screen.rightButton->GetNode().IsActive(); ++read) {
        game.Hand.Click("rightButton");
        game.Hand.Step(2);
    }
    const auto& opened = game.Campaigns.CampaignSave->OpenedMayorsTips;
    CHECK(opened.size() == 20);
    CHECK(std::ranges::count(opened, true) == read);
    CHECK(AchievementManager::Instance()->HasAchievement("ach_mayorstips_bought_all") == (read == 20));
    CHECK(read > 15);
    game.Hand.Drag("letter", {300, 0});  // a swipe turns the page back
    game.Hand.Step(2);
    CHECK(screen.rightButton->GetNode().IsActive());
    game.Hand.Click("closeButton");  // returns to the mayor's desk; the next click leaves the desk
    game.Hand.Step(2);
    CHECK(game.Street().GetOpenScreen());
    game.Hand.Click("closeButton");
    game.Hand.Step(2);
    CHECK_FALSE(game.Street().GetOpenScreen());
    CHECK(game.GetLines() == "");
}
