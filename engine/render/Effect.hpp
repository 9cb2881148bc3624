#pragma once
#include <array>
#include <cstdint>

#include "engine/maths/Geometry.hpp"

namespace Engine {

class Texture;

enum class Shader : uint8_t { Sprite, Distortion, Wave, Blur, Glow, Liquid };

// A shader with its parameters, for a picture or mesh. To animate it, set a new Effect in each frame.
struct Effect {
    Shader Kind = Shader::Sprite;
    const Texture* Map = nullptr;
    std::array<float, 16> Values{};

    // Hides everything inside this rectangle, in the node's own space.
    static Effect Hole(const Rect& rect);
    // Hides everything inside an ellipse that fills this rectangle. The ellipse has a soft edge.
    static Effect RoundHole(const Rect& rect);
    // Distorts the picture: each pixel is shifted by up to `strength`, a fraction of the picture's size. The directions
    // come from the red and green channel of the map, or from generated waves if the map is null. `rise` lifts the
    // middle between the left and right end, as in a plucked string.
    static Effect Distortion(const Texture* map, float time, Vec2 strength, float rise = 0);
    // Draws rings that move from the centre (uv.y = 1) to the edge (uv.y = 0). They move by one ring when `offset`
    // grows by 1.
    static Effect Wave(const Color& centre, const Color& edge, const Color& wave, float offset);
    // Blurs the picture. The radius is in the picture's own pixels.
    static Effect Blur(float radius);
    // Adds a glow around the picture's shape. `size` is its width in the picture's own pixels.
    static Effect Glow(const Color& color, float size);

    // Fills the shape with a liquid up to `fill`, 0 to 1 of its height, with a moving surface. The shape's uv must run
    // from 0,0 at the lower left to 1,1. `size` is the shape's size in wavelengths. A gas fills the whole shape and
    // becomes thinner with a smaller `fill`.
    static Effect Liquid(const Color& color, const Color& shine, float fill, float time, Vec2 size, bool isGas = false);

    bool operator==(const Effect&) const = default;
};

}  // namespace Engine
