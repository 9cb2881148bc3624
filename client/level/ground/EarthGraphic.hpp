#pragma once
#include <array>

#include "core/level/Ground.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/render/Mesh.hpp"

namespace Gushmere::Client {

using WorldTriangle = std::array<Engine::Vec2, 3>;

// Triangles of earth: each of one colour, with the pebbles and veins of the land over them all and ink lines on top.
class EarthGraphic : public Engine::Graphic {
public:
    const Engine::Texture* Strata = nullptr;  // repeats both ways
    Engine::Mesh Colors, Pebbles, Lines;
    std::array<Engine::Mesh, 3> Glints;  // parts of the triangles, which brighten and darken in turn
    float GlintOpacity = 0;

    void Clear();
    void AddTriangle(const WorldTriangle& at, const Engine::Color& color);
    // The pebbles of this land.
    void SetLook(std::string_view backgroundName);

    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override { return Colors.GetBounds(); }
};

}  // namespace Gushmere::Client
