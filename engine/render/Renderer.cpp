#include "engine/render/Renderer.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/app/Guard.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/scene/Scene.hpp"

namespace Engine {
namespace {

PixelRect ToPixelRect(const Rect& area) {
    const int left = static_cast<int>(std::lround(area.Min.X)), bottom = static_cast<int>(std::lround(area.Min.Y));
    return {left, bottom, std::max(0, static_cast<int>(std::lround(area.Max.X)) - left),
            std::max(0, static_cast<int>(std::lround(area.Max.Y)) - bottom)};
}

}  // namespace

void Renderer::Collect() {
    list.Clear();
    for (Scene* scene : app.GetScenes()) list.Add(*scene);
    list.Sort();
}

std::vector<Camera*> Renderer::SortedCameras() {
    std::vector<Camera*> cameras;
    for (Scene* scene : app.GetScenes()) {
        if (!scene->IsActive()) continue;
        for (Camera* camera : scene->GetRoot().GetAllBelow<Camera>()) {
            if (camera->IsActive()) cameras.push_back(camera);
        }
    }
    // Targets first: the window may show them.
    std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) {
        return (a->Target != nullptr) != (b->Target != nullptr) ? a->Target != nullptr : a->Depth < b->Depth;
    });
    return cameras;
}

void Renderer::DrawItems(Scene* scene, bool onScreen, const Transform& toPixels, int layers) {
    for (const DrawItem& item : list.Items) {
        if (item.OnScreen != onScreen || !item.Drawn || (scene && item.From != scene)) continue;
        if (!(layers >> item.RenderLayer & 1) || item.Opacity <= 0) continue;
        const PixelRect clip = item.Clipped ? ToPixelRect(toPixels.Around(item.Clip)) : PixelRect{};
        if (item.Clipped && (clip.Width == 0 || clip.Height == 0)) continue;
        painter.BeginGraphic(toPixels * item.At->GetTransform(), item.Opacity, item.Clipped, clip);
        Guarded("Draw", [&] { item.Drawn->Draw(painter); });
    }
}

void Renderer::DrawCamera(Camera& camera) {
    const bool waits = camera.OnDemand && !camera.wanted;
    camera.wanted = false;
    if (waits) return;
    DrawPass pass;
    pass.Target = camera.Target;
    pass.Width = camera.Target ? camera.Target->Width : app.Screen.Width;
    pass.Height = camera.Target ? camera.Target->Height : app.Screen.Height;
    pass.Viewport = camera.GetPixelRect();
    pass.Clears = camera.Clears;
    pass.ClearColor = camera.ClearColor;
    painter.BeginPass(pass);
    DrawItems(&camera.GetScene(), false, camera.GetProjection(), camera.SeenLayers);
    painter.EndPass();
}

void Renderer::DrawScreen() {
    DrawPass pass;
    pass.Width = app.Screen.Width;
    pass.Height = app.Screen.Height;
    pass.Viewport = {0, 0, pass.Width, pass.Height};
    painter.BeginPass(pass);
    DrawItems(nullptr, true, {}, -1);
    painter.EndPass();
}

void Renderer::BuildFrame() {
    Collect();
    next.Clear();
    painter.Begin(next);
    DrawPass clear;  // what no camera covers is black
    clear.Width = app.Screen.Width;
    clear.Height = app.Screen.Height;
    clear.Viewport = {0, 0, clear.Width, clear.Height};
    clear.Clears = true;
    clear.ClearColor = Colors::Black;
    painter.BeginPass(clear);
    painter.EndPass();
    for (Camera* camera : SortedCameras()) DrawCamera(*camera);
    DrawScreen();
}

bool Renderer::Draw() {
    BuildFrame();
    if (next == shown) return false;
    std::swap(next, shown);
    device->Draw(shown);
    return true;
}

Picture Renderer::Capture() {
    if (!Draw()) device->Draw(shown);
    return device->Read(nullptr, app.Screen.Width, app.Screen.Height);
}

void Renderer::Rebuild() {
    device->LoseEverything();
    shown.Clear();
}

std::vector<Hit> Renderer::HitTest(PixelPoint point) {
    Collect();
    std::vector<Hit> hits;
    const auto test = [&](const DrawItem& item, Vec2 root) {
        if (!item.TakesTouch || (item.Clipped && !item.Clip.Contains(root))) return;
        const Vec2 local = item.At->GetTransform().Inverse() * root;
        const bool blocks =
            item.OnScreen && item.Drawn && item.Drawn->BlocksTouch && item.Drawn->GetBounds().Contains(local);
        if ((item.Touched && item.Touched->Contains(local)) || blocks)
            hits.push_back({item.At, item.Drawn, item.Touched});
    };
    for (auto item = list.Items.rbegin(); item != list.Items.rend(); ++item) {
        if (item->OnScreen) test(*item, {point.X, point.Y});
    }
    const std::vector<Camera*> cameras = SortedCameras();
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
        const PixelRect area = (*camera)->GetPixelRect();
        const Rect seen = Rect::At({static_cast<float>(area.X), static_cast<float>(area.Y)},
                                   {static_cast<float>(area.Width), static_cast<float>(area.Height)});
        if ((*camera)->Target || !seen.Contains({point.X, point.Y})) continue;
        const Vec2 world = (*camera)->ToWorld(point);
        for (auto item = list.Items.rbegin(); item != list.Items.rend(); ++item) {
            if (item->OnScreen || item->From != &(*camera)->GetScene()) continue;
            if ((*camera)->SeenLayers >> item->RenderLayer & 1) test(*item, world);
        }
    }
    return hits;
}

}  // namespace Engine
