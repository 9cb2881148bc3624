#pragma once
#include <vector>

#include "engine/input/Touchable.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// A column that the player drags and flings; it slows down by a fixed share each frame and stops at whole units. Rows
// of a template scroll better in an Engine::List.
class ScrollTest : public Engine::Touchable {
public:
    GUSHMERE_DERIVED_MEMBERS(Engine::Touchable, (Engine::Child<Engine::Node>, viewport),
                             (Engine::Child<Engine::Node>, content),  // hangs from the viewport's upper edge
                             (int, offsetsAveraged, 4),               // movements that make the speed of a fling
                             (float, deceleration, 0.135f),           // of the speed, in a frame
                             (float, scrollSensitivity, -60))         // units for a notch of the wheel

    Base::Event<ScrollTest, int> onValueChanged;
    float GetVerticalNormalizedPosition() const;  // 1 is the top, 0 the end or a content that needs no scrolling
    void SetVerticalNormalizedPosition(float value);

    void Created() override;
    void LateUpdate() override;

private:
    float GetRange() const;
    void OffsetContent(float distance);
    void Move(float distance);
    float ToUnits(const Engine::PointerEvent& event) const;

    std::vector<float> offsets;
    float velocity = 0;  // units a frame
    Engine::Vec2 lastSizes;
};

}  // namespace Gushmere::Client
