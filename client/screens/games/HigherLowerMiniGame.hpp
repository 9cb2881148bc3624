#pragma once
#include <memory>
#include <vector>

#include "client/screens/TownScreen.hpp"
#include "client/screens/games/Dealer.hpp"
#include "client/screens/games/HigherLowerCard.hpp"
#include "client/screens/games/Purse.hpp"

namespace Gushmere::Client {

// The card game: guess whether the next card is higher or lower. The progress is part of the campaign's save, so an
// interrupted game can be continued.
class HigherLowerMiniGame : public TownScreen {
public:
    GUSHMERE_MEMBERS((Engine::Child<Dealer>, dealer), (Engine::Child<Purse>, purse),
                     (Engine::Child<Engine::Button>, closeButton), (Engine::Child<Engine::Button>, startButton),
                     (Engine::Child<Engine::Label>, startButtonText),
                     (Engine::Child<Engine::Button>, quitButton),  // visible at the end of the game
                     (Engine::Child<Engine::Label>, prizeText), (Engine::Child<Engine::Node>, prizePile),
                     (Engine::Child<Engine::Node>, cardRoot), (Engine::Child<Engine::Node>, deck),
                     // `cardGap` is reduced if there are many cards.
                     (std::string, card, "screens/games/card"), (float, cardGap, 254), (float, rowWidth, 1270),
                     (Engine::Child<Engine::Node>, victoryGraphic),
                     (Engine::Child<Engine::Label>, victoryGraphicBannerText))

    const Campaign::IHigherLower& GetGame() const { return *higherLowerInstance; }
    void StartGame();
    void GuessHigher() { Guess(Campaign::HigherLowerGuess::Higher); }
    void GuessLower() { Guess(Campaign::HigherLowerGuess::Lower); }

    std::string_view GetTune() const override { return "music/saloon_rag"; }
    void Created() override;
    void Start() override;

private:
    void SetupMinigame(std::unique_ptr<Campaign::IHigherLower> instance);
    void AddCards();
    void Guess(Campaign::HigherLowerGuess guess);
    void Keep();  // saves the progress
    Engine::Routine ShowFirst(bool isResumed);
    Engine::Routine TurnNext(bool isCorrect);
    void ShowButtons();
    void ShowEnd();
    void SetText();

    std::unique_ptr<Campaign::IHigherLower> higherLowerInstance;
    std::vector<Engine::Handle<HigherLowerCard>> Cards;
    std::string remark;  // the dealer's last comment, without the instructions
    int cost = 0, prize = 0;
    bool isTurning = false;
};

}  // namespace Gushmere::Client
