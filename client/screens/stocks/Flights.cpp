#include "client/screens/stocks/Flights.hpp"

#include <algorithm>

#include "client/foundation/audio/Sounds.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Flights);

namespace {

constexpr float Spread = 46;

}  // namespace

int Flights::CountBundles(int price) { return price <= 0 ? 0 : std::clamp(price / 3000, 3, 16); }

void Flights::Send(std::string_view thing, Node& from, Node& to, int count) {
    const Vec2 start = GetNode().FromPixels(from.GetPixelPosition()), end = GetNode().FromPixels(to.GetPixelPosition());
    for (int i = 0; i < count; ++i) {
        StartRoutine(Fly(GetNode().AddTemplate(thing), start, end, static_cast<float>(i) * Gap));
    }
}

Routine Flights::Fly(Node& thing, Vec2 start, Vec2 end, float delay) {
    Engine::Random& random = GetScene().Random;
    const Vec2 aim = end + Vec2{random.Range(-Spread, Spread), random.Range(-Spread, Spread) / 2};
    const float arc = random.Range(90.f, 260.f), turn = random.Range(-300.f, 300.f);
    thing.SetActive(false);
    co_await Seconds{delay};
    thing.SetActive(true);
    PlaySound(*this, "money/throw", {.Volume = 0.6f});
    for (float time = 0; time < FlightTime; time += GetClock().Delta) {
        const float share = Ease::InOut(time / FlightTime);
        thing.SetPosition(start + (aim - start) * share + Vec2{0, arc * 4 * share * (1 - share)});
        thing.SetAngle(turn * (1 - share));
        thing.SetScale(0.7f + 0.5f * 4 * share * (1 - share));
        co_await NextFrame{};
    }
    PlaySound(*this, "money/stack", {.Volume = 0.4f});
    thing.Destroy();
}

}  // namespace Gushmere::Client
