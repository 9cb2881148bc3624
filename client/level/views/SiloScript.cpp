#include "client/level/views/SiloScript.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(SiloScript);

void SiloScript::Bound() {
    if (Shown().Merged || Shown().Converted) return GetNode().Destroy();
    GetNode().SetZ(static_cast<float>(Shown().index));  // older ones are nearer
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
        figure->GetPart("foreground")->Require<Image>().Picture = resources.GetSprite(name + "_snow");
    }
    const float width = siloDrawingWidth * GushmereHelper::Of(GetScene()).WorldScale();
    figure->GetNode().SetScale(width * GetScene().PixelsPerUnit / front->Size.X);
    const auto buttons = front->Points.find("buttons");
    if (buttons != front->Points.end()) offers->SetPosition(buttons->second * (width / front->Size.X) + Vec2{0, 2});
}

void SiloScript::Update() {
    Node* oil = figure->GetPart("oil");
    const Image* front = figure->GetPart("foreground")->Get<Image>();
    if (!oil || !front) return;
    const auto full = front->Picture->Points.find("fill_size");
    if (full == front->Picture->Points.end()) return;
    const Vec2 picture = oil->Require<Image>().Picture->Size;
    const float share = std::clamp(Shown().OilFillFraction().Float(), 0.f, 1.f);
    oil->SetScale({full->second.X / picture.X, share * full->second.Y / picture.Y});
}

}  // namespace Gushmere::Client
