/*
 * Defines the binary format of the saves, the merging of progress from two devices, and the
 * functions of the saved records. Reading and writing visit the same field lists, so the order of
 * the fields is the order in the file. ReadSave and BytesOf are the entry points for whole saves.
 * Levels in progress can be turned into replay data, while Drillfest scores are filtered by score
 * and time, so that a reset on one device also takes effect on another after merging.
 */
#include "client/saves/SaveRecords.hpp"

#include <algorithm>
#include <concepts>
#include <type_traits>
#include <utility>

#include "base/Log.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "core/level/BinaryRecords.hpp"

namespace Gushmere {

using namespace Client;

template <>
struct Stored::Form<SingleGameSaveType> {
    using Kind = StoredEnum<int32_t, SingleGameSaveType::MultiplayerSingleGame, SingleGameSaveType>;
    static void Put(BinaryWriter& writer, SingleGameSaveType type, int version) {
        Form<Kind>::Put(writer, {type}, version);
    }
    static void Get(BinaryReader& reader, SingleGameSaveType& type, int version) {
        Form<Kind>::Get(reader, {type}, version);
    }
};

// Self is const when writing and mutable when reading. The fields are joined by the comma
// operator, which evaluates them from left to right, so changing their order changes the file
// format. The number in each field is the version that introduced it.
#define GUSHMERE_LAYOUT(Type, ...)                     \
    template <>                                        \
    struct Stored::Layout<Type> {                      \
        template <class Self, class Field>             \
        static void Visit(Self& self, Field&& field) { \
            __VA_ARGS__;                               \
        }                                              \
    };
GUSHMERE_LAYOUT(MpGameResult, field(1, self.PlayerID), field(1, self.Rank))
GUSHMERE_LAYOUT(SavedRun, field(1, self.Run), field(1, self.Saves), field(1, self.IsRejected))
GUSHMERE_LAYOUT(SaveHistory, field(1, self.All))
GUSHMERE_LAYOUT(TutorialData, Self::Stored(self, field))

// The challenge's number in a level of version 2. Only later games of this version have written it. In earlier files,
// the next four bytes belong to the following record, and are too high for a number.
struct EarlyChallengeID {
    int32_t& Value;
};
template <>
struct Stored::Form<EarlyChallengeID> {
    // Leaves the value and the position untouched unless a plausible number follows.
    static void Get(BinaryReader& reader, const EarlyChallengeID& field, int version) {
        if (version != 2 || reader.Left() < 4) return;
        // Reads from a copy, so that a refused number isn't consumed. With 5, the original moves
        // on by four bytes; with 16777216, which is 1 << 24, it stays, and the next record reads
        // the same bytes. -1 is the lowest number accepted.
        BinaryReader ahead = reader;
        const int32_t number = ahead.Int32();
        if (number < -1 || number >= 1 << 24) return;
        field.Value = number;
        reader = ahead;
    }
};

// Defines the file format of all types with a RecordName: the stored version and the list of fields.
template <class T>
requires requires { T::RecordName; }
struct Stored::Layout<T> {
    static constexpr const char *Magic = T::Magic, *Name = T::RecordName;
    static constexpr int32_t Newest = T::Newest;
    static_assert(std::ranges::max(T::FieldVersions) <= Newest, "a field is newer than its record: raise Newest");

    template <class Self, class Field>
    static void Visit(Self& record, Field&& field) {
        Self::Stored(record, field);
        if constexpr (std::same_as<T, LevelProgressData>) {
            // The flag decides whether the field is in the file, so when reading, it must already
            // have been filled by the fields visited above.
            if (record.IsDeepMode) field(4, Present{record.DeepModeLevelGenInput});
            // When writing, a missing input is replaced by a default one, so that the field has a
            // value in either case.
            if constexpr (std::is_const_v<Self>) {
                field(4, record.TenantLevelInput.value_or(TenantLevelInput{}));
            } else {
                field(4, Present{record.TenantLevelInput});
            }
        }
        // Self is const when writing, so this comparison only holds when reading, and the number
        // isn't written a second time. That is why its Form has no Put.
        if constexpr (std::same_as<Self, SingleGameSave>) field(2, EarlyChallengeID{record.ChallengeID});
    }
};

}  // namespace Gushmere

