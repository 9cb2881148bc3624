#include <algorithm>
#include <charconv>
#include <set>
#include <tuple>

#include "base/Log.hpp"
#include "client/saves/SaveProblems.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/storage/Preferences.hpp"

// Combines all saves of a player in one record for the server, and merges such a record with the local saves. The
// record's contents can't be trusted: any server may have created it, and names in it become file names.
namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

constexpr Base::Log CloudLog("CloudSave");
constexpr SingleGameSaveType CopiedTypes[]{SingleGameSaveType::SingleGame, SingleGameSaveType::WeeklyChallenge,
                                           SingleGameSaveType::DrillfestChallenge};
constexpr const char* CopiedCampaigns[]{
    SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE, SavefileHelper::SAVENAME_CAMPAIGN_VANTREL,
    SavefileHelper::SAVENAME_CAMPAIGN_UNDERGROUND, SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE};
// The name of the preference that is set while the player must still be told about an archived save.
constexpr const char* UnannouncedArchive = "kept_untold";
constexpr size_t MostOnline = 200;  // the maximum number of online campaigns in one copy of the saves

std::optional<int32_t> GetGameID(const fs::path& file) {
    const std::string name = file.stem().string(), number = name.substr(name.rfind('_') + 1);
    int32_t id = 0;
    const char* end = number.data() + number.size();
    const auto [rest, error] = std::from_chars(number.data(), end, id);
    if (error != std::errc() || rest != end) return std::nullopt;
    return id;
}

// Returns which of two copies of a save is newer, judging by their histories. If the histories are equal but the
// contents differ, one copy is damaged, and it is unknown which one.
template <class T>
Lead CompareSaves(const T& here, const T& there) {
    const Lead lead = Compare(here.SaveHistory, there.SaveHistory);
    T copy = there;
    copy.SaveHistory = here.SaveHistory;
    if constexpr (std::same_as<T, CampaignSave>) {  // the server's copies contain no recaps, so recaps aren't compared
        if (here.MultiplayerData && copy.MultiplayerData)
            copy.MultiplayerData->OccasionRecaps = here.MultiplayerData->OccasionRecaps;
    }
    return lead == Lead::Same && BytesOf(here) != BytesOf(copy) ? Lead::Both : lead;
}

// Chooses between two devices' saves of the same game without asking the player: returns whether `there` replaces
// `here`. For levels, the later save is used, because a level only takes minutes.
bool IsPreferred(const SingleGameSave& there, const SingleGameSave& here) { return there.Timestamp > here.Timestamp; }

// Returns whether `there` has more progress than `here`, for saves of online campaigns. Only an unfinished level could
// get lost, because the server stores everything else.
bool IsPreferred(const CampaignSave& there, const CampaignSave& here) {
    const auto measure = [](const CampaignSave& save) {
        const auto& level = save.LevelProgressData;
        // Compares the players' years first, and then the progress in the levels that the saves contain. Such a level
        // can belong to the previous year if the server hasn't accepted its result yet.
        return std::tuple(save.MultiplayerData ? save.MultiplayerData->PlayerOccasion : 0, level ? level->Occasion : 0,
                          level && level->IsFinishedLevel, level ? level->LastTick : 0);
    };
    return measure(there) > measure(here);
}

// Treats a copy of the saves as possibly changed by others: its saves no longer count as continuations of the local
// ones, and dates in the future are replaced by the current time.
void RemoveTrust(CloudSaveData& copy, DateTime now) {
    const auto doubt = [now](auto& saves) {
        for (auto& save : saves) {
            save.SaveHistory = {};
            save.Timestamp = std::min(save.Timestamp, now);
        }
    };
    doubt(copy.CampaignSaves);
    doubt(copy.MultiplayerSaves);
    doubt(copy.SingleGameSaves);
}

}  // namespace

// Returns all saves in the folder of `sibling`. This includes saves of which only a backup exists, because the game was
// killed while saving.
std::vector<SaveFile> SavefileHelper::FindSaves(const SaveFile& sibling) const {
    const fs::path folder = FlushWrites(sibling).Path().parent_path();
    std::set<fs::path> paths;
    for (const fs::path& path : writer.ListFailedWrites()) {
        if (path.parent_path() == folder) paths.insert(path);
    }
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(folder, none)) {
        constexpr std::string_view Backup = "_backup";
        std::string name = entry.path().stem().string();
        if (entry.path().extension() != ".bytes") continue;
        if (name.ends_with(Backup)) name.resize(name.size() - Backup.size());
        paths.insert(folder / (name + ".bytes"));
    }
    std::vector<SaveFile> saves;
    for (const fs::path& path : paths) saves.emplace_back(path, sibling.Known());
    return saves;
}

