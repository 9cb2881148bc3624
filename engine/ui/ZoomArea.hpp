#pragma once
#include "engine/input/Touchable.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

// A map: the player drags its content, and zooms it by pinching or with the wheel. Code may place and scale the content
// as it likes, e.g. to travel somewhere; the limits hold for the player only.
class ZoomArea : public Touchable {
public:
    GUSHMERE_DERIVED_MEMBERS(Touchable, (Child<Node>, content), (float, MinZoom, 1), (float, MaxZoom, 4),
                             (float, WheelStep, 1.15f))

    float GetZoom() const { return content->GetScale().X; }
    // Zooms so that what lies at this point of the window stays there.
    void Zoom(float factor, PixelPoint around);
    void Drag(PixelPoint change);
    // Puts this point of the content into the middle.
    void LookAt(Vec2 point, float zoom);
    Base::Event<ZoomArea, float> Moved;  // by any of these; the zoom

    void Created() override;

private:
    void KeepInside();
};

}  // namespace Engine
