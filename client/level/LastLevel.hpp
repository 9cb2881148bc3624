#pragma once
#include <memory>

#include "client/foundation/running/Singleton.hpp"

namespace Gushmere {
class Level;
struct ReplayData;
}  // namespace Gushmere

namespace Gushmere::Client {

// The recording of the last level that was open, whether it was played or watched. Kept until the application exits.
class LastLevel : public Singleton<LastLevel> {
public:
    void Keep(const Level& level);  // stores the level's recording; called when the level closes
    bool CanBeWatched() const;
    // Plays the recording from its beginning, for developers. Does nothing if there is no recording.
    void PlayReplayLastLevel() const;

private:
    std::shared_ptr<const ReplayData> recording;
    int estateCost = 0;
};

}  // namespace Gushmere::Client
