#include "client/saves/SavefileHelper.hpp"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <ranges>
#include <set>
#include <stdexcept>
#include <utility>

#include "base/Files.hpp"
#include "base/IgnoringCase.hpp"
#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/SaveFolders.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "core/level/Level.hpp"
#include "engine/app/Guard.hpp"
#include "engine/storage/Secrets.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

void DeleteFolder(const fs::path& folder) {
    GetFileWriter().Flush();
    std::error_code error;
    fs::remove_all(folder, error);
    if (error) Base::Log("SavefileHelper").Error("Can't delete {}: {}", folder.string(), error.message());
}

constexpr const char* TokenSecret = "login session token";
constexpr const char* PasswordSecret = "login session password hash";

}  // namespace

SavefileHelper::SavefileHelper() : files(std::make_unique<SaveFolders>(ConnectionString)) {
    GetFileWriter();  // must be created before this object, so that it is destroyed after it
}

SavefileHelper::~SavefileHelper() = default;

std::string GetLevelName(SingleGameSaveType type, int match) {
    const std::string name = "level_" + std::to_string(static_cast<int>(type));
    return match == 0 ? name : name + "_" + std::to_string(match);
}
std::string GetOnlineName(int campaignGameID) { return std::string(OnlineSavePrefix) + std::to_string(campaignGameID); }

bool SavefileHelper::IsWriting() const { return GetFileWriter().IsWriting(); }

bool SavefileHelper::HasFailedWrites() const {
    return std::ranges::any_of(files->GetAll(), [](const auto& save) { return save.second->HasFailed(); });
}

bool SavefileHelper::FinishWriting(std::chrono::milliseconds patience) {
    return GetFileWriter().Flush(patience) || (!IsWriting() && !HasFailedWrites());
}

void SavefileHelper::AnnounceConflicts() {
    for (const auto& [path, save] : files->GetAll()) {
        if (!save->TakeConflictNotice()) continue;
        // Progress needn't be kept in two files: it is saved again, which merges it with the other device's.
        if (save.get() == &files->GetProgress()) {
            SaveProgress();
        } else if (save.get() == &files->GetScores()) {
            SaveScores();
        } else {
            Announce("save_set_aside");
        }
    }
}

// ---- Folders

int SavefileHelper::GetUserID() const { return files->User; }

// Assigns the anonymous saves to the account, which is recorded last. If the game ends before that, or if writing
// fails, the player continues with the original saves, and the next login repeats everything.
void SavefileHelper::SetSaveOwner(int userID) {
    if (GetUserID() != 0) return;
    SaveProgress();
    SaveScores();
    if (!FinishWriting()) return;
    try {
        const std::string user = std::to_string(userID);
        if (fs::exists(FindUserFolders(user).front())) {
            MergeInto(userID);
        } else {
            CopyAnonymousSaves(user);
            SetUserID(userID);
        }
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Warn("Earlier saves can't be copied to the account yet: {}", error.what());
        files->User = 0;
        LoadProgress();
    }
}

// Returns the last user. Without settings, this is the one of the last login, or the only one that has saves. Returns 0
// if neither is known.
int SavefileHelper::FindUser() const {
    const Engine::Preferences& settings = GetRunningApp().Preferences;
    if (settings.Has(SaveFolders::LastUser)) return settings.GetInt(SaveFolders::LastUser);
    std::set<int> accounts;
    std::error_code none;
    for (const auto& folder : fs::directory_iterator(FindUserFolders("0").front().parent_path(), none)) {
        const std::string name = folder.path().filename().string();
        const int user = std::atoi(name.c_str());
        // A current user other than 0 has only played here since the drive was connected.
        if (user != 0 && user != GetUserID() && name == std::to_string(user)) accounts.insert(user);
    }
    const auto login = files->GetLogin().Load();
    if (login && accounts.contains(login->SaveFolder)) return login->SaveFolder;
    return accounts.size() == 1 ? *accounts.begin() : 0;
}

void SavefileHelper::FindSaveOwner() {
    const int user = FindUser();
    if (user == GetUserID()) return;
    SetSaveOwner(user);
    files->User = user;  // also if nothing can be merged yet, which the next start then tries again
}

void SavefileHelper::Close() {
    FinishWriting();
    const bool isDriveNew = GetRunningApp().Preferences.ReadReplacement();
    AnnounceConflicts();
    if (!isDriveNew) return;
    SaveProgress();
    SaveScores();
    const int current = GetUserID(), user = FindUser();
    if (user == current) return;  // each save was merged with the drive's, or archived
    IsPlayed = {};
    Engine::CallGuarded("adding this game's progress to the saves on a drive that was connected later",
                        [&] { MergeInto(user); });
    // An open level is saved once more when its scene closes, and mustn't replace the account's campaign.
    files->User = current;
    LoadProgress();
}

