#include <algorithm>

#include "client/campaign/TownState.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "engine/maths/Geometry.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// The mayor's statue, which grows in the course of the campaign. Requires an Image on the same node.
class MayorStatue : public Component {
public:
    GUSHMERE_MEMBERS((Vec2, place, {0, 140}),  // the position of the winner's head
                     (float, size, 0.4f), (Color, bronze, {0.95f, 0.78f, 0.5f, 1}))

    void Start() override {
        const auto town = TownState::Now();
        if (!town) return;
        constexpr int Stages = 4;
        const int stage = town->Data.Occasion * Stages / (town->Definition().GetMaxOccasions() + 1);
        GetNode().Require<Image>().ShowSprite("street/statue_" + std::to_string(std::clamp(stage, 0, Stages - 1)));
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
};
ENGINE_COMPONENT(MayorStatue);

}  // namespace Gushmere::Client
