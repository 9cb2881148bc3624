#include "client/level/views/MoleBehaviour.hpp"

#include "client/level/views/Digging.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MoleBehaviour);

void MoleBehaviour::Bound() {
    figure->SetName("world/" + GetMoleLook(GetLevel().Config()));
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
    ShowDigging(GetNode(), *figure, ToWorld(Shown().Position));
    targetIndicator->SetWorldPosition(ToWorld(Shown().Goal));
    if (!Shown().Done) groundHighLight->ShowAt(Shown().Position);
    KeepPlaying(digging, "level/mole_dig", IsWorkHeard() && !Shown().Done);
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
