#include "client/app/saves/LevelProgressData.hpp"

#include <utility>

#include "client/app/saves/SaveFile.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Replay.hpp"

namespace Gushmere::Client {
namespace {

constexpr int LevelProgressVersion = 4, SingleGameVersion = 1;

int32_t ReadVersion(Base::BinaryReader& reader, const char* name, int newest) {
    const int32_t version = reader.Int32();
    const std::string message = std::string("Expecting ") + name + " savefile version 1-" + std::to_string(newest) +
                                ", but got " + std::to_string(version) + ".";
    if (version > newest) throw SaveFile::NewerVersion(message);
    if (version < 1) throw Base::BinaryError(message);
    return version;
}

}  // namespace

ReplayData LevelProgressData::ToSingleGameReplayData(const LevelConfig& config) const {
    ReplayData data;
    data.Configuration = config;
    data.Commands = Commands;
    data.LastTick = LastTick;
    data.ReplayVersion = ReplayVersion;
    data.TenantLevelInput = TenantLevelInput;
    if (IsDeepMode) {
        data.DeepModeGenConfig = DeepModeLevelGenConfig::Classic();
        data.DeepModeGenInput = DeepModeLevelGenInput;
    } else {
        data.GenConfig = LevelGenConfig::Classic();
        data.GenInput = SingleGameLevelInput;
    }
    return data;
}

std::unique_ptr<Level> LevelProgressData::Resume(const LevelConfig& config) const {
    const auto replay = Replay::FromData(std::make_shared<ReplayData>(ToSingleGameReplayData(config)), EstateCost);
    // What the player did after the last tick is done, too, but no tick more than was played.
    replay->DoTicksUntil(LastTick - 1);
    replay->DoTickCommands();
    return replay->ResumePlaying();
}

void Write(Base::BinaryWriter& writer, const LevelProgressData& value) {
    writer.Int32(LevelProgressVersion);
    Write(writer, value.Commands);
    writer.Int32(value.LastTick);
    writer.Int32(value.EstateCost);
    writer.Int32(value.ReplayVersion);
    writer.Bool(value.IsFinishedLevel);
    writer.Int32(value.Score);
    writer.String(value.FoundArtifact);
    writer.Bool(value.FoundDiamond);
    writer.Int32(value.Occasion);
    writer.Bool(value.IsBonusIsland);
    writer.UInt64(value.BonusIslandSeed);
    writer.Bool(value.SingleGameLevelInput.has_value());
    if (value.SingleGameLevelInput) Write(writer, *value.SingleGameLevelInput);
    writer.Bool(value.IsDeepMode);
    if (value.IsDeepMode) Write(writer, value.DeepModeLevelGenInput.value());
    Write(writer, value.TenantLevelInput);
}

LevelProgressData ReadLevelProgressData(Base::BinaryReader& reader) {
    const int version = ReadVersion(reader, "LevelProgressData", LevelProgressVersion);
    LevelProgressData value;
    value.Commands = ReadLevelCommandArray(reader);
    value.LastTick = reader.Int32();
    value.EstateCost = reader.Int32();
    value.ReplayVersion = reader.Int32();
    value.IsFinishedLevel = reader.Bool();
    value.Score = reader.Int32();
    value.FoundArtifact = reader.String();
    value.FoundDiamond = reader.Bool();
    if (version >= 2) value.Occasion = reader.Int32();
    if (version >= 3) {
        value.IsBonusIsland = reader.Bool();
        value.BonusIslandSeed = reader.UInt64();
    }
    if (reader.Bool()) value.SingleGameLevelInput = ReadLevelGenInput(reader, version);
    if (version < 4) return value;
    value.IsDeepMode = reader.Bool();
    if (value.IsDeepMode) value.DeepModeLevelGenInput = ReadDeepModeLevelGenInput(reader);
    value.TenantLevelInput = ReadTenantLevelInput(reader);
    return value;
}

void Write(Base::BinaryWriter& writer, const SingleGameSave& value) {
    writer.String("sgsav");
    writer.Int32(SingleGameVersion);
    writer.Int32(static_cast<int32_t>(value.Type));
    Write(writer, value.Timestamp);
    writer.Bool(value.LevelProgressData.has_value());
    if (value.LevelProgressData) Write(writer, *value.LevelProgressData);
}

SingleGameSave ReadSingleGameSave(Base::BinaryReader& reader) {
    const std::string magic = reader.String();
    if (magic != "sgsav") throw Base::BinaryError("Missing SingleGameSave header 'sgsav', got '" + magic + "'.");
    ReadVersion(reader, "SingleGameSave", SingleGameVersion);
    SingleGameSave value;
    value.Type = static_cast<SingleGameSaveType>(reader.Int32());
    value.Timestamp = ReadDateTime(reader);
    if (reader.Bool()) value.LevelProgressData = ReadLevelProgressData(reader);
    return value;
}

}  // namespace Gushmere::Client
