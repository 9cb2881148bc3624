#pragma once
#include "engine/render/GraphicsDevice.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

// Shows a part of its scene's world, centred on its node. Cameras are drawn in order of Depth. Canvases on the screen
// are drawn over all of them.
class Camera : public Component {
public:
    GUSHMERE_MEMBERS((float, HalfHeight, 16.875f),        // world units from the centre to the upper edge
                     (Rect, Viewport, {{0, 0}, {1, 1}}),  // the part of the window or target to fill, from 0 to 1
                     (bool, Clears, true), (Color, ClearColor, {0, 0, 0, 1}), (int, Depth),
                     (int, SeenLayers, 0x1ff),  // bit mask of render layers; 9 and up are for special cameras
                     (bool, OnDemand))          // only for a camera with a target: draws only after a call of Render

    // Moves only the picture, for example to shake it. Clicks and everything else that asks for positions ignore it.
    Vec2 PictureOffset;

    // If set, the camera draws into this target instead of the window. The target must exist as long as it is set. To
    // draw a whole scene with its canvases, use Scene::Target.
    RenderTarget* Target = nullptr;
    RenderTarget* GetTarget() const;  // the camera's own target, or that of its scene

    // Makes an OnDemand camera draw once, in this frame.
    void Render() { wanted = true; }

    // Returns the visible part of the world.
    Rect GetView() const;
    PixelPoint ToPixels(Vec2 world) const;
    Vec2 ToWorld(PixelPoint pixels) const;
    // Returns the transform from world units to pixels of the window or target.
    Transform GetProjection() const;
    PixelRect GetPixelRect() const;

private:
    friend class Renderer;
    bool wanted = false;
};

}  // namespace Engine
