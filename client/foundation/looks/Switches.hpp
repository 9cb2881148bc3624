#pragma once
#include <string>
#include <vector>

#include "engine/render/Image.hpp"

// Components that change their node in some editions of the game, or for some players.
namespace Gushmere::Client {

// Shows the picture of this edition, or hides the image if there is none.
class ChinaImageSelector : public Engine::Component {
public:
    GUSHMERE_MEMBERS((const Engine::Sprite*, chineseImage), (const Engine::Sprite*, normalImage),
                     (Engine::Handle<Engine::Image>, image))  // if empty, the image of the same node is used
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

// Hides its node, because this edition has no service for reporting other players.
class DisableIfNoReportingService : public Engine::Component {
public:
    void Start() override;
};

// Hides its node, because the feature isn't finished.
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

// Uses another position and size on phones.
class PlatformSizeSetter : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, overrideMobile), (Engine::Vec2, mobilePosition), (Engine::Vec2, mobileSize))
    void Enabled() override;
};

}  // namespace Gushmere::Client
