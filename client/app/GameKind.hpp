#pragma once
#include <cstdint>
#include <string>

#include "client/app/MenuState.hpp"
#include "core/multiplayer/SingleGameInfo.hpp"

namespace Gushmere::Client {

enum class SingleGameSaveType : int32_t;

enum class GameType {
    Plain,       // a level for its own sake: the start's, tools', tests'
    SingleGame,  // a land from the menu, with its number
    Challenge,   // one level for everybody, online
    Drillfest,   // a seasonal challenge's single land; a whole campaign is Campaign here, too
    OnlineGame,  // one land against others
    Campaign,
    OnlineCampaign
};

// A game of one land against others, as its server knows it.
struct OnlineMatch {
    int ID = 0;
    std::string Server;
    Multiplayer::Models::QueueType QueueType{};
};

// What kind of game a level or town belongs to. Whoever opens one states it whole, so that nothing of the game before
// stays. While a recording is watched, it is the recording's.
struct GameKind {
    GameType Type = GameType::Plain;
    bool DeepMode = false;  // the level's
    int ChallengeID = -1;
    OnlineMatch Match{};  // of OnlineGame

    static const GameKind& Now();

    bool IsCampaign() const { return Type == GameType::Campaign || IsOnlineCampaign(); }
    bool IsOnlineCampaign() const { return Type == GameType::OnlineCampaign; }
    bool IsMpSingleGame() const { return Type == GameType::OnlineGame; }
    bool IsChallenge() const { return Type == GameType::Challenge; }

    // --- What the kinds differ in (GameKind.cpp)
    bool NeedsServer() const;                // which plays along: without it, nothing of the game goes on
    MenuState GetMenu() const;               // on whose page it was chosen
    SingleGameSaveType GetSaveType() const;  // outside campaigns, of a level that was left
    static GameKind OfSave(SingleGameSaveType type);
};

}  // namespace Gushmere::Client
