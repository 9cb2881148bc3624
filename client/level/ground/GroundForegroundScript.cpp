#include "client/level/ground/GroundForegroundScript.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/foundation/looks/Palettes.hpp"
#include "client/level/ground/GroundPanels.hpp"
#include "client/level/ground/Scenery.hpp"
#include "client/level/ground/SoftShadow.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(GroundForegroundScript);

namespace {

// Indices of a cell's four triangles, in the order of PanelOrientations. The table `Around` lists the neighbours of
// each triangle: two in the same cell, and one in the next cell.
constexpr size_t Up = 0, Down = 1, Left = 2, Right = 3;
struct Neighbours {
    size_t First, Second;  // the two neighbouring triangles in the same cell
    int U, V;
    size_t Beyond;
};
constexpr Neighbours Around[] = {
    {Right, Left, 0, -1, Down}, {Left, Right, 0, 1, Up}, {Up, Down, -1, 0, Right}, {Down, Up, 1, 0, Left}};

constexpr float CornerOfHole = 0.22f;  // where a hole's corners are cut off, as a fraction of an edge

const Color deep = Color::FromHex("#2a131f");  // the colour of the deepest earth

// Returns a random colour for a piece of earth, which is darker at greater depths. `depth` is 1 at the bottom.
Color ChooseEarth(Engine::Random& random, const std::vector<Color>& colors, float depth) {
    return Lerp(random.Choose(colors), deep, 0.35f * depth);
}

}  // namespace

void GroundForegroundScript::Created() {
    const Ground& ground = GetLevel().Data().Ground;
    const auto& colors = Palettes::Instance()->GetAll(GetLevelScript().GetBackgroundName(), "cover");
    Engine::Random random = MakeSceneryRandom(GetLevel().Data());
    triangleColors.reserve(static_cast<size_t>(ground.USize * ground.VSize) * 4);
    for (int v = 0; v < ground.VSize; ++v) {
        const float depth = static_cast<float>(v) / static_cast<float>(ground.VSize);
        for (int i = 0; i < ground.USize * 4; ++i) {
            triangleColors.push_back(ChooseEarth(random, colors, depth));
        }
    }
    const float cell = ToWorld(ground.GroundCellSize), width = cell * static_cast<float>(ground.USize);
    for (int row = 0; row < ground.VSize; row += MaxTileHeight) {
        const int rows = std::min(MaxTileHeight, ground.VSize - row);
        Node& shade = GetNode().AddChild();
        shade.SetPosition({0.4f, -0.55f});
        shade.SetOrder(-1);
        SoftShadow& shadow = shade.Add<SoftShadow>([&](SoftShadow& one) {
            const float top = -cell * static_cast<float>(row);
            one.Area = {{-width / 2, top - cell * static_cast<float>(rows)}, {width / 2, top}};
            // Tutorial clips are shown in a small window, so half the resolution is enough.
            if (GetLevelScript().IsShowMeReplay) one.PixelsPerUnit /= 2;
        });
        EarthGraphic& earth = GetNode().AddChild().Add<EarthGraphic>();
        earth.SetLook(GetLevelScript().GetBackgroundName());
        earth.GlintOpacity = 0.03f;
        parts.push_back({&earth, &shadow, true});
    }
    for (size_t i = 0; i < parts.size(); ++i) {
        parts[i].Shadow->Cast = [this, i](Painter& painter) {  // only the neighbours reach into a part's shadow
            const size_t first = i == 0 ? 0 : i - 1, end = std::min(i + 2, parts.size());
            for (size_t near = first; near < end; ++near) painter.DrawMesh(parts[near].Earth->Pebbles);
        };
        Rebuild(i);
    }
    Listen(GetLevel().TilesUncovered(), [this](Ground&, const EventArgs::GroundEventArgs& args) {
        tilesToUncover.insert(tilesToUncover.end(), args.GroundPanels.begin(), args.GroundPanels.end());
    });
}

bool GroundForegroundScript::IsCovered(int u, int v, size_t panel) const {
    const Ground& ground = GetLevel().Data().Ground;
    if (u < 0 || u >= ground.USize || v < 0 || v >= ground.VSize) return true;
    return ground.Cell(u, v)[panel] > Fix32::Zero();
}

const Color& GroundForegroundScript::ColorOf(int u, int v, size_t panel) const {
    return triangleColors[static_cast<size_t>(v * GetLevel().Data().Ground.USize + u) * 4 + panel];
}

void GroundForegroundScript::Rebuild(size_t part) {
    const Ground& ground = GetLevel().Data().Ground;
    EarthGraphic& earth = *parts[part].Earth;
    earth.Clear();
    const int first = static_cast<int>(part) * MaxTileHeight;
    for (int v = first; v < std::min(first + MaxTileHeight, ground.VSize); ++v) {
        for (int u = 0; u < ground.USize; ++u) AddEdges(earth, u, v);
    }
    parts[part].Changed = false;
}

