#pragma once
#include <memory>

#include "client/app/WellHistory.hpp"
#include "client/foundation/content/RecordedLevel.hpp"

namespace Gushmere {
class Replay;
}  // namespace Gushmere

namespace Gushmere::Client {

// Simulates the level of a tutorial clip up to the point where the clip begins. The work is distributed over several
// frames to avoid delays.
class ClipLevel {
public:
    explicit ClipLevel(const TutorialReplayData& clip);  // throws if the recording is invalid
    ClipLevel(const TutorialReplayData& clip, const RecordedLevel& recorded);
    // Does the work of one frame: simulates at most this many ticks. Returns true when the clip can begin.
    bool Prepare(int ticks);

    std::shared_ptr<Replay> Recording;
    std::shared_ptr<WellHistory> Wells = std::make_shared<WellHistory>();

private:
    int startTick;
};

}  // namespace Gushmere::Client
