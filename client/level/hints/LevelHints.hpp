#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"
#include "client/level/hints/LevelProblems.hpp"

namespace Gushmere::Client {

// Explains what the player can't see: when the lease ends, why a well doesn't flow or a wagon stands still, what joints
// are for, and what to do without money. Each problem with a well is explained once per land.
class LevelHints : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, delay, 4),     // seconds until a problem is explained
                     (float, longest, 15),  // the maximum time that hints about essential steps stay, in seconds
                     // The maximum number of times that each hint appears on all lands together. Hints about pipes that
                     // have missed their oil have no limit.
                     (int, mostOfEach, 3))

    // Returns the component of the node "hints" in the scene.
    static LevelHints& Of(Engine::Scene& scene) { return RequireInScene<LevelHints>(scene, "hints"); }

    void Explain(const Elbow& joint);  // explains the joint that the player has clicked
    // Explains what to do about a rig that is about to overflow. If the player has asked for it by clicking the rig's
    // alarm, the hint appears even if it was shown before.
    void HintAtFullRig(const Rig& full, bool isAsked = false);
    // Explains that this button stays selected, so that the player can place another object.
    void HintAtNextPlacement(Engine::Node& button, const std::string& words);
    // Explains that the mouse wheel has changed this buyer's number of wagons.
    void ExplainMouseWheel(const Company& buyer);
    // Announces that the buyer will buy another product from this day on.
    void AnnounceBuyerChange(const Company& buyer, const std::string& day);
    // Skips the hint about the lease. Call this when another text has just announced the lease's end.
    void SkipLeaseHint() { leaseNews = LeaseNews::None; }
    void Created() override;
    void Update() override;

private:
    class HintBalloon& Balloon() const;
    bool IsTaught() const;  // whether a lesson is in progress, during which there are no hints
    void WatchWells();
    void WatchWagons();
    bool HintAtIdleWagons();
    bool HintAtSelling();
    void HintAtStoredOil();
    void HintAtStuckWagons(Engine::Vec2 rig);
    void HintAtWater(const Pipe& pipe);
    void HintAtMole(Level& level, const EventArgs::MoleEventArgs& args);
    void HintAtInvention(const char* name, Engine::Vec2 place, float extent);
    void WatchRigs();
    void WatchMoney();
    void WatchStores();
    void WatchRings();
    void WatchPipes();
    void HintAtSearch();
    void WarnOfSearch();
    // Counts a hint that is about to be shown. Returns false if the player has seen it often enough.
    bool CountHint(const char* hint);
    // Counts a hint like CountHint, but also returns false if it was already shown on this land. Call it last, when
    // everything else allows the hint.
    bool TakeHint(const char* what);
    void HintAtLease();
    bool HasCalendar() const;

    // What to announce about the lease as soon as no other text is shown.
    enum class LeaseNews { None, Arrival, LastMonth, End };
    LeaseNews leaseNews = LeaseNews::Arrival;
    bool isOver = false, wasTaught = false;
    bool isLeaseReturned = false;
    float secondsToCheck = 0;
    bool hasDug = false;  // whether a pipe was finished since the last check of the wells
    std::vector<ToldOfWell> toldOfWells;
    std::vector<std::string> shownHints;
    bool hasStored = false, hasRefined = false;
    std::optional<Fix32> siloForgottenSince;  // when the silos were first seen empty without a free wagon
    int fullPipe = -1;
    int idleWell = -1;           // a well that was idle at the last check; if it's idle again, a hint appears
    int checksBeforeAdvice = 1;  // the number of checks until a player without money gets advice
};

}  // namespace Gushmere::Client
