#pragma once
#include <optional>

#include "client/tutorials/level/Lesson.hpp"

// What a campaign teaches on its first lands, after FirstLand.
namespace Gushmere::Client {

// Adds the lesson that this year's land has, if any, and keeps from beginners what they would only stumble over.
void AddBeginnerLesson(Engine::Node& node);

// The first land that counts: a closer look at the ground, wagons for a buyer, his price, a silo, the calendar. Time
// stands still until the player has understood what he sells. All that this changes in the level stands in its
// recording, so that the player may leave and go on.
class SecondLand : public Lesson {
public:
    void Created() override;
    void Start() override;
    void Disabled() override;

protected:
    Engine::Routine Teach() override;

private:
    // What somebody does next who wants to sell oil.
    struct Move {
        const char* Button = nullptr;  // to take something from; else a pipe is dragged
        GamePosition From, To;
        double Price = 0;
    };
    void Prepare();
    Engine::Routine LookAround();
    Engine::Routine FindOil();
    Engine::Routine MeetBuyer();
    Engine::Routine TellOfStores();
    Engine::Routine StoreOil();
    Engine::Routine SellStore();
    std::optional<Move> FindMove() const;  // none while there is only to wait
    std::optional<Move> FindPipe() const;
    GamePosition FindBareGround() const;
    GamePosition FindSight() const;  // something to look at from close by
    void Show(const Move& move);
    Engine::Node& FindInBuyer(std::string_view id) const;

    LessonLocks::Held idleWagons;
    const Dowser* dowser = nullptr;  // the player's last
    bool hasSold = false;
};

// Half a year, a second buyer, and the valve below a rig.
class ThirdLand : public Lesson {
protected:
    Engine::Routine Teach() override;

private:
    Engine::Routine TryValve();
};

// The whole year, and how to shorten it.
class FourthLand : public Lesson {
protected:
    Engine::Routine Teach() override;
};

class FirstGasLand : public Lesson {
protected:
    Engine::Routine Teach() override;
};

}  // namespace Gushmere::Client
