#include <fmt/format.h>

#include "client/foundation/running/Edition.hpp"
#include "client/foundation/start/Versions.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

// Components that write information about the running game into the Label on their node, for menus and testers.
namespace Gushmere::Client {

static void Write(const Engine::Component& display, std::string text) {
    if (auto* label = display.GetNode().Get<Engine::Label>()) label->Text = std::move(text);
}

class VersionDisplay : public Engine::Component {  // shows the version, such as "v1.0"
public:
    void Start() override { Write(*this, "v" + std::string(ApplicationVersion)); }
};
ENGINE_COMPONENT(VersionDisplay);

// Shows platform and version, such as "android-1-15". For other editions.
class PlatformVersionDisplay : public Engine::Component {
public:
    void Start() override {
        if (const Versions* versions = Versions::Instance())
            Write(*this, fmt::format("{}-{}-{}", versions->Platform, versions->GameVersion, versions->ReplayVersion));
    }
};
ENGINE_COMPONENT(PlatformVersionDisplay);

}  // namespace Gushmere::Client
