#pragma once
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "client/saves/SaveFile.hpp"
#include "client/saves/SaveRecords.hpp"
#include "client/saves/SaveWriter.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

std::string GetLevelName(SingleGameSaveType type);  // of a level outside campaigns, among the names of campaigns
std::string GetOnlineName(int campaignGameID);      // of an online campaign

// On which evenings each save of a copy was played, by the saves' names.
using PlayedSaves = std::map<std::string, Evenings>;
PlayedSaves GetPlayed(const CloudSaveData& copy);
bool HasAll(const PlayedSaves& here, const PlayedSaves& there);  // nobody went on there with anything

// All local saves: where they lie, how they are written and read. A save returns whether it is on the disk; a load
// returns nothing where there is none, and tells the player of one that can't be read.
//
//   GlobalProgress& progress = SavefileHelper::Instance()->Progress();
//   progress.HasCompletedClassicTutorial = true;
//   SavefileHelper::Instance()->SaveProgress();
class SavefileHelper : public Singleton<SavefileHelper> {
public:
    SavefileHelper();
    static constexpr const char* SAVENAME_CAMPAIGN_GUSHMERE = "gushmere";
    static constexpr const char* SAVENAME_CAMPAIGN_VANTREL = "vantrel";
    static constexpr const char* SAVENAME_CAMPAIGN_UNDERGROUND = "underground";
    static constexpr const char* SAVENAME_CAMPAIGN_CHALLENGE = "ChallengeCampaign";
    static std::string GetCampaignSaveName(int campaignType);  // 0 classic, 1 Vantrel, 2 underground; throws on others

    // --- Whose saves. 0 is who has never logged in.
    int GetUserID() const;
    void SetUserID(int userID);  // saves what is open for the one before, then takes the next one's
    // The first login on this device brings along what was played before it. Later ones change nothing: a player may
    // have another id on each server.
    void KeepFor(int userID);

    std::function<DateTime()> Clock = DateTime::Now;
    int CountSaves() const { return count; }  // that this run has written; one that brings nothing new isn't counted

    // --- Reached across campaigns, read on first use
    GlobalProgress& Progress();
    bool SaveProgress(SaveTime time = SaveTime::Now);  // never one that couldn't be read before
    bool TakeWarning(std::string_view name);           // whether the player has yet to see it; from now on he has
    void AddedUnlockedUpgrade(const std::string& upgrade);
    DrillfestSaveData& DrillfestScores();
    bool SaveScores();
    // Forgets all scores and runs of the Drillfest, on the player's other devices as well. False if the disk refuses.
    bool ResetDrillfest();

    // --- Campaigns
    // What a save's campaign is played by; null for one that isn't there.
    std::function<Campaign::CampaignPtr(const CampaignSave&)> FindRules;
    bool SaveCampaign(CampaignSave& save, std::string_view saveName,
                      SaveTime time = SaveTime::Now);  // sets its Timestamp
    std::optional<CampaignSave> LoadCampaign(std::string_view saveName);
    bool CampaignSaveExists(std::string_view saveName) const;
    // For who only looks at it: nobody is told of one that can't be read, and it knows no definition.
    std::optional<CampaignSave> PeekCampaign(std::string_view saveName) const;
    DateTime CampaignSaveDate(std::string_view saveName) const;  // when it was played; the least date without one
    // A new campaign begins in its place, as the player has agreed. One that can't be read here is kept beside.
    void MakeRoomForCampaign(std::string_view saveName);
    void DeleteCampaignSave(std::string_view saveName);
    void KeepCopyOfCampaign(std::string_view saveName) const;  // as it is on the disk, under the ending "corrupted"

    // --- Online campaigns, kept for each server and user. The server has the campaign itself: it isn't written.
    std::string ConnectionString;
    bool SaveMultiplayerCampaign(CampaignSave& save, int campaignGameID, bool saveCloud, SaveTime time = SaveTime::Now);
    CampaignSave LoadMultiplayerCampaign(int campaignGameID);
    bool MultiplayerSaveExists(int campaignGameID) const;
    void ClearMultiplayerSaves();
    static std::string CleanServerAddress(std::string address);

    // --- Levels in progress, one a type; of online single games, one a match
    bool SaveSingleGameSave(SingleGameSave save, SaveTime time = SaveTime::Now, int match = 0);  // sets its Timestamp
    std::optional<SingleGameSave> LoadSingleGameSave(SingleGameSaveType type, int match = 0);
    bool SingleGameSaveExists(SingleGameSaveType type, int match = 0) const;
    void MakeRoomForSingleGame(SingleGameSaveType type, int match = 0);
    void DeleteSingleGameSave(SingleGameSaveType type, int match = 0);
    // Not one that can be played, but not lost either: kept under the ending "corrupted".
    void SetAsideSingleGameSave(SingleGameSaveType type, int match = 0);

    bool SaveChallengeSubmission(const ChallengeSubmission& submission);
    std::optional<ChallengeSubmission> LoadChallengeSubmission();
    void DeleteChallengeSubmission();

    // --- The login, shared by all users of the device. Its secrets go to the system's key store, not into the file.
    bool SaveLoginSession(const LoginSession& session);
    std::optional<LoginSession> LoadLoginSession();

    // --- What the disk refuses is tried again while the game runs. UnsavedNote tells the player.
    bool IsRefused() const { return writer.IsRefused(); }
    bool TryAgain() { return writer.TryAgain(); }
    bool TakeWrittenBeside() { return writer.TakeWrittenBeside(); }  // once for each that another device went on with

