#pragma once
#include <memory>

#include "client/foundation/content/RecordedLevel.hpp"
#include "client/level/WellHistory.hpp"

namespace Gushmere {
class Replay;
}  // namespace Gushmere

namespace Gushmere::Client {

// The level that a clip plays, as it is when the clip begins. Made a little in each frame, so that none waits for it.
class ClipLevel {
public:
    explicit ClipLevel(const TutorialReplayData& clip);  // throws for what is no recording
    ClipLevel(const TutorialReplayData& clip, const RecordedLevel& recorded);
    bool Prepare(int ticks);                             // true once all is done

    std::shared_ptr<Replay> Recording;
    std::shared_ptr<WellHistory> Wells = std::make_shared<WellHistory>();

private:
    int startTick;
};

}  // namespace Gushmere::Client
