#include "client/level/views/MoleBehaviour.hpp"

#include <algorithm>
#include <cmath>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MoleBehaviour);

void MoleBehaviour::Bound() {
    const LevelConfig& rules = GetLevel().Config();
    figure->SetName(rules.MolePickupDiamond > Fix32::Zero()        ? "world/mole_diamond"
                    : rules.MoleWaterRadiusSquared > Fix32::Zero() ? "world/mole_water"
                                                                   : "world/mole");
    if (Shown().Done) return GetNode().Destroy();
    if (GetLevelScript().isReplaySkipping) GetNode().SetActive(false);
    Listen(Shown().MoleDone, [this] {
        if (!GetNode().IsActive()) return GetNode().Destroy();
        groundHighLight->Hide();
        StartRoutine(Leave());
    });
    targetIndicator->SetActive(GetLevel().IsDeepMode());
    Listen(Shown().MoleTargetChanged, [this] { targetIndicator->SetActive(false); });
}

void MoleBehaviour::Update() {
    const Vec2 was = GetNode().GetPosition(), now = ToWorld(Shown().Position);
    const bool moves = Distance(was, now) > 0.01f;
    if (std::abs(now.X - was.X) > 0.01f) {
        const float size = figure->GetNode().GetScale().Y;
        figure->GetNode().SetScale({std::copysign(size, now.X - was.X), size});
    }
    GetNode().SetPosition(Lerp(was, now, std::min(1.f, GetClock().Delta * 18)));
    targetIndicator->SetWorldPosition(ToWorld(Shown().Goal));
    if (!Shown().Done) groundHighLight->ShowAt(Shown().Position);
    if (!GetScene().IsPaused()) figure->GetNode().Require<ClipPlayer>().Play(moves ? "dig" : "sniff", 1, 0.15f);
}

Routine MoleBehaviour::Leave() {
    co_await Seconds{0.6f};
    for (float left = 1; left > 0; left -= GetClock().Delta * 2.5f) {
        GetNode().SetOpacity(left);
        co_await NextFrame{};
    }
    GetNode().Destroy();
}

}  // namespace Gushmere::Client
