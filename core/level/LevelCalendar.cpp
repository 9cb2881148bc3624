/*
 * Turns the level's running time into months and days, and decides when the level ends. The lease
 * ends after LastMonth plus any extra time: RevokeLease lowers LastMonth, UseDiamond adds extra
 * time, and EndNow sets a separate early end. DoEndGameTick compares these with the current time,
 * starts the removal of the fog, and marks the level as done. Refunds are calculated from
 * LastMonth, so they must be determined before it changes. In long levels, PreventTimeOverflow
 * shifts the clock and the stored times back together.
 */
#include <stdexcept>

#include "core/level/Level.hpp"

namespace Gushmere {
namespace {

constexpr Fix32 OpenThickness = Fix32::FromRaw(6);  // about 0.0001; thinner panels count as open

}  // namespace

// Returns the time from the start of the level to the end of the given month, which counts from 1.
// With months of 31 and 28 days, month 2 ends after 59 days.
Fix32 Level::MonthEndTime(int month) const {
    if (month < 1 || month > config.Calendar.Count()) {
        throw std::invalid_argument("month must lie in range [1, Config.Calendar.Length].");
    }
    int days = 0;
    for (int m = 0; m < month; ++m) days += config.Calendar[m];
    return dayDuration * days;
}

Fix32 Level::LeaseEndTime() const { return MonthEndTime(data->LastMonth) + data->ExtraTime; }

bool Level::InExtraTime() const {
    const Fix32 leaseEnd = MonthEndTime(data->LastMonth);
    // Both limits are exclusive, so the exact end of the lease isn't extra time yet. Without extra
    // time, no moment satisfies both conditions.
    return CurrentTime() > leaseEnd && CurrentTime() < leaseEnd + data->ExtraTime;
}

// Returns the price of the land for each month of the lease. The total price is the same for a short lease as for a
// whole year.
Fix64 Level::MonthlyLandLeaseValue() const {
    int months = TotalMonths();
    // Uses LastMonth of the config, not of the data, because RevokeLease lowers the latter and the
    // monthly price must not rise as a result.
    if (AppliesRule(RuleChange::RefundCoversUnusedLease)) months = std::clamp(config.LastMonth, 0, months);
    // Avoids a division by 0 below. The division works on whole raw units and drops the remainder:
    // a price of 1000 over 3 months becomes 1000 * 65536 / 3 = 21845333 units, or slightly less
    // than 333.3333.
    if (months == 0) return Fix64::Zero();
    // The result is rounded to 16 fraction bits, like all prices.
    return Fix64::FromRaw(int64_t{data->EstatePrice} * Fix32::RawOne / months * Fix32::RawOne);
}

// The current month is never refunded. In month 4 of a lease until month 6, in a calendar of 12
// months, the refund covers 2 months under the rule RefundCoversUnusedLease, and 8 without it.
Fix64 Level::LandLeaseValueRemaining() const {
    if (!AppliesRule(RuleChange::RefundCoversUnusedLease))
        return MonthlyLandLeaseValue() * (TotalMonths() - currentDate.Month);
    // On extra days the current month can be greater than LastMonth, which would otherwise give a
    // negative refund.
    return MonthlyLandLeaseValue() * std::max(0, data->LastMonth - currentDate.Month);
}

// There is no bonus once the last month has begun. RevokeLease makes the current month the last
// one, so it must ask for the bonus first.
Fix64 Level::EarlyWithdrawalBonus() const {
    return currentDate.Month < data->LastMonth ? Fix64(config.EarlyWithdrawalBonus) : Fix64::Zero();
}

void Level::UpdateCurrentDate() {
    // This day counts from 0 at the start of the level, while the month and day of currentDate
    // count from 1.
    currentDay = Fix32::FloorToInt(CurrentTime() / dayDuration);
    const int months = config.Calendar.Count();
    if (months == 0) return;
    // The last day of the calendar stays the date once the time has reached the end of the level
    // or has run past all months.
    currentDate = {months, config.Calendar[months - 1]};
    if (CurrentTime() >= config.LevelDuration) return;
    int day = currentDay;
    for (int m = 0; m < months; ++m) {
        const int days = config.Calendar[m];
        // Subtracts whole months until the rest fits into one. With months of 31 and 28 days, day
        // 40 leaves 9 after the first month, which gives month 2, day 10.
        if (day < days) {
            currentDate = {m + 1, day + 1};
            return;
        }
        day -= days;
    }
}

// Reduces all times of a deep level by the same amount, before they exceed the range of Fix32.
void Level::PreventTimeOverflow() {
    constexpr Fix32 full(32000), half(16000);
    // With a TickDelay above 16000, not even one tick would fit into the shift.
    if (CurrentTime() < full || config.TickDelay > half) return;
    // Shifts by whole ticks, so that all times keep their distance to the ticks. A TickDelay of 3
    // gives 5333 ticks and a shift of 15999.
    const int ticks = half.m_rawValue / config.TickDelay.m_rawValue;
    const Fix32 time = config.TickDelay * ticks;
    // Counting these ticks as held sets the clock back, so every stored time that is still
    // compared with it must be reduced by the same amount. A new field that holds such a time
    // needs to be added here.
    data->HeldTicks += ticks;
    data->EarlyEndTime -= time;
    for (Mole& mole : data->Moles) {
        // Finished moles are left out, as repeated shifts would push their times ever further
        // below 0.
        if (!mole.Done) mole.CreationTime -= time;
    }
    for (Dynamite& dynamite : data->Dynamite) {
        if (dynamite.Done && dynamite.DidExplosion) continue;
        dynamite.CreationTime -= time;
        dynamite.ExplosionTime -= time;
        // A negative GoalTime isn't shifted, so it stays as it was set.
        if (dynamite.GoalTime >= 0) dynamite.GoalTime -= time;
    }
}

void Level::RevokeLease() {
    if (!AcceptsCommand(CommandIDs::REVOKELEASE)) return;
    StoreReplay(CommandIDs::REVOKELEASE, -1);
    // Must come before LastMonth changes, because the share to pay back is calculated from the
    // months that remain until then.
    RefundCompany();
    const int oldLastMonth = data->LastMonth;
    // On extra days after the end of the lease, the current month is greater than LastMonth, which must not increase.
    const int newLastMonth = std::min(oldLastMonth, currentDate.Month);
    // Both amounts depend on the old LastMonth. After the assignment below, the bonus would always
    // be 0.
    const Fix64 payback = LandLeaseValueRemaining(), bonus = EarlyWithdrawalBonus();
    // The current month becomes the last one although it has already begun. DoEndGameTick raises
    // this event only when a new month begins, so it is raised here instead.
    if (newLastMonth != oldLastMonth) LastMonthStarted.Raise(*this, {});
    data->LastMonth = newLastMonth;
    if (Stats) {
        // A result of 0 doesn't overwrite an amount that was recorded before.
        if (payback > 0) Stats->LandLeasePayback = payback;
        if (bonus > 0) Stats->EarlyWithdrawalBonus = bonus;
    }
    LandLeaseWithdrawn.Raise(*this, {});
}

void Level::EndNow() {
    // Once the fog is being removed the level is already ending, so the command has no effect.
    if (data->FogRemover.Started || !AcceptsCommand(CommandIDs::ENDLEVEL)) return;
    SetCalendarStopped(false);  // otherwise the level could never end
    StoreReplay(CommandIDs::ENDLEVEL, -1);
    RefundCompany();
    // Must be set before InitFogRemover, which shortens or lengthens the duration by
    // FogRemoverFastFactor only if the level ends early.
    data->EndsEarly = true;
    InitFogRemover();
    // Needs the duration that InitFogRemover has just set. A deep level doesn't wait for the fog
    // and ends at the next check in DoEndGameTick.
    data->EarlyEndTime = IsDeepMode() ? CurrentTime() : CurrentTime() + data->FogRemover.Duration;
}

bool Level::UseDiamond() {
    // Only one diamond can be used per level, however many the player owns.
    if (data->OwnedDiamonds < 1 || data->UsedDiamond || !AcceptsCommand(CommandIDs::USEDIAMOND)) return false;
    if (AppliesRule(RuleChange::ExtraTimeDelaysFogRemoval)) {
        // A level that the player has ended can't be extended any more.
        if (data->EndsEarly) return false;
        // DoEndGameTick starts the removal again when the later end comes near.
        data->FogRemover.Started = false;  // extra time bought with a diamond also delays the fog's removal
    }
    data->UsedDiamond = true;
    --data->OwnedDiamonds;
    data->ExtraTime += config.ExtraDaysFromDiamond * dayDuration;
    StoreReplay(CommandIDs::USEDIAMOND, -1);
    UsedDiamond.Raise(*this, {});
    return true;
}

void Level::InitFogRemover() {
    if (Stats) {
        // FogUncoverFraction is 1 if the whole ground is free of fog, and 0 otherwise. Reports rely on these values.
        const bool hasPanels = data->Ground.USize > 0 && data->Ground.VSize > 0;
        Stats->FogUncoverFraction = Fix32(hasPanels && data->Ground.IsClear(OpenThickness) ? 1 : 0);
    }
    FogRemoverStarted.Raise(*this, {});
    FogRemover& remover = data->FogRemover;
    remover.Started = true;
    remover.StartTime = CurrentTime();
    // Reads EndsEarly, so callers must set it beforehand.
    remover.Duration = config.FogRemoverDuration * (data->EndsEarly ? config.FogRemoverFastFactor : Fix32::One());

    // The holes draw from the level's own generator. Changing the number or order of these draws
    // would change the holes, and all later random results of the level.
    LCPrng& random = data->Random;
    // The removal can start a second time after a diamond has delayed it, so the old holes must
    // go.
    remover.Holes.clear();
    for (int k = 0; k < Fix32::FloorToInt(config.FogRemoverNumHoles); ++k) {
        FogRemover::Hole hole;
        hole.Center.I = random.Range(-config.LevelHalfWidth, config.LevelHalfWidth);
        hole.Center.J = random.Range(Fix32::Zero(), config.LevelHeight);
        hole.TimeFraction =
            random.Range(config.FogRemoverPerforateStartFraction, config.FogRemoverPerforateEndFraction);
        hole.Size = random.Range(config.FogRemoverMinHoleSize, config.FogRemoverMaxHoleSize);
        remover.Holes.push_back(hole);
    }
    // Moves overlapping holes in the fog apart, a little further in each step.
    for (int step = 0; step < Fix32::FloorToInt(config.FogRemoverRepelSteps); ++step) {
        // Visits each pair of holes once, by comparing each hole with those before it.
        for (size_t a = 0; a < remover.Holes.size(); ++a) {
            for (size_t b = 0; b < a; ++b) {
                FogRemover::Hole& hole = remover.Holes[a];
                FogRemover::Hole& earlier = remover.Holes[b];
                const Fix32 sizes = hole.Size + earlier.Size;
                const Fix32 distance = hole.Center.DistanceTo(earlier.Center);
                if (distance >= sizes) continue;
                // The push is strongest for holes with the same center and fades to 0 where they
                // just touch. For sizes 3 and 2 at a distance of 2, it is 1 - 2 / 5 = 0.6 of the
                // full strength.
                const Fix32 strength = config.FogRemoverRepelStrength * (Fix32::One() - distance / sizes);
                const GamePosition push = (earlier.Center - hole.Center).Normalized() * strength;
                // Both holes move by the same amount in opposite directions. Later pairs in this
                // step already see the new positions.
                hole.Center -= push;
                earlier.Center += push;
            }
        }
    }
}

// Needs the month from before the date was last updated, to notice the start of a new month.
void Level::DoEndGameTick(int previousMonth) {
    if (IsDeepMode()) {
        // A deep level has no end of lease and finishes only after EndNow. The check of Done keeps
        // the steps below from running twice.
        if (!data->EndsEarly || CurrentTime() < data->EarlyEndTime || data->Done) return;
        data->Done = true;
        if (DeepModeStats) DeepModeStats->Finalize(*this);
        LastMonthEnded.Raise(*this, {});
        return;
    }
    const Fix32 end = LeaseEndTime();
    // Starts the removal early enough to finish at the end of the lease. Once started it isn't
    // started again, unless a diamond resets it.
    if (!data->FogRemover.Started && CurrentTime() >= end - config.FogRemoverDuration) InitFogRemover();
    // An early end counts from its exact time on, but the lease must be exceeded, so a tick
    // exactly at its end still belongs to the level.
    if ((data->EndsEarly && CurrentTime() >= data->EarlyEndTime) || CurrentTime() > end) {
        data->Done = true;
        if (Stats && !Stats->Finalized) Stats->Finalize(*this);
        LastMonthEnded.Raise(*this, {});
    } else if (previousMonth < currentDate.Month && currentDate.Month == data->LastMonth) {
        // Raised only in the tick in which the last month begins, since previousMonth is smaller
        // only then.
        LastMonthStarted.Raise(*this, {});
    }
}

}  // namespace Gushmere
