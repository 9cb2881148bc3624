#pragma once
#include "client/town/Feast.hpp"
#include "client/town/street/StreetSounds.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The campaign is over: who has won stands above the roofs, with the ways out of town.
class TownEnd : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, sign), (Engine::Handle<Engine::Node>, ways),
                     (Engine::Handle<Engine::Button>, beginAgain), (Engine::Handle<Engine::Button>, toMenu),
                     (Engine::Handle<Feast>, feast), (Engine::Handle<StreetSounds>, sounds))

    void Show();
    // The same when it has just come to that: once the street is seen, with a tune, and a feast for who has won.
    // Who has something to say about it speaks first, then the feast begins.
    void Celebrate() { isDue = true; }
    bool IsHeard() const;  // else nobody speaks now

    void Created() override;
    void Update() override;

private:
    void Play();

    bool isDue = false, wasPlayed = false;
    double silentUntil = 0;
};

}  // namespace Gushmere::Client
