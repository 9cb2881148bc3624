#include <utility>

#include "client/level/LevelView.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Fast-forwards the level while the button is held.
class FastForwardButton : public LevelComponent {
public:
    void Update() override {
        const bool isHeld = GetNode().Require<Engine::Button>().GetState() == Engine::Control::State::Pressed;
        Engine::Audio& audio = GetApp().Audio;
        if (const bool waits = GetLevelScript().IsFastForwardSuspended(); waits != isWaiting) {
            isWaiting = waits;
            if (waits) audio.Stop(std::exchange(voice, 0), 0.2f);
            if (!waits && isHeld) voice = audio.Play(audio.GetSound("level/fast_forward"));
        }
        if (isHeld == GetLevelScript().isFastForwarding) return;
        GetLevelScript().isFastForwarding = isHeld;
        if (isHeld) {
            PlacementMode::Of(GetScene()).End();
            heldSince = GetClock().RealTime;
            voice = audio.Play(audio.GetSound("level/fast_forward"));
        } else {
            audio.Stop(std::exchange(voice, 0), 0.2f);
            constexpr double Click = 0.8, ShortClick = 0.3;
            constexpr const char* Understood = "Hints.Speed";
            const double held = GetClock().RealTime - heldSince;
            if (held > Click) {
                GetApp().Preferences.SetInt(Understood, 1);
            } else if (held < ShortClick || GetApp().Preferences.GetInt(Understood) == 0) {
                HintBalloon::Of(GetScene()).ShowHintBelow("hint_fast_forward", GetNode());
            }
        }
    }

    void Disabled() override {
        GetLevelScript().isFastForwarding = false;
        GetApp().Audio.Stop(voice);
    }

private:
    double heldSince = 0;
    Engine::VoiceId voice = 0;
    bool isWaiting = false;  // fast-forwarding is suspended because a rig is overflowing
};
ENGINE_COMPONENT(FastForwardButton);

}  // namespace Gushmere::Client
