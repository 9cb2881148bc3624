#include "engine/render/Renderer.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/app/Guard.hpp"
#include "engine/app/Window.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/Poses.hpp"
#include "engine/scene/Scene.hpp"

namespace Engine {
namespace {

PixelRect ToPixelRect(const Rect& area) {
    const int left = static_cast<int>(std::lround(area.Min.X)), bottom = static_cast<int>(std::lround(area.Min.Y));
    return {left, bottom, std::max(0, static_cast<int>(std::lround(area.Max.X)) - left),
            std::max(0, static_cast<int>(std::lround(area.Max.Y)) - bottom)};
}

Rect ToRect(const PixelRect& area) {
    return Rect::At({static_cast<float>(area.X), static_cast<float>(area.Y)},
                    {static_cast<float>(area.Width), static_cast<float>(area.Height)});
}

}  // namespace

void Renderer::Collect() {
    list.Clear();
    cameras.clear();
    app.ForEachScene([&](Scene& scene) {
        if (!scene.IsActive()) return;
        list.Add(scene);
        for (Camera* camera : scene.GetCameras()) {
            if (camera->IsActive()) cameras.push_back(camera);
        }
    });
    list.Sort();
    // Sorts the cameras by depth. The order of cameras with equal depth must not change, and std::stable_sort would
    // allocate memory in each frame.
    for (size_t i = 1; i < cameras.size(); ++i) {
        for (size_t k = i; k > 0 && cameras[k]->Depth < cameras[k - 1]->Depth; --k)
            std::swap(cameras[k], cameras[k - 1]);
    }
}

void Renderer::Begin(FrameData& frame, const RenderTarget* target) {
    frame.Clear();
    frame.Target = target;
    frame.Width = target ? target->Width : app.Screen.Width;
    frame.Height = target ? target->Height : app.Screen.Height;
    frame.WindowWidth = target ? 0 : app.Screen.WindowWidth;
    frame.WindowHeight = target ? 0 : app.Screen.WindowHeight;
    painter.Begin(frame);
}

void Renderer::AddItems(const Scene* scene, const RenderTarget* target, const Transform& toPixels, int layers) {
    const bool onScreen = scene == nullptr;
    for (const DrawItem& item : list.Items) {
        if (item.OnScreen != onScreen || !item.Drawn || item.Opacity <= 0) continue;
        if (onScreen ? item.From->Target != target : item.From != scene) continue;
        if (!(layers >> item.RenderLayer & 1)) continue;
        const Poses* poses = item.From->Members.Get<Poses>();
        const Poses::Change pose = poses && !poses->IsEmpty() ? poses->Find(*item.At) : Poses::Change{};
        const Transform posed = toPixels * pose.Place;
        const PixelRect clip = item.Clipped ? ToPixelRect(posed.Around(item.Clip)) : PixelRect{};
        if (item.Clipped && (clip.Width == 0 || clip.Height == 0)) continue;
        painter.BeginGraphic(posed * item.At->GetTransform(), item.Opacity * pose.Opacity, item.Clipped, clip);
        painter.SetEffect(item.Drawn->Effect);
        CallGuarded("Draw", [&] { item.Drawn->Draw(painter); });
    }
}

void Renderer::AddCamera(Camera& camera) {
    DrawPass pass;
    pass.Viewport = camera.GetPixelRect();
    pass.Clears = camera.Clears;
    pass.ClearColor = camera.ClearColor;
    painter.BeginPass(pass);
    const Transform toPixels = camera.GetProjection();
    const Transform shifted{toPixels.X, toPixels.Y, toPixels * -camera.PictureOffset};
    AddItems(&camera.GetScene(), nullptr, shifted, camera.SeenLayers);
    painter.EndPass();
}

void Renderer::AddScreen(const RenderTarget* target) {
    DrawPass pass;
    pass.Viewport = {0, 0, target ? target->Width : app.Screen.Width, target ? target->Height : app.Screen.Height};
    painter.BeginPass(pass);
    AddItems(nullptr, target, {}, -1);
    painter.EndPass();
}

void Renderer::DrawTargets() {
    targets.clear();
    for (const Camera* camera : cameras) {
        RenderTarget* target = camera->GetTarget();
        if (target && std::find(targets.begin(), targets.end(), target) == targets.end()) targets.push_back(target);
    }
    for (RenderTarget* target : targets) {
        Begin(next, target);
        bool wanted = false, hasScene = false;
        for (Camera* camera : cameras) {
            if (camera->GetTarget() != target) continue;
            const bool asked = std::exchange(camera->wanted, false);
            if (camera->OnDemand && !asked) continue;
            wanted |= asked;
            hasScene |= camera->GetScene().Target == target;
            AddCamera(*camera);
        }
        if (next.Passes.empty()) continue;  // there is nothing new to draw, so the target keeps its picture
        if (hasScene) AddScreen(target);
        if (!target->shown) target->shown = std::make_unique<FrameData>();
        if (!wanted && next == *target->shown) continue;
        if (!IsReady(next)) {
            for (Camera* camera : cameras) camera->wanted |= wanted && camera->GetTarget() == target;
            continue;
        }
        std::swap(next, *target->shown);
        device->Draw(*target->shown);
        target->drawn = NextRevision();
    }
}

void Renderer::BuildWindow() {
    Begin(next, nullptr);
    DrawPass clear;  // fills the area outside all cameras with black
    clear.Viewport = {0, 0, next.Width, next.Height};
    clear.Clears = true;
    clear.ClearColor = Colors::Black;
    painter.BeginPass(clear);
    painter.EndPass();
    for (Camera* camera : cameras) {
        if (!camera->GetTarget()) AddCamera(*camera);
    }
    AddScreen(nullptr);
}

bool Renderer::IsReady(const FrameData& frame) {
    if (LoadsInBackground && !device->Prepare(frame)) isWaiting = true;
    return !isWaiting;
}

void Renderer::PreloadPictures(std::string_view path) {
    for (const Texture* page : app.Resources.GetPages(path)) device->PreloadPictures(*page);
}

bool Renderer::Draw() {
    isWaiting = false;
    Collect();
    DrawTargets();
    if (LoadsInBackground && app.Window && !app.Window->IsSeen()) return false;
    if (app.Window && app.Window->HasLostPicture()) shown.Clear();
    BuildWindow();
    if (LoadsInBackground && !isWaiting) device->UploadAhead();
    if (next == shown || !IsReady(next)) return false;
    std::swap(next, shown);
    device->Draw(shown);
    return true;
}

void Renderer::Bake(RenderTarget& target, const Rect& view, const std::function<void(Painter&)>& draw,
                    const Color& background) {
    if (view.IsEmpty()) return;
    Painter own;  // A separate painter, because the usual one may be in use: components can bake while they draw.
    baked.Clear();
    baked.Target = &target;
    baked.Width = target.Width;
    baked.Height = target.Height;
    own.Begin(baked);
    DrawPass pass;
    pass.Viewport = {0, 0, target.Width, target.Height};
    pass.Clears = true;
    pass.ClearColor = background;
    own.BeginPass(pass);
    const Vec2 scale{static_cast<float>(target.Width) / view.Width(),
                     static_cast<float>(target.Height) / view.Height()};
    own.BeginGraphic({{scale.X, 0}, {0, scale.Y}, -(view.Min * scale)}, 1, false, {});
    draw(own);
    own.EndPass();
    device->Draw(baked);
    target.drawn = NextRevision();
}

Picture Renderer::Capture() {
    const bool loadsInBackground = std::exchange(LoadsInBackground, false);
    if (!Draw()) device->Draw(shown);
    LoadsInBackground = loadsInBackground;
    return device->Read(nullptr, app.Screen.Width, app.Screen.Height);
}

void Renderer::SetSamples(int samples) {
    device->SetSamples(samples);
    shown.Clear();
}

void Renderer::Rebuild() {
    device->ForgetAll();
    if (app.Window) app.Window->RenewContext();
    shown.Clear();
    Collect();
    for (Camera* camera : cameras) camera->wanted = camera->GetTarget() != nullptr;
    PicturesLost.Raise(*this, 0);
}

void Renderer::Test(const DrawItem& item, Vec2 root) {
    if (!item.TakesTouch || (item.Clipped && !item.Clip.Contains(root))) return;
    const Vec2 local = item.At->GetTransform().Inverse() * root;
    const bool blocks =
        item.OnScreen && item.Drawn && item.Drawn->BlocksTouch && item.Drawn->GetBounds().Contains(local);
    if ((item.Touched && item.Touched->Contains(local)) || blocks) hits.push_back({item.At, item.Drawn, item.Touched});
}

void Renderer::ForEachWidget(const std::function<void(const Hit&, const Rect& pixels)>& call) {
    Collect();
    const auto tell = [&](const DrawItem& item, const Transform& toPixels) {
        const bool isDrawn = item.OnScreen && item.Drawn && item.Drawn->BlocksTouch;
        const bool isSeen = isDrawn && item.Opacity * item.Drawn->Tint.A > 0.02f;
        if (!item.TakesTouch || !(item.Touched || isSeen) || !item.At->IsOnCanvas()) return;
        const Rect own = item.Touched ? item.Touched->GetHitRect() : item.Drawn->GetBounds();
        const Rect area = item.At->GetTransform().Around(own);
        call({item.At, item.Drawn, item.Touched}, toPixels.Around(item.Clipped ? area.Intersection(item.Clip) : area));
    };
    for (auto item = list.Items.rbegin(); item != list.Items.rend(); ++item) {
        if (item->OnScreen && !item->From->Target) tell(*item, {});
    }
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
        if ((*camera)->GetTarget()) continue;
        const Transform projection = (*camera)->GetProjection();
        for (auto item = list.Items.rbegin(); item != list.Items.rend(); ++item) {
            const bool isShown = !item->OnScreen && item->From == &(*camera)->GetScene();
            if (isShown && (*camera)->SeenLayers >> item->RenderLayer & 1) tell(*item, projection);
        }
    }
}

const std::vector<Hit>& Renderer::HitTest(PixelPoint point) {
    Collect();
    hits.clear();
    const Vec2 pixel{point.X, point.Y};
    for (auto item = list.Items.rbegin(); item != list.Items.rend(); ++item) {
        if (item->OnScreen && !item->From->Target) Test(*item, pixel);
    }
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
        if ((*camera)->GetTarget() || !ToRect((*camera)->GetPixelRect()).Contains(pixel)) continue;
        const Vec2 world = (*camera)->ToWorld(point);
        for (auto item = list.Items.rbegin(); item != list.Items.rend(); ++item) {
            if (item->OnScreen || item->From != &(*camera)->GetScene()) continue;
            if ((*camera)->SeenLayers >> item->RenderLayer & 1) Test(*item, world);
        }
    }
    const ClickGuard& guard = ClickGuard::Of(app);
    std::erase_if(hits, [&](const Hit& hit) { return guard.IsPassable(*hit.At); });
    return hits;
}

}  // namespace Engine
