#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Particles.hpp"

namespace Gushmere::Client {

// A horse wagon. Its colour tells for which buyer it drives, and what that buyer wants.
class WagonScript : public LevelView<Wagon> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Particles>, breath),  // in snow
                     (Engine::Vec2, nostrils, {2.4f, 1.1f}),  // from where the neck turns
                     (float, wheelRotationDeltaMax, 720),     // degrees a second
                     (float, farSize, 0.9f), (float, farHeight, 0.7f))

    void Update() override;
    void Disabled() override;

protected:
    void Bound() override;

private:
    void UpdateSprites();
    void UpdateContents();
    void RollWheels(float way);
    void KeepLane(float x);

    void UpdateSounds(float speed);

    float lastX = 0, wheelAngle = 0;
    float age = 0, lane = 0;  // 0 is the near side
    bool goesLeft = false;
    const char* coat = "";
    bool wasEmpty = false;
    Engine::VoiceId walking = 0, trotting = 0;
};

}  // namespace Gushmere::Client
