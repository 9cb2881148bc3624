#include "client/level/views/SiloScript.hpp"

#include <algorithm>

#include "client/level/views/Tanks.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(SiloScript);

void SiloScript::Bound() {
    if (Shown().Merged || Shown().Converted) return GetNode().Destroy();
    GetNode().SetZ(static_cast<float>(Shown().index));  // older silos are drawn in front
    ShowTier();
    Listen(Shown().SiloUpgraded, [this] {
        ShowTier();
        PlaySound("level/silo_upgraded");
    });
    Listen(Shown().SiloMerged, [this] { GetNode().Destroy(); });
    Listen(Shown().SiloConverted, [this] { GetNode().Destroy(); });
}

void SiloScript::ShowTier() {
    const std::string name = "world/silo_" + std::to_string(std::clamp(Shown().Tier, 0, 2));
    figure->SetName(name);
    Resources& resources = GetApp().Resources;
    const Sprite* front = resources.GetSprite(name);
    if (GetLevelScript().IsProvinceSnow()) {
        figure->GetPart("foreground")->Require<Image>().ShowSprite(name + "_snow");
    }
    const float width = siloDrawingWidth * GushmereHelper::Of(GetScene()).WorldScale();
    figure->GetNode().SetScale(width * GetScene().PixelsPerUnit / front->Size.X);
    offers->SetPosition(front->GetPoint("buttons") * (width / front->Size.X) + Vec2{0, 2});
}

void SiloScript::Update() {
    Node* oil = figure->GetPart("oil");
    const Image* front = figure->GetPart("foreground")->Get<Image>();
    if (!oil || !front) return;
    ShowFill(*oil, *front->Picture, Shown().OilFillFraction().Float());
}

}  // namespace Gushmere::Client
