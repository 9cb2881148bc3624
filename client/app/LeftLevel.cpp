#include "client/app/LeftLevel.hpp"

#include <algorithm>
#include <chrono>
#include <stdexcept>

#include "core/level/Replay.hpp"

namespace Gushmere::Client {

LeftLevel::LeftLevel(std::shared_ptr<ReplayData> recording, int estateCost) : lastTick(recording->LastTick) {
    try {
        if (!recording->GenInput && !recording->DeepModeGenInput) {
            throw std::invalid_argument("The saved level lacks the input from which it was generated.");
        }
        replay = Replay::FromData(std::move(recording), estateCost);
        replay->RequireTick(lastTick);
        Wells->Follow(replay->Level());
    } catch (...) {
        failure = std::current_exception();
    }
}

LeftLevel::~LeftLevel() = default;

bool LeftLevel::Prepare() {
    using Clock = std::chrono::steady_clock;
    constexpr auto PartOfFrame = std::chrono::milliseconds(12);
    constexpr int TicksAtOnce = 20;
    const auto end = Clock::now() + PartOfFrame;
    while (!failure && replay->Age() < lastTick && !replay->Level().Data().Done) {
        if (Clock::now() > end) return false;
        try {
            replay->DoTicksUntil(std::min(lastTick, replay->Age() + TicksAtOnce) - 1);
        } catch (...) {
            failure = std::current_exception();
        }
    }
    return true;
}

std::unique_ptr<Level> LeftLevel::Resume() {
    if (failure) std::rethrow_exception(failure);
    auto level = replay->ResumeInterrupted();
    // Ends the boost of all refineries. It requires a held button, and no button is held when a level is continued.
    for (Refinery& refinery : level->Data().Refineries) level->SetRefineryBoosted(refinery, false);
    return level;
}

}  // namespace Gushmere::Client
