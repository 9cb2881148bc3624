#include "client/saves/Stamps.hpp"

#include <algorithm>

namespace Gushmere::Client {

DateTime Stamps::Next() {
    latest = std::max(Clock(), DateTime{std::min(latest.Ticks + 1, DateTime::MaxTicks)});
    return latest;
}

void Stamps::See(DateTime stamp) { latest = std::max(latest, stamp); }

}  // namespace Gushmere::Client
