#pragma once
#include <functional>
#include <span>
#include <string>

#include "core/level/Level.hpp"

// Clips are played by scripts, one for each, and cut from their recordings.
namespace Clips {

using namespace Gushmere;

// One try at a clip, on a land that chance has made. All places are whole numbers, so that recordings read well.
class Take {
public:
    Take(Level& level, int number) : Try(number), TheLevel(level), Data(level.Data()) {}

    const int Try;  // from 1; for what else may vary
    Level& TheLevel;
    LevelData& Data;

    // --- The film
    int Start = 0, End = 0;
    GamePosition Middle{0, 55};
    int Width = 360;  // of what is seen, in the level's units; the height is 9/16 of it
    void Look(Fix32 i, int j, int width) { Middle = {Round(i), Fix32(j)}, Width = width; }
    void Begin() { Start = Data.CurrentTick; }

    // --- Time, in seconds of the level
    void Wait(double seconds);
    // False if it takes longer than this.
    bool Await(double seconds, const std::function<bool()>& happened);

    // --- What the land has
    struct Area {
        int Left, Right, Top, Bottom;
        bool Has(GamePosition at) const { return Left <= at.I && at.I <= Right && Top <= at.J && at.J <= Bottom; }
    };
    // The only one there; null if it has others beside it or lies elsewhere.
    Well* FindWell(Fix64 Container::*fluid, const Area& area, int least = 0) const;

    int CountSeen(const Well& well) const;  // open panels of the ground

    // --- What players do; null or false where it doesn't fit
    static Fix32 Round(Fix32 value) { return Fix32(Fix32::RoundToInt(value)); }
    static GamePosition Round(GamePosition at) { return {Round(at.I), Round(at.J)}; }
    Rig* PlaceRig(Fix32 i) { return TheLevel.BuyRig(Round(i)); }
    Pipe* Drill(Elbow& from, GamePosition to) { return TheLevel.BuyPipe(from, Round(to)); }
    // Waits until it is there. Null if something stops it.
    Elbow* DrillDown(Elbow& from, GamePosition to);
    // Round what lies between, from one side or the other.
    Elbow* DrillRound(Elbow& from, GamePosition to);
    // Rock or lava in the way, at these depths.
    bool IsBlocked(GamePosition from, GamePosition to, int top = 0, int bottom = 1000) const;
    void PlaceWagons(Fix32 i, int count);
};

struct Script {
    const char* Name;
    const char* Shows;  // what somebody who knows nothing should understand
    const char* Rules;
    const char* Changes;  // of the rules, as JSON
    const char* Shapes;   // of the ground: changes of LevelGenConfig
    LevelGenInput Land;
    bool (*Play)(Take& take);  // false: another land may do better
    int Dynamite = 0;
    bool IsDeep = false;
};
std::span<const Script> GetScripts();

}  // namespace Clips
