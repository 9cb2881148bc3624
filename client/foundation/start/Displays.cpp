#include "client/foundation/start/Displays.hpp"

#include <fmt/format.h>

#include "client/foundation/running/Edition.hpp"
#include "client/foundation/start/Versions.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(VersionDisplay);
ENGINE_COMPONENT(PlatformVersionDisplay);

namespace {

void Write(const Engine::Component& display, std::string text) {
    if (auto* label = display.GetNode().Get<Engine::Label>()) label->Text = std::move(text);
}

}  // namespace

void VersionDisplay::Start() { Write(*this, "v" + std::string(ApplicationVersion)); }

void PlatformVersionDisplay::Start() {
    if (const Versions* versions = Versions::Instance())
        Write(*this, fmt::format("{}-{}-{}", versions->Platform, versions->GameVersion, versions->ReplayVersion));
}

}  // namespace Gushmere::Client
