#pragma once
#include <array>
#include <cstdint>

#include "engine/maths/Geometry.hpp"

namespace Engine {

class Texture;

enum class Shader : uint8_t { Sprite, Distortion, Wave, Blur, Glow, Liquid };

// How a picture or mesh is coloured beyond its own colours. Plain data: set it anew each frame to move it.
struct Effect {
    Shader Kind = Shader::Sprite;
    const Texture* Map = nullptr;
    std::array<float, 16> Values{};

    // Leaves out what lies inside this rectangle of the node's own space.
    static Effect Hole(const Rect& rect);
    // The same for the ellipse in it, with a soft edge.
    static Effect RoundHole(const Rect& rect);
    // The picture swims: each point is taken from up to `strength` of the picture's size away. The map's red and green
    // say where to; without one it waves. `rise` lifts the middle between the left and right end, like a plucked
    // string.
    static Effect Distortion(const Texture* map, float time, Vec2 strength, float rise = 0);
    // Rings that run from uv.y = 1 (the centre) to uv.y = 0 (the edge) as the offset grows, by one ring for each 1.
    static Effect Wave(const Color& centre, const Color& edge, const Color& wave, float offset);
    // Over so many pixels of the picture.
    static Effect Blur(float radius);
    // A border of light around the picture's shape, so many of its pixels wide.
    static Effect Glow(const Color& color, float size);

    // What stands in a vessel up to `fill`, 0 to 1 of the shape's height, with a surface that moves. The shape's uv
    // runs from 0,0 (lower left) to 1,1; `size` is its size in any unit in which waves are about 1 long. A gas fills
    // all of it, the thinner the less there is.
    static Effect Liquid(const Color& color, const Color& shine, float fill, float time, Vec2 size, bool isGas = false);

    bool operator==(const Effect&) const = default;
};

}  // namespace Engine
