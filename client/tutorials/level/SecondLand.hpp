#pragma once
#include <optional>
#include <string_view>

#include "client/level/LessonLocks.hpp"
#include "client/tutorials/level/Lesson.hpp"

namespace Gushmere::Client {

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

}  // namespace Gushmere::Client
