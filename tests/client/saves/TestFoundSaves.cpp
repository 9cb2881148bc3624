#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <fstream>

#include "client/campaign/CampaignManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "tests/FullDisk.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
namespace fs = std::filesystem;

// The game is killed instead of finishing another file once this many files have been finished. -1: never.
static std::atomic<int> filesUntilDeath = -1;
extern "C" __attribute__((visibility("default"))) int rename(const char* from, const char* to) noexcept {
    if (filesUntilDeath == 0) ::_exit(1);
    if (filesUntilDeath > 0) --filesUntilDeath;
    return ::renameat(AT_FDCWD, from, AT_FDCWD, to);
}

namespace {

// Saves a campaign whose card game was played in this year.
bool Play(SavefileHelper& saves, const char* campaign, int year) {
    CampaignSave save = saves.PeekCampaign(campaign).value_or(CampaignSave{});
    save.higherLowerOccasion = year;
    return saves.SaveCampaign(save, campaign) && saves.FinishWriting();
}

int GetYear(const SavefileHelper& saves, const char* campaign) {
    return saves.PeekCampaign(campaign).value_or(CampaignSave{}).higherLowerOccasion;
}

bool Win(SavefileHelper& saves, uint64_t medal) {
    saves.DrillfestScores().RecordSeedScore(medal, 100);
    return saves.SaveScores() && saves.FinishWriting();
}

}  // namespace

TEST_CASE("without settings, the last account's saves are found, and get what was played since then") {
    for (const bool hasPlayed : {false, true}) {
        CAPTURE(hasPlayed);
        ClientGame game;
        {
            SavefileHelper before;
            REQUIRE((Play(before, "vantrel", 3) && Win(before, 1)));
            before.SetSaveOwner(12);
            REQUIRE((Play(before, "vantrel", 4) && Play(before, "gushmere", 5)));
            if (hasPlayed) {  // there are also the saves of another player, who was logged in before
                before.AddUser();
                before.SaveLoginSession({.UserID = 57});  // on another server, the account has another id
            }
        }
        game.App.Preferences.Remove("last_user_id");
        if (hasPlayed) {
            SavefileHelper since;
            REQUIRE((Play(since, "underground", 6) && Win(since, 2)));
            since.Keep("underground", CampaignSave{});
        }
        {
            const FullDisk full;  // nothing can be merged yet, but the account's saves are found
            SavefileHelper waiting;
            waiting.FindSaveOwner();
            CHECK(waiting.GetUserID() == 12);
            CHECK(GetYear(waiting, "vantrel") == 4);
        }
        SavefileHelper next;
        next.FindSaveOwner();
        CHECK(next.GetUserID() == 12);
        CHECK(GetYear(next, "vantrel") == 4);
        CHECK(GetYear(next, "gushmere") == 5);
        CHECK(GetYear(next, "underground") == (hasPlayed ? 6 : -1));
        CHECK(next.DrillfestScores().SeedScores.size() == (hasPlayed ? 2 : 1));
        // The copies from the first login aren't a second version.
        CHECK(next.ListArchivedSaves().size() == (hasPlayed ? 1 : 0));
    }
}

TEST_CASE(
    "a game killed at any moment of the first login loses nothing, whether this device knows the account or not") {
    const fs::path folder = fs::temp_directory_path() / ("gushmere-login-" + std::to_string(::getpid()));
    for (const bool isKnown : {false, true}) {
        int moment = 0;
        for (bool isKilled = true; isKilled; ++moment) {
            CAPTURE(isKnown);
            CAPTURE(moment);
            REQUIRE(moment < 200);
            fs::remove_all(folder);
            Game::KeptFolder = folder;
            const pid_t child = ::fork();
            if (child == 0) {
                ClientGame game;
                if (isKnown) {
                    SavefileHelper before;
                    before.SetUserID(12);
                    if (!Play(before, "gushmere", 5) || !Play(before, "vantrel", 2) || !Win(before, 1)) ::_exit(2);
                    before.SetUserID(0);
                }
                SavefileHelper saves;
                if (!Play(saves, "vantrel", 3) || !Win(saves, 2)) ::_exit(2);
                filesUntilDeath = moment;
                saves.SetSaveOwner(12);
                saves.FinishWriting();
                ::_exit(0);
            }
            int end = 0;
            ::waitpid(child, &end, 0);
            REQUIRE((WIFEXITED(end) && WEXITSTATUS(end) < 2));
            isKilled = WEXITSTATUS(end) == 1;
            ClientGame game;
            Game::KeptFolder.clear();
            SavefileHelper& saves = *SavefileHelper::Instance();
            saves.SetSaveOwner(12);
            CHECK(saves.GetUserID() == 12);
            CHECK(saves.DrillfestScores().FindSeedScore(2));
            if (isKnown) {
                CHECK(saves.DrillfestScores().FindSeedScore(1));
                CHECK(GetYear(saves, "gushmere") == 5);
                // The account's campaign goes on, and the other one of the same name is archived.
                CHECK(GetYear(saves, "vantrel") == 2);
                REQUIRE(saves.ListArchivedSaves().size() == 1);
                CHECK(saves.ListArchivedSaves()[0].Campaign->higherLowerOccasion == 3);
            } else {
                CHECK(GetYear(saves, "vantrel") == 3);
            }
        }
        CHECK(moment > 5);
    }
}

