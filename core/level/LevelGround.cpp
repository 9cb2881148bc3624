/*
 * Advances the visible ground depth, the deep mode checkpoints and the fog clearing by one tick,
 * looks up finds by position and applies commands, all on the shared level data. The checkpoint
 * count that DoDepthCheckpointTick raises sets how much DoGroundTick shows in deep mode.
 * DoFogClearTick turns the elapsed time into a fraction and an intensity, with which OpenFogHoles
 * and WipeFog uncover the ground. Every command must pass AcceptsCommand, then stores its
 * arguments for the replay, and only then changes the state.
 */
#include <array>

#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {
namespace {

constexpr Fix32 LeastHoleRadius = Fix32::One() / Fix32(10);

// Returns the first match in list order, not the nearest one, or null if there is none. With a
// radius of 3, the squared distance must be below 9, so a find at exactly the radius doesn't
// count.
template <class Find>
Find* FirstWithin(ObjectList<Find>& finds, GamePosition position, Fix32 radius) {
    // Squaring would turn a negative radius into a usable reach, so it is refused first.
    if (radius <= Fix32::Zero()) return nullptr;
    const Fix64 reach = Fix32::Mul64(radius, radius);
    for (Find& find : finds) {
        if (!find.PickedUp && find.Position.DistanceToSquared(position) < reach) return &find;
    }
    return nullptr;
}

}  // namespace

// Updates the depth down to which the ground is visible. In an ordinary level, it grows until the whole ground is
// visible, in a month that the rules define. In deep mode, each checkpoint reveals one more band.
void Level::DoGroundTick() {
    const Fix32 height = config.LevelHeight;
    if (IsDeepMode()) {
        const Fix32 bands = height / config.DeepModeCheckpointDist;
        // The band below the last counted checkpoint is visible too, hence the + 1. With a height
        // of 100, a distance of 20 and 1 checkpoint, t is 2 / 5, and 40 is visible before the
        // camera offset is added.
        const Fix32 t = TMath::Clamp(Fix32(data->DepthCheckpointReached + 1) / bands, Fix32::Zero(), Fix32::One());
        const Fix32 visible = height * (data->ShowsWholeGround ? Fix32::One() : t);
        data->CurrentGroundHeight = Fix32::Min(visible + config.DeepModeCheckpointCameraOffset, height);
        return;
    }
    const Fix32 end = MonthEndTime(Fix32::FloorToInt(config.GroundVisibilityFullMonth));
    const Fix32 t = TMath::Clamp(CurrentTime() / end, Fix32::Zero(), Fix32::One());
    data->CurrentGroundHeight =
        height *
        (data->ShowsWholeGround ? Fix32::One() : TMath::Lerp(config.GroundVisibilityStartFactor, Fix32::One(), t));
}

// Counts a newly reached checkpoint and pays its reward. Only one checkpoint is counted per tick, even if a drill is
// already deeper.
void Level::DoDepthCheckpointTick() {
    // With a distance of 20 and 2 checkpoints counted, the next one is at 60, and DepthReached
    // must exceed 60 to count it.
    const Fix64 nextDepth = Fix64(config.DeepModeCheckpointDist) * (data->DepthCheckpointReached + 1);
    if (data->DepthReached <= nextDepth) return;
    data->Money += config.DeepModeLayerReward;
    ++data->DepthCheckpointReached;
    // Handlers already see the new money and count, but not yet the updated DeepModeStats.
    CheckpointReached.Raise(*this, {data->DepthCheckpointReached});
    if (DeepModeStats) DeepModeStats->EarnedFromCheckpoints += config.DeepModeLayerReward;
}

void Level::DoFogClearTick() {
    const FogRemover& remover = data->FogRemover;
    // From the start time on, a duration of 0 ends here, before the division, and f stays below 1.
    if (!remover.Started || CurrentTime() >= remover.StartTime + remover.Duration) return;
    const Fix32 f = (CurrentTime() - remover.StartTime) / remover.Duration;
    const Fix32 intensity = f * config.FogRemoverTimeIntensityFactor;
    OpenFogHoles(f, intensity);
    if (f > config.FogRemoverWipeStartFraction) WipeFog(f, intensity);
}

