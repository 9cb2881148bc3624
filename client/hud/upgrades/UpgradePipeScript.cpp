#include "client/hud/upgrades/UpgradePipeScript.hpp"

#include <cmath>

#include "client/foundation/texts/Localization.hpp"
#include "client/hud/PlacementMode.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(UpgradePipeScript);

UpgradePipeScript& UpgradePipeScript::Of(Scene& scene) { return scene.Find("upgrades")->Require<UpgradePipeScript>(); }

bool UpgradePipeScript::CanUpgrade(const PipeScript& pipe) const {
    return !pipe.Shown().Destroyed && !GetLevel().PipeIsMaxTier(pipe.Shown());
}

void UpgradePipeScript::SetFocus(PipeScript& tapped, Vec2 at) {
    if (GetLevel().IsReplay || GetScene().IsPaused() || PlacementMode::Of(GetScene()).IsActive()) return;
    PipeScript* nearest = nullptr;
    float least = tapped.GetDistance(at);
    if (CanUpgrade(tapped)) nearest = &tapped;
    for (PipeScript* pipe : GetScene().GetRoot().GetAllBelow<PipeScript>()) {
        const float distance = pipe->GetDistance(at);
        if (distance > least || !CanUpgrade(*pipe)) continue;
        nearest = pipe;
        least = distance;
    }
    if (!nearest) return;
    if (currentPipe) currentPipe->mouseOver = false;
    currentPipe = nearest;
    nearest->mouseOver = true;
    UpgradeButtonUI::Of(GetScene())
        .Show({.Description = [] { return Localization::GetString("upgrade"); },
               // One that is still being drilled, or widened, has to be waited for.
               .Price =
                   [this, nearest] {
                       Pipe& pipe = nearest->Shown();
                       if (!pipe.Done || pipe.Upgrading) return -1.0;
                       return std::ceil(GetLevel().EstimatePipeUpgradePrice(pipe).Price.Double());
                   },
               .BuyCallback = [this, nearest] { return GetLevel().UpgradePipe(nearest->Shown()); },
               .IsOffered = [this, nearest] { return nearest->mouseOver && CanUpgrade(*nearest); },
               .Owner = &nearest->GetNode(),
               .TargetPosition = at});
}

void UpgradePipeScript::Update() {
    if (!currentPipe || UpgradeButtonUI::Of(GetScene()).IsShown()) return;
    currentPipe->mouseOver = false;
    currentPipe = nullptr;
}

}  // namespace Gushmere::Client
