#include <filesystem>
#include <fstream>
#include <set>

#include "client/menus/hub/LobbyMenu.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/saves/CopyPacking.hpp"
#include "tests/Processor.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/journeys/Liar.hpp"
#include "tests/client/journeys/OnlineTourist.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

size_t GetMemory() {  // in megabytes
    std::ifstream file("/proc/self/statm");
    size_t all = 0, resident = 0;
    file >> all >> resident;
    return resident * 4096 >> 20;
}

size_t GetSize(const fs::path& folder) {
    SavefileHelper::Instance()->FinishWriting();  // no file may be renamed while the folder is read
    size_t bytes = 0;
    for (const auto& file : fs::recursive_directory_iterator(folder))
        bytes += file.is_regular_file() ? file.file_size() : 0;
    return bytes;
}

// Presses random buttons while a server lies.
struct Victim : OnlineTourist {
    Victim(const Testing::TestServer& server, unsigned seed) : OnlineTourist(""), random(seed) {
        auto made = std::make_unique<Liar>(seed);
        Host = made.get();
        App.Http.SetTransport("http://", std::move(made));
        REQUIRE(Server.SetBaseURL(server.Address));
        REQUIRE(Answers(Server.LogIn()));
        Get(Server.Ask(Endpoints::RequestHalvaneUsername, {}, {"Ada", 0, ""}));
        Server.ChangeUserName("Ada");
        SavefileHelper& saves = *SavefileHelper::Instance();
        saves.Progress().SeenMultiplayerIntro = saves.Progress().HasCompletedClassicTutorial = true;
        CampaignSave own;
        own.higherLowerOccasion = 7;
        REQUIRE(saves.SaveCampaign(own, SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE));
        if (seed % 2 == 0) {  // begins in the town of a campaign
            Open();
            return;
        }
        App.OpenScene(SceneNames::MenuSceneName);
        Hand.Step(3);
        Hand.Click("online");
        Hand.Wait(1);
    }
    bool PlayLand() override {
        // A level that can't be opened leaves its scene in the next frame.
        return LevelScript::Of(*App.FindScene("level")).level->Replay && OnlineTourist::PlayLand();
    }
    void PressSomething() {
        // Buttons that end the test, or that delete the player's own saves.
        static const std::set<std::string_view> Avoided{"quit",       "server",    "account",          "settings",
                                                        "credits",    "language",  "logOutButton",     "newCampaign",
                                                        "singleGame", "drillfest", "continueCampaign", "firstCampaign"};
        if (IsIn("level") || random() % 3 == 0) {
            if (Act()) return;
        }
        std::vector<Engine::Button*> all = GetButtons();
        std::erase_if(all, [](const auto* one) { return Avoided.contains(one->GetNode().GetId()); });
        if (all.empty()) return Hand.Wait(0.5f);
        Engine::Button& chosen = *all[random() % all.size()];
        Last = chosen.GetNode().GetPath();
        Hand.Click(*App.Pointers.FindVisibleCentre(chosen.GetNode()));
    }

    Liar* Host;
    std::mt19937 random;
};

}  // namespace

// The environment variables LIARS=1000 and LIAR=7 set the number of servers and the first random seed.
TEST_CASE("A server that lies in every answer neither freezes nor fills the game, nor changes what other servers get") {
    const unsigned first = ReadSeed(1, "LIAR"), end = first + ReadNumber("LIARS", 4);
    for (unsigned seed = first; seed < end; ++seed) {
        INFO("seed " << seed);
        Testing::TestServer server, other;
        Victim game(server, seed);
        const size_t memory = GetMemory(), disk = GetSize(game.UserFolder);
        game.Host->Share = seed % 4 < 2 ? 100 : 30;
        for (int i = 0; i < 120; ++i) {
            const double begun = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
            game.PressSomething();
            INFO("pressed " << game.Last);
            CHECK(ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - begun < 10);
            REQUIRE(GetMemory() < memory + 400);
        }
        CHECK(GetSize(game.UserFolder) < disk + (20 << 20));
        for (const std::string& line : game.Lines) {  // no scene has caught an exception
            CAPTURE(line);
            CHECK((!line.starts_with("[Engine] Error") || line.find("loading a scene") != std::string::npos));
        }
        for (const std::string& path : game.Host->Asked) CHECK(path.find("/campaign/-1") == std::string::npos);

        game.Host->Share = 0;
        SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
        game.Hand.Wait(12);  // late answers may still arrive
        REQUIRE(game.Server.SetBaseURL(other.Address));
        REQUIRE(game.Answers(game.Server.LogIn()));
        REQUIRE(game.Answers(CloudSaver::Instance()->WriteCloud()));
        const auto copy = game.Get(game.Server.Ask(Endpoints::GetCloudSave, {{"known", ""}}));
        REQUIRE(copy);
        const CloudSaveData saves = UnpackCopy(copy->SaveDataBase64, InstallationAccount::GetSealKey()).value();
        CHECK(saves.CampaignSaveNames == std::vector<std::string>{SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE});
        CHECK(saves.CampaignSaves.at(0).higherLowerOccasion == 7);
        CHECK(saves.MultiplayerSaveIDs.empty());
    }
}

