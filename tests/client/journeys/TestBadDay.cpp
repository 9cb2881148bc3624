#include <fcntl.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <limits>
#include <map>
#include <random>
#include <set>

#include "base/Files.hpp"
#include "client/app/OnlineOptions.hpp"
#include "client/app/RuntimeInitialization.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/QuitButton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/LevelScript.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/saves/BackedUpFile.hpp"
#include "client/saves/CopyPacking.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/Level.hpp"
#include "engine/app/FolderLock.hpp"
#include "engine/net/Http.hpp"
#include "server/store/Database.hpp"
#include "server/store/Tables.hpp"
#include "tests/FullDisk.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/ClientGame.hpp"
#include "tests/client/journeys/Device.hpp"
#include "tests/client/journeys/Fingers.hpp"
#include "tests/client/journeys/Wire.hpp"
#include "tests/server/ServerProcess.hpp"

// The number of files that the game may still rename before it is killed. Each save is written to a temporary file, and
// replaces the former save by two renamings.
static std::atomic<int> renamesLeft = std::numeric_limits<int>::max();
extern "C" __attribute__((visibility("default"))) int rename(const char* from, const char* to) noexcept {
    if (renamesLeft-- == 0) ::kill(::getpid(), SIGKILL);
    return static_cast<int>(::syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
}

// Simulates a player with three devices and random failures. No progress may get lost: each save must remain
// accessible, and the game must tell the player about every save that it archives.
namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

// The names of two campaigns, of a single land's save, and of the file with the Drillfest medals.
constexpr const char *Campaigns[]{"gushmere", "vantrel"}, *Land = "level_0", *Medals = "drillfest";
constexpr const char* Names[]{Campaigns[0], Campaigns[1], Land, Medals};
constexpr const char *Mark = "evening ", *Saved = "saved ", *Finished = "finished ";
constexpr const char *Asked = "is asked, having played on both", *Needless = "is asked, having played on one";

// Each session adds a unique mark to its save. A save therefore contains the marks of all sessions that it continues.
using Marks = std::set<std::string>;
Marks GetMarks(const CampaignSave& save) {
    Marks evenings;
    for (const std::string& offer : save.SeenSaloonOffers) {
        if (offer.starts_with(Mark)) evenings.insert(offer);
    }
    return evenings;
}

// In a level's save, a mark is a command without any effect: it moves at least this many wagons, far more than there
// are.
constexpr int32_t LowestMark = 1 << 28;
LevelCommand MakeMarkCommand(int tick, unsigned number) {
    const Fix32 left(static_cast<int>(CommandIDs::WAGONOPERATELEFTMORE));
    return {tick, CommandIDs::BATCHASSIGNWAGONS, -1, {left, Fix32::FromRaw(static_cast<int32_t>(number))}};
}

Marks GetMarks(const SingleGameSave& save) {
    Marks evenings;
    if (!save.LevelProgressData) return evenings;
    for (const LevelCommand& command : save.LevelProgressData->Commands) {
        if (command.CommandID == CommandIDs::BATCHASSIGNWAGONS && command.Arguments[1].m_rawValue >= LowestMark)
            evenings.insert(Mark + std::to_string(command.Arguments[1].m_rawValue));
    }
    return evenings;
}

Marks GetMarks(const DrillfestSaveData& scores) {
    Marks evenings;
    for (const SeedScore& score : scores.SeedScores) evenings.insert(Mark + std::to_string(score.Seed));
    return evenings;
}

// Reads a save of this name, and returns its marks.
Marks ReadMarks(Base::BinaryReader& reader, const std::string& name) {
    if (name == Medals) return GetMarks(ReadSave<DrillfestSaveData>(reader));
    return name == Land ? GetMarks(ReadSave<SingleGameSave>(reader)) : GetMarks(ReadSave<CampaignSave>(reader));
}

std::string Join(const Marks& marks) {
    std::string all;
    for (const std::string& mark : marks) all += mark + ";";
    return all;
}

// Returns whether each of two saves has progress that the other one lacks. Also returns true if one of them is empty,
// because its campaign was restarted.
bool HaveDiverged(const Marks& here, const Marks& there) {
    return here.empty() || there.empty() ||
           (!std::ranges::includes(here, there) && !std::ranges::includes(there, here));
}

// ---- Runs in the game's process

struct Line : Wire {
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        if (IsCut) return call->Answer({.Body = "cut", .Failure = Engine::HttpFailure::Lost});
        Wire::Send(std::move(call));
    }
    bool IsCut = false;
};

// Thrown when the player closes the window, or the game is killed, while the game is asking a question.
struct LeftAtQuestion {
    bool IsKilled;
};

struct Owner : Fingers<ClientGame> {
    Owner(const std::string& address, unsigned seed, int64_t clockOffset, bool isOffline, bool isLineBad)
        : random(seed), lineTrouble(~seed) {
        auto made = std::make_unique<Line>();
        line = made.get();
        line->IsCut = isOffline;
        if (isLineBad) line->Trouble = &lineTrouble;
        App.Http.SetTransport(address, std::move(made));
        App.Preferences.SetInt("playerpref_agewarning_firsttime", 1);
        // After the settings were restored from a backup, the former server may be selected.
        MultiplayerManager& manager = *MultiplayerManager::Instance();
        const bool isElsewhere = manager.BaseURL != address && manager.BaseURL != InternalServerAddress;
        if (App.Preferences.GetString("bad_day") != address || isElsewhere) manager.SetBaseURL(address);
        App.Preferences.SetString("bad_day", address);
        SavefileHelper::Instance()->Clock = [clockOffset] {
            return DateTime{DateTime::Now().Ticks + clockOffset * DateTime::TicksPerSecond};
        };
        RuntimeInitialization::Run();
        App.OpenScene(SceneNames::StartupSceneName);
        Hand.Step(3);
        Hand.Click(Engine::PixelPoint{400, 250});  // skips the splash screen
    }
    bool Roll(unsigned one) { return random() % one == 0; }

