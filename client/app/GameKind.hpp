#pragma once
#include <cstdint>
#include <string>

#include "client/app/MenuState.hpp"
#include "core/multiplayer/SingleGameInfo.hpp"

namespace Gushmere::Client {

enum class SingleGameSaveType : int32_t;

enum class GameType {
    Plain,       // a level outside all game modes, opened by the command line, tools or tests
    SingleGame,  // a single level from the menu, identified by its number
    Challenge,   // an online challenge: one level that is the same for all players
    Drillfest,   // a single land of the Drillfest; its campaigns use Campaign instead
    OnlineGame,  // an online game in which several players play the same land
    Campaign,
    OnlineCampaign
};

// An online game of one land, as its server describes it.
struct OnlineMatch {
    int ID = 0;
    std::string Server;
    Multiplayer::Models::QueueType QueueType{};
};

// The kind of game to which a level or town belongs. A scene that opens a game sets all fields, so that nothing of the
// previous game remains. While a recording is shown, this is the kind of the recorded game.
struct GameKind {
    GameType Type = GameType::Plain;
    bool DeepMode = false;
    int ChallengeID = -1;
    OnlineMatch Match{};  // only set if Type is OnlineGame

    static const GameKind& Now();

    bool IsCampaign() const { return Type == GameType::Campaign || IsOnlineCampaign(); }
    bool IsOnlineCampaign() const { return Type == GameType::OnlineCampaign; }
    bool IsMpSingleGame() const { return Type == GameType::OnlineGame; }
    bool IsChallenge() const { return Type == GameType::Challenge; }

    // Whether the game can't continue without its server.
    bool NeedsServer() const { return IsMpSingleGame() || IsOnlineCampaign(); }
    // The menu page from which the game was chosen.
    MenuState GetMenu() const { return NeedsServer() ? MenuState::MULTIPLAYER : MenuState::START; }
    SingleGameSaveType GetSaveType() const;  // returns the type of save for an unfinished level outside campaigns
};

}  // namespace Gushmere::Client
