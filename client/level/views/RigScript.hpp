#pragma once
#include "client/level/LevelView.hpp"
#include "engine/audio/Audio.hpp"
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
                     (Engine::Child<Engine::Node>, words), (Engine::Child<Engine::Label>, spillageText),
                     (Engine::Child<Engine::Particles>, oilSpillage), (Engine::Child<Engine::Particles>, gasSpillage),
                     (Engine::Child<Engine::Particles>, chimney), (Engine::Child<Engine::Particles>, waterSpillage),
                     (float, spillageDuration, 0.02f),  // how long a jet of spilt oil lasts, in seconds per unit of oil
                     (float, wheelFriction, 10))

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
    void MoveOffCounters(Engine::Node& sign, float place, float width);
    void ShowDrill(bool hasDrill);
    void Spill(float& seconds, float amount);
    void Pour(Engine::Particles& jet, float& seconds);
    void UpdateSounds();
    bool UsesWater();

    Wheel large, small;                                      // `large` turns while drilling in earth, `small` in rock
    float oilSeconds = 0, gasSeconds = 0, waterSeconds = 0;  // the remaining duration of each jet
    float lineHeight = 0;
    float lastWaterInNetwork = 0, pumpSeconds = 0;  // used by UsesWater to detect that the amount of water is falling
    bool isAlarmed = false;
    Engine::VoiceId oilPump = 0, fastOilPump = 0, gasPump = 0, oilBoost = 0, timerTick = 0, alarm = 0;
};

}  // namespace Gushmere::Client
