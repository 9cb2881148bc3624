#include "client/saves/SavefileHelper.hpp"

#include <algorithm>
#include <array>
#include <random>
#include <stdexcept>
#include <utility>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/SaveProblems.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "core/level/Level.hpp"
#include "engine/storage/Secrets.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

constexpr const char* SessionRecord = "LoginSession";  // the name of the stored login in log messages

void ReplaceAll(std::string& text, std::string_view part, std::string_view by) {
    for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + by.size())) {
        text.replace(at, part.size(), by);
    }
}

// Reads a save, and unpacks the rules in it to verify their checksum. Damage is thus found while a backup still exists.
// Throws if a level needs newer rules than this version of the game has.
template <class T, T (*read)(Base::BinaryReader&)>
T ReadWithLevel(Base::BinaryReader& reader) {
    T save = read(reader);
    if constexpr (std::is_same_v<T, CampaignSave>) {
        if (!save.Definition.empty()) Base::GzipDecompress(save.Definition);
    }
    if (!save.LevelProgressData) return save;
    if (!save.LevelProgressData->Origin.empty()) Base::GzipDecompress(save.LevelProgressData->Origin);
    if (save.LevelProgressData->ReplayVersion > Level::LATEST_REPLAY_VERSION) {
        throw Base::NewerVersionError("the level was played by newer rules");
    }
    return save;
}
constexpr auto ReadLevelSave = ReadWithLevel<SingleGameSave, ReadSingleGameSave>;
constexpr auto ReadCampaign = ReadWithLevel<CampaignSave, ReadCampaignSave>;

// Returns the save's contents without its time stamp and its history, so that saves can be compared.
template <class T>
Base::Bytes ContentOf(T save) {
    save.Timestamp = {};
    save.SaveHistory = {};
    return BytesOf(save);
}

uint64_t MakeRunID() {
    std::random_device random;
    return uint64_t{random()} << 32 | random();
}

fs::path GetCopyPath(fs::path folder) { return folder.concat(".copy"); }

constexpr std::array LevelTypeNames{"SingleGame", "WeeklyChallenge", "DrillfestChallenge", "MultiplayerSingleGame"};

constexpr const char* TokenSecret = "login session token";
constexpr const char* PasswordSecret = "login session password hash";

}  // namespace

SavefileHelper::SavefileHelper() : run(MakeRunID()) { FinishFirstLogin(); }

std::string GetLevelName(SingleGameSaveType type) { return "level_" + std::to_string(static_cast<int>(type)); }
std::string GetOnlineName(int campaignGameID) { return "save_mp_" + std::to_string(campaignGameID); }

void ShowSaveTrouble(SaveTrouble trouble, bool isOnline) {
    static constexpr const char* texts[]{"", "save_restored", "save_lost", "save_newer", "save_unreadable"};
    if (trouble == SaveTrouble::None) return;
    const bool isStoredOnServer = isOnline && trouble == SaveTrouble::Lost;
    GlobalPopup::Display(
        Localization::GetString(isStoredOnServer ? "save_lost_online" : texts[static_cast<int>(trouble)]));
}

// ---- Reading and writing

template <class T>
void SavefileHelper::Remember(const SaveFile& file, const T& record) {
    Known& now = known[file.Path()];
    if constexpr (requires { record.SaveHistory; }) now = {record.SaveHistory, record.Timestamp, ContentOf(record)};
}

// Handles an unreadable file. If it may become readable later, it is protected from being overwritten. The running game
// also gets a new id in the save histories. Otherwise its next save, which lacks the unreadable progress, could replace
// intact copies on other devices.
void SavefileHelper::HandleTrouble(const SaveFile& file, SaveTrouble trouble) {
    if (trouble == SaveTrouble::None) return;
    if (MustBeKept(trouble)) protectedFiles.insert(file.Path());
    run = MakeRunID();
}