    // Reads the topmost message window and answers it at random.
    bool AnswerWindow() {
        const auto popups = App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
        if (popups.empty()) return false;
        const GlobalPopup& popup = *popups.back();
        const bool hasHeader = popup.headerObject->IsActive();
        std::string text =
            (hasHeader ? popup.headerText->Text + ": " + popup.bodyText->Text : popup.noHeaderBodyText->Text);
        std::ranges::replace(text, '\n', ' ');
        const bool isSettled = popup.okButton->GetNode().IsActiveInScene() && !popup.cancelButton->GetNode().IsActive();
        const bool agrees = isSettled || Roll(2);
        const auto& campaigns = CloudSaver::Instance()->Found.Campaigns;
        if (popup.okButtonText->Text.starts_with("This device") && !campaigns.empty())
            Words.push_back(HaveDiverged(GetMarks(campaigns[0].Here), GetMarks(campaigns[0].There)) ? Asked : Needless);
        if (!isSettled && !isCalm && Roll(4)) {
            Words.push_back("[leaves] " + text);
            throw LeftAtQuestion{Roll(2)};
        }
        std::optional<FullDisk> fullJustNow;
        if (!isSettled && !isCalm && !isDiskFull && Roll(5)) fullJustNow.emplace();
        Words.push_back((fullJustNow ? "[the disk is full] " : "") + std::string(agrees ? "[ok] " : "[no] ") + text);
        if (!PressAny({agrees ? "okButton" : "cancelButton"})) PressAny({"closeButton", "okButton", "cancelButton"});
        Hand.Step(2);
        return true;
    }
    bool Until(const std::function<bool()>& test) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!test()) {
            if (std::chrono::steady_clock::now() > end) return false;
            if (!AnswerWindow()) Hand.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        while (AnswerWindow()) Hand.Step();
        return true;
    }
    bool IsIn(const char* name) {
        const Engine::Scene* scene = App.FindScene(name);
        return scene && scene->IsActive() && !scene->IsClosing();
    }
    std::string GoToMenu() {
        const auto press = [&] {  // presses again if the game has returned to the start screen for another server
            if (!IsIn(SceneNames::MenuSceneName)) PressAny({"startButton"});
            return IsIn(SceneNames::MenuSceneName);
        };
        const bool isThere = Until(press);
        return isThere ? "menu" : "stuck before the menu";
    }

    // Uses the game's window again, or continues a game. The game then synchronises the saves before play goes on.
    void Return() {
        const Engine::Promise<> ready = SaveQuestions::Instance().BeforePlay();
        Until([&] { return ready.IsSettled(); });
    }
    void Idle() {
        if (Roll(3)) Hand.Step(static_cast<int>(random() % 200));
    }
    // Plays in a town for a while. It may have stayed open since the last time.
    std::string Play(const std::string& name) {
        if (IsIn(SceneNames::LevelSceneName)) Leave();
        Return();
        SavefileHelper& saves = *SavefileHelper::Instance();
        CampaignManager& campaigns = *CampaignManager::Instance();
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        if (campaigns.CampaignSave && campaigns.CurrentSaveName == name) {
            // The town is open, or is being opened with another device's save.
        } else if (saves.CampaignSaveExists(name)) {
            scenes.ContinueCampaign(name);
            if (!campaigns.CampaignInitialized() || campaigns.CurrentSaveName != name) {
                while (AnswerWindow()) Hand.Step();
                return "not opened";
            }
        } else {
            scenes.BeginCampaign(campaigns.FindCampaign(name), "", name);
        }
        if (!Until([&] { return IsIn(SceneNames::TownSceneName); })) return "stuck before the town";
        // Waits for a possible question about which save to continue, and answers it. If the player chooses the other
        // device's save, the campaign is closed.
        Idle();
        while (AnswerWindow()) Hand.Step();
        if (!campaigns.CampaignSave || !IsIn(SceneNames::TownSceneName)) return GoToMenu();
        // A campaign that another device had continued has been closed and opened again.
        if (campaigns.CurrentSaveName != name) return "elsewhere";
        const auto number = random();
        const std::string evening = Mark + std::to_string(number);
        campaigns.CampaignSave->SeenSaloonOffers.push_back(evening);
        saves.DrillfestScores().RecordSeedScore(number, 1);
        const bool isSaved = saves.SaveScores() && campaigns.SaveCurrentCampaign(true) && saves.FinishWriting();
        return (isSaved ? Saved : "unsaved ") + evening;
    }
    // Plays a level outside campaigns for a while. Then returns to the menu, or leaves the level open.
    std::string PlayLand() {
        if (IsIn(SceneNames::TownSceneName)) return "elsewhere";
        Return();
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        if (!IsIn(SceneNames::LevelSceneName) && !scenes.ContinueSingleGame()) scenes.LoadSingleGame();
        if (!Until([&] { return IsIn(SceneNames::LevelSceneName); })) return "stuck before the land";
        Idle();
        const Level& level = *LevelScript::Of(*App.FindScene(SceneNames::LevelSceneName)).level;
        const unsigned number = LowestMark + random() % LowestMark;
        level.Replay->AddCommand(MakeMarkCommand(level.Data().CurrentTick, number));
        LevelScript::Of(*App.FindScene(SceneNames::LevelSceneName)).SaveLevelProgress();
        const bool isSaved = SavefileHelper::Instance()->FinishWriting();
        Idle();
        if (Roll(2)) Leave();
        return (isSaved ? Saved : "unsaved ") + (Mark + std::to_string(number));
    }
    std::string FinishLand() {
        if (!IsIn(SceneNames::MenuSceneName)) return "elsewhere";
        SavefileHelper& saves = *SavefileHelper::Instance();
        const auto left = saves.LoadSingleGameSave({});
        if (!left) return "no land";
        saves.DeleteSingleGameSave({});
        return Finished + Join(GetMarks(*left));
    }
    std::string ResetMedals() {
        SavefileHelper& saves = *SavefileHelper::Instance();
        const auto clock = std::exchange(saves.Clock, DateTime::Now);
        const bool isReset = saves.ResetDrillfest() && saves.FinishWriting();
        saves.Clock = clock;
        return isReset ? "reset" : "not reset";
    }
    // Restores an archived save that the player rejected earlier.
    std::string RestoreSave() {
        if (!IsIn(SceneNames::MenuSceneName)) return "elsewhere";
        const auto kept = SavefileHelper::Instance()->ListArchivedSaves();
        if (kept.empty()) return "nothing is kept";
        const auto& one = kept[random() % kept.size()];
        return (SavefileHelper::Instance()->RestoreSave(one) ? "goes on with " : "can't go on with ") + one.Name;
    }
    // Starts a new campaign, which replaces the existing save of the same name.
    std::string BeginAnew(const std::string& name) {
        if (!IsIn(SceneNames::MenuSceneName)) return "elsewhere";
        const auto replaced = SavefileHelper::Instance()->PeekCampaign(name);
        SceneSwitcher::Instance()->BeginCampaign(CampaignManager::Instance()->FindCampaign(name), "", name);
        if (!Until([&] { return IsIn(SceneNames::TownSceneName); })) return "stuck before the town";
        CampaignManager::Instance()->SaveCurrentCampaign(true);
        SavefileHelper::Instance()->FinishWriting();
        return Finished + Join(replaced ? GetMarks(*replaced) : Marks());
    }
    // Leaves through the town's menu. If the save can't be written, the game asks whether to leave anyway, and the
    // player may stay.
    std::string Leave() {
        if (IsIn(SceneNames::LevelSceneName)) SceneSwitcher::Instance()->BackToMenu();
        if (!IsIn(SceneNames::TownSceneName)) return GoToMenu();
        bool isUnsaved = false;
        const auto hasDecided = [&] {  // called repeatedly, because a question of the game may cover the button
            if (!IsIn(SceneNames::TownSceneName) || WasWarned()) return true;
            isUnsaved = isDiskFull && SavefileHelper::Instance()->HasFailedWrites();
            PressAny({"saveAndQuit"}) ? Hand.Step(30) : static_cast<void>(PressAny({"leave"}));
            return !IsIn(SceneNames::TownSceneName);
        };
        if (!Until(hasDecided)) return "stuck in town";
        Hand.Step(3);
        if (IsIn(SceneNames::TownSceneName)) return "stays";
        // The game must have warned the player about unsaved progress, except on the start screen, where the progress
        // is still available.
        if (isUnsaved && !WasWarned() && !IsIn(SceneNames::StartupSceneName)) return "stuck: nobody has warned him";
        return GoToMenu();
    }
    // Follows a link to another server while the game is running. The open game is saved first.
    std::string ChangeServer(const std::string& address) {
        HandleSecondStart({"--server", address});
        return IsIn(SceneNames::TownSceneName) || IsIn(SceneNames::LevelSceneName) ? "stays" : GoToMenu();
    }
    // Switches back to the account that this device had before, if there is one.
    std::string ReturnToFormerAccount() {
        if (!InstallationAccount::HasFormer()) return "has been nobody else";
        for (const char* button : {"account", "accountCenterButton", "cancelButton"}) {
            if (!PressAny({button})) return "stays who he is";
            Hand.Wait(0.6f);
        }
        return GoToMenu();
    }
    // Closes the game's window and answers the questions that appear. Returns a short description for the log.
    std::string Close() {
        const bool isUnsaved = isDiskFull && SavefileHelper::Instance()->HasFailedWrites();
        QuitButton::Instance()->Go();
        for (int i = 0; i < 100 && App.IsRunning(); ++i) {
            if (!AnswerWindow()) QuitButton::Instance()->Go();
            Hand.Step();
        }
        return isUnsaved && !WasWarned() ? "stuck: nobody has warned him" : "closed";
    }
    // Waits until the player has been told about archived saves, which happens in the town and in the menu.
    void WaitForArchiveMessage() {
        const auto isCalm = [&] { return IsIn(SceneNames::TownSceneName) || IsIn(SceneNames::MenuSceneName); };
        Until([&] { return !isCalm() || !App.IsRunning() || SavefileHelper::Instance()->FindNotice().empty(); });
    }
    bool WasWarned() const {
        const std::string warning = Localization::GetString("unsaved_title") + ": ";
        return std::ranges::any_of(Words, [&](const std::string& one) { return one.find(warning) == 5; });
    }

    std::vector<std::string> Words;
    std::mt19937 random, lineTrouble;
    Line* line = nullptr;
    bool isDiskFull = false, isCalm = false;
};

