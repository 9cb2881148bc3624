#include "client/saves/SaveRecords.hpp"

#include <algorithm>
#include <concepts>
#include <stdexcept>
#include <utility>

#include "base/Log.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Replay.hpp"

namespace Gushmere::Client {
namespace {

using Base::BinaryError;
using Base::BinaryReader;
using Base::BinaryWriter;

template <class T>
concept Record = requires {
    T::Newest;
};

// ---- Writing

void Put(BinaryWriter& writer, bool value) { writer.Bool(value); }
void Put(BinaryWriter& writer, uint8_t value) { writer.Byte(value); }
void Put(BinaryWriter& writer, int32_t value) { writer.Int32(value); }
void Put(BinaryWriter& writer, uint64_t value) { writer.UInt64(value); }
void Put(BinaryWriter& writer, const std::string& value) { writer.String(value); }
void Put(BinaryWriter& writer, const Base::Bytes& value) {
    writer.Int32(static_cast<int32_t>(value.size()));
    writer.Raw(value);
}
void Put(BinaryWriter& writer, MpGameResult value) {
    writer.Int32(value.PlayerID);
    writer.Int32(value.Rank);
}
template <class T>
requires std::is_enum_v<T>
void Put(BinaryWriter& writer, T value) { writer.Int32(static_cast<int32_t>(value)); }
template <class T>
requires requires(BinaryWriter& writer, const T& value) { Gushmere::Write(writer, value); }
void Put(BinaryWriter& writer, const T& value) { Gushmere::Write(writer, value); }
void Put(BinaryWriter& writer, const Campaign::CampaignData& value) { Campaign::Write(writer, value); }
void Put(BinaryWriter& writer, const Multiplayer::Models::OccasionRecap& value) { Multiplayer::Write(writer, value); }

template <Record T>
void Put(BinaryWriter& writer, const T& record);
template <class T>
void Put(BinaryWriter& writer, const std::optional<T>& value) {
    writer.Bool(value.has_value());
    if (value) Put(writer, *value);
}
template <class List>
void PutList(BinaryWriter& writer, const List& list) {
    writer.Int32(static_cast<int32_t>(list.size()));
    for (const auto& item : list) Put(writer, item);
}
void Put(BinaryWriter& writer, const std::set<int32_t>& list) { PutList(writer, list); }
template <class T>
requires(Record<T> || std::same_as<T, Multiplayer::Models::OccasionRecap>) void Put(BinaryWriter& writer,
                                                                                    const std::vector<T>& list) {
    PutList(writer, list);
}
void Put(BinaryWriter& writer, const GameResults& results) {
    writer.Int32(static_cast<int32_t>(results.size()));
    for (const auto& [game, ranks] : results) {
        writer.Int32(game);
        PutList(writer, ranks);
    }
}

template <Record T>
void Put(BinaryWriter& writer, const T& record) {
    if constexpr (T::Newest > 0) {
        static_assert(std::ranges::max(T::FieldVersions) <= T::Newest,
                      "a field is newer than its record: raise Newest");
        if constexpr (T::Magic != nullptr) writer.String(T::Magic);
        writer.Int32(T::Newest);
    }
    T::Stored(record, [&](int, const auto& field) { Put(writer, field); });
    if constexpr (std::same_as<T, LevelProgressData>) {
        if (record.IsDeepMode) Write(writer, record.DeepModeLevelGenInput.value());
        Write(writer, record.TenantLevelInput.value_or(TenantLevelInput{}));  // older levels had none
    }
}

// ---- Reading: each is told the version of the record around it.

void Get(BinaryReader& reader, bool& value, int) { value = reader.Bool(); }
void Get(BinaryReader& reader, uint8_t& value, int) { value = reader.Byte(); }
void Get(BinaryReader& reader, int32_t& value, int) { value = reader.Int32(); }
void Get(BinaryReader& reader, uint64_t& value, int) { value = reader.UInt64(); }
void Get(BinaryReader& reader, std::string& value, int) { value = reader.String(); }
void Get(BinaryReader& reader, Base::Bytes& value, int) {
    const auto bytes = reader.Raw(reader.Count(1));
    value.assign(bytes.begin(), bytes.end());
}
void Get(BinaryReader& reader, DateTime& value, int) { value = ReadDateTime(reader); }
void Get(BinaryReader& reader, MpGameResult& value, int) {
    value.PlayerID = reader.Int32();
    value.Rank = reader.Int32();
}
void Get(BinaryReader& reader, SingleGameSaveType& value, int) {
    const int32_t number = reader.Int32();
    if (number < 0 || number > 3) throw BinaryError("Unknown type of single game.");
    value = static_cast<SingleGameSaveType>(number);
}
void Get(BinaryReader& reader, std::vector<std::string>& list, int) { list = ReadStringArray(reader); }
void Get(BinaryReader& reader, std::vector<int32_t>& list, int) { list = ReadInt32Array(reader); }
void Get(BinaryReader& reader, std::vector<bool>& list, int) { list = ReadBooleanArray(reader); }
void Get(BinaryReader& reader, std::vector<LevelCommand>& list, int) { list = ReadLevelCommandArray(reader); }
void Get(BinaryReader& reader, LevelGenInput& value, int version) { value = ReadLevelGenInput(reader, version); }
void Get(BinaryReader& reader, LevelStats& value, int) { value = ReadLevelStats(reader); }
void Get(BinaryReader& reader, Campaign::CampaignData& value, int) { value = Campaign::ReadCampaignData(reader); }
void Get(BinaryReader& reader, Multiplayer::Models::OccasionRecap& value, int) {
    value = Multiplayer::ReadOccasionRecapModel(reader);
}
void Get(BinaryReader& reader, std::set<int32_t>& list, int) {
    const std::vector<int32_t> items = ReadInt32Array(reader);
    list = {items.begin(), items.end()};
}

template <Record T>
void Get(BinaryReader& reader, T& record, int = 0);
template <class T>
void Get(BinaryReader& reader, std::optional<T>& value, int version) {
    if (reader.Bool()) Get(reader, value.emplace(), version);  // where there's none the default stays
}
template <class T>
void Get(BinaryReader& reader, std::vector<T>& list, int version) {
    list.clear();
    for (size_t left = reader.Count(8); left > 0; --left) Get(reader, list.emplace_back(), version);
}
void Get(BinaryReader& reader, GameResults& results, int version) {
    for (size_t left = reader.Count(8); left > 0; --left) {
        const auto [entry, isNew] = results.try_emplace(reader.Int32());
        if (!isNew) throw BinaryError("The results of a game are there twice.");
        Get(reader, entry->second, version);
    }
}

template <Record T>
void Get(BinaryReader& reader, T& record, int) {
    int32_t version = 1;
    if constexpr (T::Newest > 0) {
        if constexpr (T::Magic != nullptr) {
            const std::string magic = reader.String();
            if (magic != T::Magic) {
                throw BinaryError("Missing " + std::string(T::RecordName) + " header '" + T::Magic + "', got '" +
                                  magic.substr(0, 40) + "'.");
            }
        }
        version = reader.Version(T::RecordName, T::Newest);
    }
    T::Stored(record, [&](int since, auto& field) {
        if (version >= since) Get(reader, field, version);
    });
    if constexpr (std::same_as<T, LevelProgressData>) {
        if (version < 4) return;
        if (record.IsDeepMode) record.DeepModeLevelGenInput = ReadDeepModeLevelGenInput(reader);
        record.TenantLevelInput = ReadTenantLevelInput(reader);
    }
}

template <Record T>
T Read(BinaryReader& reader) {
    T record;
    Get(reader, record);
    return record;
}

// ---- How rows of two devices come together

template <class T>
void Own(T&, const T&) {}
void Either(bool& here, bool there) { here = here || there; }
template <class T>
void Higher(T& here, T there) {
    here = std::max(here, there);
}
// Whatever is on both sides stays as it is here.
template <class T>
void All(T& here, const T& there) {
    here.insert(there.begin(), there.end());
}
template <class T>
void Missing(std::vector<T>& here, const std::vector<T>& there) {
    for (const T& item : there) {
        if (std::ranges::find(here, item) == here.end()) here.push_back(item);
    }
}
template <class T>
void All(std::vector<T>& here, const std::vector<T>& there) {  // each once
    const std::vector<T> own = std::exchange(here, {});
    Missing(here, own);
    Missing(here, there);
}

}  // namespace

void Write(BinaryWriter& writer, const GlobalProgress& record) { Put(writer, record); }
void Write(BinaryWriter& writer, const CampaignSave& record) { Put(writer, record); }
void Write(BinaryWriter& writer, const SingleGameSave& record) { Put(writer, record); }
void Write(BinaryWriter& writer, const ChallengeSubmission& record) { Put(writer, record); }
void Write(BinaryWriter& writer, const DrillfestSaveData& record) { Put(writer, record); }
void Write(BinaryWriter& writer, const LoginSession& record) { Put(writer, record); }
void Write(BinaryWriter& writer, const CloudSaveData& record) { Put(writer, record); }

GlobalProgress ReadGlobalProgress(BinaryReader& reader) { return Read<GlobalProgress>(reader); }
CampaignSave ReadCampaignSave(BinaryReader& reader) { return Read<CampaignSave>(reader); }
SingleGameSave ReadSingleGameSave(BinaryReader& reader) { return Read<SingleGameSave>(reader); }
ChallengeSubmission ReadChallengeSubmission(BinaryReader& reader) { return Read<ChallengeSubmission>(reader); }
DrillfestSaveData ReadDrillfestSaveData(BinaryReader& reader) { return Read<DrillfestSaveData>(reader); }
LoginSession ReadLoginSession(BinaryReader& reader) { return Read<LoginSession>(reader); }
CloudSaveData ReadCloudSaveData(BinaryReader& reader) { return Read<CloudSaveData>(reader); }

// ---- What records can do

void GlobalProgress::MergeIntoThis(const GlobalProgress& other){GUSHMERE_GLOBAL_PROGRESS_FIELDS(GUSHMERE_MERGE)}

std::shared_ptr<ReplayData> LevelProgressData::ToRecording(const std::function<LevelConfig()>& makeRules) const {
    auto recording = std::make_shared<ReplayData>();
    if (!Origin.empty()) {
        try {
            *recording = UnpackOrigin(Origin);
        } catch (const BinaryError& error) {  // Resume refuses what is made from nothing
            Base::Log("SaveRecords").Error("The rules of a level that was left can't be read: {}", error.what());
        }
    } else {
        recording->Configuration = makeRules();
        recording->TenantLevelInput = TenantLevelInput;
        if (IsDeepMode) {
            recording->DeepModeGenConfig = DeepModeLevelGenConfig::Classic();
            recording->DeepModeGenInput = DeepModeLevelGenInput;
        } else {
            recording->GenConfig = LevelGenConfig::Classic();
            recording->GenInput = SingleGameLevelInput;
        }
    }
    recording->Commands = Commands;
    recording->LastTick = LastTick;
    recording->ReplayVersion = ReplayVersion;
    return recording;
}

std::unique_ptr<Level> LevelProgressData::Resume(std::shared_ptr<ReplayData> recording, int estateCost,
                                                 const std::function<void(Level&)>& begun) {
    if (!recording->GenInput && !recording->DeepModeGenInput) {
        throw std::invalid_argument("The saved level doesn't say what it is made from.");
    }
    const auto replay = Replay::FromData(std::move(recording), estateCost);
    if (begun) begun(replay->Level());
    return replay->ResumeAsLeft();
}

namespace {
auto* FindScore(auto& scores, uint64_t seed) {
    const auto known = std::ranges::find(scores, seed, &SeedScore::Seed);
    return known == scores.end() ? nullptr : &*known;
}
auto* FindScore(auto& scores, const std::string& configName, const DrillfestCampaignValues& values) {
    const auto known = std::ranges::find_if(scores, [&](const CampaignChallengeScore& score) {
        return score.ConfigName == configName && score.Values == values;
    });
    return known == scores.end() ? nullptr : &*known;
}
}  // namespace

void DrillfestSaveData::BookSeedScore(uint64_t seed, int32_t score) {
    if (auto* known = FindScore(SeedScores, seed)) {
        known->Score = std::max(known->Score, score);
    } else {
        SeedScores.push_back({seed, score});
    }
}

void DrillfestSaveData::BookCampaignScore(const std::string& configName, const DrillfestCampaignValues& values,
                                          int32_t score) {
    if (auto* known = FindScore(CampaignChallengeScores, configName, values)) {
        known->Score = std::max(known->Score, score);
    } else {
        CampaignChallengeScores.push_back({configName, values, score});
    }
}

const int32_t* DrillfestSaveData::FindSeedScore(uint64_t seed) const {
    const auto* known = FindScore(SeedScores, seed);
    return known ? &known->Score : nullptr;
}

const int32_t* DrillfestSaveData::FindCampaignScore(const std::string& configName,
                                                    const DrillfestCampaignValues& values) const {
    const auto* known = FindScore(CampaignChallengeScores, configName, values);
    return known ? &known->Score : nullptr;
}

void DrillfestSaveData::MergeIntoThis(const DrillfestSaveData& other) {
    if (other.ResetTime < ResetTime) return;
    if (other.ResetTime > ResetTime) *this = {.ResetTime = other.ResetTime};
    for (const SeedScore& one : other.SeedScores) BookSeedScore(one.Seed, one.Score);
    for (const CampaignChallengeScore& one : other.CampaignChallengeScores) {
        if (one.Values) BookCampaignScore(one.ConfigName, *one.Values, one.Score);
    }
}

}  // namespace Gushmere::Client
