#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Binary.hpp"
#include "base/Fields.hpp"
#include "core/level/DateTime.hpp"
#include "core/multiplayer/SingleGameInfo.hpp"
#include "core/records/Addition.hpp"

// Messages for finding, joining and following games: lobbies, invitations, campaign definitions, the players' progress
// and the final statistics.
namespace Gushmere::Multiplayer::Models {

// ---- Rooms

// The settings of a new private game. -1 means that the host has chosen no value.
struct MakePrivateRoom {
    GUSHMERE_MEMBERS((std::vector<int32_t>, UserIDs), (std::string, CampaignName), (int32_t, Difficulty, -1),
                     (int32_t, StartingMoney, -1), (int32_t, TurnTimerMinutes, -1), (bool, EnableAI, true))
};

struct MpCampaignSettings {
    GUSHMERE_MEMBERS((std::optional<int32_t>, StartingMoney), (std::optional<int32_t>, Difficulty),
                     (std::optional<int32_t>, TurnTimerMinutes), (Addition<std::string>, CampaignName),
                     (Addition<bool>, WithoutAI))
};

struct MakePrivateSingleGame {
    GUSHMERE_MEMBERS((std::vector<int32_t>, UserIDs), (uint64_t, Seed), (std::string, Province), (int32_t, OilSupply),
                     (int32_t, GasSupply), (int32_t, RockAmount), (int32_t, LavaAmount))
};

struct RoomInvitesResponse {
    struct LobbyInfo {
        struct UserInfo {
            GUSHMERE_MEMBERS((std::string, Username), (bool, Accepted), (bool, Declined), (Addition<int32_t>, UserID))
        };
        // Invitations to campaigns contain MpCampaignSettings, those to single games contain SingleGameLevelInfo.
        GUSHMERE_MEMBERS((std::vector<UserInfo>, Users), (int32_t, ID), (std::string, CreatorName),
                         (std::optional<Models::MpCampaignSettings>, MpCampaignSettings),
                         (std::optional<MakePrivateSingleGame>, SingleGameLevelInfo))
    };
    GUSHMERE_MEMBERS((std::vector<LobbyInfo>, Lobbies), (std::vector<LobbyInfo>, SingleGameLobbies))
};

// The misspelling of ServerAdress is part of the protocol.
struct RoomBegin {
    GUSHMERE_MEMBERS((int32_t, GameID), (std::string, ServerAdress), (std::vector<int32_t>, UserIDs),
                     (std::vector<std::string>, UserNames), (Models::QueueType, QueueType))
};

struct GameServer {
    GUSHMERE_MEMBERS((std::string, ServerAddress))
};

// ---- Campaigns

struct CampaignInfo {
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, CampaignName), (int32_t, CampaignVersion),
                     (std::string, LevelConfigName), (int32_t, LevelConfigVersion), (std::string, CampaignServerURL),
                     (Models::QueueType, QueueType))
};

// One player's progress. UserID is -1 for an AI or an empty seat. KnockoutOccasion is below 1 while the player is still
// in the game.
struct PlayerStatus {
    GUSHMERE_MEMBERS((int32_t, UserID), (int32_t, PlayerID), (bool, IsBot), (int32_t, PlayerOccasion),
                     (int32_t, LatestStockOccasion), (int32_t, LatestLandOccasion),
                     (int32_t, LatestLevelPlayedOccasion), (int32_t, KnockoutOccasion), (int32_t, BankruptOccasions),
                     (int32_t, NumStocks))
};

struct CampaignStatus {
    // A user's current name and cosmetics. They come together, so that both change at once in the others' towns.
    struct UserLook {
        GUSHMERE_MEMBERS((int32_t, UserID), (std::string, Name), (std::vector<int32_t>, CosmeticIDs))
        friend bool operator==(const UserLook&, const UserLook&) = default;
    };
    GUSHMERE_MEMBERS((std::vector<PlayerStatus>, PlayerStatuses), (Addition<std::vector<UserLook>>, UserLooks),
                     (Addition<int64_t>, SeatsFilled))  // when AIs take the free seats; 0 if there are none
};

// Binary data in the form that JSON messages use.
struct ByteArray {
    Base::Bytes Bytes;
    std::string ToText() const { return Base::ToBase64(Bytes); }
    static ByteArray FromText(std::string_view text) { return {Base::FromBase64(text)}; }
};

// A running campaign as one of its players sees it. Clients find the definition and the level rules by their names and
// versions. They never read the IDs, which are part of the protocol.
struct ActiveCampaign {
    GUSHMERE_MEMBERS((int32_t, ID), (std::vector<std::string>, PlayerNames), (std::vector<std::string>, TenantNames),
                     (std::vector<PlayerStatus>, PlayerStatuses), (std::string, DefinitionName),
                     (int32_t, DefinitionVersion), (std::string, LevelConfigName), (int32_t, LevelConfigVersion),
                     (int32_t, DefinitionID), (int32_t, LevelConfigID), (int32_t, Money), (int32_t, Stocks),
                     (bool, HaveEstate), (int8_t, PlayerOccasion), (bool, HaveDoneAuctions), (bool, GameFinished),
                     (bool, Lost), (Models::QueueType, QueueType), (std::string, CampaignServerUrl),
                     (ByteArray, TimeStamp), (int64_t, TurnEnd),
                     (Addition<int64_t>, SeatsFilled))  // when AIs take the free seats; 0 if there are none
    DateTime turnEnd() const { return {TurnEnd}; }
    DateTime timeStamp() const;  // converts the database's 8 bytes; throws if there are fewer
};

// The response to a request for a campaign's definition. Contains the definition as a JSON text.
struct GetCampaignDefinition {
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Name), (int32_t, Version), (int32_t, Difficulty),
                     (std::string, CampaignDefinition), (int32_t, LevelConfigID), (int32_t, AIConfigID))
};

// Contains the rules of ordinary levels and of deep levels, both as JSON texts.
struct GetLevelConfig {
    GUSHMERE_MEMBERS((int32_t, ID), (std::string, Name), (int32_t, Version), (std::string, LevelConfig),
                     (std::string, DeepModeConfig))
};

// ---- The end of a game. Labels are those of MpStatKeys.

struct CampaignStat {
    GUSHMERE_MEMBERS((std::string, Label), (double, Value))
};

struct EndGamePlayerStats {
    GUSHMERE_MEMBERS((int32_t, UserID), (int32_t, PlayerID), (int32_t, Rank), (std::string, TenantName),
                     (std::vector<CampaignStat>, CampaignStats))
};

// The field must begin with a lower-case letter, as in the protocol.
struct EndGameStats {
    GUSHMERE_MEMBERS((std::vector<EndGamePlayerStats>, playerStats))
};

}  // namespace Gushmere::Multiplayer::Models
