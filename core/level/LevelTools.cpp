/*
 * Runs the two tools with which a player searches the level: dowsers that walk towards a well, and
 * scanners that uncover the ground around a point. A purchase checks that the command is accepted
 * and affordable, records it for the replay, takes the money, creates the tool and raises events.
 * The tick methods advance the tools by one step of `config.TickDelay`. A dowser's route is drawn
 * from `data->Random` when the dowser is created, and its ticks then follow it. A scanner's radius
 * and price follow from how long its preview was held still.
 */
#include <algorithm>
#include <array>
#include <utility>

#include "base/Log.hpp"
#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {
// Returns how much one step adds to the time for which a scanner counts as held still. Slow movements add more than
// fast ones.
Fix32 StillTimeGrowth(const LevelConfig& config, Fix32 motion, Fix32 delay) {
    // The range runs backwards, from the largest motion that counts down to zero. Motion 0
    // therefore gives 1, and half of `ScannerTimeGrowSpeed * delay` gives 0.5.
    return TMath::Lerp(Fix32::Zero(), Fix32::One(),
                       TMath::Fraction(motion, config.ScannerTimeGrowSpeed * delay, Fix32::Zero()));
}
}  // namespace

Dowser* Level::BuyDowser(Fix32 i) {
    if (!AcceptsCommand(CommandIDs::BUYDOWSER)) return nullptr;
    Base::Log("Level").Trace("Calling BuyDowser");
    if (!CanAffordDowser(*data, config)) {
        Base::Log("Level").Warn("Trying to buy a dowser while not being able to afford it. (${}/${})",
                                data->Money.ToString(), config.DowserPrice.ToString());
        return Refuse(CouldNotAffordException("Could not afford to buy dowser while we are playing a replay"));
    }
    // Checked before anything is recorded or paid. CreateDowser_ repeats the check and returns a
    // refusal instead of a dowser if it fails, so the dereference below depends on it.
    if (!DowserFits(*data, config, i)) return RefuseDowserAt(i);
    StoreReplay(CommandIDs::BUYDOWSER, -1, {i});
    const Fix64 price = Pay(Fix64(config.DowserPrice), &LevelStats::SpentOnDowser);
    Dowser& dowser = *CreateDowser_(i, false);
    if (DowserBought) DowserBought.Raise(*this, {dowser, price});
    ReportPurchase({dowser.Position, Fix32::Zero()}, price);
    return &dowser;
}

Level::Refusal Level::RefuseDowserAt(Fix32 i) const {
    Base::Log("Level").Warn("Trying to place dowser at invalid position {}.", i.ToString());
    return Refuse(CouldNotAffordException("Trying to place dowser at invalid location while playing a replay."));
}

