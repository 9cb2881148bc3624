#pragma once
#include <memory>
#include <vector>

#include "client/screens/TownScreen.hpp"
#include "client/screens/games/Dealer.hpp"
#include "client/screens/games/DiceCup.hpp"
#include "client/screens/games/DiceTable.hpp"
#include "client/screens/games/Purse.hpp"
#include "engine/audio/Audio.hpp"

namespace Gushmere::Client {

// The dice game: the player has three throws with five dice, and wins with a total of exactly 21. The cost and the
// prize of a throw are saved before any die is shown.
class DiceMinigame : public TownScreen {
public:
    using Sprites = std::vector<const Engine::Sprite*>;
    using DiceRow = std::vector<Engine::Handle<Dice>>;
    GUSHMERE_MEMBERS((Engine::Child<Dealer>, dealer), (Engine::Child<Purse>, purse), (Engine::Child<DiceCup>, cup),
                     (Engine::Child<Engine::Button>, closeButton), (Engine::Child<Engine::Button>, throwButton),
                     (Engine::Child<Engine::Label>, throwButtonText), (Engine::Child<Engine::Button>, nextRoundButton),
                     (Engine::Child<Engine::Button>, quitButton), (Engine::Child<Engine::Button>, restartButton),
                     (Engine::Child<Engine::Node>, barrel),  // the node that holds the dice
                     (float, barrelGap, 131), (std::string, die, "screens/games/die"), (Sprites, dieFaces),
                     (Engine::Child<Engine::Label>, countText), (Engine::Child<Engine::Label>, roundText),
                     (Engine::Child<Engine::Label>, scoreText), (Engine::Child<Engine::Label>, winAmountText),
                     (Engine::Child<Engine::Image>, progressIndicator), (Engine::Child<Engine::Image>, overflowImage),
                     // result20Or21: explains before the last throw which results are possible.
                     (Engine::Child<Engine::Node>, result20Or21), (Engine::Child<Engine::Node>, victoryGraphic),
                     (Engine::Child<Engine::Label>, victoryGraphicBannerText),
                     (Engine::Color, selectedColor, {0.86f, 0.82f, 0.7f, 1}),
                     (Engine::Color, lockedColor, {0.82f, 0.78f, 0.7f, 1}), (Engine::Color, normalColor, {1, 1, 1, 1}),
                     // How strongly a device must be shaken to rattle the cup.
                     (float, accelerationRollThreshold, 2.25f))

    Campaign::DiceGame& GetGame() const { return table->Game; }
    const DiceTable& GetTable() const { return *table; }
    bool hasFinished() const { return table->IsOver(); }
    bool IsScooping() const { return scooping; }
    int GameCost() const { return table->GetCost(); }

    DiceRow lockedDice;  // the dice in the tray

    void OnThrowDicePressed();
    void OnNextRoundPressed();
    void LockDice(int index);
    void UnlockDice(int index);
    void RestartGame();
    void OnCupReady();
    // Leaves the table. Does nothing between two throws. A game that is interrupted there continues later.
    void Leave() override;
    std::string_view GetTune() const override { return "music/saloon_rag"; }

    void Created() override;
    void Start() override;
    void Update() override;

private:
    void Begin();
    void RollDiceOut();
    void UpdateRoundInfo();
    void UpdateLockedDice();
    void ShowSlot(Dice& slot, int face);
    void ShowTotal(int total);
    void OnDiceChosen();
    void ShowOutcome();
    Engine::Routine ShowThrow();
    Engine::Routine CountTotal();
    void ShowVictory();

    std::unique_ptr<DiceTable> table;
    bool lockingInDice = false, scooping = false;
    float filled = 0, fillGoal = 0;
    Engine::VoiceId rattle = 0;
};

}  // namespace Gushmere::Client