// Switches to an account that already has saves on this device, and adds the current and archived saves to them.
void SavefileHelper::MergeInto(int userID) {
    const CloudSaveData since = GetCloudSaveData({});
    const std::vector<ArchivedSave> archived = ListArchivedSaves();
    // An open game would later overwrite the account's save of the same name, so the next login tries again.
    const auto isOpen = [this](const auto& save) { return IsPlayed && IsPlayed(save.first); };
    if (std::ranges::any_of(GetSaveHistories(since), isOpen)) return;
    files->User = userID;
    LoadProgress();
    for (const CampaignConflict& both : StoreCloudSaveData(since)) ArchiveAndAnnounce(both.Name, both.There);
    for (const ArchivedSave& kept : archived) {
        kept.Level ? files->GetArchived<SingleGameSave>(kept.File).WriteUnchanged(*kept.Level)
                   : files->GetArchived<CampaignSave>(kept.File).WriteUnchanged(*kept.Campaign);
    }
    if (!FinishWriting()) throw std::runtime_error("The disk can't be written.");
    GetRunningApp().Preferences.SetInt(SaveFolders::LastUser, userID);
}

void SavefileHelper::SetUserID(int userID) {
    if (userID == GetUserID()) return;
    SaveProgress();
    SaveScores();
    files->User = userID;
    GetRunningApp().Preferences.SetInt(SaveFolders::LastUser, userID);
    LoadProgress();
    Replaced.Raise(*this, 0);
}

int SavefileHelper::AddUser() const {
    int user = 1'000'000'000;  // higher than all ids of accounts, which also name folders
    const auto getFolder = [&] { return FindUserFolders(std::to_string(user)).front(); };
    while (user == GetUserID() || fs::exists(getFolder())) ++user;
    fs::create_directories(getFolder());
    return user;
}

// Returns the folders of a user. The first one contains the saves, and each of the others contains data for one server.
std::vector<fs::path> SavefileHelper::FindUserFolders(const std::string& user) const {
    const fs::path all = GetRunningApp().Options.UserFolder;
    std::vector<fs::path> folders{all / "userdata" / user};
    std::error_code none;
    for (const auto& server : fs::directory_iterator(all / "serverdata", none)) folders.push_back(server.path() / user);
    return folders;
}

// Copies the anonymous saves to a new account. The copies appear when all of them are complete, because the next login
// doesn't replace them. The folder with saves is the last one, because the next login copies nothing if it exists.
void SavefileHelper::CopyAnonymousSaves(const std::string& user) const {
    const auto getCopy = [](const fs::path& target) { return fs::path(target).concat(".copy"); };
    for (const fs::path& from : FindUserFolders("0")) {
        const fs::path copy = getCopy(from.parent_path() / user);
        fs::remove_all(copy);
        if (!fs::exists(from) || fs::exists(from.parent_path() / user)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(from)) {
            const fs::path file = copy / entry.path().lexically_relative(from);
            fs::create_directories(file.parent_path());
            if (entry.is_symlink()) {  // the player has moved these saves to another place, where they stay
                fs::copy_symlink(entry.path(), file);
            } else if (entry.is_regular_file()) {
                Base::Log("SavefileHelper")
                    .Info("Copying {}/{}", file.parent_path().string(), file.filename().string());
                Base::WriteFileSafely(file, Base::ReadText(entry.path()));
            }
        }
    }
    for (const fs::path& target : FindUserFolders(user) | std::views::reverse) {
        if (fs::exists(getCopy(target))) fs::rename(getCopy(target), target);
    }
}

std::string SavefileHelper::CleanServerAddress(std::string address) {
    for (const std::string_view scheme : {"https://", "http://"}) {
        for (size_t at; (at = address.find(scheme)) != std::string::npos;) address.erase(at, scheme.size());
    }
    for (char& letter : address) {
        if (std::string_view("/:.\\").find(letter) != std::string_view::npos) letter = '_';
    }
    return address;
}

bool SavefileHelper::ShareFolder(const std::string& first, const std::string& second) {
    return Base::EqualsIgnoringCase(CleanServerAddress(first), CleanServerAddress(second));
}

