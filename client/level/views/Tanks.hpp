#pragma once
#include <algorithm>

#include "client/foundation/helpers/GushmereHelper.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Node.hpp"
#include "engine/scene/Scene.hpp"

// What silos, super silos and refineries share in how they are drawn.
namespace Gushmere::Client {

// Their pictures are of one scale: 540 pixels of them are as wide as a silo.
inline float GetTankScale(Engine::Scene& scene) {
    constexpr float SiloWidth = 112.5f, PictureWidth = 540;  // game units, pixels
    return SiloWidth * GushmereHelper::Of(scene).WorldScale() * scene.PixelsPerUnit / PictureWidth;
}

// Fills a tank's glass, whose picture says where it lies ("oil_fill") and how large it is ("oil_size").
inline void ShowTankFill(Engine::Node& liquid, const Engine::Sprite& tank, const std::string& place,
                         const std::string& size, float share) {
    const auto at = tank.Points.find(place), full = tank.Points.find(size);
    if (at == tank.Points.end() || full == tank.Points.end()) return;
    const float pixels = liquid.GetScene().PixelsPerUnit;
    liquid.SetActive(share > 0);
    liquid.SetPosition(at->second / pixels);
    const Engine::Vec2 picture = liquid.Require<Engine::Image>().Picture->Size;
    liquid.SetScale({full->second.X / picture.X, std::min(share, 1.f) * full->second.Y / picture.Y});
}

}  // namespace Gushmere::Client
