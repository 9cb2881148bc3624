#include <vector>

#include "client/foundation/running/Desktop.hpp"
#include "client/foundation/running/Edition.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

// Components that change their node in some editions of the game, or for some players.
namespace Gushmere::Client {

// Shows the picture of this edition, or hides the image if there is none. For other editions.
class ChinaImageSelector : public Engine::Component {
public:
    GUSHMERE_MEMBERS((const Engine::Sprite*, chineseImage), (const Engine::Sprite*, normalImage),
                     (Engine::Handle<Engine::Image>, image))  // if empty, the image of the same node is used

    void Created() override {
        Engine::Image& shown = image ? *image : GetNode().Require<Engine::Image>();
        shown.Picture = IsChinese ? chineseImage : normalImage;
        if (!shown.Picture) shown.GetNode().SetActive(false);
    }
};
ENGINE_COMPONENT(ChinaImageSelector);

class ChinaObjectActivator : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, disableInChina))
    void Created() override { GetNode().SetActive(!IsChinese || !disableInChina); }
};
ENGINE_COMPONENT(ChinaObjectActivator);

class DisableOnPlatform : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, DisableOnMobileGlobal))
    void Enabled() override {
        if (!Desktop::IsHere() && DisableOnMobileGlobal) GetNode().SetActive(false);
    }
};
ENGINE_COMPONENT(DisableOnPlatform);

class DisableOnMobile : public Engine::Component {
public:
    void Enabled() override {
        if (!Desktop::IsHere()) GetNode().SetActive(false);
    }
};
ENGINE_COMPONENT(DisableOnMobile);

// Hides its node, because this edition has no service for reporting other players. For other editions.
class DisableIfNoReportingService : public Engine::Component {
public:
    void Start() override { GetNode().SetActive(false); }
};
ENGINE_COMPONENT(DisableIfNoReportingService);

// Hides its node, because the feature isn't finished.
class DisableObjectNonRelease : public Engine::Component {
public:
    void Enabled() override { GetNode().SetActive(false); }
};
ENGINE_COMPONENT(DisableObjectNonRelease);

class SwitchPerPlatform : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((Nodes, standaloneObjects), (Nodes, mobileObjects))

    void Start() override {
        const auto show = [](const Nodes& nodes, bool isShown) {
            for (const auto& node : nodes) {
                if (node) node->SetActive(isShown);
            }
        };
        show(standaloneObjects, Desktop::IsHere());
        show(mobileObjects, !Desktop::IsHere());
    }
};
ENGINE_COMPONENT(SwitchPerPlatform);

// Uses another position and size on phones.
class PlatformSizeSetter : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, overrideMobile), (Engine::Vec2, mobilePosition), (Engine::Vec2, mobileSize))

    void Enabled() override {
        if (Desktop::IsHere() || !overrideMobile) return;
        GetNode().SetPosition(mobilePosition);
        GetNode().SetSize(mobileSize);
    }
};
ENGINE_COMPONENT(PlatformSizeSetter);

}  // namespace Gushmere::Client
