#include "engine/input/Hand.hpp"

#include <stdexcept>
#include <string>

#include "engine/app/App.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/Scene.hpp"

namespace Engine {

using Kind = InputEvent::Kind;

void Hand::Step(int frames) {
    for (int i = 0; i < frames; ++i) app.Step(frameSeconds);
}

Node& Hand::Find(std::string_view id) {
    const std::vector<Scene*> scenes = app.GetScenes();
    Node* hidden = nullptr;
    for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene) {
        // Also inside copied templates: a test needn't know how a screen is cut into files.
        for (Node* node : (*scene)->GetRoot().FindAll(id)) {
            if (node->IsActiveInScene()) return *node;
            hidden = node;
        }
    }
    throw std::runtime_error((hidden ? "hidden: \"" : "there is no \"") + std::string(id) + "\"");
}

PixelPoint Hand::WhereIs(std::string_view id) {
    const Node& node = Find(id);
    const Graphic* graphic = node.Get<Graphic>();
    const Vec2 middle = node.GetTransform() * (graphic ? graphic->GetBounds() : node.GetRect()).Centre();
    if (node.GetSpace() == Space::Screen) return {middle.X, middle.Y};
    const Camera* camera = node.GetScene().GetMainCamera();
    if (!camera) throw std::runtime_error("no camera sees \"" + std::string(id) + "\"");
    return camera->ToPixels(middle);
}

void Hand::Click(std::string_view id) {
    const PixelPoint point = WhereIs(id);
    const Node& wanted = Find(id);
    const std::vector<Hit>& hits = app.Renderer.HitTest(point);
    const Node* at = hits.empty() ? nullptr : hits.front().At;
    while (at && at != &wanted) at = at->GetParent();
    if (!at) {
        throw std::runtime_error(
            "\"" + std::string(id) + "\" can't be clicked: " +
            (hits.empty() ? "nothing takes touches there" : "covered by " + hits.front().At->GetPath()));
    }
    Click(point);
}

void Hand::Click(PixelPoint point) {
    app.Input.Push({.What = Kind::Move, .Position = point});
    app.Input.Push({.What = Kind::Press, .Position = point});
    Step();
    app.Input.Push({.What = Kind::Release, .Position = point});
    Step();
}

void Hand::Drag(std::string_view id, PixelPoint distance, int frames) {
    const PixelPoint from = WhereIs(id);
    Drag(from, from + distance, frames);
}

void Hand::Drag(PixelPoint from, PixelPoint to, int frames) {
    app.Input.Push({.What = Kind::Move, .Position = from});
    app.Input.Push({.What = Kind::Press, .Position = from});
    Step();
    for (int i = 1; i <= frames; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(frames);
        app.Input.Push({.What = Kind::Move, .Position = {Lerp(from.X, to.X, part), Lerp(from.Y, to.Y, part)}});
        Step();
    }
    app.Input.Push({.What = Kind::Release, .Position = to});
    Step();
}

void Hand::Type(std::string_view text) {
    app.Input.Push({.What = Kind::Text, .Typed = std::string(text)});
    Step();
}

void Hand::Save(const std::filesystem::path& file) { app.Renderer.Capture().Save(file); }

}  // namespace Engine
