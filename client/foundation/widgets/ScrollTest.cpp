#include "client/foundation/widgets/ScrollTest.hpp"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ScrollTest);

void ScrollTest::Created() {
    content->SetAnchors({content->GetAnchorMin().X, 1}, {content->GetAnchorMax().X, 1});
    content->SetPivot({content->GetPivot().X, 1});
    Listen(Pressed, [this] {
        velocity = 0;
        offsets.clear();
    });
    Listen(Dragged, [this](Engine::Touchable&, const Engine::PointerEvent& event) { Move(ToUnits(event)); });
    Listen(Wheeled,
           [this](Engine::Touchable&, const Engine::PointerEvent& event) { Move(event.Wheel.Y * scrollSensitivity); });
    Listen(DragEnded, [this](Engine::Touchable&, const Engine::PointerEvent& event) {
        Move(ToUnits(event));
        velocity = std::accumulate(offsets.begin(), offsets.end(), 0.f) / static_cast<float>(offsetsAveraged);
        offsets.clear();
    });
}

float ScrollTest::ToUnits(const Engine::PointerEvent& event) const {
    return (GetNode().FromPixels(event.Position) - GetNode().FromPixels(event.Position - event.Change)).Y;
}

float ScrollTest::GetRange() const { return std::max(0.f, content->GetRect().Height() - viewport->GetRect().Height()); }

float ScrollTest::GetVerticalNormalizedPosition() const {
    const float range = GetRange();
    return range > 0 ? 1 - content->GetPosition().Y / range : 0;
}

void ScrollTest::SetVerticalNormalizedPosition(float value) {
    const float before = GetVerticalNormalizedPosition();
    content->SetPosition({content->GetPosition().X, (1 - std::clamp(value, 0.f, 1.f)) * GetRange()});
    if (GetVerticalNormalizedPosition() != before) onValueChanged.Raise(*this, 0);
}

void ScrollTest::Move(float distance) {
    offsets.push_back(distance);
    if (offsets.size() > static_cast<size_t>(std::max(1, offsetsAveraged))) offsets.erase(offsets.begin());
    OffsetContent(distance);
}

void ScrollTest::OffsetContent(float distance) {
    const Engine::Vec2 now = content->GetPosition();
    content->SetPosition({now.X, std::clamp(now.Y + distance, 0.f, GetRange())});
    onValueChanged.Raise(*this, 0);
}

void ScrollTest::LateUpdate() {
    const Engine::Vec2 sizes{viewport->GetRect().Height(), content->GetRect().Height()};
    if (sizes == lastSizes && velocity == 0) return;
    lastSizes = sizes;
    velocity = std::copysign(std::floor(std::abs(velocity) * (1 - deceleration)), velocity);
    OffsetContent(velocity);
}

}  // namespace Gushmere::Client
