#pragma once
#include <string>

#include "engine/audio/Audio.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The opponent behind the table, who appears and then speaks.
//
//   dealer->Say(Localization::GetString("dicegame_win"), Dealer::Mood::Suffers);
class Dealer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, cardGuy), (Engine::Child<Engine::Figure>, cardGuyParts),
                     (Engine::Child<Engine::Node>, textBalloon), (Engine::Child<Engine::Label>, cardGuyText))

    enum class Mood { Calm, Gloats, Suffers };
    void Say(const std::string& text, Mood mood = Mood::Calm);

    void Start() override { StartRoutine(PopUp()); }
    void Update() override;

private:
    Engine::Routine PopUp();
    Engine::Routine Grow(Engine::Node& node);
    void ShowMood(Mood mood);
    void Speak();

    double silentAt = 0;
    Engine::VoiceId voice = 0;
};

}  // namespace Gushmere::Client
