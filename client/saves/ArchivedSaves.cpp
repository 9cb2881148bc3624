#include <algorithm>
#include <iterator>

#include "base/Log.hpp"
#include "client/saves/SaveFolders.hpp"
#include "client/saves/SavefileHelper.hpp"

// Archived saves, with one file each. After a conflict between two devices, the save that the player didn't choose is
// archived.
namespace Gushmere::Client {

constexpr Base::Log ArchiveLog("ArchivedSaves");

template <class T>
static std::string GetArchivedName(std::string_view name, const T& save) {
    return std::string(name) + "_" + std::to_string(save.Timestamp.Ticks);
}

// Returns null if the game is over. Such a save is archived if another device had continued the game.
template <class T>
static std::shared_ptr<const T> Share(std::optional<T> save) {
    return save && !save->IsOver ? std::make_shared<const T>(std::move(*save)) : nullptr;
}

void SavefileHelper::Keep(std::string_view saveName, const CampaignSave& save) const { Archive(saveName, save); }
void SavefileHelper::Keep(std::string_view saveName, const SingleGameSave& save) const { Archive(saveName, save); }

template <class T>
void SavefileHelper::Archive(std::string_view saveName, const T& save) const {
    Save<T>& archived = files->GetArchived<T>(GetArchivedName(saveName, save));
    archived.WriteUnchanged(save);
    files->GetGame(saveName, save).WaitFor(archived);
}

std::vector<SavefileHelper::ArchivedSave> SavefileHelper::ListArchivedSaves() const {
    std::vector<std::string> names = files->List(files->GetArchive(false));
    std::ranges::copy(files->List(files->GetArchive(true)), std::back_inserter(names));
    std::vector<ArchivedSave> all;
    for (const std::string& file : names) {
        ArchivedSave kept{.File = file, .Name = file.substr(0, file.rfind('_')), .Campaign = {}, .Level = {}};
        try {
            if (kept.Name.starts_with("level_")) {
                kept.Level = Share(files->GetArchived<SingleGameSave>(file).Peek());
            } else {
                kept.Campaign = Share(files->GetArchived<CampaignSave>(file).Peek());
            }
        } catch (const std::exception& error) {  // an unreadable file is skipped and not changed
            ArchiveLog.Warn("{} can't be shown: {}", file, error.what());
        }
        if (kept.Level || kept.Campaign) all.push_back(std::move(kept));
    }
    std::ranges::sort(all, std::greater(), &ArchivedSave::GetStamp);
    return all;
}

// Archives the current save before restoring the archived one, so that no save is lost if a step fails.
bool SavefileHelper::RestoreSave(const ArchivedSave& kept) {
    const auto restore = [&]<class T>(T save) {
        Save<T>& file = files->GetGame(kept.Name, save);
        const auto present = file.Peek();
        if (present && !present->IsOver) {
            Keep(kept.Name, *present);
            if (!FinishWriting()) return false;
            save.SaveHistory.TakeOver(present->SaveHistory, true);
        }
        file.MakeRoom();  // allows the save to replace another device's version on a shared disk
        save.Timestamp = Clock();
        return file.Write(save) && FinishWriting();
    };
    try {
        const bool isBack = kept.Level ? restore(*kept.Level) : restore(*kept.Campaign);
        if (isBack) DeleteArchivedSave(kept);
        return isBack;
    } catch (const std::exception& error) {
        ArchiveLog.Error("{} can't be taken back: {}", kept.File, error.what());
        return false;
    }
}

void SavefileHelper::DeleteArchivedSave(const ArchivedSave& kept) const {
    kept.Level ? files->GetArchived<SingleGameSave>(kept.File).Delete()
               : files->GetArchived<CampaignSave>(kept.File).Delete();
}

}  // namespace Gushmere::Client
