#include <algorithm>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "client/saves/FileNames.hpp"
#include "client/saves/SavefileHelper.hpp"

// Archived saves, with one file each. After a conflict between two devices, the save that the player didn't choose is
// archived.
namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

constexpr Base::Log ArchiveLog("ArchivedSaves");
constexpr SingleGameSaveType LevelTypes[]{SingleGameSaveType::SingleGame, SingleGameSaveType::WeeklyChallenge,
                                          SingleGameSaveType::DrillfestChallenge};

template <class T>
void WriteArchivedSave(const fs::path& folder, std::string_view name, const T& save) {
    const std::string file = std::string(name) + "_" + std::to_string(save.Timestamp.Ticks) + ".bytes";
    Base::BinaryWriter bytes;
    Write(bytes, save);
    SaveFile(folder / file).Write(bytes.Data());
}

std::optional<SavefileHelper::ArchivedSave> ReadArchivedSave(const fs::path& file) {
    const std::string stem = file.stem().string();
    SavefileHelper::ArchivedSave kept{
        .File = file, .Name = stem.substr(0, stem.rfind('_')), .Campaign = {}, .Level = {}};
    const bool isLevel =
        std::ranges::any_of(LevelTypes, [&](SingleGameSaveType type) { return kept.Name == GetLevelName(type); });
    try {
        SaveFile(file).Peek([&](Base::BinaryReader& reader) {
            if (isLevel) {
                kept.Level = ReadSingleGameSave(reader);
            } else {
                kept.Campaign = ReadCampaignSave(reader);
            }
        });
        return kept;
    } catch (const std::exception& error) {  // an unreadable file is skipped and not changed
        ArchiveLog.Warn("{} can't be shown: {}", file.filename().string(), error.what());
        return std::nullopt;
    }
}

}  // namespace

void SavefileHelper::Keep(std::string_view saveName, const CampaignSave& save) const {
    WriteArchivedSave(UserDirectory() / "kept", saveName, save);
}
void SavefileHelper::Keep(std::string_view saveName, const SingleGameSave& save) const {
    WriteArchivedSave(UserDirectory() / "kept", saveName, save);
}

void SavefileHelper::ArchiveDamagedCopy(std::span<const uint8_t> packed) const {
    SaveFile(UserDirectory() / "kept" / ("copy_" + std::to_string(DateTime::Now().Ticks) + ".corrupted")).Write(packed);
}

std::vector<SavefileHelper::ArchivedSave> SavefileHelper::ListArchivedSaves() const {
    std::vector<ArchivedSave> all;
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(UserDirectory() / "kept", none)) {
        const fs::path& file = entry.path();
        if (file.extension() != ".bytes" || file.stem().string().ends_with("_backup")) continue;
        if (auto kept = ReadArchivedSave(file)) all.push_back(std::move(*kept));
    }
    std::ranges::sort(all, std::greater(), &ArchivedSave::GetStamp);
    return all;
}

// Archives the current save before restoring the archived one, so that no save is lost if a step fails.
bool SavefileHelper::RestoreSave(const ArchivedSave& kept) {
    try {
        bool isBack = false;
        if (kept.Level) {
            SingleGameSave level = *kept.Level, present;
            if (SingleGameSaveExists(level.Type)) {
                Peek(SingleGameFile(level.Type), [&](auto& reader) { present = ReadSingleGameSave(reader); });
                Keep(kept.Name, present);
                level.SaveHistory.TakeOver(present.SaveHistory, true);
            }
            isBack = SaveSingleGameSave(level);
        } else {
            CampaignSave campaign = kept.Campaign.value();
            if (const auto present = PeekCampaign(kept.Name)) {
                Keep(kept.Name, *present);
                campaign.SaveHistory.TakeOver(present->SaveHistory, true);
            }
            isBack = SaveCampaign(campaign, kept.Name);
        }
        if (isBack) DeleteArchivedSave(kept);
        return isBack;
    } catch (const std::exception& error) {
        ArchiveLog.Error("{} can't be taken back: {}", kept.File.filename().string(), error.what());
        return false;
    }
}

void SavefileHelper::DeleteArchivedSave(const ArchivedSave& kept) const {
    try {
        SaveFile(kept.File).Delete();
    } catch (const std::exception& error) {
        ArchiveLog.Error("{} can't be deleted: {}", kept.File.filename().string(), error.what());
    }
}

}  // namespace Gushmere::Client
