#include "client/level/views/MoleBehaviour.hpp"

#include "client/foundation/texts/Localization.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/ground/GroundPanels.hpp"
#include "client/level/views/Digging.hpp"
#include "core/maths/TMath.hpp"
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
        Return();
        StartRoutine(Leave());
    });
    hasFound = Shown().Goals > 0;  // a guess, because continued levels don't store what the mole has found
    Listen(GetLevel().TilesUncovered(), [this](Ground& ground, const EventArgs::GroundEventArgs& args) {
        const GroundPanel here = ground.GetPanel(Shown().Position);
        const bool isMine = args.GroundPanels.size() == 1 && args.GroundPanels.front() == here;
        hasFound = hasFound || (isMine && FindWellBehind(GetLevel().Data(), here));
    });
    targetIndicator->SetActive(GetLevel().IsDeepMode());
    Listen(Shown().MoleTargetChanged, [this] { targetIndicator->SetActive(false); });
}

void MoleBehaviour::Update() {
    ShowDigging(GetNode(), *figure, ToWorld(Shown().Position));
    targetIndicator->SetWorldPosition(ToWorld(Shown().Goal));
    if (!Shown().Done) groundHighLight->ShowAt(Shown().Position);
    UpdateContinuousSound(digging, "level/mole_dig", IsWorkAudible() && !Shown().Done);
}

// Shows a message if the mole returns without having found anything. A mole that returns early is carrying an object,
// so it needs no message.
void MoleBehaviour::Return() {
    const LevelConfig& rules = GetLevel().Config();
    if (hasFound || GetLevel().IsDeepMode() || Shown().GoalTime < rules.MoleCellTime) return;
    const Fix32 edge = rules.LevelHalfWidth - 100;
    const GamePosition at{TMath::Clamp(Shown().Position.I, -edge, edge), Shown().Position.J};
    ParticleManager::Of(GetScene()).Explain(Localization::GetString("mole_found_nothing"), at);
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