struct Session {
    std::string Address;
    fs::path Folder;
    unsigned Seed = 0;
    int64_t ClockOffset = 0;  // the error of the device's clock, in seconds
    bool IsOffline = false, IsDiskFull = false, IsCalm = false, IsLineBad = false;
};

void Live(const Session& evening, int orders, int answers) {
    const auto answer = [&](const std::string& result, std::vector<std::string> words) {
        std::string text = result + "\n";
        for (const std::string& word : words) text += word + "\n";
        text += "\n";
        if (::write(answers, text.data(), text.size()) < 0) ::_exit(1);
    };
    const Engine::FolderLock claim(evening.Folder);
    if (!claim.IsHeld()) return answer("open already", {});
    Game::KeptFolder = evening.Folder;
    std::optional<FullDisk> fullDisk;  // destroyed last, so the disk stays full until the game has ended
    if (evening.IsDiskFull) fullDisk.emplace();
    Owner person(evening.Address, evening.Seed, evening.ClockOffset, evening.IsOffline, evening.IsLineBad);
    person.isDiskFull = evening.IsDiskFull;
    person.isCalm = evening.IsCalm;
    person.removal.Folder.clear();
    const auto report = [&](const std::string& result) {
        person.WaitForArchiveMessage();
        answer(result, std::exchange(person.Words, {}));
    };
    const auto live = [&] {
        report(person.GoToMenu());
        for (std::string order; true;) {
            order.clear();
            for (char letter = 0; ::read(orders, &letter, 1) == 1 && letter != '\n';) order += letter;
            if (order.starts_with("play ")) {
                report(person.Play(order.substr(5)));
            } else if (order == "land") {
                report(person.PlayLand());
            } else if (order == "finish") {
                report(person.FinishLand());
            } else if (order == "reset") {
                report(person.ResetMedals());
            } else if (order == "take back") {
                report(person.RestoreSave());
            } else if (order.starts_with("anew ")) {
                report(person.BeginAnew(order.substr(5)));
            } else if (order == "leave") {
                report(person.Leave());
            } else if (order == "become") {
                report(person.ReturnToFormerAccount());
            } else if (order.starts_with("go to ")) {
                report(person.ChangeServer(order.substr(6)));
            } else if (order.starts_with("die ")) {
                renamesLeft = std::stoi(order.substr(4));
                report(order);
            } else if (order == "cut" || order == "connect") {
                person.line->IsCut = order == "cut";
                report(order);
            } else if (order == "fill" || order == "clear") {
                person.isDiskFull = order == "fill";
                person.isDiskFull ? static_cast<void>(fullDisk.emplace()) : fullDisk.reset();
                report(order);
            } else {
                report(person.Close());
                return;
            }
        }
    };
    try {
        live();
    } catch (const LeftAtQuestion& how) {
        answer(how.IsKilled ? "killed at a question" : "closed at a question", std::exchange(person.Words, {}));
        if (how.IsKilled) ::_exit(0);
    }
    SavefileHelper::Instance()->Close();
    CloudSaver::Instance()->CopyBeforeEnd();
}

