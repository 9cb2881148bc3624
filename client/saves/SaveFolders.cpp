/*
 * Finds the object that belongs to a save, and creates it on the first request. The getters
 * describe the file by its path and, for campaigns and levels, by a place in the archive; Get then
 * looks up the path and gives a new object the common Run. Paths depend on User and on the
 * server's address at the time of the call, so changing either leads to other objects. GetArchived
 * opens files from the same archive folders, and must derive from a file's name whether it belongs
 * to a server.
 */
#include "client/saves/SaveFolders.hpp"

#include <cstdlib>
#include <set>
#include <stdexcept>

#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

namespace fs = std::filesystem;

// `server` is kept as a reference, so the string must outlive this object, and a change to it
// affects later calls.
SaveFolders::SaveFolders(const std::string& server)
    : Run{.LastWritten = Engine::Preferences(GetRunningApp().Options.GetStateFolder() / "saves.json", false)},
      User(GetRunningApp().Preferences.GetInt(LastUser)),
      server(server) {}

fs::path SaveFolders::GetUserFolder() const {
    return GetRunningApp().Options.UserFolder / "userdata" / std::to_string(User);
}

fs::path SaveFolders::GetServerFolder() const {
    return GetRunningApp().Options.UserFolder / "serverdata" / SavefileHelper::CleanServerAddress(server) /
           GetUserFolder().filename();
}

template <class T>
Save<T>& SaveFolders::Get(const BackedUpFile& file, const char* label, const char* lostText) {
    // The path alone is the key. If the object exists, the archive path, the label and the other
    // settings of this call are ignored. The cast is unchecked, so a path must always be used with
    // the same T.
    std::unique_ptr<AnySave>& save = all[file.Path()];
    if (!save) save = std::make_unique<Save<T>>(file, label, lostText, Run);
    return static_cast<Save<T>&>(*save);
}

// Also returns the names of saves that aren't on the disk yet, and of saves that only have a backup because the game
// was killed while saving.
std::vector<std::string> SaveFolders::List(const fs::path& folder) const {
    std::set<std::string> names;
    for (const auto& [path, save] : all) {
        if (path.parent_path() == folder) names.insert(save->GetName());
    }
    // A folder that doesn't exist yet gives no entries instead of an exception, so only the names
    // from memory are returned.
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(folder, none)) {
        constexpr std::string_view Backup = "_backup";
        std::string name = entry.path().stem().string();
        if (name.ends_with(Backup)) name.resize(name.size() - Backup.size());
        if (entry.path().extension() == ".bytes") names.insert(name);
    }
    return {names.begin(), names.end()};
}

Save<GlobalProgress>& SaveFolders::GetProgress() {
    return Get<GlobalProgress>(BackedUpFile(GetUserFolder() / "progress.bytes"), "GlobalProgress");
}

Save<DrillfestSaveData>& SaveFolders::GetScores() {
    return Get<DrillfestSaveData>(BackedUpFile(GetUserFolder() / "drillfest.bytes"), "Drillfest");
}

Save<CampaignSave>& SaveFolders::GetCampaign(std::string_view name) {
    const bool isOnline = name.starts_with(OnlineSavePrefix);
    const fs::path folder = isOnline ? GetOnlineFolder() : GetCampaignFolder();
    // The archive path has no ending, unlike the save's own path; GetArchived adds ".bytes" to the
    // names it receives.
    const BackedUpFile file(folder / (std::string(name) + ".bytes"), GetArchive(isOnline) / name);
    return isOnline ? Get<CampaignSave>(file, "MultiplayerCampaignSave", "save_lost_online")
                    : Get<CampaignSave>(file, "CampaignSave");
}

Save<SingleGameSave>& SaveFolders::GetLevel(SingleGameSaveType type, int match) {
    // One flag selects both the folder and the archive, so a level of a server is also archived
    // for that server. GetArchived must make the same choice for each type.
    const auto get = [&](bool isOnline, const char* label, const std::string& name) -> Save<SingleGameSave>& {
        const fs::path folder = isOnline ? GetServerFolder() : GetUserFolder();
        const BackedUpFile file(folder / "LevelProgress" / (name + ".bin"),
                                GetArchive(isOnline) / GetLevelName(type, match));
        return Get<SingleGameSave>(file, label);
    };
    switch (type) {
        case SingleGameSaveType::SingleGame:
            return get(false, "SingleGame", "singleGameProgress");
        case SingleGameSaveType::WeeklyChallenge:
            return get(true, "WeeklyChallenge", "challengeProgress");
        case SingleGameSaveType::DrillfestChallenge:
            return get(false, "DrillfestChallenge", "singleGameDrillfestProgress");
        case SingleGameSaveType::MultiplayerSingleGame:
            return get(true, "MultiplayerSingleGame", "mp_single_game_" + std::to_string(match));
    }
    throw std::out_of_range("type");
}

// Finds the level of an online game by the number at the end of its name.
Save<SingleGameSave>& SaveFolders::GetGame(std::string_view name, const SingleGameSave& save) {
    // Skips the type's name and one separator. If the type's name has 5 characters, the number
    // starts at index 6, so "abcde-17" gives 17. A name without a number gives 0, the default of
    // GetLevel.
    const size_t match = GetLevelName(save.Type).size() + 1;
    return GetLevel(save.Type, name.size() > match ? std::atoi(std::string(name.substr(match)).c_str()) : 0);
}

Save<ChallengeSubmission>& SaveFolders::GetSubmission() {
    return Get<ChallengeSubmission>(BackedUpFile(GetServerFolder() / "LevelProgress/challenge.bin"),
                                    "ChallengeSubmission");
}

Save<LoginSession>& SaveFolders::GetLogin() {
    // The setting must be made before Get, which uses the file only when it creates the object.
    BackedUpFile file(GetRunningApp().Options.UserFolder / "userdata/loginsession.bytes");
    file.KeepsBackup = false;  // because old versions stored secrets in the file
    return Get<LoginSession>(file, "LoginSession", "session_lost");
}

template <class T>
Save<T>& SaveFolders::GetArchived(const std::string& file) {
    // These prefixes correspond to the online cases in GetCampaign and GetLevel. If a type is
    // moved to the server folder there, its prefix must be added here, or its archived files are
    // sought in the user's folder.
    const bool isOnline = file.starts_with(OnlineSavePrefix) ||
                          file.starts_with(GetLevelName(SingleGameSaveType::WeeklyChallenge)) ||
                          file.starts_with(GetLevelName(SingleGameSaveType::MultiplayerSingleGame));
    return Get<T>(BackedUpFile(GetArchive(isOnline) / (file + ".bytes")), T::RecordName);
}
// The template is defined in this file, so other files can only link to the types instantiated
// here.
template Save<CampaignSave>& SaveFolders::GetArchived(const std::string&);
template Save<SingleGameSave>& SaveFolders::GetArchived(const std::string&);

}  // namespace Gushmere::Client
