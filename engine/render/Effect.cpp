#include "engine/render/Effect.hpp"

#include <algorithm>

namespace Engine {
namespace {

void Put(Effect& effect, size_t row, const Color& color) {
    effect.Values[row * 4] = color.R * color.A;
    effect.Values[row * 4 + 1] = color.G * color.A;
    effect.Values[row * 4 + 2] = color.B * color.A;
    effect.Values[row * 4 + 3] = color.A;
}

}  // namespace

Effect Effect::Hole(const Rect& rect) {
    return {Shader::Sprite, nullptr, {rect.Min.X, rect.Min.Y, rect.Max.X, rect.Max.Y}};
}

Effect Effect::RoundHole(const Rect& rect) {
    Effect effect = Hole(rect);
    effect.Values[4] = 1;
    return effect;
}

Effect Effect::Distortion(const Texture* map, float time, Vec2 strength, float rise) {
    return {Shader::Distortion, map, {strength.X, strength.Y, time, rise, map ? 1.f : 0.f}};
}

Effect Effect::Wave(const Color& centre, const Color& edge, const Color& wave, float offset) {
    Effect effect{Shader::Wave, nullptr, {}};
    Put(effect, 0, centre);
    Put(effect, 1, edge);
    Put(effect, 2, wave);
    effect.Values[12] = offset - std::floor(offset);  // keeps the number small, since shaders have low precision
    return effect;
}

Effect Effect::Blur(float radius) { return {Shader::Blur, nullptr, {std::max(0.f, radius)}}; }

Effect Effect::Glow(const Color& color, float size) {
    Effect effect{Shader::Glow, nullptr, {}};
    Put(effect, 0, color);
    effect.Values[4] = std::max(0.f, size);
    return effect;
}

Effect Effect::Liquid(const Color& color, const Color& shine, float fill, float time, Vec2 size, bool isGas) {
    Effect effect{Shader::Liquid, nullptr, {}};
    Put(effect, 0, color);
    Put(effect, 1, shine);
    effect.Values[8] = fill;
    effect.Values[9] = time;
    effect.Values[10] = isGas ? 1.f : 0.f;
    effect.Values[12] = size.X;
    effect.Values[13] = size.Y;
    return effect;
}

}  // namespace Engine