// Reads a save for the copy on the server, without showing any messages. Damaged saves are ignored. Throws if a save
// can't be opened at the moment or was written by a newer version, because the copy would otherwise lose it.
template <class T>
std::optional<T> SavefileHelper::PeekAt(const SaveFile& file, T (*read)(Base::BinaryReader&)) const {
    try {
        std::optional<T> save;
        Peek(file, [&](Base::BinaryReader& reader) { save = read(reader); });
        return save;
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const Base::BinaryError& error) {
        CloudLog.Warn("{} won't be written to the cloud save: {}", file.Path().filename().string(), error.what());
        return std::nullopt;
    }
}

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
        // The recaps needn't be copied, because the server of the online campaign stores them itself.
        if (save->MultiplayerData) save->MultiplayerData->OccasionRecaps.clear();
        copy.MultiplayerSaves.push_back(std::move(*save));
        copy.MultiplayerSaveIDs.push_back(*id);
    }
    for (const SingleGameSaveType type : CopiedTypes) {
        if (!Exists(SingleGameFile(type))) continue;
        if (auto save = PeekAt(SingleGameFile(type), ReadSingleGameSave)) copy.SingleGameSaves.push_back(*save);
    }
    return copy;
}

SaveHistories GetSaveHistories(const CloudSaveData& copy) {
    SaveHistories played;
    for (size_t i = 0; i < std::min(copy.CampaignSaves.size(), copy.CampaignSaveNames.size()); ++i)
        played[copy.CampaignSaveNames[i]] = copy.CampaignSaves[i].SaveHistory;
    for (size_t i = 0; i < std::min(copy.MultiplayerSaves.size(), copy.MultiplayerSaveIDs.size()); ++i)
        played[GetOnlineName(copy.MultiplayerSaveIDs[i])] = copy.MultiplayerSaves[i].SaveHistory;
    for (const SingleGameSave& level : copy.SingleGameSaves) played[GetLevelName(level.Type)] = level.SaveHistory;
    return played;
}

bool HasAllProgress(const SaveHistories& here, const SaveHistories& there) {
    return std::ranges::all_of(there, [&](const auto& save) {
        const auto own = here.find(save.first);
        if (own == here.end()) return false;
        const Lead lead = Compare(own->second, save.second);
        return lead == Lead::Same || lead == Lead::Ahead;
    });
}

bool IsCopied(const CloudSaveData& here, const CloudSaveData& copy) {
    const SaveHistories copied = GetSaveHistories(copy), played = GetSaveHistories(here);
    const auto isThere = [&](const auto& save) {
        const auto found = copied.find(save.first);
        return found != copied.end() &&
               std::ranges::all_of(save.second.All, [&](const SavedRun& run) { return found->second.Has(run); });
    };
    GlobalProgress progress = copy.Progress;
    progress.MergeIntoThis(here.Progress);
    const DrillfestSaveData scores = copy.DrillfestSaveData.value_or(DrillfestSaveData{});
    DrillfestSaveData merged = scores;
    merged.MergeIntoThis(here.DrillfestSaveData.value_or(DrillfestSaveData{}));
    return std::ranges::all_of(played, isThere) && BytesOf(progress) == BytesOf(copy.Progress) &&
           BytesOf(merged) == BytesOf(scores);
}

// ---- Synchronisation of two devices

// Writes a save exactly as it is, including its time stamp. Drops any earlier version that is still waiting to be
// written, because it would replace this one.
template <class T>
void SavefileHelper::Store(const SaveFile& file, const T& copied) {
    file.Write(BytesOf(copied));
    writer.Forget(file);
    Remember(file, copied);
}

// Writes the save that the player has chosen, with the combined history of both saves. If the other save contains
// progress that the chosen one lacks, the chosen save is marked as newer.
template <class T>
bool SavefileHelper::WriteChosen(const SaveFile& file, T chosen, const T& other, T (*read)(Base::BinaryReader&)) {
    const Lead lead = CompareSaves(chosen, other);
    const bool isChoice = lead == Lead::Behind || lead == Lead::Both;
    const Client::SaveHistory before = chosen.SaveHistory;
    chosen.SaveHistory.TakeOver(other.SaveHistory, isChoice);
    if (isChoice && (before.All.empty() || other.SaveHistory.Has(before.All.back())))
        chosen.SaveHistory.Add(run, ++count);
    if (!isChoice && chosen.SaveHistory == before) return true;
    Remember(file, chosen);
    return Save(file, chosen, read, T::RecordName);
}

