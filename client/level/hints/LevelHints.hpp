#pragma once
#include <string>
#include <vector>

#include "client/level/LevelView.hpp"
#include "client/level/hints/Troubles.hpp"

namespace Gushmere::Client {

// Says what a player can't see: until when the land is his, why a well doesn't flow or a wagon stands still, what a
// joint is for, and what is left to whoever is broke. Each fault with a well is told once, and to experienced players
// none: they tap a joint to ask.
class LevelHints : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, delay, 4),      // seconds that a trouble lasts before
                     (float, longest, 15),   // that words stay without which nothing is earned
                     (int, mostOfWells, 6),  // hints about wells that a player gets, on all lands together
                     (int, mostOfEach, 3))   // the same for each other hint: after three times it is known

    static LevelHints& Of(Engine::Scene& scene);  // beside the balloon

    void Explain(const Elbow& joint);                                 // that the player tapped
    void TellOfNext(Engine::Node& button, const std::string& words);  // that placed one thing and goes on to the next
    // A second press on a button that has just filled the hand: the player doesn't know yet that the thing must be
    // placed. False once he has been told often enough: then the press puts it away.
    bool TellWhereToPlace(Engine::Node& button);
    void TellOfChange(const Company& buyer, const std::string& day);  // he buys something else from then on
    void KnowLease() { leaseNews = LeaseNews::None; }                 // somebody has just said until when
    void Created() override;
    void Update() override;

private:
    void WatchWells();
    void WatchWagons();
    bool TellOfIdleWagons();
    bool TellToSell();
    void WatchHoard();
    void TellOfStuckWagons(Engine::Vec2 rig);
    void TellOfWater(const Pipe& pipe);
    void TellOfMole(Level& level, const EventArgs::MoleEventArgs& args);
    void TellOfInvention(const char* name, Engine::Vec2 place, float extent);
    void WatchRigs();
    void WatchMoney();
    void WatchStores();
    void WatchRings();
    void WatchPipes();
    void TellOfWheel();
    Engine::Vec2 FindCounter(const Company& buyer) const;
    // Counts a hint that is about to be shown. Returns false if the player has seen it often enough.
    bool CountHint(const char* hint);
    bool MayTell(const char* what);
    void TellOfLease();
    bool HasCalendar() const;

    // What the player hears of the lease as soon as nobody else speaks.
    enum class LeaseNews { None, Arrival, LastMonth, End };
    LeaseNews leaseNews = LeaseNews::Arrival;
    bool isOver = false, wasTaught = false;
    bool isGivenBack = false;
    float secondsToCheck = 0;
    bool hasDug = false;  // a pipe, since the wells were looked at
    std::vector<ToldOfWell> toldOfWells;
    std::vector<std::string> spokenOf;
    bool hasStored = false, hasRefined = false;
    int fullPipe = -1;
    int idleWell = -1;        // seen at the last check: not every pause is a trouble
    int checksOfSilence = 1;  // before who is broke is told what is left to do
};

}  // namespace Gushmere::Client
