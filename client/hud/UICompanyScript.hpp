#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A buyer's house, with the price on its board and the wagons that drive for it.
class UICompanyScript : public LevelView<Company> {
public:
#define UI_COMPANY_FIELDS(F)                          \
    F(Engine::Child<Engine::Figure>, figure, {})      \
    F(Engine::Child<Engine::Label>, priceText, {})    \
    F(Engine::Child<Engine::Label>, wagonCounter, {}) \
    F(Engine::Child<Engine::Button>, wagonUp, {})     \
    F(Engine::Child<Engine::Button>, wagonDown, {})   \
    F(Engine::Child<Engine::Node>, board, {})         \
    F(Engine::Child<Engine::Node>, controls, {})      \
    F(Engine::Child<Engine::Particles>, coins, {})
    GUSHMERE_FIELDS(UI_COMPANY_FIELDS)
#undef UI_COMPANY_FIELDS

    void Update() override;
    void AddWagon() { Assign(Level::WagonCompanyAction::More); }
    void RemoveWagon() { Assign(Level::WagonCompanyAction::Less); }
    // Steps done after a button was held so long.
    static int WagonAssignedAfterTime(float seconds);

protected:
    void Bound() override;

private:
    void Assign(Level::WagonCompanyAction action);
    void RepeatWhileHeld(Engine::Button& button, Level::WagonCompanyAction action);
    float pressTime = 0, coinsDue = 0;
};

}  // namespace Gushmere::Client
