#pragma once
#include "base/Event.hpp"

namespace Gushmere::Client {

class TimeManager;

struct PauseEventArgs {
    bool IsPaused = false;
    bool IsUserRequested = false;
};
using PauseEvent = Base::Event<TimeManager, PauseEventArgs>;

}  // namespace Gushmere::Client
