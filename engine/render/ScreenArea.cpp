#include "engine/render/ScreenArea.hpp"

#include "engine/render/Camera.hpp"
#include "engine/scene/Scene.hpp"

namespace Engine {

Rect GetScreenArea(const Node& node) {
    const Rect area = node.GetTransform().Around(node.GetRect());
    if (node.GetSpace() == Space::Screen) return area;
    const Camera* camera = node.GetScene().GetMainCamera();
    if (!camera) return {};
    const PixelPoint low = camera->ToPixels(area.Min), high = camera->ToPixels(area.Max);
    return {{low.X, low.Y}, {high.X, high.Y}};
}

}  // namespace Engine