void Level::OpenFogHoles(Fix32 f, Fix32 intensity) {
    const Fix32 duration = config.FogRemoverPerforateEndFraction - config.FogRemoverPerforateStartFraction;
    for (const FogRemover::Hole& hole : data->FogRemover.Holes) {
        if (f < hole.TimeFraction) continue;
        // The radius grows linearly from the hole's own start and isn't capped at Size. If the
        // perforation runs from 0.1 to 0.5, duration is 0.4, and a hole of size 10 that starts at
        // 0.2 has a radius of 5 at f = 0.4 and of 10 at f = 0.6.
        const Fix32 radius = (f - hole.TimeFraction) / duration * hole.Size;
        if (radius > LeastHoleRadius) data->Ground.UncoverRange(hole.Center, radius, intensity);
    }
}

// Moves a ragged band across the fog, from beyond the upper left corner to the lower right one.
void Level::WipeFog(Fix32 f, Fix32 intensity) {
    const Fix32 w = (f - config.FogRemoverWipeStartFraction) /
                    (config.FogRemoverWipeEndFraction - config.FogRemoverWipeStartFraction);
    if (w <= Fix32::Zero() || w >= Fix32::One()) return;

    const Fix32 halfWidth = config.LevelHalfWidth;
    const Fix32 maxRadius = config.FogRemoverMaxWipeRadius;
    const GamePosition center(TMath::Lerp(-halfWidth - maxRadius, halfWidth, w),
                              TMath::Lerp(-maxRadius, config.LevelHeight, w));
    const GamePosition diagonal =
        (GamePosition(halfWidth, config.LevelHeight) - GamePosition(-halfWidth, Fix32::Zero())).Normalized();
    const GamePosition across(-diagonal.J, diagonal.I);

    struct Blot {
        Fix32 AlongWidth;
        Fix32 Below;
    };
    static constexpr std::array<Blot, 7> blots{{{Fix32::FromRaw(-49152), Fix32::FromRaw(-40632)},
                                                {Fix32::FromRaw(-32768), Fix32::FromRaw(-27525)},
                                                {Fix32::FromRaw(-16384), Fix32::FromRaw(-13762)},
                                                {Fix32::Zero(), Fix32::Zero()},
                                                {Fix32::FromRaw(16384), Fix32::FromRaw(13762)},
                                                {Fix32::FromRaw(32768), Fix32::FromRaw(27525)},
                                                {Fix32::FromRaw(49152), Fix32::FromRaw(40632)}}};
    LCPrng& random = data->Random;
    for (const Blot& blot : blots) {
        const Fix32 offset = config.FogRemoverMaxWipeOffset;
        // Each blot makes four draws from the level's generator, in this order. Named constants
        // keep the order, because C++ doesn't fix the order in which function arguments are
        // evaluated. Swapping, adding or skipping a draw would change all later random numbers.
        const Fix32 deltaI = random.Range(-offset, offset);
        const Fix32 deltaJ = random.Range(-offset, offset);
        const Fix32 radius = random.Range(config.FogRemoverMinWipeRadius, maxRadius);
        const Fix32 strength = random.Range(Fix32::FromRaw(26214), Fix32::FromRaw(40632));
        const GamePosition point(center.I - blot.AlongWidth * halfWidth * across.I + deltaI,
                                 center.J - blot.Below * across.J + deltaJ);
        data->Ground.UncoverRange(point, radius, intensity * strength);
    }
}

Diamond* ContainsDiamond(LevelData& data, const LevelConfig& config, GamePosition position) {
    return FirstWithin(data.Diamonds, position, config.DiamondRadius);
}

LevelArtifact* ContainsArtifact(LevelData& data, const LevelConfig& config, GamePosition position) {
    return FirstWithin(data.Artifacts, position, config.ArtifactRadius);
}

