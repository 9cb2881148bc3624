#pragma once
#include <vector>

#include "engine/render/Graphic.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// The dial of the mayor's clock has a field for each tenant, coloured while he holds land. Its hand goes on with each;
// when it is back at the top, it rings.
class AuctionClock : public Engine::Graphic {
public:
    GUSHMERE_DERIVED_MEMBERS(Engine::Graphic, (Engine::Child<Engine::Node>, hand),
                             (Engine::Child<Engine::Node>, whole))  // shakes when it rings

    AuctionClock() { BlocksTouch = false; }

    void SetHolders(std::vector<Engine::Color> colors, int tenants);
    void Ring() { ringing = RingTime; }

    void Update() override;
    void Draw(Engine::Painter& painter) override;

private:
    static constexpr float RingTime = 0.9f;
    std::vector<Engine::Color> holders;
    int fields = 1;
    float shown = 0, ringing = 0;  // fields that the hand has passed; seconds
};

}  // namespace Gushmere::Client
