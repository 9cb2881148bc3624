/*
 * Draws a planned pipe as a dashed line that changes to the invalid colour where hard rock blocks
 * it. Show places and turns the node, cuts the way into dashes and fixes their tints, and Draw
 * only paints what was stored. Show must therefore run again whenever the ends or the ground
 * change.
 */
#include "client/level/pipes/DashedCourse.hpp"

#include <algorithm>

#include "client/foundation/looks/GushmereHelper.hpp"
#include "client/foundation/looks/Palettes.hpp"
#include "client/level/LevelScript.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DashedCourse);

namespace {
constexpr float DashLength = 0.85f, Width = 0.42f;  // in world units
}

void DashedCourse::Show(Vec2 from, Vec2 to, bool isRefused) {
    // With the node at the start and turned along the way, a dash needs no more than two
    // distances.
    GetNode().SetWorldPosition(from);
    GetNode().SetAngle((to - from).Angle());
    length = Distance(from, to);
    const Vec2 way = (to - from).Normalized();
    const Palettes& palettes = *Palettes::Instance();
    const Color planned = palettes.Get("level", "PipePlanned"), invalid = palettes.Get("level", "PipeInvalid"),
                soft = palettes.Get("level", "PipeSoftRock");
    Level& level = *LevelScript::Of(GetScene()).level;
    endsRed = isRefused;
    dashes.clear();
    // Each dash is followed by a gap of the same length. A way of 4 gives 0 to 0.85, 1.7 to 2.55
    // and 3.4 to 4, the last one cut short.
    for (float at = 0; at < length; at += 2 * DashLength) {
        const GamePosition position = GushmereHelper::Of(GetScene()).ToGamePosition(from + way * at);
        Color tint = planned;
        // Rock under fog isn't given away by the colour. Once set, endsRed stays set, so all
        // dashes beyond hard rock are invalid too.
        if (!endsRed && !level.Data().Ground.FogAt(position) && !WellAt(level.Data(), position)) {
            const RockWell* rock = RockAt(level.Data(), position);
            endsRed = rock && rock->IsHardRock;
            if (rock && level.IsDeepMode()) tint = soft;
        }
        dashes.push_back({at, std::min(at + DashLength, length), endsRed ? invalid : tint});
    }
}

void DashedCourse::Draw(Painter& painter) {
    const Color ink = GetApp().Resources.GetColor("ink");
    for (const Dash& dash : dashes) {
        painter.DrawSprite(nullptr, {{dash.From - 0.08f, -Width / 2 - 0.08f}, {dash.To + 0.08f, Width / 2 + 0.08f}},
                           ink);
    }
    for (const Dash& dash : dashes) {
        painter.DrawSprite(nullptr, {{dash.From, -Width / 2}, {dash.To, Width / 2}}, dash.Tint * Tint);
    }
}

Rect DashedCourse::GetBounds() const { return {{0, -Width}, {length, Width}}; }

}  // namespace Gushmere::Client