// Reads a save that is about to be overwritten, unless the game has already read it since it started. A damaged save is
// archived first.
template <class T>
void SavefileHelper::ReadBeforeWriting(const SaveFile& file, T (*read)(Base::BinaryReader&)) {
    if (known.contains(file.Path())) return;
    known[file.Path()];
    const SaveFile::Reader look = [&](Base::BinaryReader& reader) { Remember(file, read(reader)); };
    SaveTrouble trouble = SaveTrouble::Newer;
    if (!FlushWrites(file).IsNewer(look)) file.Read(look, trouble);
    ShowSaveTrouble(trouble);
    HandleTrouble(file, trouble);
}

template <class T>
bool SavefileHelper::Save(const SaveFile& file, const T& record, T (*read)(Base::BinaryReader&), const char* name,
                          SaveTime time) {
    ReadBeforeWriting(file, read);
    if (protectedFiles.contains(file.Path())) {
        Base::Log("SavefileHelper").Warn("{} isn't written: the one there can't be read and must not be lost.", name);
        return false;
    }
    try {
        Base::BinaryWriter bytes;
        Write(bytes, record);
        if (time == SaveTime::Now) return writer.WriteNow(file, bytes.Take());
        writer.Write(file, bytes.Take());
        return true;
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("Exception while writing {}. Canceling. {}", name, error.what());
        return false;
    }
}

// Writes a save, and records in its history that this run of the game has changed it. If the player only looked at the
// save, the history stays the same.
template <class T>
bool SavefileHelper::SavePlayed(const SaveFile& file, T& save, T (*read)(Base::BinaryReader&), const char* name,
                                SaveTime time) {
    ReadBeforeWriting(file, read);
    const Known& before = known[file.Path()];
    save.SaveHistory.TakeOver(before.SaveHistory);
    if (save.SaveHistory == before.SaveHistory && ContentOf(save) == before.Content) {
        save.Timestamp = before.Timestamp;
    } else {
        save.SaveHistory.Add(run, ++count);
        Remember(file, save);
    }
    return Save(file, save, read, name, time);
}

template <class T>
std::optional<T> SavefileHelper::Load(const SaveFile& file, T (*read)(Base::BinaryReader&), const char* name) {
    std::optional<T> record;
    SaveTrouble trouble{};
    if (const auto pendingWrite = writer.FindFailedWrite(FlushWrites(file))) {
        Base::BinaryReader reader(*pendingWrite);
        return read(reader);
    }
    const bool isRead = file.Read([&](Base::BinaryReader& reader) { record = read(reader); }, trouble);
    if (trouble != SaveTrouble::None)
        Base::Log("SavefileHelper").Error("Exception while reading/deserializing {}.", name);
    HandleTrouble(file, trouble);
    if (std::string_view(name) == SessionRecord && trouble == SaveTrouble::Lost) {
        GlobalPopup::Display(Localization::GetString("session_lost"));
    } else {
        ShowSaveTrouble(trouble, std::string_view(name) == OnlineSave);
    }
    if (!isRead) record.reset();
    known.insert_or_assign(file.Path(), Known{});
    if (record) Remember(file, *record);
    return record;
}

// CloudCopy.cpp also uses this template, so it must be instantiated here.
template std::optional<CampaignSave> SavefileHelper::Load(const SaveFile&, CampaignSave (*)(Base::BinaryReader&),
                                                          const char*);
template std::optional<SingleGameSave> SavefileHelper::Load(const SaveFile&, SingleGameSave (*)(Base::BinaryReader&),
                                                            const char*);
template bool SavefileHelper::Save(const SaveFile&, const CampaignSave&, CampaignSave (*)(Base::BinaryReader&),
                                   const char*, SaveTime);
template bool SavefileHelper::Save(const SaveFile&, const SingleGameSave&, SingleGameSave (*)(Base::BinaryReader&),
                                   const char*, SaveTime);
