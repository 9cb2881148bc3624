#include "client/level/views/SuperSiloScript.hpp"

#include "client/level/views/Tanks.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(SuperSiloScript);

void SuperSiloScript::Bound() {
    body->SetScale(GetTankScale(GetScene()));
    if (GetLevelScript().IsProvinceSnow()) {
        foreground->ShowSprite("world/super_silo_snow");
        nameSign->ShowSprite("world/super_silo_sign_snow");
    }
    Update();
}

void SuperSiloScript::Update() {
    const float storage = GetLevel().Config().SuperSiloOilStorage.Float();
    const float share = storage > 0 ? Shown().Supply.Oil.Float() / storage : 0;
    ShowTankFill(*oil, *foreground->Picture, "fill", "fill_size", share);
}

}  // namespace Gushmere::Client