// Creates a dowser. Its random numbers must always be drawn in the same order, because recordings depend on it.
Dowser* Level::CreateDowser_(Fix32 i, bool instant) {
    if (!DowserFits(*data, config, i)) return RefuseDowserAt(i);
    LCPrng& random = data->Random;
    // The well must be picked before the dowser is added. Afterwards the list is no longer empty,
    // and the first dowser would lose its preference for visible wells.
    const Well* well = DowserPickWell(*data, config, i, data->Dowsers.Empty());
    Dowser& dowser = data->Dowsers.Add(*this, i);
    dowser.MoveInstant = instant;

    int n;  // how often the dowser stops to search
    Fix32 end;
    Fix32 distance;
    if (well) {
        dowser.TargetWellIndex = data->Wells.IndexOf(*well);
        distance = Fix32::Abs(well->Position.I - i);
        // One search per `DowserDistancePerSearch`, plus a random extra. With 300 to walk, 100 per
        // search and an extra of 1, the dowser stops 4 times, if the limits allow it.
        const Fix32 searches = distance / config.DowserDistancePerSearch +
                               random.IntRange(config.DowserDeltaSearchTimesMin, config.DowserDeltaSearchTimesMax);
        n = Fix32::FloorToInt(TMath::Clamp(searches, config.DowserMinSearchTimes, config.DowserMaxSearchTimes));
        const Fix32 offset = well->Position.J * config.DowserDepthOffsetFactor;
        const Fix32 limit = config.LevelHalfWidth - 20;
        end = TMath::Clamp(well->Position.I + random.Range(-offset, offset), -limit, limit);
    } else {
        n = Fix32::FloorToInt(config.DowserNoWellSearchTimes);
        // Without a well, the dowser walks out of the level: its end lies 100 beyond a random
        // edge.
        end = random.ChooseFromArray(std::array{Fix32::Neg1(), Fix32::One()}) * (config.LevelHalfWidth + 100);
        distance = Fix32::Abs(end - i);
    }
    // A negative count would turn into a huge size below. With 0, the route consists of just the
    // end point.
    n = std::max(n, 0);

    dowser.Waypoints.resize(static_cast<size_t>(n) + 1);
    dowser.WaitTimes.resize(static_cast<size_t>(n) + 1);
    for (int k = 0; k < n; ++k) {
        // The random scatter is zero at the start and largest halfway. For n = 4 the curve is 0,
        // 3/16, 4/16 and 3/16, so the first stop is the starting point itself unless the clamp
        // below moves it.
        const Fix32 curve = ((n - k) * k) / Fix32(n * n);
        const Fix32 span = config.DowserWaypointTotalFactor * curve *
                           (config.DowserWaypointDistanceBase + distance * config.DowserWaypointDistanceFactor);
        const Fix32 inset = config.DowserInset + config.DowserInsetFactor * (n - k);
        const Fix32 straight = TMath::Lerp(i, end, TMath::Fraction(Fix32(k), Fix32::Zero(), Fix32(n)));
        dowser.Waypoints[static_cast<size_t>(k)] = TMath::Clamp(
            straight + random.Range(-span, span), -config.LevelHalfWidth + inset, config.LevelHalfWidth - inset);
    }
    // Set after the loop and without the clamp, because the end of a dowser without a well lies
    // outside the level.
    dowser.Waypoints.back() = end;
    for (int k = 0; k <= n; ++k) {
        // Both numbers are drawn on every pass, even where one of them has no weight, and in
        // separate statements. As arguments of a single call, their order would be up to the
        // compiler, and replays could diverge.
        const Fix32 atStart = random.Range(Fix32::One(), Fix32(5.33f));
        const Fix32 atEnd = random.Range(Fix32(3.33f), Fix32(10.67f));
        const Fix32 t = TMath::Fraction(Fix32(k), Fix32::Zero(), Fix32(n));
        dowser.WaitTimes[static_cast<size_t>(k)] =
            Fix32::Round(config.DowserWaitTimeFactor * TMath::Lerp(atStart, atEnd, t));
    }
    dowser.CurrentTimer = dowser.WaitTimes.front();
    if (DowserCreated) DowserCreated.Raise(*this, {dowser});
    return &dowser;
}

// Returns the best untouched oil well that no dowser is heading for. With `visibleOnly`, wells in visible ground are
// preferred.
Well* DowserPickWell(LevelData& data, const LevelConfig& config, Fix32 i, bool visibleOnly) {
    const Fix32 deepest = config.DowserMaxSearchDepthFactor * config.LevelHeight;
    Well* best = nullptr;
    Fix64 bestPriority;
    bool bestVisible = false;
    int index = -1;
    for (Well& well : data.Wells) {
        ++index;
        const Fix32 depth = well.Position.J;
        if (well.Supply.Oil <= 0 || well.Supply.Oil != well.Storage.Oil || depth > deepest) continue;
        // Dowsers that are done count as well, so a well stays taken for as long as its dowser is
        // in the list.
        if (std::any_of(data.Dowsers.begin(), data.Dowsers.end(),
                        [&](const Dowser& dowser) { return dowser.TargetWellIndex == index; }))
            continue;
        const bool visible = visibleOnly && depth < data.CurrentGroundHeight;
        const Fix64 priority = -(Fix64(config.DowserPriorityDistanceFactor) * Fix64(Fix32::Abs(well.Position.I - i))) -
                               Fix64(config.DowserPriorityDepthFactor) *
                                   Fix64::Pow(Fix64(depth), Fix64(config.DowserPriorityDepthExponent));
        // Pairs compare visibility first, so a visible well with priority -500 beats a hidden one
        // with -10. Without `visibleOnly`, the priority alone decides. On a tie, the earlier well
        // in the list stays.
        if (best && std::pair(visible, priority) <= std::pair(bestVisible, bestPriority)) continue;
        best = &well;
        bestPriority = priority;
        bestVisible = visible;
    }
    return best;
}

