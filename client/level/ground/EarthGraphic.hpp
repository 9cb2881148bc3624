#pragma once
#include <array>

#include "core/level/Ground.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/render/Mesh.hpp"

namespace Gushmere::Client {

using WorldTriangle = std::array<Engine::Vec2, 3>;

// Draws coloured triangles of earth, covered by the land's pattern of pebbles and veins, with ink lines on top.
class EarthGraphic : public Engine::Graphic {
public:
    const Engine::Texture* Strata = nullptr;  // the land's pattern of pebbles and veins, which is seamless
    Engine::Mesh Colors, Pebbles, Lines;
    std::array<Engine::Mesh, 3> Glints;  // parts of the triangles that alternately become brighter and darker
    float GlintOpacity = 0;

    void Clear();
    void AddTriangle(const WorldTriangle& at, const Engine::Color& color);
    // Chooses the pattern of the ground, which depends on the land.
    void SetLook(std::string_view backgroundName);

    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override { return Colors.GetBounds(); }
};

}  // namespace Gushmere::Client