template void SavefileHelper::Remember(const SaveFile&, const CampaignSave&);
template void SavefileHelper::Remember(const SaveFile&, const SingleGameSave&);

void SavefileHelper::Delete(const SaveFile& file) {
    if (protectedFiles.contains(file.Path())) return;
    try {
        writer.Forget(FlushWrites(file));
        file.Delete();
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("Can't delete {}: {}", file.Path().filename().string(), error.what());
    }
}

bool SavefileHelper::Exists(const SaveFile& file) const {
    return writer.FindFailedWrite(FlushWrites(file)).has_value() || file.Exists();
}

void SavefileHelper::Peek(const SaveFile& file, const SaveFile::Reader& read) const {
    const auto pendingWrite = writer.FindFailedWrite(FlushWrites(file));
    if (!pendingWrite) return file.Peek(read);
    Base::BinaryReader reader(*pendingWrite);
    read(reader);
}

// Returns whether there is a save that isn't finished. Unreadable saves count, so that the player sees an error message
// when opening them.
template <class T>
bool SavefileHelper::CanBePlayed(const SaveFile& file, T (*read)(Base::BinaryReader&)) const {
    if (!Exists(file)) return false;
    bool isOver = false;
    try {
        Peek(file, [&](Base::BinaryReader& reader) { isOver = read(reader).IsOver; });
    } catch (const std::exception&) {
    }
    return !isOver;
}

template <class T>
void SavefileHelper::DeleteOrArchive(const SaveFile& file, T (*read)(Base::BinaryReader&)) {
    writer.Forget(FlushWrites(file));
    const bool isKnown = !known.try_emplace(file.Path()).second;
    try {
        const SaveFile::Reader look = [&](Base::BinaryReader& reader) {
            const T there = read(reader);
            if (!isKnown) Remember(file, there);
        };
        if (file.Exists()) file.Peek(look);
        file.Claim();
        return;
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper")
            .Warn("{} can't be replaced, so it is archived: {}", file.Path().filename().string(), error.what());
    }
    try {
        file.Keep();
        protectedFiles.erase(file.Path());
        GlobalPopup::Display(Localization::GetString("save_made_room"));
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("{} can't be archived: {}", file.Path().filename().string(), error.what());
        protectedFiles.insert(file.Path());
        ShowSaveTrouble(SaveTrouble::Unreadable);
    }
}

const SaveFile& SavefileHelper::FlushWrites(const SaveFile& file) const {
    writer.Finish();
    return file;
}

// Saves a record. If another device that shares the disk has changed the file, the record is merged with the file
// first, so that no progress is lost.
template <class T>
bool SavefileHelper::SaveMerged(const SaveFile& file, T& record, T (*read)(Base::BinaryReader&), const char* name,
                                SaveTime time) {
    try {
        if (FlushWrites(file).IsModifiedElsewhere()) {  // FlushWrites waits until the last save has been written
            file.Peek([&](Base::BinaryReader& reader) { record.MergeIntoThis(read(reader)); });
            file.Claim();
        }
    } catch (const std::exception& error) {  // only logged here, because Save, called below, tells the player
        Base::Log("SavefileHelper").Warn("{} can't be read for merging: {}", name, error.what());
    }
    return Save(file, record, read, name, time);
}

// ---- Folders

int SavefileHelper::GetUserID() const { return GetRunningApp().Preferences.GetInt("last_user_id"); }

// Assigns the anonymous saves to the account: copies them, records the account, and finally renames the copies. If the
// game ends in between, the saves are still in their original place. If writing fails, the player continues with the
// original saves, and the next login tries again.
void SavefileHelper::SetSaveOwner(int userID) {
    if (GetUserID() != 0) return;
    if (progress) SaveProgress();
    if (scores) SaveScores();
    if (!writer.TryAgain()) return;
    try {
        const std::string user = std::to_string(userID);
        const bool isKnown = fs::exists(FindUserFolders(user).front());
        if (!isKnown) CopyAnonymousSaves(user);
        const CloudSaveData since = isKnown ? GetCloudSaveData({}) : CloudSaveData{};
        SetUserID(userID);
        FinishFirstLogin();
        // Nothing needs to be merged for a new account: it has just received all saves that were made without an
        // account.
        if (!isKnown) return;
        for (const CampaignConflict& both : StoreCloudSaveData(since)) ArchiveAndAnnounce(both.Name, both.There);
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Warn("Earlier saves can't be copied to the account yet: {}", error.what());
    }
}

