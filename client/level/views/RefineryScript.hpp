#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A refinery with three tanks and a button: a click switches it on or off, holding it activates the boost, and after an
// explosion it starts the repair.
class RefineryScript : public LevelView<Refinery> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, body), (Engine::Child<Engine::Image>, front),
                     (Engine::Child<Engine::Node>, oil), (Engine::Child<Engine::Node>, water),
                     (Engine::Child<Engine::Node>, petrol), (Engine::Child<Engine::Node>, heatPlate),
                     (Engine::Child<Engine::Image>, overheatGlow), (Engine::Child<Engine::Button>, boostButton),
                     (Engine::Child<Engine::Image>, icon),
                     // buttonDial fills while the player holds the button to start a boost.
                     (Engine::Child<Engine::Image>, buttonDial), (Engine::Child<Engine::Node>, overheatTimer),
                     (Engine::Child<Engine::Image>, overheatTimerFill), (Engine::Child<Engine::Label>, words),
                     (Engine::Child<Engine::Label>, tooltipText), (Engine::Child<Engine::Particles>, smoke),
                     (Engine::Child<Engine::Particles>, fire), (Engine::Child<Engine::Particles>, steam),
                     (Engine::Child<Engine::Particles>, conversion), (Engine::Child<Engine::Particles>, oilLeak),
                     (Engine::Child<Engine::Particles>, petrolLeak), (Engine::Child<Engine::Particles>, waterLeak),
                     (float, maxOverheatAlpha, 0.5f), (float, boostStartHoldDuration, 0.5f),  // in seconds
                     (float, boostStartDialStartDelay, 0.1f),  // seconds until the progress is shown
                     (float, repairDelay, 0.5f), (float, boostSmokeMultiplier, 2))

    void Update() override;
    void Disabled() override;

protected:
    void Bound() override;

private:
    void OnButtonDown();
    void OnButtonUp();
    void UpdateTanks();
    void UpdateHeld();
    void UpdateButton();
    void PlaceWords();
    void UpdateHeat();
    void UpdateParticles();
    void UpdateSounds();
    bool CanBoost() const { return GetLevel().Config().RefineryBoostProductionMultiplier > Fix32::One(); }

    // The states at the last press and at the last release.
    bool isPressed = false, wasEnabled = false, wasBoosting = false;
    float heldSeconds = 0;     // the time since the last press or release
    float repairSeconds = -1;  // negative while nothing is being repaired
    Engine::VoiceId refining = 0, overheating = 0, vaporizing = 0, boosting = 0, boostStart = 0;
};

}  // namespace Gushmere::Client
