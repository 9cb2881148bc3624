#pragma once
#include "engine/render/Graphic.hpp"

namespace Gushmere::Client {

// Draws the course of a planned pipe as a dashed line, which is red from the first obstacle on.
class DashedCourse : public Engine::Graphic {
public:
    void Show(Engine::Vec2 from, Engine::Vec2 to, bool isRefused);  // positions in the world
    // Returns whether the end of the course is red, because the pipe is refused or meets hard rock.
    bool EndsRed() const { return endsRed; }
    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override;

private:
    struct Dash {
        float From, To;
        Engine::Color Tint;
    };
    std::vector<Dash> dashes;
    float length = 0;
    bool endsRed = false;
};

}  // namespace Gushmere::Client
