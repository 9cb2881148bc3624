/*
 * Maps each kind of save to a path and hands out one shared object per path. A getter builds the
 * path and passes it with a reader function to Get, which creates the object on the first request
 * and returns the same one later. The folders are computed anew on each call from the app's
 * options and the stored user id, so after a change of user the getters lead to other objects.
 * Campaigns and levels in progress use readers that also check the packed rules; archived ones use
 * the plain readers.
 */
#include "client/saves/SaveFiles.hpp"

#include <set>
#include <stdexcept>

#include "client/saves/SavefileHelper.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

// Reads a save, and unpacks the rules in it to verify their checksum. Damage is thus found while a backup still exists.
// Throws if a level needs newer rules than this version of the game has.
template <class T, T (*read)(Base::BinaryReader&)>
T ReadWithLevel(Base::BinaryReader& reader) {
    T save = read(reader);
    if constexpr (std::is_same_v<T, CampaignSave>) {
        // The unpacked bytes are dropped, because only the check matters; the save keeps the
        // packed form. An empty definition has nothing to check.
        if (!save.Definition.empty()) Base::GzipDecompress(save.Definition);
    }
    if (!save.LevelProgressData) return save;
    if (!save.LevelProgressData->Origin.empty()) Base::GzipDecompress(save.LevelProgressData->Origin);
    // A version equal to the latest is accepted, and only a higher one throws. The separate
    // exception type distinguishes this case from damaged data.
    if (save.LevelProgressData->ReplayVersion > Level::LATEST_REPLAY_VERSION) {
        throw Base::NewerVersionError("the level was played by newer rules");
    }
    return save;
}
constexpr auto ReadLevel = ReadWithLevel<SingleGameSave, ReadSingleGameSave>;
constexpr auto ReadCampaign = ReadWithLevel<CampaignSave, ReadCampaignSave>;

}  // namespace

fs::path SaveFiles::GetUserFolder() const {
    return GetRunningApp().Options.UserFolder / "userdata" /
           std::to_string(GetRunningApp().Preferences.GetInt("last_user_id"));
}

// Takes the user id from the end of the user folder: "userdata/12" leads to
// "serverdata/<server>/12".
fs::path SaveFiles::GetServerFolder() const {
    return GetRunningApp().Options.UserFolder / "serverdata" / SavefileHelper::CleanServerAddress(server) /
           GetUserFolder().filename();
}

template <class T>
Save<T>& SaveFiles::Get(const fs::path& path, const char* label, T (*read)(Base::BinaryReader&), const char* lostText) {
    // The first request inserts a null pointer, which is then filled. Label, text and reader only
    // count at that moment; later calls for the path ignore them. The cast below isn't checked, so
    // a path must be requested with the same T each time.
    std::unique_ptr<SaveObject>& save = all[path];
    if (!save) save = std::make_unique<Save<T>>(path, label, lostText, Run, read);
    return static_cast<Save<T>&>(*save);
}

// Also returns the names of saves that aren't on the disk yet, and of saves that only have a backup because the game
// was killed while saving.
std::vector<std::string> SaveFiles::List(const fs::path& folder) const {
    std::set<std::string> names;
    for (const auto& [path, save] : all) {
        if (path.parent_path() == folder) names.insert(save->GetName());
    }
    // With an error code, a folder that can't be opened gives an empty range instead of an
    // exception.
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(folder, none)) {
        constexpr std::string_view Backup = "_backup";
        std::string name = entry.path().stem().string();
        // "north_backup.bytes" becomes "north", which the set merges with the name from
        // "north.bytes".
        if (name.ends_with(Backup)) name.resize(name.size() - Backup.size());
        if (entry.path().extension() == ".bytes") names.insert(name);
    }
    return {names.begin(), names.end()};
}

Save<GlobalProgress>& SaveFiles::GetProgress() {
    return Get(GetUserFolder() / "progress.bytes", "GlobalProgress", ReadGlobalProgress);
}

Save<DrillfestSaveData>& SaveFiles::GetScores() {
    return Get(GetUserFolder() / "drillfest.bytes", "Drillfest", ReadDrillfestSaveData);
}

Save<CampaignSave>& SaveFiles::GetCampaign(std::string_view name) {
    const std::string file = std::string(name) + ".bytes";
    if (name.starts_with(OnlineSavePrefix))
        return Get(GetOnlineFolder() / file, "MultiplayerCampaignSave", ReadCampaign, "save_lost_online");
    return Get(GetCampaignFolder() / file, "CampaignSave", ReadCampaign);
}

// Only online games use `match`: 7 leads to "mp_single_game_7.bin" in the server folder. The other
// types have one file each.
Save<SingleGameSave>& SaveFiles::GetLevel(SingleGameSaveType type, int match) {
    const auto get = [this](const fs::path& folder, const std::string& name) -> Save<SingleGameSave>& {
        return Get(folder / "LevelProgress" / (name + ".bin"), "SingleGameProgress", ReadLevel);
    };
    switch (type) {
        case SingleGameSaveType::SingleGame:
            return get(GetUserFolder(), "singleGameProgress");
        case SingleGameSaveType::WeeklyChallenge:
            return get(GetUserFolder(), "challengeProgress");
        case SingleGameSaveType::DrillfestChallenge:
            return get(GetUserFolder(), "singleGameDrillfestProgress");
        case SingleGameSaveType::MultiplayerSingleGame:
            return get(GetServerFolder(), "mp_single_game_" + std::to_string(match));
    }
    throw std::out_of_range("type");
}

Save<ChallengeSubmission>& SaveFiles::GetSubmission() {
    return Get(GetServerFolder() / "LevelProgress/challenge.bin", "ChallengeSubmission", ReadChallengeSubmission);
}

Save<LoginSession>& SaveFiles::GetLogin() {
    auto& login = Get(GetRunningApp().Options.UserFolder / "userdata/loginsession.bytes", "LoginSession",
                      ReadLoginSession, "session_lost");
    login.KeepNoBackup();  // because old versions stored secrets in the file
    return login;
}

// Uses the plain reader, so the checks of ReadWithLevel aren't applied to archived campaigns.
Save<CampaignSave>& SaveFiles::GetArchivedCampaign(const std::string& file) {
    return Get(GetArchive(file.starts_with(OnlineSavePrefix)) / (file + ".bytes"), "CampaignSave", ReadCampaignSave);
}

Save<SingleGameSave>& SaveFiles::GetArchivedLevel(const std::string& file) {
    return Get(GetArchive(false) / (file + ".bytes"), "SingleGameProgress", ReadSingleGameSave);
}

}  // namespace Gushmere::Client
