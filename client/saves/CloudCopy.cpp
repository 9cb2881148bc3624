#include <algorithm>
#include <cstdlib>
#include <tuple>

#include "base/Log.hpp"
#include "client/saves/SaveFolders.hpp"
#include "client/saves/SavefileHelper.hpp"

// Combines all saves of a player in one record for the server, and merges such a record with the local saves. The
// record's contents can't be trusted: any server may have created it, and names in it become file names.
namespace Gushmere::Client {

constexpr Base::Log CloudLog("CloudSave");
constexpr SingleGameSaveType CopiedTypes[]{SingleGameSaveType::SingleGame, SingleGameSaveType::WeeklyChallenge,
                                           SingleGameSaveType::DrillfestChallenge};
constexpr const char* CopiedCampaigns[]{
    SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE, SavefileHelper::SAVENAME_CAMPAIGN_VANTREL,
    SavefileHelper::SAVENAME_CAMPAIGN_UNDERGROUND, SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE};
constexpr size_t MostOnline = 200;  // the maximum number of online campaigns in one copy of the saves
constexpr int64_t RecentTicks = 30 * 24 * 3600 * DateTime::TicksPerSecond;

// Calls `visit` with the name of each game in a copy of the saves. Skips those that other devices don't need, and all
// names that the game doesn't use.
static void ForEachGame(const CloudSaveData& copy, const auto& visit) {
    const auto isIn = [](const auto& list, const auto& one) { return std::ranges::find(list, one) != std::end(list); };
    for (size_t i = 0; i < std::min(copy.CampaignSaves.size(), copy.CampaignSaveNames.size()); ++i) {
        const std::string& name = copy.CampaignSaveNames[i];
        if (isIn(CopiedCampaigns, name)) visit(name, copy.CampaignSaves[i]);
    }
    for (size_t i = 0; i < std::min({copy.MultiplayerSaves.size(), copy.MultiplayerSaveIDs.size(), MostOnline}); ++i)
        visit(GetOnlineName(copy.MultiplayerSaveIDs[i]), copy.MultiplayerSaves[i]);
    for (const SingleGameSave& save : copy.SingleGameSaves) {
        if (isIn(CopiedTypes, save.Type)) visit(GetLevelName(save.Type), save);
    }
}

// Returns which of two copies of a save is newer, judging by their histories. If the histories are equal but the
// contents differ, one copy is damaged, and it is unknown which one.
template <class T>
static Lead CompareSaves(const T& here, const T& there) {
    const Lead lead = Compare(here.SaveHistory, there.SaveHistory);
    T copy = there;
    copy.SaveHistory = here.SaveHistory;
    if constexpr (std::same_as<T, CampaignSave>) {  // doesn't compare what GetCloudSaveData leaves out
        if (here.MultiplayerData && copy.MultiplayerData)
            copy.MultiplayerData->OccasionRecaps = here.MultiplayerData->OccasionRecaps;
        const bool isOnline = !here.CampaignData;
        if (isOnline) copy.LastLevelStats = here.LastLevelStats;
    }
    return lead == Lead::Same && BytesOf(here) != BytesOf(copy) ? Lead::Both : lead;
}

// Returns whether `there` replaces `here` if both devices have played; nothing if the player must choose. The later one
// of two levels is used, because a level only takes minutes.
static std::optional<bool> IsPreferred(const SingleGameSave& there, const SingleGameSave& here, bool) {
    return there.Timestamp > here.Timestamp;
}

// Of an online campaign, only an unfinished level could get lost, because the server stores everything else.
static std::optional<bool> IsPreferred(const CampaignSave& there, const CampaignSave& here, bool isOnline) {
    if (!isOnline) return std::nullopt;
    const auto getYear = [](const CampaignSave& save) {
        const auto& level = save.LevelProgressData;
        // Compares the players' years first, and then the levels that the saves contain. Such a level can belong to the
        // previous year if the server hasn't accepted its result yet.
        return std::tuple(save.MultiplayerData ? save.MultiplayerData->PlayerOccasion : 0, level ? level->Occasion : 0,
                          level && level->IsFinishedLevel);
    };
    if (getYear(there) != getYear(here)) return getYear(there) > getYear(here);
    const auto hasPlayed = [](const CampaignSave& save) {
        return save.LevelProgressData && !save.LevelProgressData->Commands.empty();
    };
    if (hasPlayed(here) && hasPlayed(there) && !here.LevelProgressData->IsFinishedLevel) return std::nullopt;
    return hasPlayed(there);
}

// Returns whether `there` replaces `here`; nothing if the player must choose.
template <class T>
static std::optional<bool> Replaces(const T& there, const T& here, Lead lead, bool isOnline) {
    if (lead != Lead::Both) return lead == Lead::Behind;
    return here.IsOver || there.IsOver ? !there.IsOver : IsPreferred(there, here, isOnline);
}

// Reads a save for the copy on the server, without showing any messages. Damaged saves are ignored. Throws if a save
// can't be opened at the moment or was written by a newer version, because the copy would otherwise lose it.
template <class T>
static std::optional<T> ReadForCopy(const Save<T>& file) {
    try {
        return file.Peek();
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const Base::BinaryError& error) {
        const bool isOnline = file.GetName().starts_with(OnlineSavePrefix);
        CloudLog.Warn("Deserialization error while reading {}{} on path {}. It will not be written to cloud save. {}",
                      isOnline ? "multiplayer " : "", T::RecordName, file.GetPath().string(), error.what());
        return std::nullopt;
    }
}

CloudSaveData SavefileHelper::GetCloudSaveData(DateTime syncTime) {
    CloudSaveData copy;
    copy.LastKnownSave = syncTime;
    copy.Progress = Progress();
    copy.DrillfestSaveData = DrillfestScores();
    for (const char* name : CopiedCampaigns) {  // the folder may also contain the player's own files
        auto save = ReadForCopy(files->GetCampaign(name));
        if (!save) continue;
        copy.CampaignSaves.push_back(std::move(*save));
        copy.CampaignSaveNames.emplace_back(name);
    }
    for (const std::string& name : files->List(files->GetOnlineFolder())) {
        const int id = std::atoi(name.substr(std::min(name.size(), OnlineSavePrefix.size())).c_str());
        auto save = name == GetOnlineName(id) ? ReadForCopy(files->GetCampaign(name)) : std::nullopt;
        if (!save) continue;
        // The recaps needn't be copied, because the server of the online campaign stores them itself.
        if (save->MultiplayerData) save->MultiplayerData->OccasionRecaps.clear();
        // Leaves out the last year's statistics of campaigns that weren't played recently. They are the largest part of
        // these saves, and after some years of playing, the server would refuse the copy because of its size.
        if (save->Timestamp.Ticks < Clock().Ticks - RecentTicks) save->LastLevelStats.reset();
        copy.MultiplayerSaves.push_back(std::move(*save));
        copy.MultiplayerSaveIDs.push_back(id);
    }
    for (const SingleGameSaveType type : CopiedTypes) {
        if (auto save = ReadForCopy(files->GetLevel(type))) copy.SingleGameSaves.push_back(std::move(*save));
    }
    return copy;
}

SaveHistories GetSaveHistories(const CloudSaveData& copy) {
    SaveHistories played;
    ForEachGame(copy, [&](const std::string& name, const auto& save) { played[name] = save.SaveHistory; });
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

// Returns the chosen save with the combined history of both saves. If the other save contains progress that the chosen
// one lacks, the chosen save is marked as newer.
template <class T>
static T Combine(T chosen, const T& other, GameRun& run) {
    const Lead lead = CompareSaves(chosen, other);
    const bool isChoice = lead == Lead::Behind || lead == Lead::Both;
    const bool isContained = chosen.SaveHistory.All.empty() || other.SaveHistory.Has(chosen.SaveHistory.All.back());
    chosen.SaveHistory.TakeOver(other.SaveHistory, isChoice);
    if (isChoice && isContained) chosen.SaveHistory.Add(run.ID, ++run.Saves);
    return chosen;
}

bool SavefileHelper::ApplyCampaignChoice(const std::string& saveName, const CampaignSave& chosen,
                                         const CampaignSave& other) {
    Keep(saveName, other);
    return FinishWriting() && files->GetCampaign(saveName).WriteUnchanged(Combine(chosen, other, files->Run));
}

void SavefileHelper::Announce(const char* notice) const { GetRunningApp().Preferences.SetInt(notice, 1); }
void SavefileHelper::RemoveNotice(const std::string& notice) const { GetRunningApp().Preferences.Remove(notice); }

std::string SavefileHelper::FindNotice() const {
    const auto found = std::ranges::find_if(Notices, [](auto* text) { return GetRunningApp().Preferences.Has(text); });
    return found == std::end(Notices) ? "" : *found;
}

std::vector<SavefileHelper::CampaignConflict> SavefileHelper::StoreCloudSaveData(const CloudSaveData& copy) {
    std::vector<CampaignConflict> contested;
    bool isOpen = false;
    ForEachGame(copy, [&]<class T>(const std::string& name, const T& there) {
        Save<T>& file = files->GetGame(name, there);
        const bool isPlayed = IsPlayed && IsPlayed(name), isOnline = name.starts_with(OnlineSavePrefix);
        // The open game could later overwrite a file that another device has changed on a shared disk.
        if (isPlayed && file.IsModifiedElsewhere()) return void(isOpen = true);
        const bool exists = file.Exists();
        const std::optional<T> here = file.Load(!there.IsOver);
        if (file.IsProtected()) return;
        if (!here) {
            if (exists) {
                CloudLog.Info(
                    "[BasicCloudSaver] Local {} could not be deserialized. The cloud save will be used as backup.",
                    T::RecordName);
            }
            return isPlayed ? void(isOpen = true) : void(file.WriteUnchanged(there));
        }
        Lead lead = CompareSaves(*here, there);
        if (lead == Lead::Behind && file.IsFromBackup()) lead = Lead::Both;
        const std::optional<bool> replaces = Replaces(there, *here, lead, isOnline);
        if (isPlayed && replaces.value_or(true)) return void(isOpen = true);
        if constexpr (std::same_as<T, CampaignSave>) {
            if (!replaces) return contested.push_back({name, *here, there});
        }
        const auto archive = [&](const T& other) {
            // The server of an online campaign stores everything except the levels between which a player must choose.
            const bool isStored = isOnline && IsPreferred(there, *here, isOnline).has_value();
            if (!other.IsOver && !isStored) ArchiveAndAnnounce(name, other);
        };
        if (*replaces) {
            if (lead == Lead::Both || there.SaveHistory.HasRejected(here->SaveHistory)) archive(*here);
            file.WriteUnchanged(lead == Lead::Both ? Combine(there, *here, files->Run) : there);
        } else {
            if (lead == Lead::Both) archive(there);
            const T kept = Combine(*here, there, files->Run);
            if (kept.SaveHistory != here->SaveHistory) file.WriteUnchanged(kept);
        }
    });
    Progress().MergeIntoThis(copy.Progress);
    if (copy.DrillfestSaveData) DrillfestScores().MergeIntoThis(*copy.DrillfestSaveData);
    if (!SaveProgress() || !SaveScores()) throw std::runtime_error("The cloud save can't be stored here.");
    Replaced.Raise(*this, 0);
    if (isOpen) throw OpenGameError();
    return contested;
}

}  // namespace Gushmere::Client
