/*
 * These tests replace fsync with a version that can stall or fail on demand, then play the game
 * and check how saving and leaving behave meanwhile. Three static flags and a counter link the
 * tests to that function, and they are atomic because files are written on another thread while
 * the test goes on. Each test sets a flag just before the part it examines and clears it once the
 * disk should work again. The flags outlive a test, so one left set would disturb the next.
 */
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <chrono>
#include <thread>
#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/saves/UnsavedSign.hpp"
#include "engine/storage/FileWriter.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

// Simulates a disk that doesn't answer for a while, like one that has to start up first. It answers after a
// minute at the latest, so that a game that waits for it fails the test instead of hanging.
static std::atomic<bool> isDiskAsleep = false, isDiskBroken = false, hasGameWaited = false;
static std::atomic<int> failures = 0;  // failed attempts to write a file
// C linkage and default visibility let this definition take the place of the C library's fsync for
// calls made elsewhere in the program.
extern "C" __attribute__((visibility("default"))) int fsync(int file) {
    if (isDiskBroken) {  // fails after a while
        ++failures;
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        errno = EIO;
        return -1;
    }
    // 6000 rounds of 10 ms make up the minute; waking the disk ends the wait within one round.
    for (int i = 0; i < 6000 && isDiskAsleep; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    // Still asleep here means the minute ran out. That happens if the test's own thread is stuck
    // in this call, since it can't reach the line that wakes the disk. The flag stays set from
    // then on.
    hasGameWaited = hasGameWaited || isDiskAsleep;
    // Goes straight to the kernel, because calling fsync here would call this function again.
    return static_cast<int>(::syscall(SYS_fsync, file));
}

TEST_CASE("A level, its end and the player's settings never wait for the disk") {
    for (const GameType type : {GameType::SingleGame, GameType::Drillfest, GameType::Challenge, GameType::Campaign}) {
        CAPTURE(static_cast<int>(type));
        LevelGame game;
        SavefileHelper& saves = *SavefileHelper::Instance();
        CampaignManager& campaigns = *CampaignManager::Instance();
        if (type == GameType::Campaign) {
            campaigns.StartCampaign(campaigns.FindCampaign("gushmere"), 7, "");
            campaigns.CurrentSaveName = "gushmere";
            campaigns.CampaignData()->ActivePlayer().CurrentEstateID = campaigns.CampaignData()->Estates.at(0).ID;
        }
        game.Scenes.Reset({type});
        game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
        game.OpenLevel();
        isDiskAsleep = true;
        game.TheLevel().BuyRig(Fix32(0));
        game.Hand.Step(20);
        AchievementManager::Instance()->EarnAchievement("ach_hard_boom");
        // Flips whatever value is set, so the setting really changes.
        Settings::ScannerScope.Set(!Settings::ScannerScope.IsOn());
        game.Hand.Step(20);
        game.EndLevel();
        game.Hand.Step(20);
        CHECK(game.App.FindScene("report/excerpt"));
        // Proves that writing is still pending, without which the next check would say nothing.
        CHECK(saves.IsWriting());
        CHECK_FALSE(hasGameWaited);
        // Has to come before FinishWriting, because only this thread wakes the disk.
        isDiskAsleep = false;
        CHECK(saves.FinishWriting());
        // Reads the disk, since a new SavefileHelper has nothing in memory.
        SavefileHelper written;
        CHECK(written.Progress().UnlockedAchievements.size() == 1);
        // Each kind of game must leave its own save and none of the others: a challenge leaves a
        // submission, but no Drillfest score and no campaign.
        CHECK(written.LoadChallengeSubmission().has_value() == (type == GameType::Challenge));
        CHECK(written.DrillfestScores().SeedScores.size() == (type == GameType::Drillfest ? 1 : 0));
        const auto year = written.PeekCampaign("gushmere");
        REQUIRE(year.has_value() == (type == GameType::Campaign));
        if (year) CHECK(year->CampaignData->Occasion == 2);
    }
}

TEST_CASE("Whoever leaves a level while the disk is busy sees that the game is waiting, and nothing is lost") {
    LevelGame game;
    UnsavedSign::Patience = std::chrono::milliseconds(20);
    game.Scenes.Reset({GameType::SingleGame});
    game.Scenes.HandOver.LevelGenInput = LevelGame::SomeLand();
    game.OpenLevel();
    game.TheLevel().BuyRig(Fix32(0));
    isDiskAsleep = true;
    game.App.Screen.HasFocus = false;
    game.Hand.Step(2);
    bool hasLeft = false;
    UnsavedSign::Leave([&] { hasLeft = true; });
    game.Hand.Step(30);
    CHECK_FALSE(hasLeft);
    CHECK(game.Hand.Find("spinner").IsActiveInScene());
    CHECK_FALSE(hasGameWaited);
    isDiskAsleep = false;
    // Sleeps in real time so that the writing thread can get on, and gives up after 2000 rounds.
    for (int i = 0; i < 2000 && !hasLeft; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        game.Hand.Step();
    }
    CHECK(hasLeft);
    CHECK(SavefileHelper().SingleGameSaveExists(SingleGameSaveType::SingleGame));  // reads the disk
}

TEST_CASE("Whoever leaves while a slow disk fails is asked whether to leave without saving") {
    ClientGame game;
    UnsavedSign::Patience = std::chrono::milliseconds(5);
    SavefileHelper& saves = *SavefileHelper::Instance();
    isDiskBroken = true;
    saves.AddedUnlockedUpgrade("drill");
    bool hasLeft = false;
    UnsavedSign::Leave([&] { hasLeft = true; });
    const auto isAsked = [&] { return !game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().empty(); };
    CHECK(game.Until(isAsked));
    CHECK_FALSE(hasLeft);
    isDiskBroken = false;
    // The write that failed has to succeed now that the disk works again.
    CHECK(game.Until([&] { return saves.FinishWriting(); }));
    game.Lines.clear();
}

TEST_CASE("Whoever quits without saving doesn't wait while a slow disk fails for each file again") {
    // A broken fsync takes 50 ms, which is longer than these 20 ms. The usual value is put back at
    // the end, as it is shared by the whole program.
    const auto usual = std::exchange(Engine::FileWriter::SlowFailure, std::chrono::milliseconds(20));
    {
        ClientGame game;
        UnsavedSign::Patience = std::chrono::milliseconds(5);
        SavefileHelper& saves = *SavefileHelper::Instance();
        isDiskBroken = true;
        saves.AddedUnlockedUpgrade("drill");
        saves.SaveScores();
        CampaignSave campaign;
        // Different names give several files to write, so trying each one again would show in the
        // count.
        for (const char* name : {"gushmere", "vantrel", "underground"}) saves.SaveCampaign(campaign, name);
        UnsavedSign::Leave([&] { game.App.Quit(); });
        const auto isAsked = [&] { return !game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().empty(); };
        REQUIRE(game.Until(isAsked));
        game.Hand.Step(2);
        game.Hand.Click("okButton");
        CHECK_FALSE(game.App.IsRunning());
        game.Lines.clear();
        // Starts the count anew just before the game is destroyed at the end of this block, with
        // the disk still broken. Trying the three campaigns again would already give 3, above the
        // limit of 1.
        failures = 0;
    }
    CHECK(failures <= 1);
    isDiskBroken = false;
    Engine::FileWriter::SlowFailure = usual;
}