void SavefileHelper::SetUserID(int userID) {
    if (userID == GetUserID()) return;
    if (progress) SaveProgress();
    if (scores) SaveScores();
    progress.reset();
    scores.reset();
    GetRunningApp().Preferences.SetInt("last_user_id", userID);
}

// Returns the folders of a user. The first one contains the saves, and each of the others contains data for one server.
std::vector<fs::path> SavefileHelper::FindUserFolders(const std::string& user) const {
    const fs::path all = GetRunningApp().Options.UserFolder;
    std::vector<fs::path> folders{all / "userdata" / user};
    std::error_code none;
    for (const auto& server : fs::directory_iterator(all / "serverdata", none)) folders.push_back(server.path() / user);
    return folders;
}

void SavefileHelper::CopyAnonymousSaves(const std::string& user) const {
    for (const fs::path& from : FindUserFolders("0")) {
        const fs::path copy = GetCopyPath(from.parent_path() / user);
        fs::remove_all(copy);
        if (!fs::exists(from)) continue;
        for (const auto& file : fs::recursive_directory_iterator(from)) {
            if (file.is_regular_file())
                Engine::WriteFileSafely(copy / fs::relative(file.path(), from), Base::ReadText(file.path()));
        }
    }
}

void SavefileHelper::FinishFirstLogin() const {
    for (const fs::path& folder : FindUserFolders(std::to_string(GetUserID()))) {
        std::error_code none;
        if (fs::exists(GetCopyPath(folder), none) && !fs::exists(folder, none))
            fs::rename(GetCopyPath(folder), folder, none);
    }
}

// Returns the folder for data that belongs to the current server.
fs::path SavefileHelper::ServerDirectory() const {
    return GetRunningApp().Options.UserFolder / "serverdata" / CleanServerAddress(ConnectionString) /
           std::to_string(GetUserID());
}

fs::path SavefileHelper::UserDirectory() const {
    return GetRunningApp().Options.UserFolder / "userdata" / std::to_string(GetUserID());
}
SaveFile SavefileHelper::ProgressFile() const { return SaveFile(UserDirectory() / "progress.bytes", revisions); }
SaveFile SavefileHelper::ScoresFile() const { return SaveFile(UserDirectory() / "drillfest.bytes", revisions); }
SaveFile SavefileHelper::SubmissionFile() const { return SaveFile(ServerDirectory() / "LevelProgress/challenge.bin"); }

SaveFile SavefileHelper::CampaignFile(std::string_view saveName) const {
    return SaveFile(UserDirectory() / "campaignsaves" / (std::string(saveName) + ".bytes"), revisions);
}

SaveFile SavefileHelper::MultiplayerFile(int campaignGameID) const {
    return SaveFile(ServerDirectory() / "multiplayer" / (GetOnlineName(campaignGameID) + ".bytes"));
}

SaveFile SavefileHelper::SingleGameFile(SingleGameSaveType type, int match) const {
    if (type == SingleGameSaveType::MultiplayerSingleGame) {
        return SaveFile(ServerDirectory() / "LevelProgress" / ("mp_single_game_" + std::to_string(match) + ".bin"));
    }
    const auto name = [&]() -> std::string {
        switch (type) {
            case SingleGameSaveType::SingleGame:
                return "singleGameProgress";
            case SingleGameSaveType::WeeklyChallenge:
                return "challengeProgress";
            case SingleGameSaveType::DrillfestChallenge:
                return "singleGameDrillfestProgress";
            default:
                break;
        }
        throw std::out_of_range("type");
    };
    return SaveFile(UserDirectory() / "LevelProgress" / (name() + ".bin"), revisions);
}

