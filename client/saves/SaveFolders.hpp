#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/saves/Save.hpp"
#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// Finds the object of each save. It is created when it is first needed, and exists until the game ends.
class SaveFolders {
public:
    explicit SaveFolders(const std::string& server);

    Save<GlobalProgress>& GetProgress();
    Save<DrillfestSaveData>& GetScores();
    Save<CampaignSave>& GetCampaign(std::string_view name);  // also accepts the names of online campaigns
    Save<SingleGameSave>& GetLevel(SingleGameSaveType type, int match = 0);
    Save<CampaignSave>& GetGame(std::string_view name, const CampaignSave&) { return GetCampaign(name); }
    Save<SingleGameSave>& GetGame(std::string_view name, const SingleGameSave& save);
    Save<ChallengeSubmission>& GetSubmission();
    Save<LoginSession>& GetLogin();
    template <class T>
    Save<T>& GetArchived(const std::string& file);

    std::filesystem::path GetCampaignFolder() const { return GetUserFolder() / "campaignsaves"; }
    std::filesystem::path GetOnlineFolder() const { return GetServerFolder() / "multiplayer"; }
    // Online campaigns and challenges are archived separately for each server, because other servers use the same ids.
    std::filesystem::path GetArchive(bool isOnline) const {
        return (isOnline ? GetServerFolder() : GetUserFolder()) / "kept";
    }
    std::vector<std::string> List(const std::filesystem::path& folder) const;  // returns the names of a folder's saves
    const auto& GetAll() const { return all; }
    GameRun Run;
    static constexpr const char* LastUser = "last_user_id";  // the key of the preference that stores `User`
    int User;                                                // the current user, whose saves are found

private:
    std::filesystem::path GetUserFolder() const;
    std::filesystem::path GetServerFolder() const;  // the folder for data that belongs to the current server
    template <class T>
    Save<T>& Get(const BackedUpFile& file, const char* label, const char* lostText = "save_lost");

    const std::string& server;
    std::map<std::filesystem::path, std::unique_ptr<AnySave>> all;
};

}  // namespace Gushmere::Client
