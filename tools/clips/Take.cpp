/*
 * Moves a level forward and drills in it on behalf of a clip's script. Time advances here only in
 * Wait and Await; the drilling methods build on Await, so the level has moved on by the time they
 * return. DrillAround tests its route with IsBlocked before it buys a pipe.
 */
#include "tools/clips/Take.hpp"

namespace Clips {

void Take::Wait(double seconds) {
    for (int ticks = static_cast<int>(seconds / TheLevel.Config().TickDelay.Double()); ticks > 0 && !Data.Done; --ticks)
        TheLevel.DoTick();
}

bool Take::Await(double seconds, const std::function<bool()>& happened) {
    const double end = TheLevel.CurrentTime().Double() + seconds;
    while (!happened()) {
        // Checked after `happened`, so a success in the last tick still counts, even if the level
        // ended with it.
        if (Data.Done || TheLevel.CurrentTime().Double() > end) return false;
        TheLevel.DoTick();
    }
    return true;
}

Well* Take::FindWell(Fluid fluid, const Area& area, int least) const {
    Well* found = nullptr;
    for (Well& well : Data.Wells) {
        if (well.Supply.*fluid <= 0) continue;
        if (area.Has(well.Position)) {
            // A well with the fluid but a radius below `least` ends the search too, even if a
            // larger one is also in the area.
            if (found || well.Radius < least) return nullptr;
            found = &well;
        }
    }
    return found;
}

int Take::CountOpenPanels(const Well& well) const {
    const Ground& ground = Data.Ground;
    int seen = 0;
    for (int v = 0; v < ground.VSize; ++v) {
        for (int u = 0; u < ground.USize; ++u) {
            for (int k = 1; k <= 4; ++k) {
                const GroundPanel panel{{u, v}, static_cast<GroundPanelOrientation>(k)};
                if (ground.GetPanelThickness(panel) > 0) continue;
                seen += ground.GetPanelCenter(panel).DistanceTo(well.Position) < well.Radius;
            }
        }
    }
    return seen;
}

Elbow* Take::DrillAndWait(Elbow& from, GamePosition to) {
    Pipe* pipe = Drill(from, to);
    // Await also returns true for a destroyed pipe, hence the last test.
    if (!pipe || !Await(40, [&] { return pipe->Done || pipe->Destroyed; }) || pipe->Destroyed) return nullptr;
    return &pipe->EndElbow();
}

bool Take::IsBlocked(GamePosition from, GamePosition to, int top, int bottom) const {
    constexpr int Steps = 60;
    for (int i = 0; i <= Steps; ++i) {
        // Both ends are included: 61 points, which are 5 units apart on a 300-unit line.
        const GamePosition at = GamePosition::Lerp(from, to, Fix32::Ratio(i, Steps));
        if (at.J < top || at.J > bottom) continue;
        if (RockAt(TheLevel.Data(), at) || LavaAt(TheLevel.Data(), at)) return true;
    }
    return false;
}

Elbow* Take::DrillAround(Elbow& from, GamePosition to) {
    // From I = 100 the corners lie at 60, 140, 50, 150 and so on. The first free one is final: if
    // a pipe fails there, no other is tried.
    for (int aside = 40; aside <= 130; aside += 10) {
        for (const int side : {-aside, aside}) {
            for (int down = 20; down < to.J; down += 10) {
                const GamePosition corner = Round({from.Position.I + side, Fix32(down)});
                if (IsBlocked(from.Position, corner) || IsBlocked(corner, to)) continue;
                Elbow* middle = DrillAndWait(from, corner);
                return middle ? DrillAndWait(*middle, to) : nullptr;
            }
        }
    }
    return nullptr;
}

void Take::PlaceWagons(Fix32 i, int count) {
    for (int k = 0; k < count; ++k) TheLevel.BuyWagon(Round(i) + 6 * k);
}

}  // namespace Clips
