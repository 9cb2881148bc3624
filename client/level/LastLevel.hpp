#pragma once
#include <memory>

#include "client/foundation/running/Singleton.hpp"

namespace Gushmere {
class Level;
struct ReplayData;
}  // namespace Gushmere

namespace Gushmere::Client {

// What was done in the level that was open last, played or watched. It is there until the game ends.
class LastLevel : public Singleton<LastLevel> {
public:
    void Keep(const Level& level);  // when it closes
    bool CanBeWatched() const;
    // From its first month, for developers. Does nothing while no level has closed.
    void PlayReplayLastLevel() const;

private:
    std::shared_ptr<const ReplayData> recording;
    int estateCost = 0;
};

}  // namespace Gushmere::Client
