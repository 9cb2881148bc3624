#include "client/foundation/looks/Switches.hpp"

#include "client/foundation/running/Desktop.hpp"
#include "client/foundation/running/Edition.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ChinaImageSelector);
ENGINE_COMPONENT(ChinaObjectActivator);
ENGINE_COMPONENT(DisableOnPlatform);
ENGINE_COMPONENT(DisableOnMobile);
ENGINE_COMPONENT(DisableIfNoReportingService);
ENGINE_COMPONENT(DisableObjectNonRelease);
ENGINE_COMPONENT(SwitchPerPlatform);
ENGINE_COMPONENT(PlatformSizeSetter);

void ChinaImageSelector::Created() {
    Engine::Image& shown = image ? *image : GetNode().Require<Engine::Image>();
    shown.Picture = IsChinese ? chineseImage : normalImage;
    if (!shown.Picture) shown.GetNode().SetActive(false);
}

void ChinaObjectActivator::Created() { GetNode().SetActive(!IsChinese || !disableInChina); }

void DisableOnPlatform::Enabled() {
    if (!Desktop::IsHere() && DisableOnMobileGlobal) GetNode().SetActive(false);
}

void DisableOnMobile::Enabled() {
    if (!Desktop::IsHere()) GetNode().SetActive(false);
}

void DisableIfNoReportingService::Start() { GetNode().SetActive(false); }

void DisableObjectNonRelease::Enabled() { GetNode().SetActive(false); }

void SwitchPerPlatform::Start() {
    const auto show = [](const Nodes& nodes, bool isShown) {
        for (const auto& node : nodes) {
            if (node) node->SetActive(isShown);
        }
    };
    show(standaloneObjects, Desktop::IsHere());
    show(mobileObjects, !Desktop::IsHere());
}

void PlatformSizeSetter::Enabled() {
    if (Desktop::IsHere() || !overrideMobile) return;
    GetNode().SetPosition(mobilePosition);
    GetNode().SetSize(mobileSize);
}

}  // namespace Gushmere::Client
