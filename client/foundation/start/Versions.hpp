#pragma once
#include <stdexcept>
#include <string>

#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

struct UnknownRulesError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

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
    // To be asked before a level from a server begins. Throws where its rules are newer than the game.
    void RequireRules(int replayVersion) const;
};

}  // namespace Gushmere::Client
