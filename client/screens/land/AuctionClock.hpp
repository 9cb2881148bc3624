#pragma once
#include <vector>

#include "engine/render/Graphic.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// The mayor's clock has a segment for each tenant, which is coloured while the tenant holds land. The hand advances
// with each coloured segment, and the clock rings when the hand reaches the top again.
class AuctionClock : public Engine::Graphic {
public:
    GUSHMERE_DERIVED_MEMBERS(Engine::Graphic, (Engine::Child<Engine::Node>, hand),
                             (Engine::Child<Engine::Node>, whole))  // shakes while the clock rings

    AuctionClock() { BlocksTouch = false; }

    void SetHolders(std::vector<Engine::Color> colors, int tenants);
    void Ring() { ringing = RingTime; }

    void Update() override;
    void Draw(Engine::Painter& painter) override;

private:
    static constexpr float RingTime = 0.9f;
    std::vector<Engine::Color> holders;
    int fields = 1;
    float shown = 0, ringing = 0;  // the hand's position in segments, and the remaining seconds of ringing
};

}  // namespace Gushmere::Client