// MINUTES=10 sets the simulated time for each kind of server.
TEST_CASE("A server can't fill the game's memory or disk, and one with many long games is never cut off") {
    const unsigned minutes = ReadNumber("MINUTES", 1), seed = ReadSeed(2, "LIAR");
    Testing::TestServer server([](Server::Settings& settings) { settings.PublicCampaign = "gushmere_online"; });
    Victim game(server, seed / 2 * 2);
    game.Host->IsCrowded = true;
    const auto getTime = [&] { return ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - game.Host->OwnSeconds; };
    double frameBegan = getTime(), longestFrame = 0;
    const auto watching = game.App.FrameBegan.Subscribe([&](auto&, auto&) {
        longestFrame = std::max(longestFrame, getTime() - frameBegan);
        frameBegan = getTime();
    });
    constexpr double Refill = Engine::HttpAllowance::BytesPerSecond;
    size_t memory = 0, disk = 0;
    for (const double waste : {0.0, 0.9 * Refill, 20 * Refill}) {
        CAPTURE(waste);
        game.Host->Waste = waste;
        game.Server.ForgetIdentities();
        bool isCutOff = false;
        double longest = 0;
        size_t mostMemory = 0, mostDisk = 0;
        const double end = game.App.GetWallTime() + 60.0 * minutes;
        for (int i = 1; game.App.GetWallTime() < end; ++i) {
            const int levels = game.Levels;
            longestFrame = 0;
            game.PressSomething();
            if (levels == game.Levels) longest = std::max(longest, longestFrame);  // a test plays a level in one frame
            if (i % 40 != 0) continue;
            mostMemory = std::max(mostMemory, GetMemory());
            mostDisk = std::max(mostDisk, GetSize(game.UserFolder));
            if (game.TakeLines("has sent too much") == 0) continue;
            isCutOff = true;
            game.Server.ForgetIdentities();  // the player tries the server again
        }
        MESSAGE(waste, " bytes/s: ", mostMemory, " MB of memory, ", mostDisk >> 20, " MB on the disk, ", longest,
                " s for the longest frame");
        if (waste == 0) CHECK_FALSE(isCutOff);
        CHECK(longest < 1);
        if (waste == 0) {
            memory = mostMemory;
            disk = mostDisk;
        }
        CHECK(mostMemory < memory + 200);
        CHECK(mostDisk < disk + (50 << 20));
    }
}

TEST_CASE("A server with 600 games is never cut off, neither by a player who waits nor by one who looks at all pages") {
    Testing::TestServer server([](Server::Settings& settings) { settings.PublicCampaign = "gushmere_online"; });
    Victim game(server, 2);
    game.Host->IsCrowded = true;
    game.Host->Games = 600;
    SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
    game.Hand.Wait(1);
    game.Hand.Click("online");
    game.Hand.Wait(3);
    game.Hand.FrameSeconds = 0.2f;
    game.Hand.Wait(900);
    CHECK(game.Hand.Find("lobbyMenu").Require<LobbyMenu>().GetGames().Notes.size() == 600);
    for (int i = 0; i < 300; ++i) {
        game.Hand.Click(i % 2 == 0 ? "friendsTab" : "lobbyTab");
        game.Hand.Wait(0.4f);
    }
    CHECK(game.TakeLines("has sent too much") == 0);
}

TEST_CASE("Lists that use up most of a server's allowance are still requested again after the player's own actions") {
    Testing::TestServer server([](Server::Settings& settings) { settings.PublicCampaign = "gushmere_online"; });
    Victim game(server, 2);
    game.Host->IsCrowded = true;
    game.Host->Padding = 3'500'000;
    SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
    game.Hand.Wait(1);
    game.Hand.Click("online");
    game.Hand.Wait(3);
    game.Hand.FrameSeconds = 0.2f;
    const auto countLists = [&] { return std::ranges::count(game.Host->Asked, "/matchmaking/games"); };
    for (int i = 0; i < 2; ++i) {
        const auto before = countLists();
        MultiplayerCampaign::Instance()->Moved.Raise(*MultiplayerCampaign::Instance(), 0);
        game.Hand.Wait(240);
        CHECK(countLists() > before);
    }
    CHECK(game.TakeLines("has sent too much") == 0);
}

}  // namespace Gushmere::Client
