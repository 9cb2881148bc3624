#include <algorithm>

#include "client/app/TimeManager.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/GushmereButton.hpp"
#include "client/hud/upgrades/OfferButton.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/hints/LevelHints.hpp"
#include "client/level/views/RigScript.hpp"
#include "client/level/views/SiloScript.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/Camera.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

namespace {
constexpr float Height = 9;  // the height of a building, in world units
}

// Explains why a click has no effect: on a button that has reached its limit, or on a building for which nothing is
// left to buy. A click on a rig without a pipe shows how to drag one, and a click on a building with offers opens an
// offer.
class FailedClicks : public LevelComponent {
public:
    void Start() override {
        Listen(GuyManager::Of(GetScene()).ground->Clicked,
               [this](Touchable&, const PointerEvent& event) { HandleGroundClick(event); });
    }

    void Update() override {
        if (GetLevel().IsReplay || TimeManager::Of(GetScene()).BlocksPointer()) return;
        for (const Touch& touch : GetApp().Input.GetTouches()) {
            if (touch.Phase != TouchPhase::Ended) continue;
            const Touchable* at = GetApp().Pointers.FindAt(touch.Position);
            const auto* button = at && !at->IsInteractable() ? at->GetNode().Get<GushmereButton>() : nullptr;
            if (button && !button->Refusal.empty())
                HintBalloon::Of(GetScene()).ShowHintBelow(button->Refusal, button->GetNode());
        }
    }

private:
    // Clicks the building's first offer. Returns false if it has none.
    bool ClickOffer(Node& building) {
        const auto offers = building.GetAllBelow<OfferButton>();
        const auto first = std::ranges::find_if(offers, &OfferButton::IsOffered);
        if (first == offers.end()) return false;
        (*first)->GetNode().Require<Button>().Click();
        return true;
    }

    void HandleGroundClick(const PointerEvent& event) {
        const bool isPlayerBusy = GetApp().Pointers.IsDrag(event) || PlacementMode::Of(GetScene()).IsActive();
        const bool isTaught = LessonLocks::Of(GetScene()).Any(&LessonLock::Hints);
        if (isPlayerBusy || isTaught || GetLevel().IsReplay || GetLevel().IsDeepMode() ||
            TimeManager::Of(GetScene()).BlocksPointer())
            return;
        const Vec2 at = GetScene().GetMainCamera()->ToWorld(event.Position);
        for (const RigScript* rig : GetScene().GetRoot().GetAllBelow<RigScript>()) {
            constexpr float AlarmRadius = 2.5f;
            if (rig->timer->IsActive() && Distance(rig->timer->GetWorldPosition(), at) < AlarmRadius)
                return LevelHints::Of(GetScene()).HintAtFullRig(rig->Shown(), true);
        }
        if (at.Y < 0 || at.Y > Height) return;
        const auto explain = [&](const auto& view, Fix32 halfWidth) {
            const Vec2 foot = view.GetNode().GetWorldPosition();
            if (std::abs(foot.X - at.X) > ToWorld(halfWidth)) return false;
            if (!ClickOffer(view.GetNode()))
                HintBalloon::Of(GetScene()).Refuse("hint_nothing_to_buy", foot, Height / 4);
            return true;
        };
        const LevelConfig& rules = GetLevel().Config();
        for (const RigScript* rig : GetScene().GetRoot().GetAllBelow<RigScript>()) {
            const bool isHere = std::abs(rig->GetNode().GetWorldPosition().X - at.X) < ToWorld(rules.RigHalfWidth);
            if (isHere && GetConnectedPipes(rig->Shown().Elbow()).empty())
                return LevelHints::Of(GetScene()).Explain(rig->Shown().Elbow());
            if (explain(*rig, rules.RigHalfWidth)) return;
        }
        for (const SiloScript* silo : GetScene().GetRoot().GetAllBelow<SiloScript>()) {
            if (explain(*silo, rules.SiloHalfWidth)) return;
        }
    }
};
ENGINE_COMPONENT(FailedClicks);

}  // namespace Gushmere::Client