TEST_CASE("online play between a login that fails on a full disk and the next one belongs to the account, too") {
    ClientGame game;
    SavefileHelper saves;
    saves.ConnectionString = "http://attic:8080";
    CampaignSave online, large;
    online.higherLowerOccasion = 1;
    large.TutorialData.CompletedTutorials.assign(5000, "a long campaign");
    REQUIRE((saves.SaveMultiplayerCampaign(online, 7, false) && saves.SaveCampaign(large, "vantrel")));
    REQUIRE(saves.FinishWriting());
    {
        const FullDisk almost(20'000);
        saves.SetSaveOwner(12);
        CHECK(saves.GetUserID() == 0);
    }
    online.higherLowerOccasion = 2;
    REQUIRE((saves.SaveMultiplayerCampaign(online, 7, false) && saves.FinishWriting()));
    saves.SetSaveOwner(12);
    CHECK(saves.GetUserID() == 12);
    CHECK(saves.LoadMultiplayerCampaign(7).higherLowerOccasion == 2);
    game.Lines.clear();
}

TEST_CASE("campaigns in a linked folder on another disk are found after the first login, and can be archived") {
    const fs::path memory = "/dev/shm";
    const fs::path linked = (::access(memory.c_str(), W_OK) == 0 ? memory : fs::temp_directory_path()) /
                            ("gushmere-linked-" + std::to_string(::getpid()));
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    fs::create_directories(linked);
    fs::create_directories(game.UserFolder / "userdata/0");
    fs::create_directory_symlink(linked, game.UserFolder / "userdata/0/campaignsaves");
    REQUIRE(Play(saves, "vantrel", 3));
    saves.SetSaveOwner(12);
    CHECK(saves.GetUserID() == 12);
    CHECK(GetYear(saves, "vantrel") == 3);

    std::ofstream(linked / "vantrel.bytes") << "damaged";
    saves.MakeRoomForCampaign("vantrel");
    CHECK(Play(saves, "vantrel", 1));
    CHECK(GetYear(SavefileHelper(), "vantrel") == 1);
    CHECK(std::distance(fs::directory_iterator(game.UserFolder / "userdata/12/kept"), {}) == 1);
    fs::remove_all(linked);
    game.Lines.clear();
}

TEST_CASE("the saves and settings on a drive that is connected during the game remain, and get what was played") {
    ClientGame game;
    const fs::path drive = game.UserFolder.string() + "-drive", hidden = game.UserFolder.string() + "-hidden";
    {
        SavefileHelper before;
        before.SetUserID(12);
        REQUIRE((Play(before, "vantrel", 3) && Win(before, 1)));
        game.App.Preferences.SetInt("volume", 7);
        REQUIRE(before.FinishWriting());
        fs::copy(game.UserFolder, drive, fs::copy_options::recursive);
        before.SetUserID(0);
        game.App.Preferences.SetInt("volume", 5);
        REQUIRE(before.FinishWriting());
    }
    fs::remove_all(game.UserFolder / "userdata");
    SavefileHelper saves;
    REQUIRE((Play(saves, "gushmere", 2) && Win(saves, 2)));
    {
        const FullDisk full;  // these settings are written again after the drive was connected
        game.App.Preferences.SetInt("volume", 4);
        saves.FinishWriting();
        fs::rename(game.UserFolder, hidden);
        fs::rename(drive, game.UserFolder);
    }
    game.App.Preferences.SetInt("volume", 6);
    REQUIRE((Play(saves, "gushmere", 4) && Win(saves, 3)));
    saves.Close();
    REQUIRE(saves.FinishWriting());

    const Engine::Preferences settings(game.UserFolder / "preferences.json");
    CHECK(settings.GetInt("volume") == 7);
    CHECK(settings.GetInt("last_user_id") == 12);
    SavefileHelper next;
    CHECK(next.GetUserID() == 12);
    CHECK(GetYear(next, "vantrel") == 3);
    CHECK(GetYear(next, "gushmere") == 4);
    for (const uint64_t medal : {1, 2, 3}) CHECK(next.DrillfestScores().FindSeedScore(medal));
    fs::remove_all(hidden);
}

TEST_CASE("a level that is still open when the game ends replaces no campaign on a drive that was connected later") {
    // The last user on the drive, and the one while it was missing
    for (const auto& [owner, user] : {std::pair(12, 0), {12, 12}, {0, 34}}) {
        CAPTURE(owner);
        CAPTURE(user);
        ClientGame game;
        const fs::path drive = game.UserFolder.string() + "-drive", hidden = game.UserFolder.string() + "-hidden";
        {
            SavefileHelper before;
            before.SetUserID(owner);
            REQUIRE((Play(before, "vantrel", 9) && Win(before, 1)));
            fs::copy(game.UserFolder, drive, fs::copy_options::recursive);
            before.SetUserID(user);
            REQUIRE(before.FinishWriting());
        }
        fs::remove_all(game.UserFolder / "userdata");
        SavefileHelper saves;
        CampaignSave open;
        open.higherLowerOccasion = 2;
        REQUIRE((saves.SaveCampaign(open, "vantrel") && Win(saves, 2)));
        fs::rename(game.UserFolder, hidden);
        fs::rename(drive, game.UserFolder);
        open.higherLowerOccasion = 3;
        REQUIRE(saves.SaveCampaign(open, "vantrel"));
        saves.Close();
        // The closing scene saves the level again.
        REQUIRE((saves.SaveCampaign(open, "vantrel") && saves.FinishWriting()));

        SavefileHelper next;
        CHECK(next.GetUserID() == owner);
        CHECK(GetYear(next, "vantrel") == 9);
        REQUIRE(next.ListArchivedSaves().size() == 1);
        CHECK(next.ListArchivedSaves()[0].Campaign->higherLowerOccasion == 3);
        for (const uint64_t medal : {1, 2}) CHECK(next.DrillfestScores().FindSeedScore(medal));
        fs::remove_all(hidden);
    }
}

TEST_CASE("play that follows a restored backup isn't a continuation of the evenings after that backup") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    const fs::path file = game.UserFolder / "userdata/0/campaignsaves/vantrel.bytes", backup = file.string() + ".old";
    REQUIRE(Play(saves, "vantrel", 1));
    fs::copy_file(file, backup);
    for (const int year : {2, 3}) REQUIRE(Play(saves, "vantrel", year));
    const CloudSaveData server = saves.GetCloudSaveData({});
    fs::rename(backup, file);
    saves.LoadCampaign("vantrel");
    REQUIRE(Play(saves, "vantrel", 2));
    CHECK_FALSE(HasAllProgress(GetSaveHistories(saves.GetCloudSaveData({})), GetSaveHistories(server)));
    REQUIRE(saves.StoreCloudSaveData(server).size() == 1);  // the player must choose
    game.Lines.clear();
}

