#include <algorithm>
#include <charconv>
#include <set>
#include <sstream>
#include <tuple>

#include "base/Log.hpp"
#include "client/saves/CopyMemory.hpp"
#include "client/saves/FallBacks.hpp"
#include "client/saves/FileNames.hpp"
#include "client/saves/SaveTroubles.hpp"
#include "client/saves/SavefileHelper.hpp"

// All saves of a player as one record, and back. The copy may come from anybody's server: its names become files.
namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

constexpr Base::Log CloudLog("CloudSave");
constexpr const char *LatestStamp = "latest_stamp",  // of other devices
    *Ended = "ended_";
constexpr SingleGameSaveType CopiedTypes[]{SingleGameSaveType::SingleGame, SingleGameSaveType::WeeklyChallenge,
                                           SingleGameSaveType::DrillfestChallenge};

DateTime ReadStamp(const std::string& preference) {
    int64_t ticks = 0;
    std::istringstream(GetRunningApp().Preferences.GetString(preference)) >> ticks;
    return {std::min(ticks, DateTime::MaxTicks)};
}

std::optional<int32_t> GetGameID(const fs::path& file) {
    const std::string name = file.stem().string(), number = name.substr(name.rfind('_') + 1);
    int32_t id = 0;
    const char* end = number.data() + number.size();
    const auto [rest, error] = std::from_chars(number.data(), end, id);
    if (error != std::errc() || rest != end) return std::nullopt;
    return id;
}

bool IsSaveName(std::string_view name) { return MayNameFile(name, 64) && !name.ends_with("_backup"); }

// The server knows what was played online, but not what is still on its way there, nor what the player has seen here.
bool IsAsFar(const CampaignSave& here, const CampaignSave& copy) {
    const auto measure = [](const CampaignSave& save) {
        const auto& level = save.LevelProgressData;
        return std::tuple(save.MultiplayerData ? save.MultiplayerData->PlayerOccasion : 0, level ? level->LastTick : 0);
    };
    return (here.LevelProgressData && here.LevelProgressData->IsFinishedLevel) || measure(here) >= measure(copy);
}

DateTime FindLatest(const CloudSaveData& copy) {
    DateTime latest = copy.LastKnownSave;
    if (copy.DrillfestSaveData) latest = std::max(latest, copy.DrillfestSaveData->ResetTime);
    for (const CampaignSave& save : copy.CampaignSaves) latest = std::max(latest, save.Timestamp);
    for (const SingleGameSave& save : copy.SingleGameSaves) latest = std::max(latest, save.Timestamp);
    return latest;
}

}  // namespace

std::vector<SaveFile> SavefileHelper::FindSaves(const SaveFile& sibling) const {
    const fs::path folder = Settled(sibling).Path().parent_path();
    std::set<fs::path> paths;
    for (const fs::path& path : writer.ListRefused()) {
        if (path.parent_path() == folder) paths.insert(path);
    }
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(folder, none)) {
        const fs::path& path = entry.path();
        if (path.extension() == ".bytes" && !path.stem().string().ends_with("_backup")) paths.insert(path);
    }
    std::vector<SaveFile> saves;
    for (const fs::path& path : paths) saves.emplace_back(path, sibling.Known());
    return saves;
}

// A damaged one is left out. What a newer version of the game wrote must not be missing in a copy that replaces an
// older one: then there is no copy.
template <class T>
std::optional<T> SavefileHelper::PeekAt(const SaveFile& file, T (*read)(Base::BinaryReader&)) const {
    try {
        std::optional<T> save;
        Peek(file, [&](Base::BinaryReader& reader) { save = read(reader); });
        return save;
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const std::exception& error) {
        CloudLog.Warn("{} won't be written to the cloud save: {}", file.Path().filename().string(), error.what());
        return std::nullopt;
    }
}

// As it came, time stamp and all. Nothing is written over what can't be read for now. What the disk has refused isn't
// tried again afterwards: it would come over the copy.
template <class T, class Stays>
void SavefileHelper::StoreCopied(const SaveFile& file, const T& copied, T (*read)(Base::BinaryReader&), Stays stays) {
    std::optional<T> here;
    SaveTrouble trouble{};
    const SaveFile::Reader look = [&](Base::BinaryReader& reader) { here = read(reader); };
    const bool isRefused = writer.FindRefused(file).has_value();
    if (isRefused) Peek(file, look);
    const bool isRead = isRefused || file.Read(look, trouble);
    if (IsToStay(trouble)) return;
    TellTrouble(trouble);
    FallBacks::Note(file, trouble, isRead ? here->Timestamp : DateTime{});
    if (isRead && stays(*here)) return;
    file.Write(BytesOf(copied));
    writer.Forget(file);
}

// ---- Stamps

// The clock may have been wrong in an earlier run: what was saved then says so.
void SavefileHelper::SeeOwnStamps() {
    hasSeenStamps = true;
    const auto see = [this](const SaveFile& file, auto read) {
        try {
            if (const auto save = PeekAt(file, read)) Stamps.See(save->Timestamp);
        } catch (const Base::NewerVersionError&) {  // nor will it be written over
        }
    };
    for (const SaveFile& file : FindSaves(CampaignFile("any"))) see(file, ReadCampaignSave);
    for (const SingleGameSaveType type : CopiedTypes) {
        if (SingleGameSaveExists(type)) see(SingleGameFile(type), ReadSingleGameSave);
    }
    Stamps.See(DrillfestScores().ResetTime);
    Stamps.See(ReadStamp(LatestStamp));
}

