#include "client/screens/land/AuctionClock.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(AuctionClock);

void AuctionClock::SetHolders(std::vector<Color> colors, int tenants) {
    holders = std::move(colors);
    fields = std::max(1, tenants);
}

void AuctionClock::Update() {
    const auto target = static_cast<float>(holders.size());
    shown += (target - shown) * std::min(1.f, GetClock().RealDelta * 7);
    hand->SetAngle(-360 * shown / static_cast<float>(fields));
    if (ringing <= 0) return;
    ringing = std::max(0.f, ringing - GetClock().RealDelta);
    whole->SetAngle(7 * std::sin(ringing * 70) * ringing / RingTime);
}

void AuctionClock::Draw(Painter& painter) {
    constexpr int Corners = 12;  // the number of vertices on each curved side of a segment
    const float radius = GetNode().GetRect().Width() / 2;
    const auto at = [&](float field) {
        const float turn = std::numbers::pi_v<float> * 2 * field / static_cast<float>(fields);
        return Vec2{std::sin(turn), std::cos(turn)} * radius;
    };
    std::vector<MeshPoint> points;
    for (size_t i = 0; i < holders.size(); ++i) {
        for (int k = 0; k < Corners; ++k) {
            const float from = static_cast<float>(i) + static_cast<float>(k) / Corners;
            if (from >= shown) break;
            const float to = std::min(shown, from + 1.f / Corners);
            for (const Vec2 point : {Vec2{}, at(from), at(to)}) points.push_back({point, holders[i], {}});
        }
    }
    if (!points.empty()) painter.DrawTriangles(points);
}

}  // namespace Gushmere::Client
