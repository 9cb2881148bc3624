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
    Graphic* Drawn;      // may be null
    Touchable* Touched;  // of this node; may be null
};

// Turns the open scenes into pictures: what draws into targets first, then the window, with its cameras by depth and
// then what is on the screen. A picture equal to the last one isn't drawn.
class Renderer {
public:
    Renderer(App& app, std::unique_ptr<GraphicsDevice> device) : app(app), device(std::move(device)) {}

    // Draws into a target at once, for what is drawn once and then shown often: `view` is the part of the painter's
    // space that fills the target. What was in it before is cleared.
    //
    //   renderer.Bake(target, mesh.GetBounds(), [&](Painter& painter) { painter.DrawMesh(mesh); });
    void Bake(RenderTarget& target, const Rect& view, const std::function<void(Painter&)>& draw,
              const Color& background = Colors::Clear);
    // The graphics context was lost or changed, and with it what was baked. Bake it again.
    Base::Event<Renderer, int> PicturesLost;

    // While pictures are read that are shown for the first time, the last frame stays, and scenes stand still. Else the
    // whole game stops for them.
    bool KeepsPace = false;
    bool IsWaiting() const { return isWaiting; }
    // Will be shown soon: all sprites of a folder, or the one of this path.
    void ReadAhead(std::string_view folder);

    // For who only waits for a picture: frames are played but not drawn until Capture.
    bool WaitsForCapture = false;
    // The window as it is now. Draws what changed since the last frame.
    Picture Capture();
    Picture Capture(const RenderTarget& target) { return device->Read(&target, target.Width, target.Height); }

    // Smooth edges: 1 (none), 2, 4 or 8 samples a pixel.
    void SetSamples(int samples);

    // Everything under a point that can be hit, topmost first: Touchables, and what blocks touches on canvases. Valid
    // until the next hit test.
    const std::vector<Hit>& HitTest(PixelPoint point);
    // The same for all of the interface, wherever it lies, with the pixels around it.
    void ForEachWidget(const std::function<void(const Hit&, const Rect& pixels)>& call);

    // The app's side.
    bool Draw();     // false when nothing in the window changed
    void Rebuild();  // everything on the graphics card, in a new context
    GraphicsDevice& GetDevice() { return *device; }
    const FrameData& GetFrame() const { return shown; }  // the window's last picture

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
