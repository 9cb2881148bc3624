#include <cmath>

#include "client/app/TimeManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/LeaseDates.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/hints/LevelProblems.hpp"
#include "client/level/pipes/PipeOffers.hpp"
#include "client/level/views/PipeScript.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Returns the text of the offer to widen a pipe, with the day on which the pipe opens again. Extra days that were
// bought with a diamond have no date, so they aren't mentioned. While the calendar is stopped, no day is known.
static std::string DescribeWidening(const Level& level, const Pipe& pipe) {
    if (!pipe.Done) return Localization::GetString("upgrade_not_dug");
    if (level.IsTimeHeld()) return Localization::GetString("upgrade");
    const auto toDay = [&](Fix32 time) { return Fix32::FloorToInt(time / level.DayDuration()); };
    const double days = CountSecondsToWiden(level, pipe) / level.DayDuration().Double();
    const int day = toDay(level.CurrentTime()) + static_cast<int>(std::ceil(days));
    const Fix32 leaseEnd = level.MonthEndTime(level.Data().LastMonth);
    if (day < toDay(leaseEnd)) return Localization::GetString("upgrade_shut", {"date", FormatDay(level, day)});
    return Localization::GetString(day < toDay(level.LeaseEndTime()) ? "upgrade" : "upgrade_too_late");
}

// Offers to widen the pipe that was clicked, and makes this pipe glow.
class UpgradePipeScript : public PipeOffers {
public:
    bool SetFocus(Vec2 at, float reach) override {
        if (IsBusy()) return false;
        PipeScript* nearest = nullptr;
        for (PipeScript* pipe : GetScene().GetRoot().GetAllBelow<PipeScript>()) {
            const float distance = pipe->GetDistance(at);
            if (distance > reach || !CanUpgrade(*pipe)) continue;
            nearest = pipe;
            reach = distance;
        }
        if (!nearest) return false;
        if (currentPipe) currentPipe->mouseOver = false;
        currentPipe = nearest;
        nearest->mouseOver = true;
        UpgradeButtonUI::Of(GetScene())
            .Show({.Description = [this, nearest] { return DescribeWidening(GetLevel(), nearest->Shown()); },
                   // A pipe that is being drilled or widened can't be upgraded yet.
                   .Price =
                       [this, nearest] {
                           Pipe& pipe = nearest->Shown();
                           if (!pipe.Done || pipe.Upgrading) return -1.0;
                           return GetLevel().EstimatePipeUpgradePrice(pipe).Price.Double();
                       },
                   .BuyCallback = [this, nearest] { return GetLevel().UpgradePipe(nearest->Shown()); },
                   .IsOffered = [this, nearest] { return nearest->mouseOver && CanUpgrade(*nearest); },
                   .Owner = &nearest->GetNode(),
                   .TargetPosition = at});
        return true;
    }

    bool ExplainMissingOffer(Vec2 at, float reach) override {
        if (IsBusy() || LessonLocks::Of(GetScene()).Any(&LessonLock::Hints)) return false;
        for (const PipeScript* pipe : GetScene().GetRoot().GetAllBelow<PipeScript>()) {
            const Pipe& shown = pipe->Shown();
            if (shown.Destroyed || pipe->GetDistance(at) > reach) continue;
            HintBalloon::Of(GetScene())
                .Refuse(shown.Upgrading ? "pipe_widening" : "pipe_widest", at, HintBalloon::PipeReach);
            return true;
        }
        return false;
    }

    void Update() override {
        if (!currentPipe || UpgradeButtonUI::Of(GetScene()).IsShown()) return;
        currentPipe->mouseOver = false;
        currentPipe = nullptr;
    }

private:
    bool IsBusy() const {
        return GetLevel().IsReplay || TimeManager::Of(GetScene()).BlocksPointer() ||
               PlacementMode::Of(GetScene()).IsActive();
    }

    bool CanUpgrade(const PipeScript& pipe) const {
        const Pipe& shown = pipe.Shown();
        const bool getsLastTier = shown.Upgrading && shown.Tier + 2 >= GetLevel().Config().PipeUnitPrice.Count();
        return !shown.Destroyed && !getsLastTier && !PipeIsMaxTier(GetLevel().Config(), shown);
    }

    Handle<PipeScript> currentPipe;
};
ENGINE_COMPONENT(UpgradePipeScript);

}  // namespace Gushmere::Client
