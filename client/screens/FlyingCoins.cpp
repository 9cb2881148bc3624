#include "client/screens/FlyingCoins.hpp"

#include <cmath>

#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(FlyingCoins);

constexpr float Spread = 26, Spin = 11;  // Spread is in interface units, Spin in radians per second.

void FlyingCoins::Throw(const Node& from, const Node& to, int count) {
    const auto scatter = [this] { return GetScene().Random.Range(-Spread, Spread); };
    const Vec2 start = GetNode().FromPixels(from.GetPixelPosition()), end = GetNode().FromPixels(to.GetPixelPosition());
    for (int i = 0; i < count; ++i) {
        flying.push_back(
            {start + Vec2{scatter(), scatter()}, end + Vec2{scatter(), 0}, static_cast<float>(i) * -delay, scatter()});
    }
}

void FlyingCoins::Update() {
    for (Flight& one : flying) one.Time += GetClock().RealDelta;
    const auto landed = std::erase_if(flying, [this](const Flight& one) { return one.Time >= duration; });
    if (landed == 0) return;
    // Coins land in quick succession, so each is quieter the more are still to come.
    const float volume = 0.7f / std::sqrt(static_cast<float>(flying.size() + 1));
    GetApp().Audio.Play(landingSound, {.Volume = volume});
    Landed.Raise(*this, static_cast<int>(flying.size()));
}

void FlyingCoins::Draw(Painter& painter) {
    const float aspect = coin && coin->Size.Y > 0 ? coin->Size.X / coin->Size.Y : 1;
    for (const Flight& one : flying) {
        if (one.Time < 0) continue;
        const float share = one.Time / duration;
        const Vec2 at =
            Lerp(one.From, one.To, share * share * (3 - 2 * share)) + Vec2{0, height * 4 * share * (1 - share)};
        const float width = size * std::max(0.15f, std::abs(std::cos(one.Turn + one.Time * Spin)));
        painter.DrawSprite(coin, Rect::Around(at, {width * aspect, size}), Tint);
    }
}

}  // namespace Gushmere::Client
