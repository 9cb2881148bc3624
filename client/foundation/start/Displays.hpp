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

}  // namespace Gushmere::Client
