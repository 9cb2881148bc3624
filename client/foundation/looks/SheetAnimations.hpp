#pragma once
#include "engine/async/Routine.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

// Animations for the result sheets of all players: the sheets drop in, some are stamped, and the best one gets a crown.
// All of them use the scene's clock.
namespace Gushmere::Client {

// Drops a sheet into view, in a cloud of dust.
Engine::Routine DropSheet(Engine::Component& on, Engine::Handle<Engine::Node> sheet,
                          Engine::Handle<Engine::Particles> dust, float height, float seconds,
                          int turn);  // the sheet's position in a series; later sheets have a higher-pitched sound

// The stamp for a remarkable level: widgets/badge_stamp.
class BadgeStamp : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, stampSplatterImage), (Engine::Child<Engine::Image>, stampImage),
                     (Engine::Child<Engine::Label>, stampLabel), (Engine::Child<Engine::Label>, stampTooltipText),
                     (float, stampStartScale, 2.6f), (float, stampFinalScaleRandomness, 0.08f),
                     (float, stampAngleRandomness, 14),  // in degrees
                     (float, stampAnimDuration, 0.22f))  // in seconds

    // Hides the stamp and chooses its badge. Ignores badges of newer servers for which there is no picture.
    void SetStamp(const std::string& badge);
    bool HasStamp() const { return stampImage->Picture; }
    Engine::Routine Press();
    void ShowAtOnce();  // shows the stamp, if there is one, without the animation
};

// The wreath behind the best player's portrait, which grows and unfolds until light runs over it: widgets/laurel.
class WinnerLaurel : public Engine::Component {
public:
    // All times are in seconds, and the angle is in degrees.
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, winnerLaurelLeft), (Engine::Child<Engine::Node>, winnerLaurelRight),
                     (float, laurelAngleStart, 60), (float, laurelScaleDuration, 0.6f),
                     (float, laurelRotationDuration, 0.9f), (float, laurelSheenDelay, 0.9f),
                     (float, laurelSheenDuration, 0.7f))

    // Also unrolls the banner below the portrait.
    Engine::Routine Crown(Engine::Handle<Engine::Node> banner);
    void ShowAtOnce(Engine::Node& banner, bool isWinner);

private:
    void Unfold(float time);
};

}  // namespace Gushmere::Client
