#pragma once
#include "engine/render/Image.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

class DiceMinigame;

// A die, either on the table or in the tray of kept dice. A click moves it from one to the other.
class Dice : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, image), (Engine::Child<Engine::Image>, shadow),
                     (Engine::Child<Engine::Button>, button))

    Engine::Handle<DiceMinigame> parent;
    int index = 0;            // the die's position in the last throw
    bool isInBarrel = false;  // whether the die is in the tray of kept dice
    bool canLock = false;

    void ShowFace(int face);
    void RandomizeRotation();
    // Lets the die roll out of the cup and stop with this face up.
    Engine::Routine Roll(Engine::Vec2 from, Engine::Vec2 to, int face, float seconds);
    // Moves the die from the position `from` to its place.
    Engine::Routine Slide(Engine::Vec2 from, float seconds);
    // Moves the die back into the cup, where it disappears.
    Engine::Routine Vanish(Engine::Vec2 into, float seconds);
    bool IsMoving() const { return isMoving; }

    void Created() override { Listen(button->Clicked, &Dice::OnPressed); }
    void Update() override;
    void Disabled() override { isMoving = false; }  // hiding the node also stops its animations

private:
    void OnPressed();
    void Place(Engine::Vec2 at, float height, float angle);

    bool isMoving = false;
};

}  // namespace Gushmere::Client
