#pragma once
#include <optional>
#include <vector>

#include "client/level/LessonLocks.hpp"
#include "client/tutorials/level/Lesson.hpp"
#include "engine/input/InputAction.hpp"

namespace Gushmere::Client {

// The first lesson: a new player finds oil and sells it, on a land without a calendar and with a single buyer.
class FirstLand : public Lesson {
public:
    static constexpr int REQUIRED_MONEY = 1550;

    void Created() override;
    void Update() override;

protected:
    Engine::Routine Teach() override;
    bool IsStrict() const override { return true; }

private:
    Engine::Routine LayPipe();
    Engine::Routine SellOil();
    void StopPurchases();
    const Pipe* FindPipe() const;  // the pipe that leads to the well

    LessonLocks::Held guided, pipes, watching;
    const Dowser* dowser = nullptr;  // the player's own dowser; the land may contain others
    bool isSelling = false, hasSold = false;
    std::vector<Engine::InputAction::Suspension> restingKeys;
    std::optional<Engine::InputAction::Suspension> speedUp;
};

}  // namespace Gushmere::Client
