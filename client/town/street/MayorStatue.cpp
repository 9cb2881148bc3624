#include "client/town/street/MayorStatue.hpp"

#include <algorithm>

#include "client/town/TownState.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MayorStatue);

void MayorStatue::Start() {
    const auto town = TownState::Now();
    if (!town) return;
    constexpr int Stages = 4;
    const int stage = town->Data.Occasion * Stages / (town->Definition().GetMaxOccasions() + 1);
    GetNode().Require<Image>().Picture =
        GetApp().Resources.GetSprite("street/statue_" + std::to_string(std::clamp(stage, 0, Stages - 1)));
}

}  // namespace Gushmere::Client