void Level::DoDowserTick() {
    const Fix32 step = config.DowserSpeed * config.TickDelay;
    for (Dowser& dowser : data->Dowsers) {
        if (dowser.Done) continue;
        const auto finish = [&] {
            dowser.Done = true;
            if (dowser.DowserDone) dowser.DowserDone.Raise(*this, {dowser});
        };
        if (dowser.MoveInstant) {
            dowser.Position = dowser.PreviousPosition = dowser.Waypoints.back();
            finish();
            continue;
        }
        const Fix32 target = dowser.Target();
        // Moves by at most one step and lands exactly on the target, which the comparison below
        // needs. With a step of 3, a dowser at 10 goes to 13 for a target of 20, but to 11 for a
        // target of 11.
        dowser.Position = TMath::Clamp(target, dowser.Position - step, dowser.Position + step);
        if (dowser.Position == target) {
            if (dowser.FinalTarget()) {
                finish();
            } else {
                // The positions differ only in the tick of arrival, so the event isn't repeated
                // while the dowser waits.
                if (dowser.Position != dowser.PreviousPosition && dowser.DowserSearching)
                    dowser.DowserSearching.Raise(*this, {dowser});
                dowser.CurrentTimer -= config.TickDelay;
                if (dowser.CurrentTimer <= 0) {
                    dowser.NextWaypoint();
                    if (dowser.DowserWalk) dowser.DowserWalk.Raise(*this, {dowser});
                }
            }
        }
        dowser.PreviousPosition = dowser.Position;
    }
}

Fix32 ScannerTimeRadius(const LevelConfig& config, Fix32 time) {
    // Computed in Fix64 and limited before the conversion, so that a long time gives
    // `ScannerMaxRadius` instead of overflowing Fix32. `time` counts ticks, hence the factor
    // `TickDelay`.
    const Fix64 grown = Fix64(config.ScannerGrowSpeed) * Fix64(time) * Fix64(config.TickDelay);
    return Fix32(TMath::Min(Fix64(config.ScannerBaseRadius) + grown, Fix64(config.ScannerMaxRadius)));
}

Fix64 ScannerTimeCost(const LevelConfig& config, Fix32 time) {
    const Fix64 base(config.ScannerBasePrice);
    // The base radius costs the base price, and the square of the added radius raises it. An `x`
    // of 2 gives 1 + 4 = 5, so with an exponent of 1 the scanner costs five times the base price.
    const Fix64 x = Fix32::Mul64(config.ScannerRadiusPrice, ScannerTimeRadius(config, time) - config.ScannerBaseRadius);
    // Multiplying and then dividing by `base` looks redundant, but preserves the rounding that the rules require.
    const Fix64 value = base * (1 + Fix64::Pow(x, Fix64::Two())) / base;
    return base * Fix64::Pow(value, Fix64(config.ScannerPriceExponent));
}

Fix32 ScannerGhostStillTime(const LevelData& data, const LevelConfig& config, Fix32 currentStillTime,
                            GamePosition previous, GamePosition current, Fix32 deltaTime) {
    const Fix32 motion = config.ScannerMotionFactor * previous.DistanceTo(current);
    if (!InBounds(config, current) || motion >= config.ScannerGrowthMotionThreshold) return currentStillTime;
    const Fix32 grown = currentStillTime + StillTimeGrowth(config, motion, deltaTime);
    return ScannerTimeCost(config, grown) < data.Money ? grown : currentStillTime;
}

ScannerGhost* Level::CreateScannerGhost(GamePosition position) {
    if (!AcceptsCommand(CommandIDs::CREATESCANNERGHOST)) return nullptr;
    StoreReplay(CommandIDs::CREATESCANNERGHOST, -1, {position.I, position.J});
    if (data->ScannerGhost) {
        // The old preview is kept alive until its event has been handled, while
        // `data->ScannerGhost` is already null for the handlers.
        const auto old = std::exchange(data->ScannerGhost, nullptr);
        if (ScannerGhostDestroyed) ScannerGhostDestroyed.Raise(*this, {*old});
    }
    position.J = TMath::Min(position.J, data->CurrentGroundHeight);
    data->ScannerGhost = std::make_unique<Gushmere::ScannerGhost>(*this, position);
    if (ScannerGhostCreated) ScannerGhostCreated.Raise(*this, {*data->ScannerGhost});
    return data->ScannerGhost.get();
}