namespace Gushmere::Client {

using Base::BinaryError;
using Base::BinaryReader;
using Base::BinaryWriter;

// ---- Merging the values of two devices

template <class T>
static void Own(T&, const T&) {}
static void Either(bool& here, bool there) { here = here || there; }
template <class T>
static void Higher(T& here, T there) {
    here = std::max(here, there);
}
// Adds entries that are missing in `here`. Existing entries keep their local values.
template <class T>
static void All(T& here, const T& there) {
    here.insert(there.begin(), there.end());
}
// Keeps the order of both lists and also skips repeats within `there`: {1, 2} and {2, 3, 3} give
// {1, 2, 3}. The search is linear, so the cost grows with the product of the lengths.
template <class T>
static void Missing(std::vector<T>& here, const std::vector<T>& there) {
    for (const T& item : there) {
        if (std::ranges::find(here, item) == here.end()) here.push_back(item);
    }
}
template <class T>
// Adds the values of `there` to those of `here`, without duplicates.
static void All(std::vector<T>& here, const std::vector<T>& there) {
    // Empties the list and adds its own items again, because Missing alone would keep duplicates
    // that it already had: {1, 1, 2} and {2, 3} give {1, 2, 3}.
    const std::vector<T> own = std::exchange(here, {});
    Missing(here, own);
    Missing(here, there);
}

template <class T>
T ReadSave(BinaryReader& reader) {
    return Stored::Read<T>(reader);
}

template <class T>
Base::Bytes BytesOf(const T& save) {
    BinaryWriter bytes;
    Stored::Put(bytes, save);
    return bytes.Take();
}

// Both templates are defined in this file, so a new type of save must be listed below, or its
// users don't link.
#define GUSHMERE_SAVE(Type)                      \
    template Type ReadSave<Type>(BinaryReader&); \
    template Base::Bytes BytesOf(const Type&);
GUSHMERE_SAVE(GlobalProgress)
GUSHMERE_SAVE(CampaignSave)
GUSHMERE_SAVE(SingleGameSave)
GUSHMERE_SAVE(ChallengeSubmission)
GUSHMERE_SAVE(DrillfestSaveData)
GUSHMERE_SAVE(LoginSession)
GUSHMERE_SAVE(CloudSaveData)

// ---- Functions of the records

void GlobalProgress::MergeIntoThis(const GlobalProgress& other){GUSHMERE_GLOBAL_PROGRESS_FIELDS(GUSHMERE_MERGE)}

std::shared_ptr<ReplayData> LevelProgressData::ToRecording() const {
    auto recording = std::make_shared<ReplayData>();
    try {
        *recording = UnpackOrigin(Origin);
    } catch (const BinaryError& error) {  // the recording stays empty, so Resume reports an error
        Base::Log("SaveRecords").Error("The rules of a level that was left can't be read: {}", error.what());
    }
    // These values are set after unpacking, because the assignment above replaces the whole
    // recording. They are also set if unpacking failed.
    recording->Commands = Commands;
    recording->LastTick = LastTick;
    recording->ReplayVersion = ReplayVersion;
    return recording;
}

ReplayData LevelProgressData::ToReplayData(const LevelConfig& config, const LevelGenConfig& levelGenConfig,
                                           const Gushmere::LevelGenInput& levelInput) const {
    return {levelInput, levelGenConfig, config, Commands, TenantLevelInput, LastTick, ReplayVersion, {}, {}};
}

ReplayData LevelProgressData::ToSingleGameReplayData(const LevelConfig& config,
                                                     const LevelGenConfig& levelGenConfig) const {
    // Throws if the level has no input for a single game.
    return ToReplayData(config, levelGenConfig, SingleGameLevelInput.value());
}

ReplayData LevelProgressData::ToSingleGameReplayData(const LevelConfig& config,
                                                     const DeepModeLevelGenConfig& deepModeLevelGenConfig) const {
    ReplayData recording = ToReplayData(config, {}, {});
    // The shared function has filled these two with default values. They are cleared so that only
    // the input and settings of deep mode are present.
    recording.GenInput.reset();
    recording.GenConfig.reset();
    recording.DeepModeGenConfig = deepModeLevelGenConfig;
    recording.DeepModeGenInput = DeepModeLevelGenInput;
    return recording;
}

// Adds a score, unless it is neither higher nor later than a known one. Removes the scores that it surpasses.
template <class Score>
static void Record(std::vector<Score>& scores, const Score& added) {
    // A lower score stays if it is later, because it may outlive a reset. With 50 at time 10
    // known, 40 at time 12 is added, and a reset at 11 leaves only the 40. Adding 60 at 12 instead
    // would remove both. Equal scores with equal times surpass each other, so merging the same
    // data twice adds nothing.
    const auto surpasses = [](const Score& one, const Score& other) {
        return one.GetChallenge() == other.GetChallenge() && one.Score >= other.Score && one.Time >= other.Time;
    };
    if (std::ranges::any_of(scores, [&](const Score& known) { return surpasses(known, added); })) return;
    std::erase_if(scores, [&](const Score& known) { return surpasses(added, known); });
    scores.push_back(added);
}

// The result points into the list, so it is only valid until the scores change. It is null if the
// challenge has no score.
static const int32_t* FindHighest(const auto& scores, const auto& challenge) {
    const int32_t* highest = nullptr;
    for (const auto& one : scores) {
        if (one.GetChallenge() == challenge && (!highest || one.Score > *highest)) highest = &one.Score;
    }
    return highest;
}

void DrillfestSaveData::RecordSeedScore(uint64_t seed, int32_t score, DateTime time) {
    // If the clock is behind the last reset, the score gets the time of the reset, or the next
    // call of Reset would remove it.
    Record(SeedScores, {seed, score, std::max(time, ResetTime)});
}

void DrillfestSaveData::RecordCampaignScore(const std::string& configName, const DrillfestCampaignValues& values,
                                            int32_t score, DateTime time) {
    Record(CampaignChallengeScores, {configName, values, score, std::max(time, ResetTime)});
}

const int32_t* DrillfestSaveData::FindSeedScore(uint64_t seed) const { return FindHighest(SeedScores, seed); }

const int32_t* DrillfestSaveData::FindCampaignScore(const std::string& configName,
                                                    const DrillfestCampaignValues& values) const {
    return FindHighest(CampaignChallengeScores, std::pair(configName, std::optional(values)));
}

// `other` is a copy, because its times are adjusted before the scores are compared.
void DrillfestSaveData::MergeIntoThis(DrillfestSaveData other) {
    // Scores of older versions have no time. They were won after the last reset on their own device.
    for (DrillfestSaveData* device : {this, &other}) {
        const auto date = [device](auto& score) { score.Time = std::max(score.Time, device->ResetTime); };
        std::ranges::for_each(device->SeedScores, date);
        std::ranges::for_each(device->CampaignChallengeScores, date);
    }
    for (const SeedScore& one : other.SeedScores) Record(SeedScores, one);
    for (const CampaignChallengeScore& one : other.CampaignChallengeScores) Record(CampaignChallengeScores, one);
    // Must come last, so that it also removes the scores just added. If the resets were at 100
    // here and at 50 there, a score from there at 70 is dropped, and one at 120 stays.
    Reset(std::max(ResetTime, other.ResetTime));
}

void DrillfestSaveData::Reset(DateTime time) {
    ResetTime = time;
    // A score at exactly the time of the reset is kept, which the scores raised to ResetTime
    // depend on.
    const auto isOlder = [time](const auto& one) { return one.Time < time; };
    std::erase_if(SeedScores, isOlder);
    std::erase_if(CampaignChallengeScores, isOlder);
}

}  // namespace Gushmere::Client
