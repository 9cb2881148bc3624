#include "client/level/pipes/PipeGraphic.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/app/App.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(PipeGraphic);

constexpr float InnerWidth = 0.62f;  // the width of a pipe's inside, as a part of its whole width
constexpr float OilPart = 0.75f;     // the length of one dash and its gap in a pipe with oil
constexpr int MostBubbles = 4;       // per group; stronger flows have more bubbles
constexpr float BubblePart = 2.6f;   // the length of a group of bubbles, including its gap
constexpr float OilSpeed = 0.75f, BubbleSpeed = 2.6f;

static float Wrapped(float value, float length) { return value - std::floor(value / length) * length; }

void PipeGraphic::Created() {
    Resources& resources = GetApp().Resources;
    shadow = resources.GetSprite("pipe/shadow");
    outer = resources.GetSprite("pipe/outer");
    inner = resources.GetSprite("pipe/inner");
    oil = resources.GetSprite("pipe/oil");
    gas = resources.GetSprite("pipe/gas");
    water = resources.GetSprite("pipe/water");
    drill = resources.GetSprite("pipe/drill");
}

void PipeGraphic::Update() {
    const float time = Engine::GetMotionTime(*this, false);
    // Advances the animation of one flow, whose speed doesn't depend on its strength.
    const auto step = [&](float& phase, float flow, float speed, float part) {
        const float pace = flow == 0 ? 0 : std::copysign(1.f, flow);
        phase = Wrapped(phase + pace * speed * time, part);
    };
    step(oilPhase, Oil, OilSpeed, OilPart);
    step(gasPhase, Gas, BubbleSpeed, BubblePart);
    step(waterPhase, Water, BubbleSpeed, BubblePart);
    drillPhase = Wrapped(drillPhase + time * 34, 2 * std::numbers::pi_v<float>);
}

void PipeGraphic::Draw(Painter& painter) {
    const Bubbles wet{water, Water, waterPhase};
    if (IsDone) {
        DrawTube(painter, 0, Length, Now);
        DrawOil(painter);
        DrawBubbles(painter, {gas, Gas, gasPhase}, 0, Length, Now.Width);
        if (Upgraded <= 0) return DrawBubbles(painter, wet, 0, Length, Now.Width);
        DrawTube(painter, 0, Upgraded * Length, Next);
        DrawBubbles(painter, wet, 0, Upgraded * Length, Next.Width);
        DrawDrill(painter, Upgraded * Length, 1);
        return;
    }
    const auto drawDrilled = [&](float from, float to) {
        if (to <= from) return;
        DrawTube(painter, from, to, Now);
        DrawBubbles(painter, wet, from, to, Now.Width);
    };
    drawDrilled(0, Begun);
    drawDrilled(Length - Ended, Length);
    if (Begun > 0) DrawDrill(painter, Begun, 1);
    if (Ended > 0) DrawDrill(painter, Length - Ended, -1);
}

void PipeGraphic::DrawTube(Painter& painter, float from, float to, const Look& look) const {
    const auto layer = [&](const Sprite* sprite, float width, const Color& tint) {
        painter.DrawSprite(sprite, {{from, -width / 2}, {to, width / 2}}, tint);
    };
    layer(shadow, look.Width * 1.5f, Colors::White);
    layer(outer, look.Width, look.Outside);
    layer(inner, look.Width * InnerWidth, look.Inside);
}

void PipeGraphic::DrawOil(Painter& painter) const {
    const float dash = std::abs(Oil) * OilPart, half = Now.Width * InnerWidth / 2;
    if (dash <= 0) return;
    for (float at = oilPhase - OilPart; at < Length; at += OilPart) {
        const float from = std::max(at, 0.f), to = std::min(at + dash, Length);
        if (to <= from) continue;
        const Rect part{{(from - at) / dash, 0}, {(to - at) / dash, 1}};
        painter.DrawSpritePart(oil, part, {{from, -half}, {to, half}}, OilTint);
    }
}

void PipeGraphic::DrawBubbles(Painter& painter, const Bubbles& bubbles, float from, float to, float width) const {
    const float strength = std::abs(bubbles.Flow) * MostBubbles, size = width * 0.5f;
    if (strength <= 0) return;
    int number = 0;
    for (float at = bubbles.Phase - BubblePart; at < to; at += BubblePart / MostBubbles) {
        const float seen = std::clamp(strength - static_cast<float>(number++ % MostBubbles), 0.f, 1.f);
        if (seen <= 0 || at < from) continue;
        painter.DrawSprite(bubbles.Picture, Rect::Around({at, 0}, {size, size}), Colors::White.WithAlpha(seen));
    }
}

void PipeGraphic::DrawDrill(Painter& painter, float at, float way) const {
    const Vec2 size = drill->Size * (Now.Width * 1.5f / drill->Size.Y);
    const float shake = 0.05f * std::sin(drillPhase);
    const float back = drill->Pivot.X * size.X;
    painter.DrawSprite(
        drill, {{at - way * back, -size.Y / 2 * (1 + shake)}, {at + way * (size.X - back), size.Y / 2 * (1 + shake)}},
        Colors::White);
}

}  // namespace Gushmere::Client
