#pragma once
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "base/Fields.hpp"
#include "core/level/EventArgs.hpp"
#include "core/maths/GamePosition.hpp"

// Tools that the player can use in a level, such as dowsers, moles and dynamite, and the objects found with them. The
// level raises all events declared here.
namespace Gushmere {

struct Dowser {
    GUSHMERE_MEMBERS((Fix32, Position), (Fix32, PreviousPosition), (bool, Done),
                     (Fix32, CurrentTimer),  // the remaining wait at the current waypoint
                     (int, WaypointIndex), (std::vector<Fix32>, Waypoints), (std::vector<Fix32>, WaitTimes),
                     (int, TargetWellIndex, -1), (bool, MoveInstant))

    Base::Event<Level, EventArgs::DowserEventArgs> DowserDone;
    Base::Event<Level, EventArgs::DowserEventArgs> DowserWalk;
    Base::Event<Level, EventArgs::DowserEventArgs> DowserSearching;

    Dowser(Gushmere::Level& level, Fix32 i) : Position(i), level(&level) {}

    int NumWaypoints() const { return static_cast<int>(Waypoints.size()); }
    Well* TargetWell() const;
    Fix32 Target() const { return Waypoints[static_cast<size_t>(WaypointIndex)]; }
    bool FinalTarget() const { return WaypointIndex + 1 == NumWaypoints(); }
    void NextWaypoint();  // must only be called while FinalTarget is false

    GUSHMERE_SHOW_ANSWERS(NumWaypoints, Target, FinalTarget)

private:
    Gushmere::Level* level;
};

struct Mole {
    GUSHMERE_MEMBERS((GamePosition, Position), (GamePosition, Goal),
                     (int, Goals),  // how many cells the mole has reached so far
                     (Fix32, GoalTime), (bool, Done), (Fix32, CreationTime))

    Base::Event<Level, EventArgs::MoleEventArgs> MoleDone;
    Base::Event<Level, EventArgs::MoleEventArgs> MoleTargetChanged;

    explicit Mole(Fix32 currentTime) : CreationTime(currentTime) {}
};

struct Dynamite {
    GUSHMERE_MEMBERS((GamePosition, Position),  // the position of the mole that carries the dynamite
                     (GamePosition, Goal), (GamePosition, ExplosionTarget),
                     (Fix32, GoalTime, Fix32::Neg1()),  // the drop's time less MoleCellTime for one tick, else negative
                     (bool, Done), (bool, DroppedOffDynamite), (bool, DidExplosion), (Fix32, ExplosionTime),
                     (Fix32, CreationTime))

    Base::Event<Level, EventArgs::DynamiteExplodedEventArgs> Exploded;

    Dynamite(GamePosition position, Fix32 currentTime, GamePosition goal)
        : Position(position), Goal(goal), ExplosionTarget(goal), CreationTime(currentTime) {}
};

struct Scanner {
    GUSHMERE_MEMBERS((Fix32, NextUncoverTime), (int, Age), (Fix32, Radius), (GamePosition, Position))

    Scanner(GamePosition position, Fix32 radius) : Radius(radius), Position(position) {}
};

// The preview of a scanner. The longer it is held still, the larger the scanned area becomes.
struct ScannerGhost {
    GamePosition Position;
    Fix32 StillTime;
    GamePosition PreviousPosition;
    Fix32 Motion;
    // The radius for which RadiusPrice was calculated. The price is only calculated again when the radius changes.
    Fix32 PricedRadius = Fix32::Neg1();
    Fix64 RadiusPrice;

    ScannerGhost(Gushmere::Level& level, GamePosition position) : Position(position), level(&level) {}

    bool InBounds() const;
    Fix32 Radius() const;
    Fix64 Price() const;
    void MoveTo(GamePosition position);  // moves the preview, but never beyond the visible ground

    GUSHMERE_SHOW(Position, StillTime)
    GUSHMERE_SHOW_ANSWERS(InBounds, Radius, Price)
    GUSHMERE_SHOW_HIDDEN(PreviousPosition, Motion)

private:
    Gushmere::Level* level;
};

struct Diamond {
    GUSHMERE_MEMBERS((GamePosition, Position), (bool, PickedUp))
    Base::Event<Level, EventArgs::DiamondEventArgs> DiamondPickedUp;
};

struct DeepModeGem {
    GUSHMERE_MEMBERS((GamePosition, Position), (bool, PickedUp))
    Base::Event<Level, EventArgs::GemEventArgs> GemPickedUp;
};

struct LevelArtifact {
    GUSHMERE_MEMBERS((GamePosition, Position), (std::string, Name), (bool, PickedUp))
    Base::Event<Level, EventArgs::ArtifactEventArgs> ArtifactPickedUp;
};

}  // namespace Gushmere
