#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "base/Event.hpp"
#include "engine/render/DrawList.hpp"
#include "engine/render/GraphicsDevice.hpp"
#include "engine/render/Painter.hpp"

namespace Engine {

class App;
class Camera;

struct Hit {
    Node* At;
    Graphic* Drawn;      // null if the node has no Graphic
    Touchable* Touched;  // null if the node has no Touchable
};

// Draws the open scenes. Render targets come first, then the window: its cameras in order of depth, and then the
// canvases on the screen. A frame that is equal to the last one isn't drawn.
class Renderer {
public:
    Renderer(App& app, std::unique_ptr<GraphicsDevice> device) : app(app), device(std::move(device)) {}

    // Draws into a target immediately, for pictures that are drawn once and then shown often. The target is cleared
    // first. `view` is the part of the painter's space that fills the target.
    //
    //   renderer.Bake(target, mesh.GetBounds(), [&](Painter& painter) { painter.DrawMesh(mesh); });
    void Bake(RenderTarget& target, const Rect& view, const std::function<void(Painter&)>& draw,
              const Color& background = Colors::Clear);
    // Raised when baked pictures were lost with the graphics context. Handlers must bake them again.
    Base::Event<Renderer, int> PicturesLost;

    // If set, the game doesn't freeze while new pictures are loaded: the last frame stays visible, and scenes are
    // paused. Otherwise Draw waits until the pictures are loaded.
    bool LoadsInBackground = false;
    bool IsWaiting() const { return isWaiting; }
    // Begins to load a sprite, or all sprites of a folder, because they will be shown soon.
    void PreloadPictures(std::string_view folder);

    // If set, frames aren't drawn until Capture is called. For tools that only need certain pictures.
    bool WaitsForCapture = false;
    // Returns the current picture of the window or a target.
    Picture Capture();
    Picture Capture(const RenderTarget& target) { return device->Read(&target, target.Width, target.Height); }

    // Sets the number of samples per pixel for multisample anti-aliasing: 1 (off), 2, 4 or 8.
    void SetSamples(int samples);

    // Returns everything under a point that can be touched or blocks touches, topmost first. The result is valid until
    // the next hit test.
    const std::vector<Hit>& HitTest(PixelPoint point);
    // Calls a function for each widget on the screen, topmost first, with its area in pixels.
    void ForEachWidget(const std::function<void(const Hit&, const Rect& pixels)>& call);

    // The following methods are called by the app.
    bool Draw();     // returns false if the window hasn't changed
    void Rebuild();  // uploads all textures and meshes into a new graphics context
    GraphicsDevice& GetDevice() { return *device; }
    const FrameData& GetFrame() const { return shown; }  // the last frame drawn in the window

private:
    void Collect();
    void DrawTargets();
    bool IsReady(const FrameData& frame);
    void BuildWindow();
    void Begin(FrameData& frame, const RenderTarget* target);
    void AddCamera(Camera& camera);
    void AddScreen(const RenderTarget* target);
    void AddItems(const Scene* scene, const RenderTarget* target, const Transform& toPixels, int layers);
    void Test(const DrawItem& item, Vec2 root);

    App& app;
    std::unique_ptr<GraphicsDevice> device;
    bool isWaiting = false;
    DrawList list;
    Painter painter;
    FrameData next, shown, baked;
    std::vector<Camera*> cameras;
    std::vector<RenderTarget*> targets;
    std::vector<Hit> hits;
};

}  // namespace Engine