// ---- Runs in the test's process

using Played = std::map<std::string, Marks>;  // the progress in each campaign

// Converts a file's record to the format of a newer version of the game, or back if it already has that format. Returns
// nothing if the file is damaged.
Base::Bytes GetOtherVersion(const fs::path& file) {
    constexpr size_t TrailerBytes = 8;
    constexpr size_t VersionAt = 6;  // the version follows the length and the letters of "qcsav"
    Base::Bytes record = Base::ReadBytes(file);
    if (record.size() <= TrailerBytes + VersionAt) return {};
    const std::span bytes(record);
    Base::BinaryReader sum(bytes.last(TrailerBytes));
    if (static_cast<uint32_t>(sum.Int32()) != Base::Checksum(bytes.first(bytes.size() - TrailerBytes))) return {};
    record.resize(record.size() - TrailerBytes);
    record[VersionAt + 1] ^= 1;
    return record;
}

void Look(const fs::path& file, const std::string& name, Played& found) {
    const auto read = [&](Base::BinaryReader& reader) { found[name].merge(ReadMarks(reader, name)); };
    const auto tryTo = [](const auto& look) {
        try {
            return look(), true;
        } catch (const std::exception&) {
            return false;
        }
    };
    if (tryTo([&] { BackedUpFile(file).Peek(read); })) return;
    // A newer version of the game may have written the file or its backup.
    for (const fs::path& one : {file, BackedUpFile(file).BackupPath()}) {
        const bool isRead = tryTo([&] {
            const Base::Bytes record = GetOtherVersion(one);
            Base::BinaryReader reader(record);
            read(reader);
        });
        if (isRead) return;
    }
    tryTo(
        [&] { BackedUpFile(BackedUpFile(file).BackupPath()).Peek(read); });  // the file of the newer version is damaged
}

bool IsNewer(const fs::path& file, const std::string& name) {
    try {
        BackedUpFile(file).Peek([&](Base::BinaryReader& reader) { ReadMarks(reader, name); });
    } catch (const Base::NewerVersionError&) {
        return true;
    } catch (const std::exception&) {  // the file is missing or damaged
    }
    return false;
}

// Returns the only account with saves in this folder, or 0.
int FindOnlyAccount(const fs::path& folder) {
    std::set<int> users;
    std::error_code none;
    for (const auto& user : fs::directory_iterator(folder / "userdata", none)) {
        const std::string name = user.path().filename().string();
        if (name != "0" && std::ranges::all_of(name, [](char letter) { return letter >= '0' && letter <= '9'; }))
            users.insert(std::stoi(name));
    }
    return users.size() == 1 ? *users.begin() : 0;
}

// Returns the user whose saves a game in this folder would open. Works on a copy, because opening the folder archives
// damaged files.
int GetUser(const fs::path& folder) {
    const fs::path copy = folder.parent_path() / "looked at";
    fs::create_directories(copy);
    std::error_code none;
    for (const char* name : {"preferences.json", "preferences_backup.json"}) {
        fs::copy_file(folder / name, copy / name, fs::copy_options::overwrite_existing, none);
    }
    const int user = Engine::Preferences(copy / "preferences.json").GetInt("last_user_id", -1);
    fs::remove_all(copy);
    return user == -1 ? FindOnlyAccount(folder) : user;
}

fs::path FindSave(const fs::path& folder, const std::string& name) {
    const fs::path user = folder / "userdata" / std::to_string(GetUser(folder));
    if (name == Medals) return user / "drillfest.bytes";
    return name == Land ? user / "LevelProgress/singleGameProgress.bin" : user / "campaignsaves" / (name + ".bytes");
}

