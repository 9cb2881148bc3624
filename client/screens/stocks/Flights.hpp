#pragma once
#include <string_view>

#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// The air over an auction: money flies to whoever is paid, papers to whoever bought. All of it was booked long ago.
class Flights : public Engine::Component {
public:
    static constexpr float FlightTime = 0.65f, Gap = 0.07f;
    // How long until the last has arrived.
    static float GetSeconds(int count) { return FlightTime + Gap * static_cast<float>(count - 1); }
    static int CountBundles(int price);

    void Send(std::string_view thing, Engine::Node& from, Engine::Node& to, int count);

private:
    Engine::Routine Fly(Engine::Node& thing, Engine::Vec2 start, Engine::Vec2 end, float delay);
};

}  // namespace Gushmere::Client
