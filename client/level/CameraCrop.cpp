/*
 * Fits the camera's viewport into the window as a centred rectangle with the wanted proportions.
 */
#include "client/level/CameraCrop.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/render/Camera.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(CameraCrop);

void CameraCrop::UpdateCrop() {
    const Screen& screen = GetApp().Screen;
    const float wanted = targetAspect.X / targetAspect.Y;
    const float there = static_cast<float>(screen.Width) / static_cast<float>(screen.Height);
    // For 16:9 in a window of 2000 x 1000, the width becomes 1.78 / 2 = 0.89 and the height stays
    // 1.
    const Vec2 size{std::min(1.f, wanted / there), cropsTall ? std::min(1.f, there / wanted) : 1};
    GetNode().Require<Camera>().Viewport = Rect::At(Vec2{1, 1} * 0.5f - size * 0.5f, size);
}

}  // namespace Gushmere::Client
