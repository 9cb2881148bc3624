#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Binary.hpp"
#include "core/level/DateTime.hpp"
#include "core/level/LevelCommand.hpp"

namespace Gushmere {
class Level;
}

namespace Gushmere::Client {

// A level in progress: what it was made from and all that the player did. It resumes by playing that again.
struct LevelProgressData {
    std::vector<LevelCommand> Commands;
    int32_t LastTick = 0;
    int32_t EstateCost = 0;
    int32_t ReplayVersion = 0;
    bool IsFinishedLevel = false;
    int32_t Score = 0;
    std::string FoundArtifact;  // empty: none
    bool FoundDiamond = false;
    int32_t Occasion = 0;
    bool IsBonusIsland = false;
    uint64_t BonusIslandSeed = 0;
    std::optional<LevelGenInput> SingleGameLevelInput;
    bool IsDeepMode = false;
    std::optional<Gushmere::DeepModeLevelGenInput> DeepModeLevelGenInput;
    Gushmere::TenantLevelInput TenantLevelInput;

    ReplayData ToSingleGameReplayData(const LevelConfig& config) const;
    // The level exactly as it was left. Throws if what was recorded doesn't hold.
    std::unique_ptr<Level> Resume(const LevelConfig& config) const;
};

enum class SingleGameSaveType : int32_t { SingleGame, WeeklyChallenge, DrillfestChallenge, MultiplayerSingleGame };

// One outside campaigns.
struct SingleGameSave {
    SingleGameSaveType Type = SingleGameSaveType::SingleGame;
    DateTime Timestamp;
    std::optional<Client::LevelProgressData> LevelProgressData;
};

// Writers write the newest version; readers fill what older ones lack. They throw SaveFile::NewerVersion on later ones
// and Base::BinaryError on what is damaged.
void Write(Base::BinaryWriter& writer, const LevelProgressData& value);
void Write(Base::BinaryWriter& writer, const SingleGameSave& value);
LevelProgressData ReadLevelProgressData(Base::BinaryReader& reader);
SingleGameSave ReadSingleGameSave(Base::BinaryReader& reader);

}  // namespace Gushmere::Client
