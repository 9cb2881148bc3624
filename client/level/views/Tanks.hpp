#pragma once
#include <algorithm>
#include <string_view>

#include "client/foundation/looks/GushmereHelper.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Node.hpp"
#include "engine/scene/Scene.hpp"

// Functions for drawing silos, refineries and wagons.
namespace Gushmere::Client {

// Returns the common scale of the pictures of all tanks. In these pictures a silo is 540 pixels wide.
inline float GetTankScale(Engine::Scene& scene) {
    constexpr float SiloWidth = 112.5f, PictureWidth = 540;  // SiloWidth is in game units, PictureWidth in pixels
    return SiloWidth * GushmereHelper::Of(scene).WorldScale() * scene.PixelsPerUnit / PictureWidth;
}

// Sets the height of a liquid to a fraction of its container. The picture defines the container's size ("fill_size").
inline void ShowFill(Engine::Node& liquid, const Engine::Sprite& tank, float share,
                     std::string_view size = "fill_size") {
    const Engine::Vec2 full = tank.GetPoint(size), picture = liquid.Require<Engine::Image>().Picture->Size;
    liquid.SetScale({full.X / picture.X, std::clamp(share, 0.f, 1.f) * full.Y / picture.Y});
}

// Like ShowFill, but also moves the liquid to a point that the picture defines, such as "oil_fill".
inline void ShowTankFill(Engine::Node& liquid, const Engine::Sprite& tank, std::string_view place,
                         std::string_view size, float share) {
    liquid.SetActive(share > 0);
    liquid.SetPosition(tank.GetPoint(place) / liquid.GetScene().PixelsPerUnit);
    ShowFill(liquid, tank, share, size);
}

}  // namespace Gushmere::Client
