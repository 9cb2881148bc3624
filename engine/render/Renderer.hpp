#pragma once
#include <memory>
#include <vector>

#include "engine/render/DrawList.hpp"
#include "engine/render/GraphicsDevice.hpp"
#include "engine/render/Painter.hpp"

namespace Engine {

class App;
class Camera;

struct Hit {
    Node* At;
    Graphic* Drawn;      // may be null
    Touchable* Touched;  // of this node; may be null
};

// Turns the open scenes into pictures: cameras by depth, then what is on the screen.
class Renderer {
public:
    Renderer(App& app, std::unique_ptr<GraphicsDevice> device) : app(app), device(std::move(device)) {}

    // False when the picture would be the same as the last one: then nothing reaches the card.
    bool Draw();
    // The window as it is now. Draws what changed since the last frame.
    Picture Capture();
    Picture Capture(const RenderTarget& target) { return device->Read(&target, target.Width, target.Height); }

    // Everything under a point that can be hit, topmost first: Touchables, and what blocks touches on canvases.
    std::vector<Hit> HitTest(PixelPoint point);

    GraphicsDevice& GetDevice() { return *device; }
    // The context was lost or changed: everything goes to the card anew.
    void Rebuild();
    // Vertices, commands and passes of the last frame.
    const FrameData& GetFrame() const { return shown; }

private:
    void Collect();
    std::vector<Camera*> SortedCameras();
    void BuildFrame();
    void DrawCamera(Camera& camera);
    void DrawScreen();
    void DrawItems(Scene* scene, bool onScreen, const Transform& toPixels, int layers);

    App& app;
    std::unique_ptr<GraphicsDevice> device;
    DrawList list;
    Painter painter;
    FrameData next, shown;
};

}  // namespace Engine
