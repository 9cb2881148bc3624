#include "client/saves/SaveFolders.hpp"

#include <set>
#include <stdexcept>

#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

namespace fs = std::filesystem;

SaveFolders::SaveFolders(const std::string& server)
    : Run{.LastWritten = Engine::Preferences(GetRunningApp().Options.GetStateFolder() / "saves.json")},
      server(server) {}

fs::path SaveFolders::GetUserFolder() const {
    return GetRunningApp().Options.UserFolder / "userdata" /
           std::to_string(GetRunningApp().Preferences.GetInt("last_user_id"));
}

fs::path SaveFolders::GetServerFolder() const {
    return GetRunningApp().Options.UserFolder / "serverdata" / SavefileHelper::CleanServerAddress(server) /
           GetUserFolder().filename();
}

template <class T>
Save<T>& SaveFolders::Get(const fs::path& path, const char* label, const char* lostText) {
    std::unique_ptr<AnySave>& save = all[path];
    if (!save) save = std::make_unique<Save<T>>(path, label, lostText, Run);
    return static_cast<Save<T>&>(*save);
}

// Also returns the names of saves that aren't on the disk yet, and of saves that only have a backup because the game
// was killed while saving.
std::vector<std::string> SaveFolders::List(const fs::path& folder) const {
    std::set<std::string> names;
    for (const auto& [path, save] : all) {
        if (path.parent_path() == folder) names.insert(save->GetName());
    }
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
    return Get<GlobalProgress>(GetUserFolder() / "progress.bytes", "GlobalProgress");
}

Save<DrillfestSaveData>& SaveFolders::GetScores() {
    return Get<DrillfestSaveData>(GetUserFolder() / "drillfest.bytes", "Drillfest");
}

Save<CampaignSave>& SaveFolders::GetCampaign(std::string_view name) {
    const std::string file = std::string(name) + ".bytes";
    if (name.starts_with(OnlineSavePrefix))
        return Get<CampaignSave>(GetOnlineFolder() / file, "MultiplayerCampaignSave", "save_lost_online");
    return Get<CampaignSave>(GetCampaignFolder() / file, "CampaignSave");
}

Save<SingleGameSave>& SaveFolders::GetLevel(SingleGameSaveType type, int match) {
    const auto get = [this](const fs::path& folder, const std::string& name) -> Save<SingleGameSave>& {
        return Get<SingleGameSave>(folder / "LevelProgress" / (name + ".bin"), "SingleGameProgress");
    };
    switch (type) {
        case SingleGameSaveType::SingleGame:
            return get(GetUserFolder(), "singleGameProgress");
        case SingleGameSaveType::WeeklyChallenge:
            return get(GetServerFolder(), "challengeProgress");
        case SingleGameSaveType::DrillfestChallenge:
            return get(GetUserFolder(), "singleGameDrillfestProgress");
        case SingleGameSaveType::MultiplayerSingleGame:
            return get(GetServerFolder(), "mp_single_game_" + std::to_string(match));
    }
    throw std::out_of_range("type");
}

Save<ChallengeSubmission>& SaveFolders::GetSubmission() {
    return Get<ChallengeSubmission>(GetServerFolder() / "LevelProgress/challenge.bin", "ChallengeSubmission");
}

Save<LoginSession>& SaveFolders::GetLogin() {
    auto& login = Get<LoginSession>(GetRunningApp().Options.UserFolder / "userdata/loginsession.bytes", "LoginSession",
                                    "session_lost");
    login.KeepNoBackup();  // because old versions stored secrets in the file
    return login;
}

template <class T>
Save<T>& SaveFolders::GetArchived(const std::string& file) {
    const std::string challenge = GetLevelName(SingleGameSaveType::WeeklyChallenge);
    const bool isOnline = file.starts_with(OnlineSavePrefix) || file.starts_with(challenge);
    return Get<T>(GetArchive(isOnline) / (file + ".bytes"), T::RecordName);
}
template Save<CampaignSave>& SaveFolders::GetArchived(const std::string&);
template Save<SingleGameSave>& SaveFolders::GetArchived(const std::string&);

}  // namespace Gushmere::Client
