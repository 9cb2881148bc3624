#pragma once
#include <array>

// The five shaders, in the order of the enumeration Shader. All work on premultiplied colours. `values` are the sixteen
// numbers given to Painter::SetShader.
namespace Engine {

inline constexpr const char* VertexShader = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
uniform vec4 toClip;
uniform vec2 shift;
uniform vec4 tint;
out vec2 pagePlace;
out vec2 place;
out vec4 shade;
void main() {
    pagePlace = uv;
    place = position;
    shade = color * tint;
    gl_Position = vec4(toClip.xy * position.x + toClip.zw * position.y + shift, 0.0, 1.0);
}
)";

inline constexpr const char* PixelShaderStart = R"(
precision highp float;
uniform sampler2D page;
uniform vec4 values[4];
uniform vec2 texelSize;
in vec2 pagePlace;
in vec2 place;
in vec4 shade;
out vec4 result;
)";

inline constexpr const char* SpriteShader = R"(
void main() {
    result = texture(page, pagePlace) * shade;
}
)";

inline constexpr std::array PixelShaders{SpriteShader, SpriteShader, SpriteShader, SpriteShader, SpriteShader};

}  // namespace Engine
