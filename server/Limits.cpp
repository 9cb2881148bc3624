#include "server/Limits.hpp"

#include <utility>

namespace Gushmere::Server {

bool Limits::MayAgain(const std::string& who, int timesPerMinute, DateTime now) {
    const std::lock_guard lock(mutex);
    if (std::exchange(minute, now.UnixSeconds() / 60) != minute) times.clear();
    return ++times[who] <= timesPerMinute;
}

Limits::Place::Place(Limits& limits, std::string who, int most) : limits(limits), who(std::move(who)) {
    const std::lock_guard lock(limits.mutex);
    int& count = limits.busy[this->who];
    isFree = count < most;
    if (isFree) ++count;
}

Limits::Place::~Place() {
    if (!isFree) return;
    const std::lock_guard lock(limits.mutex);
    if (--limits.busy[who] == 0) limits.busy.erase(who);
}

}  // namespace Gushmere::Server
