#pragma once
#include <algorithm>
#include <string_view>

#include "client/foundation/looks/GushmereHelper.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Node.hpp"
#include "engine/scene/Scene.hpp"

// What silos, refineries and wagons share in how they are drawn.
namespace Gushmere::Client {

// Their pictures are of one scale: 540 pixels of them are as wide as a silo.
inline float GetTankScale(Engine::Scene& scene) {
    constexpr float SiloWidth = 112.5f, PictureWidth = 540;  // game units, pixels
    return SiloWidth * GushmereHelper::Of(scene).WorldScale() * scene.PixelsPerUnit / PictureWidth;
}

// Liquid stands as high in its glass as this share; the tank's picture says how large that is ("fill_size").
inline void ShowFill(Engine::Node& liquid, const Engine::Sprite& tank, float share,
                     std::string_view size = "fill_size") {
    const Engine::Vec2 full = tank.GetPoint(size), picture = liquid.Require<Engine::Image>().Picture->Size;
    liquid.SetScale({full.X / picture.X, std::clamp(share, 0.f, 1.f) * full.Y / picture.Y});
}

// The same for a glass that the picture places as well ("oil_fill").
inline void ShowTankFill(Engine::Node& liquid, const Engine::Sprite& tank, std::string_view place,
                         std::string_view size, float share) {
    liquid.SetActive(share > 0);
    liquid.SetPosition(tank.GetPoint(place) / liquid.GetScene().PixelsPerUnit);
    ShowFill(liquid, tank, share, size);
}

}  // namespace Gushmere::Client
