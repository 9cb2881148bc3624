#pragma once
#include <functional>
#include <span>
#include <string_view>
#include <vector>

#include "core/level/Level.hpp"

// A player made of rules of thumb, for the balance of rule texts, for benchmarks and for campaigns without people. It
// sees what a person sees (nothing under fog), acts about once a second, and only through the level's commands.
// Nothing here draws from outside: the same level and style give the same play.
namespace Gushmere {

struct PlayStyle {
    std::string_view Name;
    std::string_view Idea;
    bool Acts = true;
    bool Weighs = true;  // compares what a well brings with what it costs
    int MaxRigs = 2;
    int MaxWagons = 10;
    int Dowsers = 1;  // sent when nothing is left to drill
    int Moles = 0;
    int Scanners = 0;
    bool Hurries = false;       // sends moles and scanners while a dowser still walks
    int Silos = 0;              // to wait for a price
    bool Upgrades = true;       // pipes, wagons, drills
    bool BoostsPrices = false;  // leads gas to the buyers
    int GasLines = 2;           // to one buyer or both
    bool Refines = false;
    bool LeavesEarly = true;
};

// Idle, careless, and several sound ones that differ in what they bet on.
std::span<const PlayStyle> PlayStyles();
const PlayStyle* FindPlayStyle(std::string_view name);

class ScriptedPlayer {
public:
    ScriptedPlayer(Level& level, const PlayStyle& style);

    void Play();  // before every tick
    int Actions() const { return actions; }

private:
    struct Route {
        int From = -1;  // an elbow, or none: a new rig at RigPosition
        Fix32 RigPosition;
        std::vector<GamePosition> Stops;
        double Backlog = 0;  // oil that uses the same pipe first
        double Cost = 0;
        double Gain = 0;  // what it brings, less a cautious idea of the cost
    };

    double TimeLeft() const;
    double Money() const { return level.Data().Money.Double(); }
    bool Affords(double price) const { return Money() >= price; }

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
    bool LeadGasToBuyers();
    bool BuildRefinery();
    bool RunRefinery();
    bool LeadToElbow(const std::function<bool(const Well&)>& wanted, Elbow& target);
    void Trade();
    void AssignWagons(int companyIndex, int wanted);
    bool LeaveWhenDone();

    void Dive();
    bool DrillDeeper();
    bool TapWater();
    bool FetchGem();

    bool Passable(GamePosition from, GamePosition to, int fromElbow, int toElbow) const;
    double Worth(double oil, double length, double backlog) const;
    std::vector<bool> Drained() const;
    void FindRoute(GamePosition target, int targetElbow, double oil, Route& best) const;
    void Extend(GamePosition start, GamePosition target, int targetElbow, double oil, Route route, Route& best) const;
    Elbow* Build(const Route& route);
    double OilInTransit() const;
    bool SeesRock() const;

    Level& level;
    const LevelConfig& rules;
    PlayStyle style;
    double meanPrice = 0;
    int pricesSeen = 0;
    int thinkTicks;
    bool selling = false;  // rather than storing or refining
    Fix32 searchedDepth;   // by the last dowser
    Fix32 deepestSeen;
    Fix32 deepestSince;
    int actions = 0;
    int dowsers = 0, moles = 0, scanners = 0;  // sent so far
    std::vector<bool> known;                   // wells
    std::vector<int> attempts;                 // to reach each well
};

// Plays the level to its end and answers the money earned in it, the price of the land not counted.
int PlayLevel(Level& level, const PlayStyle& style);

}  // namespace Gushmere