std::string SavefileHelper::GetCampaignSaveName(int campaignType) {
    constexpr std::array names{SAVENAME_CAMPAIGN_GUSHMERE, SAVENAME_CAMPAIGN_VANTREL, SAVENAME_CAMPAIGN_UNDERGROUND};
    if (campaignType >= 0 && campaignType < std::ssize(names)) return names[static_cast<size_t>(campaignType)];
    // The misspelling is required.
    throw std::invalid_argument("unhandeled Campaign type: " + std::to_string(campaignType));
}

// ---- Progress and scores

void SavefileHelper::LoadProgress() {
    progress = files->GetProgress().Load().value_or(GlobalProgress{});
    scores = files->GetScores().Load().value_or(DrillfestSaveData{});
}

GlobalProgress& SavefileHelper::Progress() {
    if (!progress) LoadProgress();
    return *progress;
}
bool SavefileHelper::SaveProgress() { return files->GetProgress().Write(Progress()); }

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
    if (!scores) LoadProgress();
    return *scores;
}
bool SavefileHelper::SaveScores() { return files->GetScores().Write(DrillfestScores()); }

bool SavefileHelper::ResetDrillfest() {
    const DrillfestSaveData former = DrillfestScores();
    // The time of the reset is later than everything that it deletes, even if the clock was set back.
    DateTime latest = former.ResetTime;
    for (const SeedScore& score : former.SeedScores) latest = std::max(latest, score.Time);
    for (const CampaignChallengeScore& score : former.CampaignChallengeScores) latest = std::max(latest, score.Time);
    DrillfestScores().Reset(std::max(Clock(), DateTime{std::min(latest.Ticks + 1, DateTime::MaxTicks)}));
    if (!SaveScores()) {
        DrillfestScores() = former;
        return false;
    }
    DeleteCampaignSave(SAVENAME_CAMPAIGN_CHALLENGE);
    DeleteSingleGameSave(SingleGameSaveType::DrillfestChallenge);
    return true;
}

// ---- Campaigns

bool SavefileHelper::SaveCampaign(CampaignSave& save, std::string_view saveName) {
    save.Timestamp = Clock();
    return files->GetCampaign(saveName).Write(save);
}

std::optional<CampaignSave> SavefileHelper::LoadCampaign(std::string_view saveName) {
    auto save = files->GetCampaign(saveName).Load();
    if (!save || save->IsOver) return std::nullopt;
    const Base::Log log("SavefileHelper");
    log.Info("Campaign save exists at {}", files->GetCampaign(saveName).GetPath().string());
    try {
        if (!save->CampaignData) throw std::runtime_error("The save holds no campaign.");
        const std::string& id = save->CampaignData->ID;
        const Campaign::CampaignPtr definition = FindRules ? FindRules(*save) : nullptr;
        if (!definition) {
            throw std::runtime_error("Could not load campaign with name: " + id +
                                     ", definition is missing from data/rules/Configs/campaign");
        }
        log.Info("Found matching campaign definition for {}", id);
        Campaign::BindDefinition(*save->CampaignData, definition);
        return save;
    } catch (const std::exception& error) {
        log.Error("{}", error.what());
        GlobalPopup::Display(Localization::GetString("save_unreadable"));
        return std::nullopt;
    }
}

bool SavefileHelper::CampaignSaveExists(std::string_view saveName) const {
    return files->GetCampaign(saveName).CanBePlayed();
}

std::optional<CampaignSave> SavefileHelper::PeekCampaign(std::string_view saveName) const {
    try {
        auto save = files->GetCampaign(saveName).Peek();
        return save && save->IsOver ? std::nullopt : std::move(save);
    } catch (const std::exception&) {  // damaged or newer saves are reported when they are opened
        return std::nullopt;
    }
}

// Returns the time stamp that is stored in the save. The file's date isn't reliable, because it changes when saves are
// copied from a server.
DateTime SavefileHelper::CampaignSaveDate(std::string_view saveName) const {
    const auto save = PeekCampaign(saveName);
    return save ? save->Timestamp : DateTime{};
}

void SavefileHelper::MakeRoomForCampaign(std::string_view saveName) { files->GetCampaign(saveName).MakeRoom(); }

void SavefileHelper::DeleteCampaignSave(std::string_view saveName) {
    CampaignSave deleted;
    deleted.IsOver = true;
    if (CampaignSaveExists(saveName)) SaveCampaign(deleted, saveName);
}

void SavefileHelper::CopyCampaignAsCorrupted(std::string_view saveName) const {
    files->GetCampaign(saveName).CopyAsCorrupted();
}

