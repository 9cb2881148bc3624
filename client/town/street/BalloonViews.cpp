#include "client/town/street/BalloonViews.hpp"

#include "client/campaign/TownEvents.hpp"
#include "client/campaign/TownState.hpp"
#include "client/foundation/looks/TransformAnimations.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(BalloonViews);

void BalloonViews::Start() {
    Listen(TownEvents::Of(GetScene()).Changed, &BalloonViews::Refresh);
    Listen(balloon->Require<Touchable>().Clicked, [this] { MainStreet::Of(GetScene()).Visit(BuildingType::BALLOON); });
    Refresh();
}

void BalloonViews::Refresh() {
    const auto town = TownState::Now();
    if (!town) return;
    balloon->SetActive(town->Data.ReadyToPlayDeepMode() || town->Data.IsEndGame());
    backgroundBalloon->SetActive(town->WillPlayDeepModeNextOccasion() && !town->Data.IsEndGame());
}

// Makes the balloon fly away, slowly at first.
Routine BalloonViews::FlyOff() {
    if (auto* swaying = balloon->Get<TransformPositionAnimation>()) swaying->SetEnabled(false);
    PlaySound(*this, "travel/balloon_burner");
    const Vec2 from = balloon->GetWorldPosition(), way = sky->GetWorldPosition() - from;
    for (float past = 0; past < flight; past += GetClock().Delta) {
        const float share = past / flight;
        balloon->SetWorldPosition(from + Vec2{way.X * share * share * share, way.Y * share * share});
        co_await NextFrame{};
    }
}

}  // namespace Gushmere::Client
