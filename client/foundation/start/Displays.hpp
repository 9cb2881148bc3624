#pragma once
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

// Components that write information about the running game into the Label on their node, for menus and testers.
namespace Gushmere::Client {

class VersionDisplay : public Engine::Component {  // shows the version, such as "v1.0"
public:
    void Start() override;
};

class PlatformVersionDisplay : public Engine::Component {  // shows platform and version, such as "android-1-15"
public:
    void Start() override;
};

}  // namespace Gushmere::Client