    // --- The copy on the server, for the player's other devices. client/online/CloudSaver.hpp sends and fetches it.
    std::function<Engine::Promise<>()> WriteCloud;      // starts one, where somebody is logged in
    CloudSaveData GetCloudSaveData(DateTime syncTime);  // throws for what a newer version of the game has saved
    struct Contested {                                  // a campaign that was played both here and on another device
        std::string Name;
        CampaignSave Here, There;
    };
    // Takes in what this device lacks and what goes on from its saves. Returns the campaigns that the player has to
    // choose from. A copy that may have been changed by others only adds what isn't here. Throws if the disk refuses.
    std::vector<Contested> StoreCloudSaveData(CloudSaveData copy, bool isPlayers = true);
    // The player's choice. The other one is kept first; throws if the disk refuses that.
    bool GoOnWith(const std::string& saveName, const CampaignSave& chosen, const CampaignSave& other);
    // Whether a save is open: it doesn't change under the player's hands.
    std::function<bool(const std::string& name)> IsPlayed;

    // --- What was played and isn't gone on with: the player finds it in the settings until he deletes it.
    struct KeptSave {
        std::filesystem::path File;
        std::string Name;
        std::optional<CampaignSave> Campaign;  // one of the two
        std::optional<SingleGameSave> Level;
        DateTime GetStamp() const { return Campaign ? Campaign->Timestamp : Level->Timestamp; }
    };
    void Keep(std::string_view saveName, const CampaignSave& save) const;  // throws if the disk refuses, like the next
    void Keep(std::string_view saveName, const SingleGameSave& save) const;
    void KeepDamagedCopy(std::span<const uint8_t> packed) const;
    static constexpr const char* UntoldKept = "kept_untold";  // a preference: the player hasn't heard of one yet
    std::vector<KeptSave> ListKept() const;                   // the latest first
    bool TakeBack(const KeptSave& kept);                      // and keeps in its place what was gone on with
    void DeleteKept(const KeptSave& kept) const;

private:
    std::filesystem::path UserDirectory() const;
    std::filesystem::path ServerDirectory() const;
    SaveFile ProgressFile() const;
    SaveFile ScoresFile() const;
    SaveFile CampaignFile(std::string_view saveName) const;
    SaveFile MultiplayerFile(int campaignGameID) const;
    SaveFile SingleGameFile(SingleGameSaveType type, int match = 0) const;
    SaveFile SubmissionFile() const;
    std::vector<std::filesystem::path> FindUserFolders(const std::string& user) const;
    void CopyAnonymousSaves(const std::string& user) const;
    void FinishFirstLogin() const;
    std::vector<SaveFile> FindSaves(const SaveFile& sibling) const;  // all in its folder
    template <class T>
    std::optional<T> PeekAt(const SaveFile& file, T (*read)(Base::BinaryReader&)) const;
    template <class T>
    void Store(const SaveFile& file, const T& copied);
    template <class T>
    bool WriteChosen(const SaveFile& file, T chosen, const T& other, T (*read)(Base::BinaryReader&));
    template <class T>
    void KeepAside(const std::string& name, const T& save) const;
    void StoreOnline(int campaignGameID, const CampaignSave& copied, bool isPlayers);

    template <class T>
    bool Save(const SaveFile& file, const T& record, T (*read)(Base::BinaryReader&), const char* name,
              SaveTime time = SaveTime::Now);
    template <class T>
    bool SavePlayed(const SaveFile& file, T& save, T (*read)(Base::BinaryReader&), const char* name, SaveTime time);
    template <class T>
    bool SaveMerged(const SaveFile& file, T& record, T (*read)(Base::BinaryReader&), const char* name, SaveTime time);
    template <class T>
    std::optional<T> Load(const SaveFile& file, T (*read)(Base::BinaryReader&), const char* name);
    template <class T>
    void ReadBeforeWriting(const SaveFile& file, T (*read)(Base::BinaryReader&));
    template <class T>
    void Remember(const SaveFile& file, const T& record);
    void HandleTrouble(const SaveFile& file, SaveTrouble trouble);
    template <class T>
    bool CanBePlayed(const SaveFile& file, T (*read)(Base::BinaryReader&)) const;
    template <class T>
    void MakeRoom(const SaveFile& file, T (*read)(Base::BinaryReader&));
    bool Exists(const SaveFile& file) const;
    // As it is by now: what the disk refuses is later than what lies there.
    void Peek(const SaveFile& file, const SaveFile::Reader& read) const;
    void Delete(const SaveFile& file);
    // For all that looks at a save or changes it: none is on its way to the disk any more.
    const SaveFile& Settled(const SaveFile& file) const;

    uint64_t run;   // this one's name in the saves that it writes
    int count = 0;  // of those saves
    std::optional<GlobalProgress> progress;
    std::optional<DrillfestSaveData> scores;
    struct Known {  // as this run has read or written it last
        Client::Evenings Evenings;
        DateTime Timestamp;
        Base::Bytes Content;
    };
    std::map<std::filesystem::path, Known> known;
    std::set<std::filesystem::path> leftAlone;  // neither written over nor deleted: they hold more than we can read
    const std::shared_ptr<KnownSaves> revisions = std::make_shared<KnownSaves>();
    mutable SaveWriter writer;
};

}  // namespace Gushmere::Client
