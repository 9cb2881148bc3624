#include "client/town/street/MayorStatue.hpp"

#include <algorithm>

#include "client/campaign/TownState.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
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
    const Campaign::TenantData* winner = town->Data.IsEndGame() ? town->FindWinner() : nullptr;
    const TenantMap* look = winner ? TenantMapping::Get().Find(winner->Name) : nullptr;
    if (!look) return;
    Node& head = GetNode().AddChild("winner");  // the statue gets the winner's head, as the mayor has promised
    head.SetPosition(place);
    head.SetScale(size);
    Image& face = head.Add<Image>();
    face.Picture = look->portraitSprite;
    face.Tint = bronze;
    face.BlocksTouch = false;
}

}  // namespace Gushmere::Client
