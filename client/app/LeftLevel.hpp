#pragma once
#include <exception>
#include <memory>

#include "client/app/WellHistory.hpp"
#include "core/level/LevelCommand.hpp"

namespace Gushmere {
class Replay;
}  // namespace Gushmere

namespace Gushmere::Client {

// Recreates an unfinished level exactly as the player left it, by replaying its recording. For a very long level this
// takes a while, so the loading screen distributes the work over several frames.
class LeftLevel {
public:
    LeftLevel(std::shared_ptr<ReplayData> recording, int estateCost);
    ~LeftLevel();

    bool Prepare();                   // works for a part of a frame; returns true when there is nothing left to prepare
    std::unique_ptr<Level> Resume();  // does the remaining work; throws if the recording is invalid

    std::shared_ptr<WellHistory> Wells = std::make_shared<WellHistory>();

private:
    std::unique_ptr<Replay> replay;
    const int lastTick;
    std::exception_ptr failure;
};

}  // namespace Gushmere::Client
