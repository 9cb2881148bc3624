#pragma once
#include "engine/render/Graphic.hpp"

namespace Gushmere::Client {

// Draws a pipe and its content along the x axis of its node. Lengths are in world units.
class PipeGraphic : public Engine::Graphic {
public:
    struct Look {
        Engine::Color Inside, Outside;
        float Width = 0.9f;
    };
    float Length = 0;
    float Begun = 0, Ended = 0;  // the lengths drilled from the pipe's start and from its end
    bool IsDone = false;
    float Upgraded = 0;  // the fraction of the pipe that already looks like the next tier
    Look Now, Next;
    Engine::Color OilTint;
    float Oil = 0, Gas = 0, Water = 0;  // flows from -1 to 1; positive from start to end

    static constexpr float WidthOfTier(int tier) { return 0.85f + 0.17f * static_cast<float>(tier); }

    void Created() override;
    void Update() override;
    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override { return {{0, -Now.Width}, {Length, Now.Width}}; }

private:
    void DrawTube(Engine::Painter& painter, float from, float to, const Look& look) const;
    void DrawOil(Engine::Painter& painter) const;
    struct Bubbles {
        const Engine::Sprite* Picture;
        float Flow, Phase;
    };
    void DrawBubbles(Engine::Painter& painter, const Bubbles& bubbles, float from, float to, float width) const;
    void DrawDrill(Engine::Painter& painter, float at, float way) const;

    const Engine::Sprite *shadow = nullptr, *outer = nullptr, *inner = nullptr, *oil = nullptr, *gas = nullptr,
                         *water = nullptr, *drill = nullptr;
    float oilPhase = 0, gasPhase = 0, waterPhase = 0, drillPhase = 0;
};

}  // namespace Gushmere::Client