std::string SavefileHelper::CleanServerAddress(std::string address) {
    ReplaceAll(address, "https://", "");
    ReplaceAll(address, "http://", "");
    for (char& letter : address) {
        if (std::string_view("/:.\\").find(letter) != std::string_view::npos) letter = '_';
    }
    return address;
}

std::string SavefileHelper::GetCampaignSaveName(int campaignType) {
    switch (campaignType) {
        case 0:
            return SAVENAME_CAMPAIGN_GUSHMERE;
        case 1:
            return SAVENAME_CAMPAIGN_VANTREL;
        case 2:
            return SAVENAME_CAMPAIGN_UNDERGROUND;
    }
    throw std::invalid_argument("unhandeled Campaign type: " + std::to_string(campaignType));
}

// ---- Progress and scores

GlobalProgress& SavefileHelper::Progress() {
    if (!progress) progress = Load(ProgressFile(), ReadGlobalProgress, "GlobalProgress").value_or(GlobalProgress{});
    return *progress;
}
bool SavefileHelper::SaveProgress(SaveTime time) {
    return SaveMerged(ProgressFile(), Progress(), ReadGlobalProgress, "GlobalProgress", time);
}

bool SavefileHelper::TakeWarning(std::string_view name) {
    auto& seen = Progress().DisplayedWarnings;
    if (std::ranges::find(seen, name) != seen.end()) return false;
    seen.emplace_back(name);
    SaveProgress();
    return true;
}

void SavefileHelper::AddedUnlockedUpgrade(const std::string& upgrade) {
    auto& upgrades = Progress().UnlockedUpgrades;
    if (std::ranges::find(upgrades, upgrade) == upgrades.end()) upgrades.push_back(upgrade);
    SaveProgress();
}

DrillfestSaveData& SavefileHelper::DrillfestScores() {
    if (!scores) scores = Load(ScoresFile(), ReadDrillfestSaveData, "Drillfest").value_or(DrillfestSaveData{});
    return *scores;
}
bool SavefileHelper::SaveScores() {
    return SaveMerged(ScoresFile(), DrillfestScores(), ReadDrillfestSaveData, "Drillfest", SaveTime::Now);
}

bool SavefileHelper::ResetDrillfest() {
    const DrillfestSaveData former = DrillfestScores();
    // The new reset time is always later than the previous one, even if the clock was set back.
    const int64_t later = std::min(former.ResetTime.Ticks + 1, DateTime::MaxTicks);
    DrillfestScores() = {.ResetTime = std::max(Clock(), DateTime{later})};
    if (!SaveScores()) {
        DrillfestScores() = former;
        return false;
    }
    ++count;
    DeleteCampaignSave(SAVENAME_CAMPAIGN_CHALLENGE);
    DeleteSingleGameSave(SingleGameSaveType::DrillfestChallenge);
    return true;
}

// ---- Campaigns

bool SavefileHelper::SaveCampaign(CampaignSave& save, std::string_view saveName, SaveTime time) {
    save.Timestamp = Clock();
    return SavePlayed(CampaignFile(saveName), save, ReadCampaign, "CampaignSave", time);
}

std::optional<CampaignSave> SavefileHelper::LoadCampaign(std::string_view saveName) {
    auto save = Load(CampaignFile(saveName), ReadCampaign, "CampaignSave");
    if (!save || save->IsOver) return std::nullopt;
    try {
        if (!save->CampaignData) throw std::runtime_error("The save holds no campaign.");
        const std::string& id = save->CampaignData->ID;
        const Campaign::CampaignPtr definition = FindRules ? FindRules(*save) : nullptr;
        if (!definition) {
            throw std::runtime_error("Could not load campaign with name: " + id +
                                     ", definition is missing from data/rules/Configs/campaign");
        }
        Campaign::BindDefinition(*save->CampaignData, definition);
        return save;
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("{}", error.what());
        ShowSaveTrouble(SaveTrouble::Unreadable);
        return std::nullopt;
    }
}

