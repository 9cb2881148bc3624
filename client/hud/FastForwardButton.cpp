#include "client/hud/FastForwardButton.hpp"

#include <utility>

#include "client/level/PlacementMode.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FastForwardButton);

void FastForwardButton::Update() {
    const bool isHeld = GetNode().Require<Engine::Button>().GetState() == Engine::Control::State::Pressed;
    if (isHeld == GetLevelScript().isFastForwarding) return;
    GetLevelScript().isFastForwarding = isHeld;
    Engine::Audio& audio = GetApp().Audio;
    if (isHeld) {
        PlacementMode::Of(GetScene()).End();
        voice = audio.Play(audio.GetSound("level/fast_forward"));
    } else {
        audio.Stop(std::exchange(voice, 0), 0.2f);
    }
}

void FastForwardButton::Disabled() {
    GetLevelScript().isFastForwarding = false;
    GetApp().Audio.Stop(voice);
}

}  // namespace Gushmere::Client
