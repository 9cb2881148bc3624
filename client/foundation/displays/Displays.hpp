#pragma once
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

// Labels that tell what is running; they write into the Label beside them. For corners of menus and for testers.
namespace Gushmere::Client {

class VersionDisplay : public Engine::Component {  // v1.0
public:
    void Start() override;
};

class PlatformVersionDisplay : public Engine::Component {  // android-1-15
public:
    void Start() override;
};

class HalvaneChannelDisplay : public Engine::Component {
public:
    void Update() override;
};

class ConnectionStringDisplay : public Engine::Component {
public:
    void Update() override;
};

// For testers: Left Ctrl, Left Alt and U show who is logged in where. Nothing secret is among it.
class DebugUser : public Engine::Component {
public:
#define DEBUG_USER_FIELDS(F)                  \
    F(Engine::Child<Engine::Node>, panel, {}) \
    F(Engine::Child<Engine::Label>, display, {})
    GUSHMERE_FIELDS(DEBUG_USER_FIELDS)
#undef DEBUG_USER_FIELDS

    void Created() override { panel->SetActive(false); }
    void Update() override;
};

}  // namespace Gushmere::Client
