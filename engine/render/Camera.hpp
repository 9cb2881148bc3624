#pragma once
#include "engine/render/GraphicsDevice.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

// Shows a part of its scene's world: its node's place is the centre. Several cameras draw one after the other, by
// Depth. What is on the screen (canvases) is drawn over all of them.
class Camera : public Component {
public:
    GUSHMERE_MEMBERS((float, HalfHeight, 16.875f),        // world units from the centre to the upper edge
                     (Rect, Viewport, {{0, 0}, {1, 1}}),  // the part of the window or target, 0 to 1
                     (bool, Clears, true), (Color, ClearColor, {0, 0, 0, 1}), (int, Depth),
                     (int, SeenLayers, 0x1ff),  // a bit for each render layer; 9 and up are for special cameras
                     (bool, OnDemand))          // with a target: draws only after Render()

    // Draws there instead of on the window. Keep it alive at least as long as it is set. To draw a whole scene with its
    // canvases elsewhere, set Scene::Target.
    RenderTarget* Target = nullptr;
    RenderTarget* GetTarget() const;  // this one's or the scene's

    // An OnDemand camera draws once more, in this frame's picture.
    void Render() { wanted = true; }

    // The rectangle of the world that it shows.
    Rect GetView() const;
    PixelPoint ToPixels(Vec2 world) const;
    Vec2 ToWorld(PixelPoint pixels) const;
    // From world units to pixels of its window or target.
    Transform GetProjection() const;
    PixelRect GetPixelRect() const;

private:
    friend class Renderer;
    bool wanted = false;
};

}  // namespace Engine
