#pragma once
#include <functional>
#include <span>
#include <string>

#include "core/level/Level.hpp"

// Records the game's short clips. Each clip is played by a script and cut from its recording.
namespace Clips {

using namespace Gushmere;

// One attempt to record a clip on a random land. All positions are whole numbers, to keep the recordings readable.
class Take {
public:
    Take(Level& level, int number) : Try(number), TheLevel(level), Data(level.Data()) {}

    const int Try;  // number of the attempt, from 1; scripts can vary details with it
    Level& TheLevel;
    LevelData& Data;

    // --- The part of the recording that the clip shows
    int Start = 0, End = 0;
    GamePosition Middle{0, 55};
    int Width = 360;  // width of the visible area in level units; its height is 9/16 of that
    void Look(Fix32 i, int j, int width) { Middle = {Round(i), Fix32(j)}, Width = width; }
    void Begin() { Start = Data.CurrentTick; }

    // --- Time, in seconds of the level
    void Wait(double seconds);
    // Waits until `happened` returns true. Returns false if that takes longer than `seconds`.
    bool Await(double seconds, const std::function<bool()>& happened);

    // --- The land's content
    struct Area {
        int Left, Right, Top, Bottom;
        bool Has(GamePosition at) const { return Left <= at.I && at.I <= Right && Top <= at.J && at.J <= Bottom; }
    };
    // Returns the only well in the area that contains this fluid, or null if there are several or none.
    Well* FindWell(Fix64 Container::*fluid, const Area& area, int least = 0) const;

    int CountOpenPanels(const Well& well) const;  // returns how many open ground panels lie within the well

    // --- The player's actions; they return null or false if the action isn't possible
    static Fix32 Round(Fix32 value) { return Fix32(Fix32::RoundToInt(value)); }
    static GamePosition Round(GamePosition at) { return {Round(at.I), Round(at.J)}; }
    Rig* PlaceRig(Fix32 i) { return TheLevel.BuyRig(Round(i)); }
    Pipe* Drill(Elbow& from, GamePosition to) { return TheLevel.BuyPipe(from, Round(to)); }
    // Drills a pipe and waits until it is finished. Returns null if something stops it.
    Elbow* DrillAndWait(Elbow& from, GamePosition to);
    // Drills around obstacles, on the left or the right.
    Elbow* DrillAround(Elbow& from, GamePosition to);
    // Returns whether rock or lava is in the way between the depths `top` and `bottom`.
    bool IsBlocked(GamePosition from, GamePosition to, int top = 0, int bottom = 1000) const;
    void PlaceWagons(Fix32 i, int count);
};

struct Script {
    const char* Name;
    const char* Shows;  // what a viewer without prior knowledge should understand
    const char* Rules;
    const char* Changes;  // changes to the level's rules, as JSON
    const char* Shapes;   // changes to LevelGenConfig, as JSON
    LevelGenInput Land;
    bool (*Play)(Take& take);  // returns false if another land should be tried
    int Dynamite = 0;
    bool IsDeep = false;
};
std::span<const Script> GetScripts();

}  // namespace Clips
