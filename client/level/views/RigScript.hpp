#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A rig, which pumps while oil flows, turns its wheels while drilling, and warns when it is full.
class RigScript : public LevelView<Rig> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Node>, oilLine),
                     (Engine::Child<Engine::Node>, timer), (Engine::Child<Engine::Image>, timerFill),
                     (Engine::Child<Engine::Image>, timerSign),  // a clock until the rig spills oil, then the oil
                     (Engine::Child<Engine::Node>, words), (Engine::Child<Engine::Label>, spillageText),
                     (Engine::Child<Engine::Particles>, oilSpillage), (Engine::Child<Engine::Particles>, gasSpillage),
                     (Engine::Child<Engine::Particles>, chimney), (Engine::Child<Engine::Particles>, waterSpillage),
                     (Engine::Child<Engine::Particles>, splash),  // where the drops of spilt oil reach the ground
                     (float, spillageDuration, 0.02f),  // how long a jet of spilt oil lasts, in seconds per unit of oil
                     (float, wheelFriction, 3),         // the fraction of its speed that a wheel loses per second
                     // How much faster a wheel turns after each tick of drilling, after each unit of spilt oil, and for
                     // each second in which a unit of oil flows in every tick.
                     (float, torquePerDrilling, 6.8f), (float, torquePerSpillage, 1.4f),
                     (float, torquePerUnitOil, 18.4f))

    void Update() override;
    void Disabled() override;

protected:
    void Bound() override;

private:
    struct Wheel {
        Engine::Handle<Engine::Node> At;
        float Velocity = 0;  // degrees per second
    };
    void ShowLook();
    void ShowAlarm();
    float GetWordsWidth() const;
    bool HasHintNearby() const;
    bool CoversSiloButton() const;
    void MoveOffCounters(Engine::Node& sign, float place, float width, float reach = 0);
    void ShowDrill(bool hasDrill);
    void Spill(float& seconds, float amount);
    void Pour(Engine::Particles& jet, float& seconds);
    void Splash();
    void UpdateSounds();
    bool UsesWater();

    // `large` turns while drilling in earth, `small` in rock, and `medium` while oil flows or spills.
    Wheel large, medium, small;
    float oilSeconds = 0, gasSeconds = 0, waterSeconds = 0;  // the remaining duration of each jet
    float fallSeconds = 0;  // how long drops of oil have been in the air without interruption
    float lineHeight = 0;
    float lastWaterInNetwork = 0, pumpSeconds = 0;  // used by UsesWater to detect that the amount of water is falling
    bool isAlarmed = false;
    Engine::VoiceId spillage = 0, oilPump = 0, gasPump = 0, oilBoost = 0, timerTick = 0, alarm = 0;
};

}  // namespace Gushmere::Client