bool SavefileHelper::SaveMultiplayerCampaign(CampaignSave& save, int campaignGameID, bool saveCloud) {
    auto campaign = std::exchange(save.CampaignData, std::nullopt);
    save.Timestamp = Clock();
    const bool isSaved = files->GetCampaign(GetOnlineName(campaignGameID)).Write(save);
    save.CampaignData = std::move(campaign);
    if (saveCloud && WriteCloud) WriteCloud();
    return isSaved;
}

CampaignSave SavefileHelper::LoadMultiplayerCampaign(int campaignGameID) {
    auto save = files->GetCampaign(GetOnlineName(campaignGameID)).Load();
    if (!save) Base::Log("SavefileHelper").Info("Read mp savedata; creating new savedata, file does not exist");
    return save.value_or(CampaignSave{});
}

bool SavefileHelper::MultiplayerSaveExists(int campaignGameID) const {
    return files->GetCampaign(GetOnlineName(campaignGameID)).Exists();
}

// ---- Unfinished levels

bool SavefileHelper::SaveSingleGameSave(SingleGameSave save, int match) {
    save.Timestamp = Clock();
    return files->GetLevel(save.Type, match).Write(save);
}

std::optional<SingleGameSave> SavefileHelper::LoadSingleGameSave(SingleGameSaveType type, int match) {
    Save<SingleGameSave>& file = files->GetLevel(type, match);
    auto save = file.Load();
    const Base::Log log("SavefileHelper");
    const char* name = file.GetLabel();
    if (!save) log.Info("No save found for type {}", name);
    if (save && save->IsOver) return std::nullopt;
    if (!save || !save->LevelProgressData || !save->LevelProgressData->Origin.empty()) return save;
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
    return files->GetLevel(type, match).CanBePlayed();
}

void SavefileHelper::MakeRoomForLevel(SingleGameSaveType type, int match) { files->GetLevel(type, match).MakeRoom(); }

void SavefileHelper::DeleteSingleGameSave(SingleGameSaveType type, int match) {
    if (type == SingleGameSaveType::MultiplayerSingleGame) {
        files->GetLevel(type, match).Delete();
    } else if (SingleGameSaveExists(type)) {
        SaveSingleGameSave({.Type = type, .IsOver = true});
    }
    if (WriteCloud) WriteCloud();  // updates the server's copy, so that the level is deleted there too
}

// Archives the damaged save and continues with its backup, if there is one. Copies of the archived save on other
// devices count as outdated from then on.
void SavefileHelper::ArchiveSingleGameSave(SingleGameSaveType type, int match) {
    Save<SingleGameSave>& file = files->GetLevel(type, match);
    const Client::SaveHistory before = file.GetHistory();
    auto left = file.LoadBackup();
    if (type == SingleGameSaveType::MultiplayerSingleGame) return;
    if (!left) left = {.Type = type, .IsOver = true};
    left->SaveHistory.TakeOver(before);
    SaveSingleGameSave(*left);
}

bool SavefileHelper::SaveChallengeSubmission(const ChallengeSubmission& submission) {
    return files->GetSubmission().WriteUnchanged(submission);
}
std::optional<ChallengeSubmission> SavefileHelper::LoadChallengeSubmission() { return files->GetSubmission().Load(); }
void SavefileHelper::DeleteChallengeSubmission() { files->GetSubmission().Delete(); }

// ---- The login

bool SavefileHelper::SaveLoginSession(const LoginSession& session) {
    Engine::Secrets& secrets = GetRunningApp().Secrets;
    secrets.Set(TokenSecret, session.Token);
    secrets.Set(PasswordSecret, session.HashedPassword);
    LoginSession plain = session;
    plain.Token.clear();
    plain.HashedPassword.clear();
    plain.SaveFolder = GetUserID();
    return files->GetLogin().WriteUnchanged(plain);
}

std::optional<LoginSession> SavefileHelper::LoadLoginSession() {
    auto session = files->GetLogin().Load();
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

// ---- Maintenance

void SavefileHelper::ClearCampaignSaves() { DeleteFolder(files->GetCampaignFolder()); }
void SavefileHelper::ClearMultiplayerSaves() { DeleteFolder(files->GetOnlineFolder()); }
void SavefileHelper::ClearMultiplayerCache() { DeleteFolder(GetRunningApp().Options.UserFolder / CACHE_DIR); }

void SavefileHelper::ClearGlobalProgres() {
    files->GetProgress().Delete();
    progress.reset();
}

void SavefileHelper::ClearDrillfestScores() {
    files->GetScores().Delete();
    scores.reset();
}

}  // namespace Gushmere::Client
