#pragma once
#include "base/Event.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// The opening titles, shown only when the game starts. The misspelling of healtyGamingDisplayTime is required.
class Splash : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, healtyGamingDisplayTime, 2), (float, slideInTime, 0.5f), (float, splashDisplayTime, 1),
                     (float, splashFadeTime, 0.3f), (Engine::Child<Engine::Node>, healthyGaming),
                     (Engine::Child<Engine::Node>, brackwellLogo), (Engine::Child<Engine::Node>, brackwellDot),
                     (Engine::Child<Engine::Node>, halvaneLogo), (Engine::Child<Engine::Node>, halvaneSecondaryLogo))

    bool IsOver() const { return isOver; }
    void End();
    Base::Event<Splash, int> Ended;

    void Created() override;
    void Start() override;

private:
    Engine::Routine Play();
    Engine::Routine Slide(Engine::Handle<Engine::Node> thing, Engine::Vec2 from, float fromAngle);
    Engine::Routine Fade(Engine::Handle<Engine::Node> thing, float to);
    Engine::Routine ShowNotice(Engine::Handle<Engine::Node> notice, float seconds);

    bool isOver = false;
    Engine::RoutineHandle playing;
};

}  // namespace Gushmere::Client
