#pragma once
#include <string>
#include <vector>

#include "engine/render/Image.hpp"

// What a layout shows in one edition or to some players only. Each acts on its own node.
namespace Gushmere::Client {

// The edition's own picture; without one the image is hidden.
class ChinaImageSelector : public Engine::Component {
public:
    GUSHMERE_MEMBERS((const Engine::Sprite*, chineseImage), (const Engine::Sprite*, normalImage),
                     (Engine::Handle<Engine::Image>, image))  // none: the one beside it
    void Created() override;
};

class ChinaObjectActivator : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, disableInChina))
    void Created() override;
};

class DisableOnPlatform : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, DisableOnMobileGlobal))
    void Enabled() override;
};

class DisableOnMobile : public Engine::Component {
public:
    void Enabled() override;
};

// Players can't report each other here.
class DisableIfNoReportingService : public Engine::Component {
public:
    void Start() override;
};

// What is still being made.
class DisableObjectNonRelease : public Engine::Component {
public:
    void Enabled() override;
};

class SwitchPerPlatform : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((Nodes, standaloneObjects), (Nodes, mobileObjects))
    void Start() override;
};

// Another place and size on phones.
class PlatformSizeSetter : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, overrideMobile), (Engine::Vec2, mobilePosition), (Engine::Vec2, mobileSize))
    void Enabled() override;
};

}  // namespace Gushmere::Client