void Level::DoScannerGhostTick() {
    if (!data->ScannerGhost) return;
    ScannerGhost& ghost = *data->ScannerGhost;
    // Motion fades over several ticks. With a reduction factor of 0.5, a jump that adds 4 leaves
    // 2, 1 and 0.5 in the next ticks, and growth waits until the value is below the threshold.
    ghost.Motion = config.ScannerMotionReductionFactor * ghost.Motion +
                   TMath::Min(config.ScannerMaxMotionIncrease,
                              config.ScannerMotionFactor * ghost.PreviousPosition.DistanceTo(ghost.Position));
    if (InBounds(config, ghost.Position) && ghost.Motion < config.ScannerGrowthMotionThreshold &&
        ghost.StillTime < 30000) {
        const Fix32 grown = ghost.StillTime + StillTimeGrowth(config, ghost.Motion, config.TickDelay);
        const Fix32 radius = ScannerTimeRadius(config, grown);
        // The price depends on the time only through the radius, so it's kept until the radius
        // changes. It belongs to the time that the preview would grow to. If money is short,
        // StillTime stays as it is, and the stored price is compared again in the next tick.
        if (radius != ghost.PricedRadius) {
            ghost.PricedRadius = radius;
            ghost.RadiusPrice = ScannerTimeCost(config, grown);
        }
        if (ghost.RadiusPrice < data->Money) ghost.StillTime = grown;
    }
    ghost.PreviousPosition = ghost.Position;
}

// Buys a scanner at the preview's position. Keeps the preview, so that the player can scan again.
void Level::BuyScanner() {
    if (data->ScannerGhost) BuyScanner(data->ScannerGhost->Position, data->ScannerGhost->StillTime);
}

bool Level::BuyScanner(GamePosition target, Fix32 stillTime) {
    if (!AcceptsCommand(CommandIDs::BUYSCANNER)) return false;
    const Fix64 price = ScannerTimeCost(config, stillTime);
    if (data->Money < price)
        return Refuse(CouldNotAffordException("Could not afford to buy scanner while we are playing a replay"));
    StoreReplay(CommandIDs::BUYSCANNER, -1, {target.I, target.J, stillTime});
    Pay(price, &LevelStats::SpentOnScanner);
    AddDeepExpense(&CheckpointStats::SpentOnScanners, target.J, price);
    Scanner& scanner = CreateScanner_(target, stillTime);
    if (ScannerBought) ScannerBought.Raise(*this, {scanner, price});
    ReportPurchase(scanner.Position, price);
    return true;
}

Scanner& Level::CreateScanner_(GamePosition position, Fix32 stillTime) {
    // The list owns the scanner through a pointer, so the returned reference stays valid when the
    // list grows, until DoScannerTick removes the scanner.
    Scanner& scanner =
        *data->Scanners.emplace_back(std::make_unique<Scanner>(position, ScannerTimeRadius(config, stillTime)));
    if (ScannerCreated) ScannerCreated.Raise(*this, {scanner});
    return scanner;
}

void Level::DoScannerTick() {
    for (const auto& scanner : data->Scanners) {
        ++scanner->Age;
        scanner->NextUncoverTime -= config.TickDelay;
        if (scanner->NextUncoverTime > 0) continue;
        scanner->NextUncoverTime = config.ScannerUncoverInterval;
        data->Ground.UncoverRange(scanner->Position, scanner->Radius, config.ScannerUncoverIntensity);
    }
    const auto expired = [&](const auto& scanner) { return config.ScannerLifetime < config.TickDelay * scanner->Age; };
    // Raised before the removal, since handlers receive a reference to the scanner.
    if (ScannerDestroyed)
        for (const auto& scanner : data->Scanners)
            if (expired(scanner)) ScannerDestroyed.Raise(*this, {*scanner});
    std::erase_if(data->Scanners, expired);
}

}  // namespace Gushmere
