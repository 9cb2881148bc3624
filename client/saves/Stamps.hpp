#pragma once
#include <functional>

#include "core/level/DateTime.hpp"

namespace Gushmere::Client {

// By which saves are told apart and compared, on all devices of a player. A stamp is the clock's time, or one more than
// the latest stamp that this device has seen, whichever is later: what was played later has the later stamp, even after
// the clock was wrong.
//
//   save.Timestamp = stamps.Next();
class Stamps {
public:
    DateTime Next();
    void See(DateTime stamp);                   // of a save or a copy that is here, or was
    DateTime Latest() const { return latest; }  // given or seen
    std::function<DateTime()> Clock = DateTime::Now;

private:
    DateTime latest;
};

}  // namespace Gushmere::Client
