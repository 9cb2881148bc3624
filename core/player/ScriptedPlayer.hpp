#pragma once
#include <functional>
#include <span>
#include <string_view>
#include <vector>

#include "core/level/Level.hpp"

// An automatic player that follows simple rules, for balancing, benchmarks and campaigns without people. It only sees
// what a person would see (nothing under fog), acts about once a second, and only through the level's commands. It is
// deterministic: the same level and style always give the same result.
namespace Gushmere {

struct PlayStyle {
    std::string_view Name;
    std::string_view Behaviour;
    bool Acts = true;
    bool ComparesCosts = true;  // compares a well's expected proceeds with its cost
    int MaxRigs = 2;
    int MaxWagons = 10;
    int Dowsers = 1;  // the number of dowsers to send when there is nothing left to drill
    int Moles = 0;
    int Scanners = 0;
    bool Hurries = false;       // sends moles and scanners while a dowser is still working
    int Silos = 0;              // the number of silos to build for storing oil until prices rise
    bool Upgrades = true;       // whether the player buys better pipes, wagons and drills
    bool BoostsPrices = false;  // whether to connect gas to the buyers, which raises their prices
    int GasLines = 2;           // the number of buyers to supply with gas
    bool Refines = false;
    bool LeavesEarly = true;
};

// Returns all play styles: an idle player, a careless one, and several sensible ones with different preferences.
std::span<const PlayStyle> PlayStyles();
const PlayStyle* FindPlayStyle(std::string_view name);

class ScriptedPlayer {
public:
    ScriptedPlayer(Level& level, const PlayStyle& style);

    void Play();  // gives the commands for the next tick; must be called before every tick
    int Actions() const { return actions; }

private:
    struct Route {
        int From = -1;  // the index of the first joint; -1 starts a new rig at RigPosition
        Fix32 RigPosition;
        std::vector<GamePosition> Stops;
        double Backlog = 0;  // the amount of oil that must flow through the same pipe first
        double Cost = 0;
        double Gain = 0;  // the expected proceeds less a cautious estimate of the cost
    };

    double TimeLeft() const;
    double Money() const { return level.Data().Money.Double(); }
    bool HasMoneyFor(double price) const { return Money() >= price; }

    void Look();
    bool Invest();
    bool DrillBestWell();
    bool Explore();
    bool SendMole();
    bool SendScanner();
    int WagonsNeeded() const;
    bool BuyTransport();
    bool BuyStorage();
    bool BuyDrill();
    bool BuyUpgrades();
    bool ConnectGasToBuyers();
    bool BuildRefinery();
    bool RunRefinery();
    bool DrillToJoint(const std::function<bool(const Well&)>& wanted, Elbow& target);
    void Trade();
    void AssignWagons(int companyIndex, int wanted);
    bool LeaveWhenDone();

    void Dive();
    bool DrillDeeper();
    bool DrillToWater();
    bool FetchGem();

    bool IsPassable(GamePosition from, GamePosition to, int fromElbow, int toElbow) const;
    double Worth(double oil, double length, double backlog) const;
    std::vector<bool> FindDrainedJoints() const;
    void FindRoute(GamePosition target, int targetElbow, double oil, Route& best) const;
    void Extend(GamePosition start, GamePosition target, int targetElbow, double oil, Route route, Route& best) const;
    Elbow* Build(const Route& route);
    double OilInTransit() const;
    bool IsRockVisible() const;

    Level& level;
    const LevelConfig& rules;
    PlayStyle style;
    double meanPrice = 0;
    int pricesSeen = 0;
    int ticksPerDecision;
    bool selling = false;  // whether the player sells oil now, rather than storing or refining it
    Fix32 searchedDepth;   // the depth down to which the last dowser searched
    Fix32 deepestSeen;
    Fix32 deepestSeenTime;
    int actions = 0;
    int dowsers = 0, moles = 0, scanners = 0;  // how many have been sent
    std::vector<bool> known;                   // for each well, whether the player has seen it
    std::vector<int> attempts;                 // for each well, how often the player tried to reach it
};

// Plays the level to its end and returns the money earned in it. The price of the land isn't deducted.
int PlayLevel(Level& level, const PlayStyle& style);

}  // namespace Gushmere