DeepModeGem* ContainsGem(LevelData& data, const LevelConfig& config, GamePosition position) {
    return FirstWithin(data.DeepModeGems, position, config.GemRadius);
}

void Level::SetCalendarStopped(bool isHeld) {
    // An unchanged state returns before anything is stored, so repeated calls add nothing to the
    // replay.
    if (isHeld == data->IsTimeHeld || !AcceptsCommand(CommandIDs::HOLDTIME)) return;
    StoreReplay(CommandIDs::HOLDTIME, -1, {Fix32(isHeld ? 1 : 0)});
    data->IsTimeHeld = isHeld;
}

// The curve holds one value followed by triples of amplitude, period and phase, and must not be
// empty. Seven values give two waves; an eighth or ninth would be stored in the replay but
// otherwise ignored.
bool Level::SetOilPrice(const std::vector<Fix32>& curve) {
    if (!AcceptsCommand(CommandIDs::SETOILPRICE)) return false;
    constexpr size_t Wave = 3;
    Company& company = data->Companies[0];
    std::vector<Fix32> amplitudes, periods, phases;
    for (size_t i = 1; i + Wave <= curve.size(); i += Wave) {
        // A period of 0 or less refuses the whole curve. Because this comes before StoreReplay and
        // SetPrices, a refused curve leaves neither a record nor a partial change.
        if (curve[i + 1] <= Fix32::Zero()) return false;
        amplitudes.push_back(curve[i]);
        periods.push_back(curve[i + 1]);
        phases.push_back(curve[i + 2]);
    }
    StoreReplay(CommandIDs::SETOILPRICE, -1, curve);
    company.SetPrices(curve.at(0), std::move(amplitudes), std::move(periods), std::move(phases));
    return true;
}

void Level::LendMoney(Fix32 amount) {
    if (!AcceptsCommand(CommandIDs::LENDMONEY)) return;
    StoreReplay(CommandIDs::LENDMONEY, -1, {amount});
    // A negative amount repays, at most what is owed: with 300 lent, -500 becomes a change of
    // -300. The replay holds the requested -500, so the limit has to be applied again when it is
    // played back.
    const Fix64 change = TMath::Max(Fix64(amount), -data->LentMoney);
    data->LentMoney += change;
    data->Money += change;
}

void Level::CheatMoney(Fix32 amount) {
    if (!AcceptsCommand(CommandIDs::CHEATMONEY)) return;
    StoreReplay(CommandIDs::CHEATMONEY, -1, {amount});
    data->Money += amount;
}

void Level::CheatOilToCompany(int companyIndex, Fix32 amount) {
    const CommandIDs command = companyIndex == 0 ? CommandIDs::CHEATLEFTOIL : CommandIDs::CHEATRIGHTOIL;
    if (!AcceptsCommand(command)) return;
    Company& company = data->Companies[companyIndex];
    StoreReplay(command, -1, {amount});
    company.Supply.Oil += amount;
}

void Level::CheatGasToCompany(int companyIndex, Fix32 amount) {
    const CommandIDs command = companyIndex == 0 ? CommandIDs::CHEATLEFTGAS : CommandIDs::CHEATRIGHTGAS;
    if (!AcceptsCommand(command)) return;
    Company& company = data->Companies[companyIndex];
    StoreReplay(command, -1, {amount});
    company.Supply.Gas += amount;
}

void Level::CheatShowGround() {
    if (!AcceptsCommand(CommandIDs::CHEATGROUNDLEVEL)) return;
    StoreReplay(CommandIDs::CHEATGROUNDLEVEL, -1);
    data->ShowsWholeGround = !data->ShowsWholeGround;
    // Switching on takes effect at once. Switching off keeps the full height until the next
    // DoGroundTick computes it anew.
    if (data->ShowsWholeGround) data->CurrentGroundHeight = config.LevelHeight;
}

}  // namespace Gushmere
