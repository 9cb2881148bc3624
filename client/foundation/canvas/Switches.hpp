#pragma once
#include <string>
#include <vector>

#include "client/foundation/helpers/Edition.hpp"
#include "engine/render/Image.hpp"

// What a layout shows in one edition or to some players only. Each acts on its own node.
namespace Gushmere::Client {

// The edition's own picture; without one the image is hidden.
class ChinaImageSelector : public Engine::Component {
public:
#define CHINA_IMAGE_SELECTOR_FIELDS(F)              \
    F(const Engine::Sprite*, chineseImage, nullptr) \
    F(const Engine::Sprite*, normalImage, nullptr)  \
    F(Engine::Handle<Engine::Image>, image, {}) /* none: the one beside it */
    GUSHMERE_FIELDS(CHINA_IMAGE_SELECTOR_FIELDS)
#undef CHINA_IMAGE_SELECTOR_FIELDS
    void Created() override;
};

class ChinaObjectActivator : public Engine::Component {
public:
#define CHINA_OBJECT_ACTIVATOR_FIELDS(F) F(bool, disableInChina, false)
    GUSHMERE_FIELDS(CHINA_OBJECT_ACTIVATOR_FIELDS)
#undef CHINA_OBJECT_ACTIVATOR_FIELDS
    void Created() override;
};

class DisableOnPlatform : public Engine::Component {
public:
#define DISABLE_ON_PLATFORM_FIELDS(F) F(bool, DisableOnMobileGlobal, false)
    GUSHMERE_FIELDS(DISABLE_ON_PLATFORM_FIELDS)
#undef DISABLE_ON_PLATFORM_FIELDS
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
#define SWITCH_PER_PLATFORM_FIELDS(F) \
    F(Nodes, standaloneObjects, {})   \
    F(Nodes, mobileObjects, {})
    GUSHMERE_FIELDS(SWITCH_PER_PLATFORM_FIELDS)
#undef SWITCH_PER_PLATFORM_FIELDS
    void Start() override;
};

// Another place and size on phones.
class PlatformSizeSetter : public Engine::Component {
public:
#define PLATFORM_SIZE_SETTER_FIELDS(F)  \
    F(bool, overrideMobile, false)      \
    F(Engine::Vec2, mobilePosition, {}) \
    F(Engine::Vec2, mobileSize, {})
    GUSHMERE_FIELDS(PLATFORM_SIZE_SETTER_FIELDS)
#undef PLATFORM_SIZE_SETTER_FIELDS
    void Enabled() override;
};

}  // namespace Gushmere::Client
