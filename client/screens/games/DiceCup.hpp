#pragma once
#include <vector>

#include "client/screens/games/Dice.hpp"
#include "engine/motion/ClipPlayer.hpp"

namespace Gushmere::Client {

// The cup that is shaken and pours the dice onto the table.
class DiceCup : public Engine::Component {
public:
    using Places = std::vector<Engine::Vec2>;
#define DICE_CUP_FIELDS(F)                                                                                 \
    F(Engine::Child<Engine::ClipPlayer>, animator, {})                                                     \
    F(Engine::Child<Engine::Button>, cup, {})                                                              \
    F(Engine::Child<Engine::Node>, mouth, {}) /* where dice come out, and go in again */                   \
    F(Engine::Child<Engine::Node>, placedDiceRoot, {})                                                     \
    F(Engine::Child<Engine::Node>, clickToShakeText, {})                                                   \
    F(std::vector<Places>, diceLayoutTemplates, {}) /* each fits in a circle, and is turned about there */ \
    F(float, stretch, 1.6f)                         /* how much wider than high the dice lie */            \
    F(std::string, die, "screens/games/die")
    GUSHMERE_FIELDS(DICE_CUP_FIELDS)
#undef DICE_CUP_FIELDS

    Engine::Handle<DiceMinigame> game;
    std::vector<Engine::Handle<Dice>> placedDice;
    bool animating = false;

    void Setup(DiceMinigame& owner);
    void StartRoll();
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
