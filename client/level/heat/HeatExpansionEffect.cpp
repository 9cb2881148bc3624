/*
 * Shows what heat does to the well at a joint, using two shapes derived from the well's corners.
 * The fan of waves spreads from the joint's node to the corners, and the bubbles fill the well's
 * interior. Both are rebuilt when the well's shape changes, while each update chooses between them
 * by the well's supply.
 */
#include "client/level/heat/HeatExpansionEffect.hpp"

#include <cmath>

#include "client/foundation/looks/Palettes.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(HeatExpansionEffect);

void MakeFan(Mesh& mesh, Vec2 apex, const std::vector<Vec2>& rim) {
    mesh.Clear();
    const uint32_t middle = mesh.AddPoint(apex, Colors::White, {0.5f, 1});
    // The second texture coordinate runs from 1 at the apex to 0 at the rim, which gives waves
    // their direction. The rim's points must be in order around the ring, as neighbours form the
    // triangles.
    for (uint32_t i = 0; i < rim.size(); ++i) mesh.AddPoint(rim[i], Colors::White, {i % 2 ? 1.f : 0.f, 0});
    mesh.AddFan(middle);
}

void HeatExpansionEffect::Bound() {
    CreateMesh();
    Listen(Shown().Well()->WellShapeUpdated, &HeatExpansionEffect::CreateMesh);
}

void HeatExpansionEffect::CreateMesh() {
    const Well& well = *Shown().Well();
    std::vector<Vec2> rim;
    for (const GamePosition& corner : well.Corners) rim.push_back(ToWorld(corner) - GetNode().GetPosition());
    MakeFan(fan->Mesh, {}, rim);
    constexpr float Inside = 0.8f;  // the part of the well within its walls
    const Vec2 middle = ToWorld(well.Position) - GetNode().GetPosition();
    std::vector<Vec2> cave;
    // One triangle per wall, from the centre to two neighbouring corners that are pulled inward: a
    // corner 5 units away ends up at 4. The remainder closes the ring after the last corner.
    for (size_t i = 0; i < rim.size(); ++i) {
        const Vec2 next = rim[(i + 1) % rim.size()];
        cave.insert(cave.end(), {middle, Lerp(middle, rim[i], Inside), Lerp(middle, next, Inside)});
    }
    gas->SetMesh(cave);
}

void HeatExpansionEffect::Update() {
    const Container& supply = Shown().Well()->Supply;
    // Waves need a well without oil and bubbles need oil, so the two never show together.
    fan->GetNode().SetActive(supply.Oil <= 0 && supply.Gas > 0 && HeatGrowthEnabled(GetLevel().Config()));
    const Palettes& palettes = *Palettes::Instance();
    const Color color = palettes.Get("level", "HeatGasGrowth");
    fan->Effect = Effect::Wave(color, color, palettes.Get("level", "HeatGasGrowth2"),
                               static_cast<float>(std::fmod(GetClock().WorldTime * effectSpeed, 600.0)));
    const bool converts = supply.Oil > 0 && HeatConversionEnabled(GetLevel().Config());
    // Must come before `SetPlaying`, since `IsPlaying` still tells the previous state here; the
    // sound is thus played only when conversion starts.
    if (converts && !gas->IsPlaying()) PlaySound("level/oil_converted");
    gas->SetPlaying(converts);
}

}  // namespace Gushmere::Client
