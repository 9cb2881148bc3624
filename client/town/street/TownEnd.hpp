#pragma once
#include "client/town/Feast.hpp"
#include "client/town/street/StreetSounds.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Shows the winner of a campaign above the roofs, with buttons for leaving the town.
class TownEnd : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, sign), (Engine::Handle<Engine::Node>, ways),
                     (Engine::Handle<Engine::Button>, beginAgain), (Engine::Handle<Engine::Button>, toMenu),
                     (Engine::Handle<Feast>, feast), (Engine::Handle<StreetSounds>, sounds))

    void Show();
    // Starts the music, and fireworks if the player has won, as soon as the street is visible. Must be called at the
    // moment of victory or defeat. Characters who comment on the result speak first.
    void Celebrate() { isDue = true; }
    bool MaySpeak() const;  // whether the music has played long enough for speeches to begin

    void Created() override;
    void Update() override;

private:
    void Play();

    bool isDue = false, wasPlayed = false;
    double silentUntil = 0;
};

}  // namespace Gushmere::Client