// Adds the progress in all of this folder's saves, including the archived ones.
void LookThrough(const fs::path& folder, Played& found) {
    const fs::path user = folder / "userdata" / std::to_string(GetUser(folder));
    for (const char* name : Names) {
        Look(FindSave(folder, name), name, found);
        std::error_code none;
        for (const auto& kept : fs::directory_iterator(user / "kept", none)) {
            const std::string stem = kept.path().stem().string();
            if (stem.starts_with(std::string(name) + "_") && !stem.ends_with("_backup")) Look(kept.path(), name, found);
        }
    }
}

// Returns the names of the archived saves, without the account's folder. Otherwise saves that were taken over from
// another account would look new, although the player was already told about them.
std::set<std::string> ListAside(const fs::path& folder) {
    std::set<std::string> aside;
    std::error_code none;
    for (const auto& file : fs::recursive_directory_iterator(folder, none)) {
        const bool isKept = file.path().parent_path().filename() == "kept" && file.is_regular_file(none);
        const bool isUnfinished = file.path().extension() == ".new";  // the game is writing this file
        if (isUnfinished || (!isKept && file.path().extension() != ".corrupted")) continue;
        const fs::path name = file.path().lexically_relative(folder);
        const bool isAuthentic = *name.begin() == "userdata" && std::distance(name.begin(), name.end()) > 2;
        fs::path rest;
        for (auto part = std::next(name.begin(), isAuthentic ? 2 : 0); part != name.end(); ++part) rest /= *part;
        aside.insert(rest.string());
    }
    std::erase_if(aside, [](const std::string& name) {  // files without the player's progress
        return name.find("preferences") != std::string::npos || name.starts_with("saves");
    });
    return aside;
}

class BadDay {
public:
    explicit BadDay(unsigned seed)
        : random(seed),
          root(fs::temp_directory_path() / ("gushmere-day-" + std::to_string(::getpid()) + "-" + std::to_string(seed))),
          server((root / "server").string(), "sqlite3:" + (root / "server/server.db").string(),
                 Testing::FindFreePort()),
          away((root / "away").string(), "sqlite3:" + (root / "away/server.db").string(), Testing::FindFreePort()),
          devices{Device(root / "one"), Device(root / "two"), Device(root / "three")} {
        for (const char* folder : {"server", "away"}) fs::create_directories(root / folder);
        server.Start();
        away.Start();
        const bool isDiskFull = Any(4) == 0;
        Open(devices[0], isDiskFull);
        if (isDiskFull) PlayBeforeLogin(devices[0]);
        Play(devices[0]);
        const bool isOnline = story.front().find("offline") == std::string::npos &&
                              story.front().find("bad line") == std::string::npos && !isDiskFull;
        if (devices[0].IsOpen()) Close(devices[0]);
        if (isOnline) CheckCopied();
        // The account file is missing if the game was killed while it asked its first question.
        const bool hasAccount = fs::exists(devices[0].Folder / "account");
        if (hasAccount)
            fs::copy(devices[0].Folder / "account", devices[2].Folder / "account", fs::copy_options::recursive);
        Any(2) == 0 && hasAccount ? CopyAccount() : PlayAsSomebodyElse();
    }
    ~BadDay() {
        for (Device& device : devices) device.Kill();
        server.Kill();
        away.Kill();
        fs::remove_all(root);
    }