DateTime SavefileHelper::NextStamp() {
    if (!hasSeenStamps) SeeOwnStamps();
    return Stamps.Next();
}

void SavefileHelper::SeeStamp(DateTime stamp) {
    if (!hasSeenStamps) SeeOwnStamps();
    if (stamp <= Stamps.Latest()) return;
    Stamps.See(stamp);
    GetRunningApp().Preferences.SetString(LatestStamp, std::to_string(stamp.Ticks));
}

// ---- Copies

CloudSaveData SavefileHelper::GetCloudSaveData(DateTime syncTime) {
    CloudSaveData copy;
    copy.LastKnownSave = syncTime;
    copy.Progress = Progress();
    copy.DrillfestSaveData = DrillfestScores();
    for (const SaveFile& file : FindSaves(CampaignFile("any"))) {
        auto save = PeekAt(file, ReadCampaignSave);
        if (!save) continue;
        copy.CampaignSaves.push_back(std::move(*save));
        copy.CampaignSaveNames.push_back(file.Path().stem().string());
    }
    for (const SaveFile& file : FindSaves(MultiplayerFile(0))) {
        const auto id = GetGameID(file.Path());
        auto save = id ? PeekAt(file, ReadCampaignSave) : std::nullopt;
        if (!save) continue;
        if (save->MultiplayerData) save->MultiplayerData->OccasionRecaps.clear();  // the server has them
        copy.MultiplayerSaves.push_back(std::move(*save));
        copy.MultiplayerSaveIDs.push_back(*id);
    }
    for (const SingleGameSaveType type : CopiedTypes) {
        if (!SingleGameSaveExists(type)) continue;
        if (auto save = PeekAt(SingleGameFile(type), ReadSingleGameSave)) copy.SingleGameSaves.push_back(*save);
    }
    return copy;
}

void SavefileHelper::ForgetDrillfestRuns(DateTime before) {
    const auto campaign = PeekCampaign(SAVENAME_CAMPAIGN_CHALLENGE);
    if (campaign && campaign->Timestamp < before) Delete(CampaignFile(SAVENAME_CAMPAIGN_CHALLENGE));
    const SaveFile level = SingleGameFile(SingleGameSaveType::DrillfestChallenge);
    if (!Exists(level)) return;
    const auto save = PeekAt(level, ReadSingleGameSave);
    if (save && save->Timestamp < before) Delete(level);
}

// ---- Two devices

void SavefileHelper::StoreCloudSaveData(const CloudSaveData& copy, const std::function<bool(const SavePair&)>& takes) {
    writer.Finish();
    SeeStamp(FindLatest(copy));
    const DateTime formerReset = DrillfestScores().ResetTime;
    if (copy.DrillfestSaveData) DrillfestScores().MergeIntoThis(*copy.DrillfestSaveData);
    const DateTime reset = DrillfestScores().ResetTime;  // nothing from before comes back
    const auto staysHere = [&](const std::string& name, const auto& copied, bool isLevel) {
        return [&takes, &copied, name, isLevel](const auto& here) {
            return !takes({name, here.Timestamp, copied.Timestamp, isLevel});
        };
    };
    for (size_t i = 0; i < std::min(copy.CampaignSaves.size(), copy.CampaignSaveNames.size()); ++i) {
        const CampaignSave& save = copy.CampaignSaves[i];
        const std::string& name = copy.CampaignSaveNames[i];
        if (!IsSaveName(name)) {
            CloudLog.Warn("The cloud save holds a campaign whose name is no file's. It is left out.");
            continue;
        }
        if (name == SAVENAME_CAMPAIGN_CHALLENGE && save.Timestamp < reset) continue;
        StoreCopied(CampaignFile(name), save, ReadCampaignSave, staysHere(name, save, false));
    }
    for (size_t i = 0; i < std::min(copy.MultiplayerSaves.size(), copy.MultiplayerSaveIDs.size()); ++i) {
        const CampaignSave& save = copy.MultiplayerSaves[i];
        StoreCopied(MultiplayerFile(copy.MultiplayerSaveIDs[i]), save, ReadCampaignSave,
                    [&](const CampaignSave& here) { return IsAsFar(here, save); });
    }
    for (const SingleGameSave& save : copy.SingleGameSaves) {
        if (std::ranges::find(CopiedTypes, save.Type) == std::end(CopiedTypes)) continue;
        if (save.Type == SingleGameSaveType::DrillfestChallenge && save.Timestamp < reset) continue;
        StoreCopied(SingleGameFile(save.Type), save, ReadSingleGameSave,
                    staysHere(GetLevelName(save.Type), save, true));
    }
    Progress().MergeIntoThis(copy.Progress);
    if (reset > formerReset) ForgetDrillfestRuns(reset);
    if (!SaveProgress() || !SaveScores()) throw std::runtime_error("The cloud save can't be stored here.");
}

// A level that was played to its end while no server was reached is still in the copy. One that was lost here, too: so
// the end is noted.
void SavefileHelper::NoteEnd(SingleGameSaveType type) {
    if (std::ranges::find(CopiedTypes, type) == std::end(CopiedTypes)) return;
    GetRunningApp().Preferences.SetString(Ended + GetLevelName(type), std::to_string(Stamps.Latest().Ticks));
}

bool SavefileHelper::HasEnded(SingleGameSaveType type, DateTime stamp) const {
    return stamp <= ReadStamp(Ended + GetLevelName(type));
}

}  // namespace Gushmere::Client
