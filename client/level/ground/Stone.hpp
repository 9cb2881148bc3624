#pragma once
#include "engine/maths/Geometry.hpp"

namespace Gushmere::Client {

// Shades a stone surface as if light came from the upper left: brighter and warmer if it faces the light, otherwise
// darker.
inline Engine::Color Lit(const Engine::Color& own, Engine::Vec2 facing, float warmth, float shade) {
    const float light = Engine::Dot(facing.Normalized(), Engine::Vec2{-0.6f, 0.8f});
    return light > 0 ? Engine::Lerp(own, Engine::Color::FromHex("#ffe9b0"), light * warmth)
                     : Engine::Lerp(own, Engine::Color::FromHex("#3a1730"), -light * shade);
}

}  // namespace Gushmere::Client
