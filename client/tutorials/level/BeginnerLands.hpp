#pragma once
#include <optional>

#include "client/tutorials/level/Lesson.hpp"

// Lessons for beginners, on the lands that follow FirstLand.
namespace Gushmere::Client {

// Adds this year's lesson, if there is one, and hides features that would confuse beginners.
void AddBeginnerLesson(Engine::Node& node);

// The lesson on the second land, which is the first one whose result counts. It explains zooming, assigning wagons to a
// buyer, the price, silos and the calendar. Time stands still until the player has understood how to sell. All changes
// to the level are part of its recording, so that the player can leave and continue.
class SecondLand : public Lesson {
public:
    void Created() override;
    void Start() override;
    void Disabled() override;

protected:
    Engine::Routine Teach() override;

private:
    // The next useful action for selling oil.
    struct Move {
        std::string_view Button;  // the toolbar button to click; if empty, the player should drag a pipe
        GamePosition From, To;
        double Price = 0;
    };
    void Prepare();
    Engine::Routine LookAround();
    Engine::Routine FindOil();
    Engine::Routine MeetBuyer();
    Engine::Routine WatchSale();
    Engine::Routine ExplainPrice();
    Engine::Routine ExplainStores();
    Engine::Routine StoreOil();
    Engine::Routine SellStore();
    std::optional<Move> FindMove() const;  // returns the next move; empty if the player only has to wait
    std::optional<Move> FindPipe() const;
    GamePosition FindBareGround() const;
    GamePosition FindZoomTarget() const;  // returns a place that is worth zooming in on
    void Suggest(const Move& move);
    Engine::Node& FindInBuyer(std::string_view id) const;

    LessonLocks::Held idleWagons, suggestedPipe;
    const Dowser* dowser = nullptr;  // the player's last dowser
    bool hasSold = false;
};

// The lesson of the third land, which is leased for half a year. Explains the second buyer and the valve below a rig.
class ThirdLand : public Lesson {
protected:
    Engine::Routine Teach() override;

private:
    Engine::Routine TryValve();
};

// The lesson of the fourth land, which is leased for a whole year. Explains how to return the remaining months for a
// refund.
class FourthLand : public Lesson {
protected:
    Engine::Routine Teach() override;
};

class FirstGasLand : public Lesson {
protected:
    Engine::Routine Teach() override;
};

}  // namespace Gushmere::Client
