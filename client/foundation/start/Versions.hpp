#pragma once
#include <string>

#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// The numbers by which the game and its servers know whether they understand each other, from
// data/CurrentGameVersions.json.
class Versions : public Singleton<Versions> {
public:
    Versions();  // throws if the file is missing

    std::string Platform = "android";
    int GameVersion = 0;
    int MinReplayVersion = 0;  // the oldest replay that can still be played
    int ReplayVersion;         // in which replays are written
    bool Plays(int replayVersion) const { return replayVersion >= MinReplayVersion && replayVersion <= ReplayVersion; }
    int ServerGameVersion = -1;  // below 1: not asked yet

    // To be asked before online play opens. Tells the player if the server has another version.
    bool CheckGameVersionUpToDate() const;
};

}  // namespace Gushmere::Client
