#include "client/saves/Stamps.hpp"

#include <algorithm>

#include "base/Chance.hpp"

namespace Gushmere::Client {

// Where the clock is behind, chance adds a moment: two devices that have seen the same would else give the same stamp
// to different saves, and take one for the other.
DateTime Stamps::Next() {
    const DateTime now = Clock();
    if (now <= latest) {
        constexpr int Moment = DateTime::TicksPerSecond / 10;
        latest.Ticks = std::min(latest.Ticks + 1 + Base::RandomBelow(Moment), DateTime::MaxTicks);
    } else {
        latest = now;
    }
    return latest;
}

void Stamps::See(DateTime stamp) { latest = std::max(latest, stamp); }

}  // namespace Gushmere::Client