size_t GroundForegroundScript::FindOpenBeside(const Panel& of, Panel& last) const {
    const Neighbours& around = Around[of.Side];
    size_t count = 0;
    for (const Panel& one : {Panel{of.U, of.V, around.First}, Panel{of.U, of.V, around.Second},
                             Panel{of.U + around.U, of.V + around.V, around.Beyond}}) {
        if (IsCovered(one.U, one.V, one.Side)) continue;
        last = one;
        ++count;
    }
    return count;
}

// Returns how to draw an open triangle of the ground. If only one triangle or two adjacent ones are open, they are
// drawn as a hole. Holes are highlighted if there is a discovery behind them.
GroundForegroundScript::Hole GroundForegroundScript::GetHole(int u, int v, size_t panel) const {
    if (IsCovered(u, v, panel)) return Hole::None;
    const Panel here{u, v, panel};
    Panel other, back;
    const size_t open = FindOpenBeside(here, other);
    if (open == 0) return GetHoleBehind(here);
    const bool isPair = open == 1 && FindOpenBeside(other, back) == 1;
    return isPair && GetHoleBehind(here) == Hole::Burrow && GetHoleBehind(other) == Hole::Burrow ? Hole::Burrow
                                                                                                 : Hole::None;
}

GroundForegroundScript::Hole GroundForegroundScript::GetHoleBehind(const Panel& panel) const {
    LevelData& land = GetLevel().Data();
    const LevelConfig& rules = GetLevel().Config();
    const GushmereHelper& place = GushmereHelper::Of(GetScene());
    const WorldTriangle triangle = GetCellTriangles(land.Ground, place, panel.U, panel.V)[panel.Side];
    const Vec2 middle = (triangle[0] + triangle[1] + triangle[2]) / 3;
    const auto isBehind = [&](const auto& things, Fix32 radius) {
        return std::ranges::any_of(things, [&](const auto& one) {
            return !one.PickedUp && one.Position.DistanceTo(place.ToGamePosition(middle)) < radius;
        });
    };
    if (isBehind(land.Diamonds, rules.DiamondRadius) || isBehind(land.Artifacts, rules.ArtifactRadius) ||
        isBehind(land.DeepModeGems, rules.GemRadius))
        return Hole::Find;
    if (FindWellBehind(land, {{panel.U, panel.V}, PanelOrientations[panel.Side]})) return Hole::Find;
    bool isStone = false;
    for (const Vec2 corner : triangle) {
        const GamePosition at = place.ToGamePosition(Lerp(corner, middle, 0.4f));
        isStone |= RockAt(land, at) || LavaAt(land, at);
    }
    return isStone ? Hole::Window : Hole::Burrow;
}

const Color& GroundForegroundScript::GetRim(Hole hole) const {
    static const Color ink = GetApp().Resources.GetColor("ink"), bright = Color::FromHex("#f4e1b6");
    return hole == Hole::Find ? bright : ink;
}

void GroundForegroundScript::RoundHole(EarthGraphic& earth, const WorldTriangle& at, const Color& color, Hole hole) {
    for (size_t i = 0; i < 3; ++i) {
        const Vec2 one = Lerp(at[i], at[(i + 1) % 3], CornerOfHole), other = Lerp(at[i], at[(i + 2) % 3], CornerOfHole);
        earth.AddTriangle({at[i], one, other}, color);
        earth.Lines.AddRoundLine(one, other, 0.2f, GetRim(hole), 8);
    }
}

// Draws a hole filled with loose earth.
void GroundForegroundScript::FillBurrow(EarthGraphic& earth, const WorldTriangle& at, const Color& color) {
    constexpr float Width = 0.6f;  // the size of the hole, relative to the triangle that contains it
    earth.AddTriangle(at, color);
    const Vec2 middle = (at[0] + at[1] + at[2]) / 3;
    const auto inner = [&](size_t from, size_t to) {
        return Lerp(middle, Lerp(at[from % 3], at[to % 3], CornerOfHole), Width);
    };
    const Color dark = Lerp(color, deep, 0.45f);
    for (size_t i = 0; i < 3; ++i) {
        earth.AddTriangle({middle, inner(i, i + 2), inner(i, i + 1)}, dark);
        earth.AddTriangle({middle, inner(i, i + 1), inner(i + 1, i)}, dark);
    }
}

