#pragma once
#include <memory>

#include "client/foundation/content/RecordedLevel.hpp"
#include "client/level/WellHistory.hpp"

namespace Gushmere {
class Replay;
}  // namespace Gushmere

namespace Gushmere::Client {

// Prepares the level of a clip up to the clip's beginning. The work is distributed over several frames to avoid delays.
class ClipLevel {
public:
    explicit ClipLevel(const TutorialReplayData& clip);  // throws if the recording is invalid
    ClipLevel(const TutorialReplayData& clip, const RecordedLevel& recorded);
    bool Prepare(int ticks);  // does the work of one frame; returns true when it is finished

    std::shared_ptr<Replay> Recording;
    std::shared_ptr<WellHistory> Wells = std::make_shared<WellHistory>();

private:
    int startTick;
};

}  // namespace Gushmere::Client
