#pragma once
#include <chrono>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/saves/SaveRecords.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

class SaveFolders;

// Thrown if another device has continued the open game. Its save can only be replaced after the game was closed.
struct OpenGameError : std::runtime_error {
    OpenGameError() : std::runtime_error("A save can't be merged while its game is open.") {}
};

// Returns the save's name for a level outside campaigns. It differs from all campaigns' names. Only online games have a
// match.
std::string GetLevelName(SingleGameSaveType type, int match = 0);
inline constexpr std::string_view OnlineSavePrefix = "save_mp_";
std::string GetOnlineName(int campaignGameID);  // the name for an online campaign

// The histories of the saves, by the save's name.
using SaveHistories = std::map<std::string, SaveHistory>;
SaveHistories GetSaveHistories(const CloudSaveData& copy);
// Returns whether `here` contains all progress of `there`.
bool HasAllProgress(const SaveHistories& here, const SaveHistories& there);
// Returns whether `copy` contains all data of `here`, so that replacing the copy would change nothing.
bool IsCopied(const CloudSaveData& here, const CloudSaveData& copy);

// All local saves. They are written in the background, in the order of the calls; functions that save return false if
// the existing file is unreadable and must not be replaced. Functions that load return nothing if there is no save, and
// tell the player if it can't be read.
//
//   GlobalProgress& progress = SavefileHelper::Instance()->Progress();
//   progress.HasCompletedClassicTutorial = true;
//   SavefileHelper::Instance()->SaveProgress();
class SavefileHelper : public Singleton<SavefileHelper> {
public:
    SavefileHelper();
    ~SavefileHelper();
    static constexpr const char* SAVENAME_CAMPAIGN_GUSHMERE = "gushmere";
    static constexpr const char* SAVENAME_CAMPAIGN_VANTREL = "vantrel";
    static constexpr const char* SAVENAME_CAMPAIGN_UNDERGROUND = "underground";
    static constexpr const char* SAVENAME_CAMPAIGN_CHALLENGE = "ChallengeCampaign";
    // Returns the save's name for a type of campaign: 0 classic, 1 Vantrel, 2 underground. Throws for other values.
    static std::string GetCampaignSaveName(int campaignType);  // for other editions

    // --- The current user. 0 stands for a player who has never logged in.
    int GetUserID() const;
    void SetUserID(int userID);  // saves the previous user's data and loads the new user's
    int AddUser() const;         // creates a folder for another user's saves, and returns its number
    // Assigns the saves that were made before the first login on this device to this user. Only the first call has an
    // effect.
    void SetSaveOwner(int userID);
    // Finds the account to which the saves belong after the settings were lost, or if only the saves were copied to
    // this device. Does nothing if this isn't certain. Called when the game starts.
    void FindSaveOwner();
    // Writes everything when the game ends.
    void Close();

    // Raised when other saves are available: those of another user, or some that another device has played.
    Base::Event<SavefileHelper, int> Replaced;

    std::function<DateTime()> Clock = DateTime::Now;

    // --- Data for all campaigns
    // Loads the current user's progress and scores. Called as soon as the user is known, while the player can still
    // read a message about damaged files.
    void LoadProgress();
    GlobalProgress& Progress();
    bool SaveProgress();
    bool TakeWarning(std::string_view name);  // returns whether to show the warning, and marks it as seen
    void AddedUnlockedUpgrade(const std::string& upgrade);
    DrillfestSaveData& DrillfestScores();
    bool SaveScores();
    // Deletes all scores and runs of Drillfest, also on the player's other devices.
    bool ResetDrillfest();

    // --- Campaigns
    // Finds the rules for a save's campaign; returns null if they are unknown. CampaignManager sets this function.
    std::function<Campaign::CampaignPtr(const CampaignSave&)> FindRules;
    bool SaveCampaign(CampaignSave& save, std::string_view saveName);  // also updates the save's Timestamp
    std::optional<CampaignSave> LoadCampaign(std::string_view saveName);
    bool CampaignSaveExists(std::string_view saveName) const;
    // Reads a save without showing error messages, and without the campaign's rules. Also accepts the names of online
    // campaigns.
    std::optional<CampaignSave> PeekCampaign(std::string_view saveName) const;
    // Returns the time when the campaign was last played, or the minimum date if there is no save.
    DateTime CampaignSaveDate(std::string_view saveName) const;
    // Lets a new campaign replace the previous save. The player must have confirmed this. Unreadable saves are
    // archived.
    void MakeRoomForCampaign(std::string_view saveName);
    void DeleteCampaignSave(std::string_view saveName);
    void CopyCampaignAsCorrupted(std::string_view saveName) const;  // archives a copy with the ending "corrupted"

    // --- Online campaigns, stored for each server and user. The campaign itself is on the server and isn't stored
    // here.
    std::string ConnectionString;
    bool SaveMultiplayerCampaign(CampaignSave& save, int campaignGameID, bool saveCloud);
    CampaignSave LoadMultiplayerCampaign(int campaignGameID);
    bool MultiplayerSaveExists(int campaignGameID) const;
    static std::string CleanServerAddress(std::string address);
    // Returns whether data for both addresses is stored in the same folder. Ignores case, as servers' names and some
    // drives do.
    static bool ShareFolder(const std::string& first, const std::string& second);

