#pragma once
#include "client/town/Feast.hpp"
#include "client/town/street/StreetSounds.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Shows the winner of a campaign above the roofs, with the ways to leave the town.
class TownEnd : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, sign), (Engine::Handle<Engine::Node>, ways),
                     (Engine::Handle<Engine::Button>, beginAgain), (Engine::Handle<Engine::Button>, toMenu),
                     (Engine::Handle<Feast>, feast), (Engine::Handle<StreetSounds>, sounds))

    void Show();
    // The same for the moment of victory or defeat: with music when the street is visible, and with fireworks for the
    // winner. People who comment on it speak first.
    void Celebrate() { isDue = true; }
    bool IsHeard() const;  // returns whether the music has been heard, so that people can speak

    void Created() override;
    void Update() override;

private:
    void Play();

    bool isDue = false, wasPlayed = false;
    double silentUntil = 0;
};

}  // namespace Gushmere::Client
