#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Particles.hpp"

namespace Gushmere::Client {

// A horse-drawn wagon. Its colours show for which buyer it drives, and what that buyer wants.
class WagonScript : public LevelView<Wagon> {
public:
    // The horse's breath is only visible in snow.
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Particles>, breath),
                     (Engine::Vec2, nostrils, {2.4f, 1.1f}),  // relative to the joint of the neck
                     (float, wheelRotationDeltaMax, 720),     // degrees per second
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
    float age = 0, lane = 0;  // lane 0 is the near side of the road
    bool goesLeft = false;
    const char* coat = "";
    bool wasEmpty = false;
    Engine::VoiceId walking = 0, trotting = 0;
};

}  // namespace Gushmere::Client