bool SavefileHelper::CampaignSaveExists(std::string_view saveName) const {
    return CanBePlayed(CampaignFile(saveName), ReadCampaign);
}

std::optional<CampaignSave> SavefileHelper::PeekCampaign(std::string_view saveName) const {
    std::optional<CampaignSave> save;
    try {
        Peek(CampaignFile(saveName), [&](Base::BinaryReader& reader) { save = ReadCampaign(reader); });
    } catch (const std::exception&) {  // missing, damaged or newer saves are reported when they are opened
        save.reset();
    }
    return save && save->IsOver ? std::nullopt : std::move(save);
}

// Returns the time stamp that is stored in the save. The file's date isn't reliable, because it changes when saves are
// copied from a server.
DateTime SavefileHelper::CampaignSaveDate(std::string_view saveName) const {
    const auto save = PeekCampaign(saveName);
    return save ? save->Timestamp : DateTime{};
}

void SavefileHelper::DeletePreviousCampaign(std::string_view saveName) {
    DeleteOrArchive(CampaignFile(saveName), ReadCampaign);
}

void SavefileHelper::DeleteCampaignSave(std::string_view saveName) {
    CampaignSave deleted;
    deleted.IsOver = true;
    if (CampaignSaveExists(saveName)) SaveCampaign(deleted, saveName);
}

void SavefileHelper::CopyCampaignAsCorrupted(std::string_view saveName) const {
    const fs::path file = FlushWrites(CampaignFile(saveName)).Path();
    std::error_code error;
    fs::copy_file(file, Base::GetAsideName(file), error);
    if (error) Base::Log("SavefileHelper").Error("Can't keep a copy of {}: {}", file.string(), error.message());
}

bool SavefileHelper::SaveMultiplayerCampaign(CampaignSave& save, int campaignGameID, bool saveCloud, SaveTime time) {
    auto campaign = std::exchange(save.CampaignData, std::nullopt);
    const bool isSaved = SavePlayed(MultiplayerFile(campaignGameID), save, ReadCampaign, "MultiplayerCampaign", time);
    save.CampaignData = std::move(campaign);
    if (saveCloud && WriteCloud) WriteCloud();
    return isSaved;
}

CampaignSave SavefileHelper::LoadMultiplayerCampaign(int campaignGameID) {
    auto save = Load(MultiplayerFile(campaignGameID), ReadCampaign, OnlineSave);
    return save ? std::move(*save) : CampaignSave{};
}

bool SavefileHelper::MultiplayerSaveExists(int campaignGameID) const { return Exists(MultiplayerFile(campaignGameID)); }

void SavefileHelper::ClearMultiplayerSaves() {
    std::error_code error;
    fs::remove_all(FlushWrites(MultiplayerFile(0)).Path().parent_path(), error);
    if (error) Base::Log("SavefileHelper").Error("Can't delete online saves: {}", error.message());
}

// ---- Unfinished levels

bool SavefileHelper::SaveSingleGameSave(SingleGameSave save, SaveTime time, int match) {
    save.Timestamp = Clock();
    return SavePlayed(SingleGameFile(save.Type, match), save, ReadLevelSave, "SingleGameProgress", time);
}