    void Step() {
        Device& device = devices[static_cast<size_t>(Any(3))];
        if (Any(12) == 0) return FolderBackup(device);
        if (Any(25) == 0) return ReceiveFiles(device, devices[static_cast<size_t>(Any(3))]);
        if (Any(25) == 0) return ResetMedals(device);
        if (Any(25) == 0) return LoseSettings(device);
        if (Any(12) == 0) return PutBackSave(device);
        if (device.IsOpen() && Any(12) == 0) return FinishLand(device);
        const int what = Any(125);
        if (what >= 120) return what < 122 ? KeepBackup() : what < 123 ? RestoreBackup() : void();
        if (!device.IsOpen()) {
            if (&device == &devices[1] && stranger != 0 && !isBrought && what < 40) return CopyAccount();
            if (what < 15) return Damage(device);
            if (what < 20) return ChangeVersion(device, Names[Any(3)]);
            return Open(device);
        }
        if (what < 40) return Play(device);
        if (what < 55) return Close(device);
        if (what < 60) return Kill(device);
        if (what < 65) {
            isDoomed[NameOf(device)] = true;
            return Order(device, "die " + std::to_string(Any(30)));
        }
        if (what < 72) return Order(device, "cut");
        if (what < 80) return Order(device, "connect");
        if (what < 85) return Order(device, "fill");
        if (what < 92) return Order(device, "clear");
        if (what < 93) return OpenTwice(device);
        if (what < 94) return Order(device, "go to " + (Any(2) == 0 ? server : away).Address());
        if (what < 97) return ReturnToFormerAccount(device);
        if (what < 100) return Damage(device);
        if (what < 103) return BeginAnew(device);
        if (what >= 107) return PlayLand(device);
        Order(device, "leave");
        RestoreSave(device);
    }
    // Checks that no progress was lost. Must be called after each step.
    void Check() {
        Played there = Find();
        for (const char* name : Names) {
            CAPTURE(name);
            for (const std::string& one : givenUp) {
                there[name].erase(one);
                reached[name].erase(one);
            }
            std::vector<std::string> lost;
            std::ranges::set_difference(reached[name], there[name], std::back_inserter(lost));
            for (const std::string& one : lost) REQUIRE_MESSAGE(lost.empty(), one, " is lost", Tell());
            // Medals from before a reset may remain on some devices for a while.
            if (name != std::string(Medals)) reached[name] = there[name];
        }
    }
    // Simulates days without any failures, after which all devices must show the same games.
    void RunWithoutFailures() {
        for (Device& device : devices) {
            device.Kill();
            for (const char* name : Names) {
                if (IsNewer(FindSave(device.Folder, name), name)) ChangeVersion(device, name);
            }
        }
        for (int round = 0; round < 3; ++round) {
            story.push_back("a calm evening");
            for (Device& device : devices) {
                isCalm = true;
                Open(device);
                Order(device, "leave");
                Close(device);
            }
        }
        std::map<int, Played> found;  // the saves by account
        for (const Device& device : devices) {
            const int user = GetUser(device.Folder);
            Played here;
            for (const char* name : Names) Look(FindSave(device.Folder, name), name, here);
            std::erase_if(here, [](const auto& one) { return one.second.empty(); });
            const auto [known, isFirst] = found.try_emplace(user, here);
            REQUIRE_MESSAGE(known->second == here, Tell());
        }
    }
    int Questions = 0, NeedlessQuestions = 0;
    std::string Tell() const {
        std::string all;
        for (const std::string& one : story) all += "\n  " + one;
        return all;
    }

private:
    void PlayLand(Device& device) {
        if (!device.IsOpen()) return;
        const Heard heard = device.Do("land");
        Take(device, "plays a land", heard);
        if (heard.Result.starts_with(Saved)) reached[Land].insert(heard.Result.substr(std::string(Saved).size()));
    }
    void FinishLand(Device& device) {
        Order(device, "leave");
        if (!device.IsOpen()) return;
        Played there;
        Look(FindSave(device.Folder, Land), Land, there);
        const Heard heard = device.Do("finish");
        Take(device, "finishes the land", heard);
        if (heard.Result.empty()) givenUp.merge(there[Land]);
        GiveUp(heard);
    }
    // Stops expecting the progress that the game has replaced or finished. Some of it may never have been on the disk,
    // but have reached the server.
    void GiveUp(const Heard& heard) {
        if (!heard.Result.starts_with(Finished)) return;
        std::istringstream marks(heard.Result.substr(std::string(Finished).size()));
        for (std::string mark; std::getline(marks, mark, ';');) givenUp.insert(mark);
    }
    // Makes a backup of the device's folder, or restores an earlier one, sometimes only its saves. Restoring loses
    // progress that existed only in the folder.
    void FolderBackup(Device& device) {
        const fs::path backup = root / ("backup of " + NameOf(device));
        device.Kill();
        const bool isKept = !fs::exists(backup) || Any(3) == 0;
        const bool isWhole = isKept || Any(2) == 0 || !fs::exists(backup / "userdata");
        const fs::path part = isWhole ? "" : "userdata";
        const fs::path from = (isKept ? device.Folder : backup) / part, to = (isKept ? backup : device.Folder) / part;
        fs::remove_all(to);
        fs::copy(from, to, fs::copy_options::recursive);
        story.push_back(NameOf(device) + (isWhole ? "'s folder " : "'s saves ") +
                        (isKept ? "are backed up" : "come back from their backup"));
        LearnAside(device);
        if (!isKept) ForgetLostProgress();
    }
    // The game must then find the account's saves without its settings.
    void LoseSettings(Device& device) {
        if (FindOnlyAccount(device.Folder) == 0) return;
        device.Kill();
        for (const char* name : {"preferences.json", "preferences_backup.json"}) fs::remove(device.Folder / name);
        story.push_back(NameOf(device) + " loses its settings");
        LearnAside(device);
    }
    // Copies one save, or puts its earlier copy back, even while the game is running.
    void PutBackSave(const Device& device) {
        const fs::path file = FindSave(device.Folder, Names[Any(3)]),
                       copy = root / "copies" / file.lexically_relative(root);
        const bool isKept = !fs::exists(copy) || Any(3) == 0;
        if (isKept && !fs::exists(file)) return;
        const fs::path &from = isKept ? file : copy, &to = isKept ? copy : file;
        fs::create_directories(to.parent_path());
        fs::copy_file(from, to.string() + ".new", fs::copy_options::overwrite_existing);
        fs::rename(to.string() + ".new", to);
        story.push_back(file.lexically_relative(root).string() + (isKept ? " is copied" : " is replaced by its copy"));
        if (!isKept) ForgetLostProgress();
    }
    // Simulates a synchronised folder, in which another device's files arrive late.
    void ReceiveFiles(Device& device, const Device& other) {
        const fs::path from = other.Folder / "userdata" / std::to_string(GetUser(device.Folder));
        if (&device == &other || other.IsOpen() || !fs::exists(from)) return;
        fs::create_directories(device.Folder / "userdata");
        fs::copy(from, device.Folder / "userdata" / from.filename(),
                 fs::copy_options::recursive | fs::copy_options::skip_existing);
        story.push_back(NameOf(device) + " receives files of " + NameOf(other));
        LearnAside(device);
    }
    void ResetMedals(Device& device) {
        if (!device.IsOpen()) return;
        reached[Medals].clear();
        Order(device, "reset");
    }
    // Accepts the archived saves that are there when the game was killed. The player may have chosen between two saves
    // just before, and the one that wasn't chosen is archived.
    void LearnAside(const Device& device) { aside[NameOf(device)] = ListAside(device.Folder); }
    // Simulates a device whose game was updated, has saved and was downgraded again, or reverses that.
    void ChangeVersion(const Device& device, const std::string& name) {
        const fs::path file = FindSave(device.Folder, name);
        Base::Bytes record;
        for (const fs::path& one : {file, BackedUpFile(file).BackupPath()}) {  // the file itself may be damaged
            if (record.empty() && fs::exists(one)) record = GetOtherVersion(one);
        }
        if (record.empty()) return;
        story.push_back(NameOf(device) + "'s " + name + " is written by " + (IsNewer(file, name) ? "this" : "a newer") +
                        " version of the game");
        BackedUpFile(file).Write(record);
    }
    void RestoreSave(Device& device) {
        hasSpoken[NameOf(device)] = true;  // the player already knows about the archived save
        Order(device, "take back");
    }
    void BeginAnew(Device& device) {
        Order(device, "leave");
        if (!device.IsOpen()) return;
        const std::string name = Campaigns[Any(2)];
        Played there;
        Look(FindSave(device.Folder, name), name, there);
        const Heard heard = device.Do("anew " + name);
        Take(device, "begins " + name + " anew", heard);
        if (heard.Result != "elsewhere") givenUp.merge(there[name]);
        GiveUp(heard);
        if (device.IsOpen()) Order(device, "leave");
    }
    void KeepBackup() {
        server.Kill();
        fs::remove_all(root / "backup");
        fs::copy(root / "server", root / "backup", fs::copy_options::recursive);
        server.Start();
        story.push_back("the server keeps a backup");
    }
    // Restores the server's backup. Later checks no longer expect the progress that is lost by this.
    void RestoreBackup() {
        if (!fs::exists(root / "backup")) return;
        server.Kill();
        fs::remove_all(root / "server");
        fs::copy(root / "backup", root / "server", fs::copy_options::recursive);
        server.Start();
        story.push_back("the server goes back to its backup");
        ForgetLostProgress();
    }
    // Stops expecting progress that no device and no server has any more. Called after a step that may lose progress.
    void ForgetLostProgress() {
        Played left = Find();
        for (auto& [name, evenings] : reached)
            std::erase_if(evenings, [&, &there = left[name]](const std::string& one) { return !there.contains(one); });
    }
    void PlayAsSomebodyElse() {
        Open(devices[1]);
        Play(devices[1]);
        Close(devices[1]);
        stranger = GetUser(devices[1].Folder);
    }
    // Copies the player's account to the second device, which may have had another account. Saves that couldn't be
    // written to a full disk may get lost; the player has seen a message about this.
    void CopyAccount() {
        if (!fs::exists(devices[0].Folder / "account")) return;
        fs::remove_all(devices[1].Folder / "account");
        fs::copy(devices[0].Folder / "account", devices[1].Folder / "account", fs::copy_options::recursive);
        isBrought = true;
        story.push_back("the account comes to " + NameOf(devices[1]));
        ForgetLostProgress();
    }
    // Plays while the disk is full, so that the login fails because the account can't be stored. Then frees the disk
    // and continues.
    void PlayBeforeLogin(Device& device) {
        Play(device);
        Order(device, "clear");
        Play(device);
        Close(device);
        Open(device, Any(2) == 0);
        Order(device, "clear");
    }
    // Checks that all progress of the first session is on the server, even if the player closed the window.
    void CheckCopied() {
        Played copied;
        ReadServerSaves(copied);
        for (const auto& [name, evenings] : reached)
            REQUIRE_MESSAGE(std::ranges::includes(copied[name], evenings), Tell());
    }

