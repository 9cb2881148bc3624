#include "client/level/LevelView.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Fast-forwards the level while the button is held.
class FastForwardButton : public LevelComponent {
public:
    void Update() override {
        const bool isHeld = GetNode().Require<Engine::Button>().GetState() == Engine::Control::State::Pressed;
        // The level is also fast while the key is held, and never while a rig is overflowing.
        const bool isFast = GetClock().Scale > 1;
        UpdateContinuousSound(voice, "level/fast_forward", isFast && GetLevelScript().PlaySounds());
        if (isHeld == GetLevelScript().isFastForwarding) return;
        GetLevelScript().isFastForwarding = isHeld;
        if (isHeld) {
            PlacementMode::Of(GetScene()).End();
            heldSince = GetClock().RealTime;
        } else {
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
};
ENGINE_COMPONENT(FastForwardButton);

}  // namespace Gushmere::Client
