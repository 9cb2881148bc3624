#pragma once
#include <string>

#include "engine/motion/Figure.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Who plays against the player, behind his table. He pops up, then he speaks.
//
//   dealer->Say(Localization::GetString("dicegame_win"), Dealer::Mood::Suffers);
class Dealer : public Engine::Component {
public:
#define DEALER_FIELDS(F)                               \
    F(Engine::Child<Engine::Node>, cardGuy, {})        \
    F(Engine::Child<Engine::Figure>, cardGuyParts, {}) \
    F(Engine::Child<Engine::Node>, textBaloon, {})     \
    F(Engine::Child<Engine::Label>, cardGuyText, {})
    GUSHMERE_FIELDS(DEALER_FIELDS)
#undef DEALER_FIELDS

    enum class Mood { Calm, Gloats, Suffers };
    void Say(const std::string& text, Mood mood = Mood::Calm);

    void Start() override;
    void Update() override;

private:
    Engine::Routine PopUp();
    Engine::Routine Grow(Engine::Node& node);
    void ShowMood(Mood mood);

    double silentAt = 0;
};

}  // namespace Gushmere::Client