bool SavefileHelper::ApplyCampaignChoice(const std::string& saveName, const CampaignSave& chosen,
                                         const CampaignSave& other) {
    Keep(saveName, other);
    return WriteChosen(CampaignFile(saveName), chosen, other, ReadCampaignSave);
}

bool SavefileHelper::HasArchiveNotice() const { return GetRunningApp().Preferences.Has(UnannouncedArchive); }

bool SavefileHelper::TakeArchiveNotice() {
    const bool isNew = HasArchiveNotice();
    GetRunningApp().Preferences.Remove(UnannouncedArchive);
    return isNew;
}

// Archives a save. First records that the player must be notified, in case the game is interrupted.
template <class T>
void SavefileHelper::ArchiveAndAnnounce(const std::string& name, const T& save) const {
    GetRunningApp().Preferences.SetInt(UnannouncedArchive, 1);
    Keep(name, save);
}
template void SavefileHelper::ArchiveAndAnnounce(const std::string&, const CampaignSave&) const;

std::vector<SavefileHelper::CampaignConflict> SavefileHelper::StoreCloudSaveData(CloudSaveData copy, bool isAuthentic) {
    std::vector<CampaignConflict> contested;
    bool isPostponed = false;
    if (!isAuthentic) RemoveTrust(copy, Clock());
    const auto takeIn = [&]<class T>(const std::string& name, const SaveFile& file, const T& there, auto read,
                                     bool isOnline = false) {
        const bool isPlayed = IsPlayed && IsPlayed(name);
        // Postpones the merge if another device has changed the file of an open save, because the open save could later
        // overwrite that file.
        if (isPlayed && FlushWrites(file).IsModifiedElsewhere()) return void(isPostponed = true);
        const std::optional<T> here = Load(file, read, isOnline ? OnlineSave : T::RecordName);
        if (protectedFiles.contains(file.Path()) || (here && !isAuthentic)) return;
        const Lead lead = here ? CompareSaves(*here, there) : Lead::Behind;
        if (lead == Lead::Same || lead == Lead::Ahead) return void(WriteChosen(file, *here, there, read));
        // Postpones the synchronisation of a game that is open, if it has no save yet or is an online campaign.
        if (isPlayed && (!here || here->IsOver || isOnline)) return void(isPostponed = true);
        if (lead == Lead::Behind && !isPlayed) {
            if (here && !here->IsOver && !isOnline && there.SaveHistory.HasRejected(here->SaveHistory))
                ArchiveAndAnnounce(name, *here);
            T stored = there;
            // A save without a history would later look like a conflict with its own continuation.
            if (!isAuthentic) stored.SaveHistory.Add(run, ++count);
            return Store(file, stored);
        }
        if constexpr (std::same_as<T, CampaignSave>) {
            if (!here->IsOver && !there.IsOver && !isOnline) return contested.push_back({name, *here, there});
        }
        const bool keepsLocal = isPlayed || there.IsOver || (!here->IsOver && !IsPreferred(there, *here));
        const T &chosen = keepsLocal ? *here : there, &other = keepsLocal ? there : *here;
        if (!other.IsOver && !isOnline) ArchiveAndAnnounce(name, other);
        WriteChosen(file, chosen, other, read);
    };
    for (size_t i = 0; i < std::min(copy.CampaignSaves.size(), copy.CampaignSaveNames.size()); ++i) {
        const std::string& name = copy.CampaignSaveNames[i];
        if (std::ranges::find(CopiedCampaigns, name) != std::end(CopiedCampaigns))
            takeIn(name, CampaignFile(name), copy.CampaignSaves[i], ReadCampaignSave);
    }
    for (size_t i = 0; i < std::min({copy.MultiplayerSaves.size(), copy.MultiplayerSaveIDs.size(), MostOnline}); ++i) {
        const int32_t id = copy.MultiplayerSaveIDs[i];
        takeIn(GetOnlineName(id), MultiplayerFile(id), copy.MultiplayerSaves[i], ReadCampaignSave, true);
    }
    for (const SingleGameSave& save : copy.SingleGameSaves) {
        if (std::ranges::find(CopiedTypes, save.Type) == std::end(CopiedTypes)) continue;
        takeIn(GetLevelName(save.Type), SingleGameFile(save.Type), save, ReadSingleGameSave);
    }
    if (isAuthentic) Progress().MergeIntoThis(copy.Progress);
    if (isAuthentic && copy.DrillfestSaveData) DrillfestScores().MergeIntoThis(*copy.DrillfestSaveData);
    if (!SaveProgress() || !SaveScores()) throw std::runtime_error("The cloud save can't be stored here.");
    if (isPostponed) throw std::runtime_error("A save can't be merged while its game is open.");
    return contested;
}

}  // namespace Gushmere::Client