TEST_CASE("if another device's save arrives while the game ends, the next start says that both are kept") {
    ClientGame game;
    SavefileHelper here, there;
    REQUIRE((Play(here, "vantrel", 1) && Play(there, "vantrel", 2) && Play(here, "vantrel", 3)));
    here.Close();
    CHECK(SavefileHelper().FindNotice() == "save_set_aside");
    REQUIRE(SavefileHelper().ListArchivedSaves().size() == 1);
}

TEST_CASE("a new campaign doesn't replace the old one on a full disk before that is archived") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    CampaignSave old;
    old.LastLevelStats.emplace();
    old.TutorialData.CompletedTutorials.assign(5000, "a long campaign");
    old.higherLowerOccasion = 9;
    REQUIRE((saves.SaveCampaign(old, "vantrel") && saves.FinishWriting()));
    {
        const FullDisk almost(20'000);  // has space for the new campaign, but not for the old one
        saves.ArchiveAndAnnounce("vantrel", old);
        saves.MakeRoomForCampaign("vantrel");
        CampaignSave begun;
        begun.higherLowerOccasion = 1;
        for (int i = 0; i < 6; ++i) {
            saves.SaveCampaign(begun, "vantrel");
            CHECK_FALSE(saves.FinishWriting());
        }
        CHECK(GetYear(SavefileHelper(), "vantrel") == 9);  // what the next start would find after a crash
    }
    CHECK(saves.FinishWriting());
    CHECK(GetYear(SavefileHelper(), "vantrel") == 1);
    CHECK(SavefileHelper().ListArchivedSaves().at(0).Campaign->higherLowerOccasion == 9);
    game.Lines.clear();
}

TEST_CASE("if notes about the saves can't be written, this neither delays the saves nor warns the player") {
    ClientGame game;
    fs::create_directories(game.UserFolder / "saves.json.new");  // a folder can't be overwritten by a file
    SavefileHelper saves;
    const auto begun = std::chrono::steady_clock::now();
    for (const int year : {1, 2, 3}) {
        CHECK(Play(saves, "vantrel", year));
        CHECK_FALSE(saves.HasFailedWrites());
    }
    CHECK(std::chrono::steady_clock::now() - begun < std::chrono::seconds(3));
}
