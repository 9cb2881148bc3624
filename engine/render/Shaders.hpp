#pragma once
#include <array>

// The sources of the shaders, in the order of the enumeration Shader. All use premultiplied alpha. `values` comes from
// the Effect. `area` is the part of the texture that contains the picture; there are other pictures around it.
namespace Engine {

inline constexpr const char* VertexShader = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
uniform vec4 turn;
uniform vec2 origin;
uniform vec4 toClip;
uniform vec4 tint;
out vec2 pagePlace;
out vec2 pixel;
out vec4 shade;
void main() {
    pagePlace = uv;
    shade = color * tint;
    pixel = turn.xy * position.x + turn.zw * position.y + origin;
    gl_Position = vec4(pixel * toClip.xy + toClip.zw, 0.0, 1.0);
}
)";

inline constexpr const char* PixelShaderStart = R"(
precision highp float;
uniform sampler2D page;
uniform sampler2D map;
uniform vec4 values[4];
uniform vec4 area;
uniform vec2 texelSize;
in vec2 pagePlace;
in vec2 pixel;
in vec4 shade;
out vec4 result;
vec4 own(vec2 at) {
    vec2 inside = step(area.xy, at) * step(at, area.zw);
    return texture(page, at) * inside.x * inside.y;
}
)";

inline constexpr const char* SpriteShader = R"(
void main() {
    vec4 hole = values[0];
    float kept = 1.0;
    if (pixel.x > hole.x && pixel.x < hole.z && pixel.y > hole.y && pixel.y < hole.w) {
        if (values[1].x < 0.5) discard;
        kept = smoothstep(0.85, 1.0, length((pixel - (hole.xy + hole.zw) * 0.5) / ((hole.zw - hole.xy) * 0.5)));
    }
    result = texture(page, pagePlace) * shade * kept;
}
)";

inline constexpr const char* DistortionShader = R"(
void main() {
    vec2 size = area.zw - area.xy;
    vec2 at = (pagePlace - area.xy) / size;
    float time = values[0].z;
    vec2 push = values[1].x > 0.5
        ? texture(map, at + vec2(0.03, 0.05) * time).rg + texture(map, at * 1.3 - vec2(0.04, 0.02) * time).rg - 1.0
        : vec2(sin(at.y * 19.0 + time * 2.1), sin(at.x * 17.0 + time * 1.7));
    at += push * values[0].xy;
    at.y += values[0].w * sin(3.14159265 * clamp(at.x, 0.0, 1.0)) * sin(time * 40.0);
    result = own(area.xy + at * size) * shade;
}
)";

inline constexpr const char* WaveShader = R"(
void main() {
    float inwards = pagePlace.y;
    float ring = fract(inwards * 3.0 + values[3].x);
    float crest = smoothstep(0.0, 0.35, ring) * (1.0 - smoothstep(0.35, 0.5, ring));
    result = mix(mix(values[1], values[0], inwards), values[2], crest) * shade;
}
)";

inline constexpr const char* BlurShader = R"(
void main() {
    vec2 reach = texelSize * values[0].x / 3.0;
    vec4 sum = vec4(0.0);
    float all = 0.0;
    for (int y = -3; y <= 3; ++y) {
        for (int x = -3; x <= 3; ++x) {
            float weight = exp(-float(x * x + y * y) / 4.5);
            sum += own(pagePlace + vec2(x, y) * reach) * weight;
            all += weight;
        }
    }
    result = sum / all * shade;
}
)";

inline constexpr const char* GlowShader = R"(
void main() {
    vec4 picture = own(pagePlace);
    float near = 0.0;
    for (int ring = 1; ring <= 3; ++ring) {
        for (int i = 0; i < 16; ++i) {
            float angle = 0.39269908 * float(i);
            vec2 way = vec2(cos(angle), sin(angle)) * texelSize * values[1].x * float(ring) / 3.0;
            near = max(near, own(pagePlace + way).a * (1.0 - 0.25 * float(ring - 1)));
        }
    }
    result = (picture + values[0] * near * (1.0 - picture.a)) * shade;
}
)";

inline constexpr const char* LiquidShader = R"(
void main() {
    float fill = values[2].x, time = values[2].y;
    vec2 size = values[3].xy;
    vec2 at = pagePlace * size;
    vec2 bent = at + 0.35 * vec2(sin(at.y * 1.3 + time * 0.7), sin(at.x * 1.1 - time * 0.5));
    float swirl = sin(bent.x * 0.9 + 2.0 * sin(bent.y * 0.8 + time * 0.25) + time * 0.2);
    if (values[2].z > 0.5) {
        float puffs = 0.5 + 0.5 * sin(bent.x * 1.7 + time * 0.4) * sin(bent.y * 2.1 - time * 0.6 + swirl);
        result = mix(values[0], values[1], puffs * puffs) * (0.35 + 0.65 * fill) * (0.7 + 0.3 * puffs) * shade;
        return;
    }
    float wave = 0.09 * sin(at.x * 1.4 + time * 1.6) + 0.05 * sin(at.x * 3.1 - time * 2.3);
    float depth = fill * size.y + wave * smoothstep(1.0, 0.9, fill) - at.y;
    float soft = max(fwidth(depth), 0.001);
    float inside = smoothstep(-soft, soft, depth);
    float open = step(fill, 0.995);
    float skin = (exp(-max(depth, 0.0) * 3.0) * 0.45 + exp(-max(depth, 0.0) * 22.0)) * open;
    float streak = smoothstep(0.80, 0.98, swirl) * (0.55 + 0.45 * sin(bent.y * 2.0 + time));
    vec2 sheenPlace = (pagePlace - vec2(0.36 + 0.05 * sin(time * 0.6), fill * 0.74)) / vec2(0.26, 0.11);
    float sheen = smoothstep(1.0, 0.2, dot(sheenPlace, sheenPlace) + 0.35 * swirl);
    vec4 film = vec4(0.5 + 0.5 * sin(swirl * 3.0 + vec3(0.0, 2.1, 4.2) + time * 0.3), 0.0) * values[1] * 0.16;
    vec4 body = mix(values[0], values[0] * vec4(0.62, 0.62, 0.66, 1.0), clamp(depth / max(size.y, 0.001), 0.0, 1.0));
    body += film * smoothstep(0.2, 1.0, swirl);
    result = mix(body, values[1], clamp(skin + 0.30 * streak + 0.55 * sheen, 0.0, 1.0)) * inside * shade;
}
)";

inline constexpr std::array PixelShaders{SpriteShader, DistortionShader, WaveShader,
                                         BlurShader,   GlowShader,       LiquidShader};

}  // namespace Engine
