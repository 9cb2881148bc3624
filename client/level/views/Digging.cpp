#include "client/level/views/Digging.hpp"

#include <algorithm>
#include <cmath>

#include "engine/motion/ClipPlayer.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

std::string GetMoleLook(const LevelConfig& rules) {
    return rules.MolePickupDiamond > Fix32::Zero()        ? "mole_diamond"
           : rules.MoleWaterRadiusSquared > Fix32::Zero() ? "mole_water"
                                                          : "mole";
}

void ShowDigging(Node& digger, Figure& figure, Vec2 place) {
    constexpr float Least = 0.01f;  // shorter movements are ignored
    const Vec2 was = digger.GetPosition();
    digger.SetPosition(Lerp(was, place, std::min(1.f, figure.GetClock().Delta * 18)));
    if (std::abs(place.X - was.X) > Least) {
        const float size = std::abs(figure.GetNode().GetScale().Y);
        figure.GetNode().SetScale({std::copysign(size, place.X - was.X), size});
    }
    if (!digger.GetScene().IsPaused())
        figure.GetPlayer().Play(Distance(was, place) > Least ? "dig" : "sniff", 1, 0.15f);
}

}  // namespace Gushmere::Client
