#include "client/level/SpillWatch.hpp"

#include <algorithm>
#include <utility>

#include "client/foundation/texts/BonusTexts.hpp"

namespace Gushmere::Client {

double GetSpillageFine(const Level& land) { return land.Stats ? GetShownFine(*land.Stats) : 0; }

bool SpillWatch::SuspendsFastForward(const Level& land, bool isSpeedUpHeld) {
    const bool begins = !std::exchange(wasSpeedUpHeld, isSpeedUpHeld) && isSpeedUpHeld;
    if (!isSpeedUpHeld || land.IsReplay) return false;
    constexpr int Moment = 1;  // how many seconds a rig may overflow before fast-forwarding stops
    const auto& rigs = land.Data().Rigs;
    const auto isFull = [](const Rig& rig) { return rig.OverflowTimer > Moment; };
    if (begins) {
        known.clear();
        for (const Rig& rig : rigs) {
            // Nearly full rigs count as full, because a spilling rig may have some free space for a moment.
            if (rig.OilFillFactor() > Fix32(0.9f)) known.push_back(rig.index);
        }
    }
    std::erase_if(known, [&](int rig) { return rigs[rig].OilFillFactor() < Fix32::Half(); });
    return std::ranges::any_of(
        rigs, [&](const Rig& rig) { return isFull(rig) && std::ranges::count(known, rig.index) == 0; });
}

}  // namespace Gushmere::Client
