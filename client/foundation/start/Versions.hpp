#pragma once
#include <stdexcept>
#include <string>

#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

struct UnknownRulesError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The version numbers by which the game and its servers check whether they are compatible, from
// data/CurrentGameVersions.json.
class Versions : public Singleton<Versions> {
public:
    Versions();  // reads the version numbers from their file; throws if it is missing

    std::string Platform = "android";
    int GameVersion = 0;
    int MinReplayVersion = 0;  // the version of the oldest recordings that can still be played
    int ReplayVersion;         // the version of new recordings
    bool Plays(int replayVersion) const { return replayVersion >= MinReplayVersion && replayVersion <= ReplayVersion; }
    int ServerGameVersion = -1;  // the server's version; below 1 if unknown

    // Returns whether the server has the same version as the game, and shows a message if it hasn't. Call it before
    // online games.
    bool CheckGameVersionUpToDate() const;
    // Throws if a level's rules are newer than the game. Call it before opening a level from a server.
    void RequireRules(int replayVersion) const;
};

}  // namespace Gushmere::Client
