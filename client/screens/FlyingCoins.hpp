#pragma once
#include <vector>

#include "base/Event.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// Shows money that changes hands, as coins that fly across a screen:
//
//   coins->Throw(player.GetNode(), mayor, 6);
class FlyingCoins : public Engine::Graphic {
public:
    GUSHMERE_DERIVED_MEMBERS(Engine::Graphic, (const Engine::Sprite*, coin), (float, size, 44),
                             (float, duration, 0.65f),  // the duration of a flight, in real seconds
                             (float, delay, 0.07f),     // the time between two coins, in seconds
                             (float, height, 170),      // the height of the coins' arc, in interface units
                             (const Engine::Sound*, landingSound))

    FlyingCoins() { BlocksTouch = false; }

    void Throw(const Engine::Node& from, const Engine::Node& to, int count);
    bool AreFlying() const { return !flying.empty(); }
    Base::Event<FlyingCoins, int> Landed;  // raised for each coin, with the number of those still flying

    void Update() override;
    void Draw(Engine::Painter& painter) override;

private:
    struct Flight {
        Engine::Vec2 From, To;
        float Time;  // seconds since the coin started; negative while it is waiting
        float Turn;
    };
    std::vector<Flight> flying;
};

}  // namespace Gushmere::Client
