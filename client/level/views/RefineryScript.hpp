#pragma once
#include "client/level/LevelView.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A refinery with three tanks and one button: a tap switches it on or off, holding boosts it, and after an explosion it
// repairs.
class RefineryScript : public LevelView<Refinery> {
public:
#define REFINERY_SCRIPT_FIELDS(F)                                                         \
    F(Engine::Child<Engine::Node>, body, {})                                              \
    F(Engine::Child<Engine::Image>, front, {})                                            \
    F(Engine::Child<Engine::Node>, oil, {})                                               \
    F(Engine::Child<Engine::Node>, water, {})                                             \
    F(Engine::Child<Engine::Node>, petrol, {})                                            \
    F(Engine::Child<Engine::Node>, heatPlate, {})                                         \
    F(Engine::Child<Engine::Image>, overheatGlow, {})                                     \
    F(Engine::Child<Engine::Button>, boostButton, {})                                     \
    F(Engine::Child<Engine::Image>, icon, {})                                             \
    F(Engine::Child<Engine::Image>, buttonDial, {}) /* until it boosts, until repaired */ \
    F(Engine::Child<Engine::Node>, overheatTimer, {})                                     \
    F(Engine::Child<Engine::Image>, overheatTimerFill, {})                                \
    F(Engine::Child<Engine::Label>, words, {})                                            \
    F(Engine::Child<Engine::Label>, tooltipText, {})                                      \
    F(Engine::Child<Engine::Particles>, smoke, {})                                        \
    F(Engine::Child<Engine::Particles>, fire, {})                                         \
    F(Engine::Child<Engine::Particles>, steam, {})                                        \
    F(Engine::Child<Engine::Particles>, oilLeak, {})                                      \
    F(Engine::Child<Engine::Particles>, petrolLeak, {})                                   \
    F(Engine::Child<Engine::Particles>, waterLeak, {})                                    \
    F(float, maxOverheatAlpha, 0.5f)                                                      \
    F(float, boostStartHoldDuration, 0.5f)   /* seconds */                                \
    F(float, boostStartDialStartDelay, 0.1f) /* of them before the dial begins */         \
    F(float, repairDelay, 0.5f)                                                           \
    F(float, boostSmokeMultiplier, 2)
    GUSHMERE_FIELDS(REFINERY_SCRIPT_FIELDS)
#undef REFINERY_SCRIPT_FIELDS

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
    void UpdateHeat();
    void UpdateParticles();
    void UpdateSounds();
    bool CanBoost() const { return GetLevel().Config().RefineryBoostProductionMultiplier > Fix32::One(); }

    bool isPressed = false, wasEnabled = false;
    float heldSeconds = 0, repairSeconds = -1;  // below 0: nobody repairs
    Engine::VoiceId refining = 0, overheating = 0, vaporizing = 0, boosting = 0;
};

}  // namespace Gushmere::Client
