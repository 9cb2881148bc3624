#pragma once
#include "engine/render/Graphic.hpp"

namespace Gushmere::Client {

// Where a pipe will go: a row of dashes, red from the first that can't be drilled.
class DashedCourse : public Engine::Graphic {
public:
    void Show(Engine::Vec2 from, Engine::Vec2 to, bool isRefused);  // in the world
    bool MeetsHardRock() const { return meetsHardRock; }            // or is refused
    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override;

private:
    struct Dash {
        float From, To;
        Engine::Color Tint;
    };
    std::vector<Dash> dashes;
    float length = 0;
    bool meetsHardRock = false;
};

}  // namespace Gushmere::Client