    // --- Unfinished levels: one for each type, and one for each match of online games. Those of challenges and online
    // games are stored for each server.
    // Saves a level and sets its Timestamp.
    bool SaveSingleGameSave(SingleGameSave save, int match = 0);
    std::optional<SingleGameSave> LoadSingleGameSave(SingleGameSaveType type, int match = 0);
    bool SingleGameSaveExists(SingleGameSaveType type, int match = 0) const;
    void MakeRoomForLevel(SingleGameSaveType type, int match = 0);
    void DeleteSingleGameSave(SingleGameSaveType type, int match = 0);
    // Archives a level that can't be resumed. Its file gets the ending "corrupted".
    void ArchiveSingleGameSave(SingleGameSaveType type, int match = 0);

    bool SaveChallengeSubmission(const ChallengeSubmission& submission);
    std::optional<ChallengeSubmission> LoadChallengeSubmission();
    void DeleteChallengeSubmission();

    // --- The login, which all users of the device share. Secrets are stored in the system's key store instead of the
    // file.
    bool SaveLoginSession(const LoginSession& session);
    std::optional<LoginSession> LoadLoginSession();

    // --- Maintenance, for other editions except the cache: deletes files of this device, which other devices may
    // restore from their copies.
    void ClearCampaignSaves();
    void ClearGlobalProgres();  // the misspelling is required
    void ClearDrillfestScores();
    void ClearMultiplayerSaves();  // on the current server
    void ClearMultiplayerCache();  // the rules of online campaigns, which are requested again when they are needed
    static constexpr const char* CACHE_DIR = "multiplayercache";

    // --- Failed writes are retried while the game runs, and UnsavedSign informs the player.
    bool IsWriting() const;  // whether files are being written; false if they can't be written at the moment
    bool HasFailedWrites() const;
    // Waits until all saves are written. Returns false if any can't be written, or if this takes longer.
    bool FinishWriting(std::chrono::milliseconds patience = std::chrono::hours(1));
    // Announces that a save was written to a separate file, because another device has changed the original.
    void AnnounceConflicts();

    // --- The copy on the server for other devices, which client/online/CloudSaver.hpp sends and loads
    std::function<Engine::Promise<>()> WriteCloud;  // sends a copy of the saves to the server if a player is logged in
    CloudSaveData GetCloudSaveData(DateTime syncTime);  // throws if a save was written by a newer version of the game
    struct CampaignConflict {  // a campaign with conflicting progress here and on another device
        std::string Name;
        CampaignSave Here, There;
    };
    // Merges the server's copy of the saves with the local saves. Returns the campaigns that were continued in both, so
    // that the player can choose between the two versions. Throws OpenGameError after merging everything else if the
    // open game was continued on another device.
    std::vector<CampaignConflict> StoreCloudSaveData(const CloudSaveData& copy);
    // Applies the player's choice after archiving the other save. Returns false if writing fails.
    bool ApplyCampaignChoice(const std::string& saveName, const CampaignSave& chosen, const CampaignSave& other);
    // Returns whether the game in this save is open or being opened. If so, the save can't be replaced.
    std::function<bool(const std::string& name)> IsPlayed;

    // --- Archived saves, which the player can restore or delete in the settings. Those of online campaigns and
    // challenges are only listed while their server is selected.
    struct ArchivedSave {
        std::string File, Name;
        std::shared_ptr<const CampaignSave> Campaign;  // null for levels
        std::shared_ptr<const SingleGameSave> Level;   // null for campaigns
        DateTime GetStamp() const { return Campaign ? Campaign->Timestamp : Level->Timestamp; }
    };
    void Keep(std::string_view saveName, const CampaignSave& save) const;  // archives a save
    void Keep(std::string_view saveName, const SingleGameSave& save) const;
    // Archives a save that is replaced without asking the player. First records that the player must be told, in case
    // the game is interrupted.
    template <class T>
    void ArchiveAndAnnounce(const std::string& saveName, const T& save) const {
        Announce("save_set_aside");
        Keep(saveName, save);
    }

    // --- Messages about events in the background, such as a replaced save. They are kept until the player can read
    // them, maybe in the next run of the game.
    static constexpr const char* Notices[]{"save_set_aside", "cloud_replaced", "cloud_too_large", "online_too_much",
                                           "account_brought"};  // their keys
    void Announce(const char* notice) const;
    std::string FindNotice() const;  // returns a message that the player hasn't read yet, or an empty text
    void RemoveNotice(const std::string& notice) const;

    std::vector<ArchivedSave> ListArchivedSaves() const;  // returns the archived saves, the latest first
    bool RestoreSave(const ArchivedSave& kept);           // restores a save and archives the current one in its place
    void DeleteArchivedSave(const ArchivedSave& kept) const;

private:
    int FindUser() const;
    std::vector<std::filesystem::path> FindUserFolders(const std::string& user) const;
    void CopyAnonymousSaves(const std::string& user) const;
    void MergeInto(int userID);
    template <class T>
    void Archive(std::string_view saveName, const T& save) const;

    const std::unique_ptr<SaveFolders> files;
    std::optional<GlobalProgress> progress;
    std::optional<DrillfestSaveData> scores;
};

}  // namespace Gushmere::Client
