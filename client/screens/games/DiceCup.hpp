#pragma once
#include <vector>

#include "client/screens/games/Dice.hpp"
#include "engine/motion/ClipPlayer.hpp"

namespace Gushmere::Client {

// The cup from which the dice are thrown.
class DiceCup : public Engine::Component {
public:
    using Places = std::vector<Engine::Vec2>;
    GUSHMERE_MEMBERS((Engine::Child<Engine::ClipPlayer>, animator), (Engine::Child<Engine::Button>, cup),
                     (Engine::Child<Engine::Node>, mouth),  // where dice leave the cup and return to it
                     (Engine::Child<Engine::Node>, placedDiceRoot), (Engine::Child<Engine::Node>, clickToShakeText),
                     // Positions for the dice within a circle, which is rotated at random.
                     (std::vector<Places>, diceLayoutTemplates),
                     (float, stretch, 1.6f),  // the ratio of width to height of the area where the dice land
                     (std::string, die, "screens/games/die"))

    Engine::Handle<DiceMinigame> game;
    std::vector<Engine::Handle<Dice>> placedDice;
    bool animating = false;

    void Setup(DiceMinigame& owner);
    void StartRoll() { Play("StartRoll"); }
    void Scoop();
    void Shake();
    void ClearTable();

    void Created() override;

private:
    void Play(const char* clip);
    void OnReached(const std::string& event);
    void OnPlaceDice();
    void OnRemoveDice();
    void OnScoopEnd();
    void OnAnimationFinished() { animating = false; }
    Engine::Routine AwaitDice();
    bool IsLastTense() const;
};

}  // namespace Gushmere::Client