    int Any(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    std::string NameOf(const Device& device) const { return device.Folder.filename().string(); }

    Played Find() {
        Played found;
        for (const Device& device : devices) LookThrough(device.Folder, found);
        ReadServerSaves(found);
        return found;
    }
    void ReadServerSaves(Played& found) {
        for (const auto* one : {&server, &away}) LookAt(one->Database, found);
    }
    void LookAt(const std::string& database, Played& found) {
        Server::Database store(database);
        for (const auto& copy : store.List<Server::SaveCopy>("WHERE UserID <> ?", isBrought ? stranger : 0)) {
            const CloudSaveData saves = UnpackCopy(copy.Bytes).value();
            for (size_t i = 0; i < saves.CampaignSaves.size(); ++i) {
                found[saves.CampaignSaveNames[i]].merge(GetMarks(saves.CampaignSaves[i]));
            }
            for (const SingleGameSave& level : saves.SingleGameSaves) {
                if (level.Type == SingleGameSaveType{}) found[Land].merge(GetMarks(level));
            }
            if (saves.DrillfestSaveData) found[Medals].merge(GetMarks(*saves.DrillfestSaveData));
        }
    }

    void Take(Device& device, const std::string& what, const Heard& heard) {
        story.push_back(NameOf(device) + " " + what + ": " + heard.Result);
        if (heard.Result.ends_with("at a question")) device.WaitForEnd();
        for (const std::string& word : heard.Words) {
            story.push_back("    " + word);
            Questions += word == Asked || word == Needless;
            NeedlessQuestions += word == Needless;
        }
        hasSpoken[NameOf(device)] |= !heard.Words.empty();
        if (heard.Result.empty() && HasDied(device)) return LearnAside(device);
        REQUIRE_MESSAGE(!heard.Result.empty(), Tell());
        REQUIRE_MESSAGE(heard.Result.find("stuck") == std::string::npos, Tell());
        if (heard.Result == "stays") return;  // the player is still in town; the menu will announce archived saves
        std::set<std::string>& known = aside[NameOf(device)];
        const std::set<std::string> now = ListAside(device.Folder);
        std::vector<std::string> added;
        std::ranges::set_difference(now, known, std::back_inserter(added));
        known = now;
        for (const std::string& file : added)
            REQUIRE_MESSAGE(hasSpoken[NameOf(device)], file, " was set aside without a word", Tell());
    }

    // Returns whether the game was killed while it was saving. If so, the player hasn't seen a message about damaged
    // files.
    bool HasDied(Device& device) {
        if (!isDoomed[NameOf(device)] || !WIFSIGNALED(device.ExitCode) || WTERMSIG(device.ExitCode) != SIGKILL)
            return false;
        story.push_back(NameOf(device) + " is killed while it saves");
        std::ranges::copy_if(ListAside(device.Folder),
                             std::inserter(aside[NameOf(device)], aside[NameOf(device)].end()),
                             [](const std::string& name) { return name.ends_with(".corrupted"); });
        return true;
    }

    void Open(Device& device, bool isDiskFull = false) {
        const bool isAway = !isCalm && Any(3) == 0;
        const Session evening{isAway ? away.Address() : server.Address(),
                              device.Folder,
                              static_cast<unsigned>(random()),
                              !isCalm && Any(4) == 0 ? Any(8000) * 3600 - 4000 * 3600 : 0,
                              !isCalm && Any(5) == 0,
                              isDiskFull,
                              isCalm,
                              !isCalm && Any(3) == 0};
        // Before the game was killed, it may have written an archived save after the message about it.
        if (hasSpoken[NameOf(device)]) LearnAside(device);
        const Heard heard = device.Open([evening](int orders, int answers) { Live(evening, orders, answers); });
        hasSpoken[NameOf(device)] = isDoomed[NameOf(device)] = false;
        Take(device,
             "opens, clock " + std::to_string(evening.ClockOffset) + (isAway ? ", at another server" : "") +
                 (evening.IsOffline ? ", offline" : "") + (evening.IsLineBad ? ", bad line" : "") +
                 (isDiskFull ? ", disk full" : ""),
             heard);
    }
    void Play(Device& device) {
        if (!device.IsOpen()) return;
        const std::string name = Campaigns[Any(2)];
        const Heard heard = device.Do("play " + name);
        Take(device, "plays " + name, heard);
        if (heard.Result.starts_with(Saved)) {
            for (const std::string& file : {name, std::string(Medals)})
                reached[file].insert(heard.Result.substr(std::string(Saved).size()));
        }
        if (Any(2) == 0) Order(device, "leave");
    }
    void Order(Device& device, const std::string& order) {
        if (device.IsOpen()) Take(device, order, device.Do(order));
    }
    void Close(Device& device) {
        if (!device.IsOpen()) return;
        Take(device, "closes", device.Do("close"));
        if (!device.IsOpen()) return;
        const int end = device.WaitForEnd();
        REQUIRE_MESSAGE((end == 0 || HasDied(device)), "it crashed in the end", Tell());
    }
    // Returns to the menu and switches back to the device's former account.
    void ReturnToFormerAccount(Device& device) {
        Order(device, "leave");
        Order(device, "become");
    }
    void Kill(Device& device) {
        device.Kill();
        story.push_back(NameOf(device) + " is killed");
    }
    void OpenTwice(Device& device) {
        Device second(device.Folder);
        const Session evening{server.Address(), device.Folder, 1, 0, false};
        const Heard heard = second.Open([evening](int orders, int answers) { Live(evening, orders, answers); });
        story.push_back(NameOf(device) + " is opened again: " + heard.Result);
        REQUIRE_MESSAGE(heard.Result == "open already", Tell());
    }
    // Damages a saved file. Progress that existed only in this file may be lost, but its backup must remain usable.
    void Damage(Device& device) {
        std::vector<fs::path> files;
        for (const auto& file : fs::recursive_directory_iterator(device.Folder)) {
            const std::string name = file.path().filename().string();
            const bool isSave = name.ends_with(".bytes") || name.ends_with(".json") || name.ends_with(".bin");
            if (file.is_regular_file() && isSave && name.find("_backup") == std::string::npos)
                files.push_back(file.path());
        }
        if (files.empty()) return;
        std::ranges::sort(files);
        const fs::path& file = files[static_cast<size_t>(Any(static_cast<int>(files.size())))];
        Base::Bytes bytes = Base::ReadBytes(file);
        if (bytes.empty()) return;
        const auto at = static_cast<size_t>(Any(static_cast<int>(bytes.size())));
        const bool isCut = Any(3) == 0;
        isCut ? bytes.resize(at) : static_cast<void>(bytes[at] = static_cast<uint8_t>(bytes[at] ^ (1 << Any(8))));
        std::ofstream(file, std::ios::binary)
            .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
        story.push_back("byte " + std::to_string(at) + " of " + fs::relative(file, root).string() +
                        (isCut ? " is the end" : " is damaged"));
        Played left = Find();
        for (auto& [name, evenings] : reached) {
            if (!file.stem().string().starts_with(name == Land ? "singleGameProgress" : name)) continue;
            const auto isLost = [&, &there = left[name]](const std::string& one) { return !there.contains(one); };
            const bool hadCopy = fs::exists(BackedUpFile(file).BackupPath());
            if (hadCopy) CHECK_MESSAGE(std::ranges::count_if(evenings, isLost) <= 1, Tell());
            std::erase_if(evenings, isLost);
        }
    }

    std::mt19937 random;
    const fs::path root;
    Testing::ServerProcess server, away;
    std::array<Device, 3> devices;
    int stranger = 0;        // the second device's earlier account, whose saves can't be reached any more
    bool isBrought = false;  // whether the account was copied to the second device
    bool isCalm = false;     // whether the clock is right and the server is available
    Played reached;          // the progress of each campaign that was certainly saved
    Marks givenUp;           // progress of replaced campaigns or finished levels, which may be lost
    std::map<std::string, bool> hasSpoken, isDoomed;
    std::map<std::string, std::set<std::string>> aside;
    std::vector<std::string> story;
};

}  // namespace

// The environment variables BAD_DAYS=1000 and FIRST_DAY=17 set the number of runs and the first random seed.
TEST_CASE("three devices, random events and damaged files") {
    const unsigned first = ReadSeed(1, "FIRST_DAY"), count = ReadNumber("BAD_DAYS", 3);
    int questions = 0, needless = 0;
    for (unsigned seed = first; seed < first + count; ++seed) {
        CAPTURE(seed);
        BadDay day(seed);
        for (int step = 0; step < 30; ++step) {
            day.Step();
            day.Check();
        }
        day.RunWithoutFailures();
        if (count == 1) MESSAGE(day.Tell());
        questions += day.Questions;
        needless += day.NeedlessQuestions;
    }
    if (count > 3) MESSAGE(needless, " of ", questions, " questions were needless");
}

}  // namespace Gushmere::Client