// Draws a cell's triangles that are still covered with earth, and a line along their edges beside uncovered triangles.
void GroundForegroundScript::AddEdges(EarthGraphic& earth, int u, int v) {
    const auto triangles = GetCellTriangles(GetLevel().Data().Ground, GushmereHelper::Of(GetScene()), u, v);
    for (size_t panel = 0; panel < 4; ++panel) {
        const WorldTriangle& at = triangles[panel];
        if (!IsCovered(u, v, panel)) {
            const Hole hole = GetHole(u, v, panel);
            if (hole == Hole::Burrow) FillBurrow(earth, at, ColorOf(u, v, panel));
            if (hole == Hole::Window || hole == Hole::Find) RoundHole(earth, at, ColorOf(u, v, panel), hole);
            continue;
        }
        earth.AddTriangle(at, ColorOf(u, v, panel));
        const Neighbours& around = Around[panel];
        const auto edge = [&](Vec2 from, Vec2 to, int u2, int v2, size_t beside) {
            if (IsCovered(u2, v2, beside)) return;
            const Hole hole = GetHole(u2, v2, beside);
            if (hole == Hole::Burrow) return;
            const float corner = hole != Hole::None ? CornerOfHole : 0;
            earth.Lines.AddRoundLine(Lerp(from, to, corner), Lerp(to, from, corner), 0.2f, GetRim(hole), 8);
        };
        edge(at[0], at[1], u, v, around.First);
        edge(at[0], at[2], u, v, around.Second);
        edge(at[1], at[2], u + around.U, v + around.V, around.Beyond);
    }
}

void GroundForegroundScript::Update() {
    currentUncoverSoundIntensity *= std::pow(uncoverSoundIntensityReduction, GetClock().Delta);
    DrawShadow();
    if (tilesToUncover.empty()) return;
    const auto mark = [&](int row) {
        if (row >= 0 && static_cast<size_t>(row / MaxTileHeight) < parts.size())
            parts[static_cast<size_t>(row / MaxTileHeight)].Changed = true;
    };
    for (const GroundPanel& panel : tilesToUncover) {
        for (int row : {panel.Position.V - 1, panel.Position.V, panel.Position.V + 1}) mark(row);
    }
    for (size_t i = 0; i < parts.size(); ++i) {
        if (!parts[i].Changed) continue;
        Rebuild(i);
        parts[i].Shadow->Redraw();
    }
    if (!GetLevelScript().isReplaySkipping) SpawnParticles();
    PlayDigSound();
    tilesToUncover.clear();
}

// Plays at most as many sounds at a time as there are recordings, and more quietly the longer the digging lasts.
void GroundForegroundScript::PlayDigSound() {
    if (!GetLevelScript().PlaySounds()) return;
    currentUncoverSoundIntensity += uncoverSoundIntensityReduction;
    Engine::Audio& audio = GetApp().Audio;
    Engine::VoiceId& voice = GetScene().Random.Choose(digSounds);
    if (audio.IsPlaying(voice)) return;
    voice = audio.Play(audio.GetSound("level/dig"), {.Volume = 1 / (currentUncoverSoundIntensity + 1)});
}

// Draws the shadows that are still missing. While a tutorial clip is prepared invisibly, only one is drawn per frame.
void GroundForegroundScript::DrawShadow() {
    const bool isSeen = GetScene().GetMainCamera() != nullptr;
    for (Part& part : parts) {
        if (!std::exchange(part.LacksShadow, false)) continue;
        part.Shadow->Redraw();
        if (!isSeen) return;
    }
}

void GroundForegroundScript::SpawnParticles() {
    auto* particles = GetNode().Find<Particles>("falling");
    if (!particles) return;
    bool isFirst = true;
    for (const GroundPanel& panel : tilesToUncover) {
        const auto [u, v] = panel.Position;
        if (u < 0 || v < 0 || u >= GetLevel().Data().Ground.USize || v >= GetLevel().Data().Ground.VSize) continue;
        if (!isFirst && !GetScene().Random.Chance(particleChance)) continue;
        isFirst = false;
        const auto at = GetCellTriangles(GetLevel().Data().Ground, GushmereHelper::Of(GetScene()), u, v)[0][0];
        particles->Emit({.Position = at, .Tint = Lerp(ColorOf(u, v, 0), Engine::Colors::Black, 0.2f)});
    }
}

// Covers the area beside and below the level with the same kind of earth as the level itself.
class ForegroundCover : public LevelComponent {
public:
    static constexpr int Padding = 10;  // in cells
    void Created() override {
        constexpr int PartRows = 40;
        const Ground& ground = GetLevel().Data().Ground;
        const auto& colors = Palettes::Instance()->GetAll(GetLevelScript().GetBackgroundName(), "cover");
        Engine::Random random = MakeSceneryRandom(GetLevel().Data());
        EarthGraphic* earth = nullptr;
        for (int v = 0; v < ground.VSize + Padding; ++v) {
            if (v % PartRows == 0) {
                earth = &GetNode().AddChild().Add<EarthGraphic>();
                earth->SetLook(GetLevelScript().GetBackgroundName());
            }
            const float depth = std::min(1.f, static_cast<float>(v) / static_cast<float>(ground.VSize));
            for (int u = -Padding; u < ground.USize + Padding; ++u) {
                if (v < ground.VSize && u >= 0 && u < ground.USize) continue;
                for (const WorldTriangle& at : GetCellTriangles(ground, GushmereHelper::Of(GetScene()), u, v)) {
                    earth->AddTriangle(at, ChooseEarth(random, colors, depth));
                }
            }
        }
    }
};
ENGINE_COMPONENT(ForegroundCover);

}  // namespace Gushmere::Client