std::optional<SingleGameSave> SavefileHelper::LoadSingleGameSave(SingleGameSaveType type, int match) {
    auto save = Load(SingleGameFile(type, match), ReadLevelSave, "SingleGameProgress");
    if (save && save->IsOver) return std::nullopt;
    if (!save || !save->LevelProgressData || !save->LevelProgressData->Origin.empty()) return save;
    const auto log = Base::Log("SavefileHelper");
    const char* name = LevelTypeNames.at(static_cast<size_t>(type));
    const int version = save->LevelProgressData->ReplayVersion;
    if (version != Level::LATEST_REPLAY_VERSION) {
        log.Warn("Found a {} save but savefile version {} does not match client replay version {}", name, version,
                 Level::LATEST_REPLAY_VERSION);
    } else {
        log.Warn("Found a {} save that lacks the data from which its level was generated", name);
    }
    return std::nullopt;
}

bool SavefileHelper::SingleGameSaveExists(SingleGameSaveType type, int match) const {
    return CanBePlayed(SingleGameFile(type, match), ReadLevelSave);
}

void SavefileHelper::DeletePreviousLevel(SingleGameSaveType type, int match) {
    DeleteOrArchive(SingleGameFile(type, match), ReadLevelSave);
}

void SavefileHelper::DeleteSingleGameSave(SingleGameSaveType type, int match) {
    if (type == SingleGameSaveType::MultiplayerSingleGame) {
        Delete(SingleGameFile(type, match));
    } else if (SingleGameSaveExists(type)) {
        SaveSingleGameSave({.Type = type, .IsOver = true});
    }
    if (WriteCloud) WriteCloud();  // updates the server's copy, so that the level is deleted there too
}

// Archives the damaged save and continues with its backup, if there is one. Copies of the archived save on other
// devices count as outdated from then on.
void SavefileHelper::ArchiveSingleGameSave(SingleGameSaveType type, int match) {
    const SaveFile file = SingleGameFile(type, match);
    const Client::SaveHistory before = known[file.Path()].SaveHistory;
    FlushWrites(file).SetAside();
    auto left = Load(file, ReadLevelSave, "SingleGameProgress");
    if (type == SingleGameSaveType::MultiplayerSingleGame) return;
    if (!left) left = {.Type = type, .IsOver = true};
    left->SaveHistory.TakeOver(before);
    SaveSingleGameSave(*left);
}

bool SavefileHelper::SaveChallengeSubmission(const ChallengeSubmission& submission) {
    return Save(SubmissionFile(), submission, ReadChallengeSubmission, "ChallengeSubmission");
}
std::optional<ChallengeSubmission> SavefileHelper::LoadChallengeSubmission() {
    return Load(SubmissionFile(), ReadChallengeSubmission, "ChallengeSubmission");
}
void SavefileHelper::DeleteChallengeSubmission() { Delete(SubmissionFile()); }

// ---- The login

namespace {
SaveFile LoginFile() { return SaveFile(GetRunningApp().Options.UserFolder / "userdata/loginsession.bytes"); }
}  // namespace

bool SavefileHelper::SaveLoginSession(const LoginSession& session) {
    Engine::Secrets& secrets = GetRunningApp().Secrets;
    secrets.Set(TokenSecret, session.Token);
    secrets.Set(PasswordSecret, session.HashedPassword);
    LoginSession plain = session;
    plain.Token.clear();
    plain.HashedPassword.clear();
    const SaveFile file = LoginFile();
    const bool isSaved = Save(file, plain, ReadLoginSession, SessionRecord);
    std::error_code ignored;
    fs::remove(file.BackupPath(), ignored);  // deletes the backup too, because old versions stored secrets in it
    return isSaved;
}

std::optional<LoginSession> SavefileHelper::LoadLoginSession() {
    if (!fs::exists(LoginFile().Path())) return std::nullopt;
    auto session = Load(LoginFile(), ReadLoginSession, SessionRecord);
    if (!session) return session;
    if (!session->Token.empty() || !session->HashedPassword.empty()) {
        SaveLoginSession(*session);
        return session;
    }
    Engine::Secrets& secrets = GetRunningApp().Secrets;
    session->Token = secrets.Get(TokenSecret);
    session->HashedPassword = secrets.Get(PasswordSecret);
    return session;
}

}  // namespace Gushmere::Client
