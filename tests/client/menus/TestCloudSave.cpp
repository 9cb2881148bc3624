#include <chrono>
#include <fstream>
#include <nlohmann/json.hpp>
#include <thread>

#include "base/Files.hpp"
#include "base/Keys.hpp"
#include "client/app/LevelOptions.hpp"
#include "client/app/OnlineOptions.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/ServerConnection.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/LevelScript.hpp"
#include "client/mpcampaign/YearWatch.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/publisher/sdk/HalvaneActivity.hpp"
#include "client/publisher/sdk/HalvaneSdk.hpp"
#include "client/saves/BackedUpFile.hpp"
#include "client/saves/CopyPacking.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/town/street/MainStreet.hpp"
#include "core/level/BinaryRecords.hpp"
#include "engine/net/Http.hpp"
#include "server/store/Tables.hpp"
#include "tests/client/ClientGame.hpp"
#include "tests/server/TestServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
namespace fs = std::filesystem;

namespace {

constexpr const char* PlayedCampaign = SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE;

// Replaces the saves on the server, as another device of the same player would.
int ReplaceCopy(const std::string& server, const std::string& token, const Base::Bytes& packed) {
    const std::string copies = server + "/cloudsave";
    const auto there = nlohmann::json::parse(Testing::AskWeb("GET", copies, token).Body, nullptr, false);
    const std::string sum = there.is_object() ? Base::Sha256(there.at("SaveDataBase64").get<std::string>()) : "none";
    return Testing::AskWeb("POST", copies + "?overwrite=" + sum, token, {packed.begin(), packed.end()}).Status;
}

// Forwards requests to the real server, but makes selected requests fail.
struct CloudLine : Engine::HttpTransport {
    // The beginnings of requests that fail, such as "POST /cloudsave". Cut: the request doesn't reach the server.
    // LosesAnswer: only the answer is lost. Hangs: the request never ends.
    std::string Cut, LosesAnswer, Hangs;
    std::string Asked, Said;  // requests that begin with `Asked` get the answer `Said`
    int SaidStatus = 200;
    int Uploads = 0;  // how many copies of the saves were sent
    int Delay = 0;    // the number of frames after which answers to requests that begin with `Delayed` arrive
    std::string Delayed = "GET /cloudsave";
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        const auto& [method, url, body, type, headers, timeout, retries, safe, delay, most, payer, awaited, key,
                     avoids] = call->Request;
        const std::string asked = method + " " + url.substr(url.find('/', 7));
        const auto fails = [&](const std::string& begin) { return !begin.empty() && asked.starts_with(begin); };
        if (fails(Cut)) return call->Answer({.Body = "cut", .Failure = Engine::HttpFailure::Lost});
        if (fails(Hangs)) return;
        if (fails(Asked)) return call->Answer({.Status = SaidStatus, .Body = Said});
        Uploads += asked.starts_with("POST /cloudsave");
        std::string token;
        for (const auto& [name, value] : headers) {
            if (name == "Authorization") token = value.substr(value.find(' ') + 1);
        }
        const Testing::WebAnswer answer = Testing::AskWeb(method, url, token, body);
        if (fails(LosesAnswer)) return call->Answer({.Body = "lost", .Failure = Engine::HttpFailure::Lost});
        const Engine::HttpResponse response{.Status = answer.Status, .Body = answer.Body};
        if (Delay > 0 && asked.starts_with(Delayed)) return late.push_back({std::move(call), response, Delay});
        call->Answer(response);
    }
    void Step() override {
        std::erase_if(late, [](Late& one) {
            if (--one.Frames > 0) return false;
            one.Call->Answer(one.Response);
            return true;
        });
    }

private:
    struct Late {
        std::shared_ptr<Engine::HttpCall> Call;
        Engine::HttpResponse Response;
        int Frames;
    };
    std::vector<Late> late;
};

// The files of a simulated device, which remain while the game isn't running.
struct DeviceDisk {
    DeviceDisk()
        : Folder(fs::temp_directory_path() / ("gushmere-disk-" + std::to_string(::getpid()) + "-" + NextName())) {
        fs::create_directories(Folder);
    }
    ~DeviceDisk() { fs::remove_all(Folder); }
    static std::string NextName() {
        static int count = 0;
        return std::to_string(++count);
    }
    const fs::path Folder;
};

struct InsertedDisk {
    explicit InsertedDisk(const DeviceDisk& disk) {
        const fs::path folder = Game::FindUserFolder();
        fs::copy(disk.Folder, folder, fs::copy_options::recursive);
        Game::KeptFolder = folder;
    }
    ~InsertedDisk() { Game::KeptFolder.clear(); }
};

// Runs the game on a simulated device until it asks a question or shows the start button.
struct DeviceRun : InsertedDisk, ClientGame {
    DeviceRun(DeviceDisk& disk, const std::string& address, const std::string& cut = {}, int secondsPerAnswer = 0)
        : InsertedDisk(disk), ClientGame(), disk(disk) {
        auto made = std::make_unique<CloudLine>();
        TheLine = made.get();
        TheLine->Cut = cut;
        TheLine->Delay = secondsPerAnswer * 60;
        if (TheLine->Delay > 0) TheLine->Delayed.clear();
        App.Http.SetTransport(address, std::move(made));
        App.Preferences.SetInt("playerpref_agewarning_firsttime", 1);
        MultiplayerManager::Instance()->SetBaseURL(address);
        SaveQuestions::Instance();
        App.OpenScene(SceneNames::StartupSceneName);
        Hand.Step(3);
        Hand.Click(Engine::PixelPoint{400, 250});  // skips the splash screen
        WaitForPlayer();
    }
    ~DeviceRun() {
        Copy();                 // also waits for all earlier copies
        Saves.FinishWriting();  // waits until all earlier saves have been written to the disk
        fs::remove_all(disk.Folder);
        fs::copy(UserFolder, disk.Folder, fs::copy_options::recursive);
    }

    bool CanStart() {
        return App.FindScene(SceneNames::StartupSceneName)->GetRoot().Find("startButton")->IsActiveInScene();
    }
    std::string Question() {
        const auto popups = App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
        return popups.empty() ? "" : popups.back()->okButtonText->Text;
    }
    bool IsTold(const char* text) {
        const auto popups = App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
        return std::ranges::any_of(popups, [&](const GlobalPopup* popup) {
            return popup->noHeaderBodyText->Text == Localization::GetString(text);
        });
    }
    void Answer(const char* button) {
        Hand.Click(button);
        WaitForPlayer();
    }
    // Waits until the player can start the game or must answer a question. Uses real time, because another thread
    // compresses the copies of the saves.
    void WaitForPlayer() {
        for (Hand.Step(2); !CanStart() && Question().empty(); Hand.Step()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        Hand.Step(3);  // after a message, the start button appears without an answer
    }

    void Play(int year) {
        CampaignSave save;
        save.higherLowerOccasion = year;
        CHECK(Saves.SaveCampaign(save, PlayedCampaign));
    }
    int GetYear() {
        Saves.FinishWriting();  // waits until all saves are written
        int year = 0;
        SaveTrouble trouble{};
        const fs::path file =
            UserFolder / "userdata" / std::to_string(Saves.GetUserID()) / "campaignsaves/gushmere.bytes";
        BackedUpFile(file).Read([&](auto& reader) { year = ReadSave<CampaignSave>(reader).higherLowerOccasion; },
                                trouble);
        return year;
    }
    // Sends a copy of the saves to the server. Returns whether the server has accepted it.
    bool Copy() {
        const Engine::Promise<> writing = Saves.WriteCloud();
        for (; !writing.IsSettled(); Hand.Step()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        try {
            writing.Take();
            return true;
        } catch (const std::exception&) {
            return false;
        }
    }

    // Uses the game's window again, and waits until play can go on or the player must answer a question.
    void ReturnToWindow() {
        App.FocusLost.Raise(App, 0);
        App.FocusGained.Raise(App, 0);
        const Engine::Promise<> ready = SaveQuestions::Instance().BeforePlay();
        while (!ready.IsSettled() && !Question().starts_with("This device")) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Hand.Step();
        }
    }

    // Opens a campaign that the server's copy then also contains.
    void OpenCopiedCampaign() {
        CampaignManager& campaigns = *CampaignManager::Instance();
        SceneSwitcher::Instance()->BeginCampaign(campaigns.FindCampaign("vantrel"), "", PlayedCampaign);
        Hand.Step(3);
        campaigns.SaveCurrentCampaign(false);
        Copy();
    }

    // Replaces the server's copy of the saves, as another device would do. Used because a second game can't run in the
    // same process.
    void ReceiveFromElsewhere(int year) {
        ReceiveFromElsewhere([year](CloudSaveData& copy) {
            copy.CampaignSaves.at(0).higherLowerOccasion = year;
            copy.CampaignSaves.at(0).Timestamp.Ticks += 1000;
            copy.CampaignSaves.at(0).SaveHistory.Add(1, year);
        });
    }
    void ReceiveFromElsewhere(const std::function<void(CloudSaveData&)>& play) {
        CloudSaveData copy = Saves.GetCloudSaveData({DateTime::Now().Ticks});
        play(copy);
        const MultiplayerManager& server = *MultiplayerManager::Instance();
        const Base::Bytes packed = PackCopy(copy, InstallationAccount::GetSealKey());
        REQUIRE(ReplaceCopy(server.BaseURL, server.Session.Token, packed) == 200);
    }

    CloudLine* TheLine = nullptr;
    SavefileHelper& Saves = *SavefileHelper::Instance();
    DeviceDisk& disk;
};

// Two devices of one player, who has played until year 3. Both devices have this save.
struct TwoDevices {
    TwoDevices() {
        {
            DeviceRun here(Here, Server.Address);
            REQUIRE(here.CanStart());
            here.Play(3);
            CHECK(here.Copy());
        }
        fs::copy(Here.Folder / "account", There.Folder / "account", fs::copy_options::recursive);
        DeviceRun there(There, Server.Address);
        CHECK(there.CanStart());
        CHECK(there.GetYear() == 3);
    }
    void PlayThere(int year) {
        DeviceRun there(There, Server.Address);
        CHECK(there.CanStart());
        there.Play(year);
        CHECK(there.Copy());
    }
    void PlayAlone(int year) {
        DeviceRun here(Here, Server.Address, "POST /cloudsave");
        here.Play(year);
    }
    Testing::TestServer Server;
    DeviceDisk Here, There;
};

// Plays half of an online campaign's year.
void Dig(CampaignSave& save, int ticks) {
    LevelProgressData& level = save.LevelProgressData.emplace();
    level.TenantLevelInput = TenantLevelInput{};
    level.Commands.resize(1);
    level.Occasion = 2;
    level.LastTick = ticks;
}

}  // namespace

TEST_CASE("Saves are synchronised between devices; after a conflict the player chooses, and the other save is kept") {
    struct {
        const char *Button, *Question;
        int YearHere, YearThere;  // the year reached on each device before they are synchronised; 0: none
        int Chosen, Kept;
    } const cases[] = {{"okButton", "This device’s (older)", 4, 5, 4, 5},
                       {"cancelButton", "This device’s (older)", 4, 5, 5, 4},
                       {"okButton", "", 0, 5, 5, 0},  // only the other device was used, so there is no conflict
                       {"okButton", "", 4, 0, 4, 0}};
    for (const auto& [button, question, yearHere, yearThere, chosen, kept] : cases) {
        CAPTURE(button);
        CAPTURE(yearHere);
        TwoDevices devices;
        if (yearHere != 0) devices.PlayAlone(yearHere);
        if (yearThere != 0) devices.PlayThere(yearThere);
        {
            DeviceRun here(devices.Here, devices.Server.Address);
            CHECK(here.Question() == question);
            if (*question) {
                CHECK_FALSE(here.CanStart());
                CHECK_FALSE(here.Copy());  // the other device's copy isn't overwritten
                here.Answer(button);
            }
            CHECK(here.Question() == "");
            CHECK(here.CanStart());
            CHECK(here.GetYear() == chosen);
            const auto list = here.Saves.ListArchivedSaves();
            REQUIRE(list.size() == (kept ? 1 : 0));
            if (kept) CHECK(list[0].Campaign->higherLowerOccasion == kept);
            if (kept) CHECK(here.Saves.RestoreSave(list[0]));
            if (kept) CHECK(here.GetYear() == kept);
            if (kept)
                CHECK(
                    here.Saves.RestoreSave(here.Saves.ListArchivedSaves().at(0)));  // returns to the save chosen first
        }
        DeviceRun there(devices.There, devices.Server.Address);
        CHECK(there.CanStart());  // asks nothing: the conflict was already resolved on the other device
        CHECK(there.GetYear() == chosen);
        const bool isTurnedDown = kept != 0 && kept == yearThere;
        CHECK(there.Question() == (isTurnedDown ? "OK" : ""));
        REQUIRE(there.Saves.ListArchivedSaves().size() == (isTurnedDown ? 1 : 0));
        if (isTurnedDown) CHECK(there.Saves.ListArchivedSaves()[0].Campaign->higherLowerOccasion == kept);
    }
}

TEST_CASE("A backup that the player has copied back isn't replaced without a question, on any device") {
    for (const char* choice : {"okButton", "cancelButton"}) {
        CAPTURE(choice);
        TwoDevices devices;
        DeviceDisk backup;
        const fs::path userData = devices.Here.Folder / "userdata";
        for (const int year : {4, 5}) {
            devices.PlayThere(year);
            DeviceRun here(devices.Here, devices.Server.Address);
            CHECK(here.GetYear() == year);
            if (year == 4) fs::copy(here.UserFolder / "userdata", backup.Folder, fs::copy_options::recursive);
        }
        fs::remove_all(userData);
        fs::copy(backup.Folder, userData, fs::copy_options::recursive);
        const int chosen = choice == std::string("okButton") ? 4 : 5;
        {
            DeviceRun here(devices.Here, devices.Server.Address);
            CHECK(here.Question() == "This device’s (older)");
            here.Answer(choice);
            CHECK(here.GetYear() == chosen);
            REQUIRE(here.Saves.ListArchivedSaves().size() == 1);
            CHECK(here.Saves.ListArchivedSaves()[0].Campaign->higherLowerOccasion == 9 - chosen);
        }
        for (DeviceDisk* disk : {&devices.There, &devices.Here}) {
            const DeviceRun again(*disk, devices.Server.Address);
            CHECK_FALSE(CloudSaver::Instance()->Found.NeedsChoice());
        }
        DeviceRun there(devices.There, devices.Server.Address);
        CHECK(there.GetYear() == chosen);
    }
}

TEST_CASE("Two devices with a synchronised folder never ask, even if its latest files arrive late") {
    TwoDevices devices;
    const auto synchronise = [](const DeviceDisk& from, const DeviceDisk& to) {
        fs::remove_all(to.Folder / "userdata");
        fs::copy(from.Folder / "userdata", to.Folder / "userdata", fs::copy_options::recursive);
    };
    for (int year = 4; year < 10; ++year) {
        CAPTURE(year);
        const auto& [played, other] =
            year % 2 ? std::tie(devices.Here, devices.There) : std::tie(devices.There, devices.Here);
        const bool isLate = year % 3 == 0;
        if (!isLate) synchronise(other, played);
        DeviceRun run(played, devices.Server.Address);
        CHECK(run.Question() == "");
        CHECK(run.GetYear() == year - 1);
        run.Play(year);
        CHECK(run.Copy());
    }
}

TEST_CASE("A game that stayed open goes on from another device's progress; if both were played, the player chooses") {
    struct {
        bool IsPlayedHere;
        const char* Button;  // the player's choice
        int Year;
    } const cases[] = {{false, "", 25}, {true, "okButton", 4}, {true, "cancelButton", 25}};
    for (const auto& [isPlayedHere, button, year] : cases) {
        CAPTURE(isPlayedHere);
        CAPTURE(button);
        TwoDevices devices;
        DeviceRun here(devices.Here, devices.Server.Address);
        CampaignManager& campaigns = *CampaignManager::Instance();
        here.OpenCopiedCampaign();
        here.ReceiveFromElsewhere(25);
        if (isPlayedHere) campaigns.CampaignSave->higherLowerOccasion = 4;
        here.ReturnToWindow();
        CHECK(here.Question().starts_with("This device’s") == isPlayedHere);
        if (isPlayedHere) here.Hand.Click(button);
        for (int i = 0; i < 100 && !here.App.FindScene(SceneNames::TownSceneName); ++i) here.Hand.Step();
        REQUIRE(campaigns.CampaignSave);
        CHECK(campaigns.CampaignSave->higherLowerOccasion == year);
        here.Hand.Step(3);
        CHECK(here.Copy());
        CHECK(here.GetYear() == year);
        const auto kept = here.Saves.ListArchivedSaves();
        REQUIRE(kept.size() == (isPlayedHere ? 1 : 0));
        if (isPlayedHere) CHECK(kept[0].Campaign->higherLowerOccasion == 4 + 25 - year);
    }
}

TEST_CASE("On a slow line, an open game changes to another device's progress once and for all") {
    for (const bool isLoggingIn : {false, true}) {
        CAPTURE(isLoggingIn);
        TwoDevices devices;
        DeviceRun here(devices.Here, devices.Server.Address);
        const CampaignManager& campaigns = *CampaignManager::Instance();
        here.OpenCopiedCampaign();
        here.ReceiveFromElsewhere(25);
        here.TheLine->Delay = 400;
        if (isLoggingIn)
            CloudSaver::Instance()->ReadCloud();
        else
            here.App.FocusGained.Raise(here.App, 0);
        int closed = 0;
        bool isOpen = true;
        for (int i = 0; i < 2000; ++i) {
            here.Hand.Step();
            const bool wasOpen = std::exchange(isOpen, here.App.FindScene(SceneNames::TownSceneName) != nullptr);
            closed += wasOpen && !isOpen;
        }
        CHECK(closed == 1);
        REQUIRE(isOpen);
        CHECK(campaigns.CampaignSave->higherLowerOccasion == 25);
        CHECK(here.IsTold("save_continued_elsewhere"));
        here.TheLine->Delay = 0;
    }
}

TEST_CASE("A question about one player's saves closes when another player logs in, who gets none of them") {
    TwoDevices devices;
    devices.PlayAlone(4);
    devices.PlayThere(5);
    DeviceRun here(devices.Here, devices.Server.Address);
    REQUIRE(here.Question() == "This device’s (older)");
    here.TheLine->Delay = 60;
    here.TheLine->Delayed.clear();
    auto& says = HalvaneActivity::Instance()->Says;
    says.UserId = says.Token = "somebody else";
    HalvaneSdk::Instance().SwitchAccount("");
    here.Hand.Wait(0.5f);
    CHECK(here.Question() == "");
    if (!here.Question().empty()) here.Hand.Click("okButton");
    here.Hand.Wait(10);
    CHECK(MultiplayerManager::Instance()->LoggedIn());
    CHECK_FALSE(here.Saves.CampaignSaveExists(PlayedCampaign));
    here.TheLine->Delay = 0;
}

TEST_CASE("A player who logs out while the saves are read isn't told that this has failed") {
    Testing::TestServer server;
    DeviceDisk disk;
    DeviceRun run(disk, server.Address);
    run.TheLine->Delay = 60;
    const auto reading = CloudSaver::Instance()->ReadCloud();
    HalvaneHelper::Instance()->LogoutCallback("");
    run.Hand.Wait(3);
    CHECK(reading.IsSettled());
    CHECK_FALSE(CloudSaver::Instance()->Found.HasMessage());
}

TEST_CASE("A login that takes more than a minute brings everything to a player who is already in the menu") {
    TwoDevices devices;
    DeviceDisk fresh;
    fs::copy(devices.Here.Folder / "account", fresh.Folder / "account", fs::copy_options::recursive);
    DeviceRun run(fresh, devices.Server.Address, {}, 20);
    CHECK(run.App.GetWallTime() < 15);
    run.Hand.Click("startButton");
    REQUIRE(run.Reaches(SceneNames::MenuSceneName));
    run.Hand.Step(2);
    const Engine::Node& menu = run.App.FindScene(SceneNames::MenuSceneName)->GetRoot();
    CHECK(menu.Find("firstCampaign")->IsActiveInScene());
    REQUIRE(run.Until([&] { return menu.Find("continueCampaign")->IsActiveInScene(); }));
    CHECK(run.App.GetWallTime() > 60);
    CHECK(run.Question() == "");
    CHECK(run.GetYear() == 3);
    run.TheLine->Delay = 0;
}

TEST_CASE("A slow server's questions wait until the player has left the level, or the auction in town") {
    for (const bool isInTown : {false, true}) {
        CAPTURE(isInTown);
        TwoDevices devices;
        devices.PlayAlone(4);
        devices.PlayThere(5);
        DeviceRun here(devices.Here, devices.Server.Address, {}, 12);
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        Engine::Handle<TownScreen> auction;
        if (isInTown) {
            scenes.BeginCampaign(CampaignManager::Instance()->FindCampaign("vantrel"), "", "vantrel");
            REQUIRE(here.Reaches(SceneNames::TownSceneName));
            here.Hand.Step(2);
            auction = MainStreet::Of(*here.App.FindScene(SceneNames::TownSceneName)).OpenScreen("screens/land_auction");
        } else {
            scenes.HandOver.LevelGenInput = MakeLevelInput(7);
            scenes.LoadLevel();
        }
        REQUIRE(here.Until([] { return CloudSaver::Instance()->Found.NeedsChoice(); }));
        if (isInTown) here.App.FocusGained.Raise(here.App, 0);
        here.Hand.Wait(1);
        CHECK(here.Question() == "");
        auction ? auction->Close() : static_cast<void>(scenes.LoadMenu(MenuState::START));
        REQUIRE(here.Until([&] { return !here.Question().empty(); }));
        CHECK(here.Question() == "This device’s (older)");
        here.TheLine->Delay = 0;
        here.Hand.Click("cancelButton");
        here.Hand.Step(3);
        CHECK(here.GetYear() == 5);
    }
}

TEST_CASE("A failed connection is told once, in the menu, from where the player tries again or plays without it") {
    for (const char* button : {"okButton", "cancelButton"}) {
        CAPTURE(button);
        Testing::TestServer server;
        DeviceDisk disk;
        DeviceRun run(disk, server.Address, {}, 15);
        run.TheLine->Cut = "GET /";
        run.Hand.Click("startButton");
        REQUIRE(run.Until([&] { return run.Question() == "Try again"; }));
        CHECK(run.App.FindScene(SceneNames::MenuSceneName));
        run.TheLine->Cut.clear();
        run.TheLine->Delay = 0;
        run.Hand.Step(3);
        run.Hand.Click(button);
        run.Hand.Wait(30);
        CHECK(run.Question() == "");
        CHECK(run.App.FindScene(SceneNames::MenuSceneName));
        const bool triesAgain = button == std::string("okButton");
        CHECK(MultiplayerManager::Instance()->BaseURL == (triesAgain ? server.Address : InternalServerAddress));
        CHECK(MultiplayerManager::Instance()->LoggedIn() == triesAgain);
    }
}

TEST_CASE("A failed connection isn't told any more if the player has been logged in meanwhile") {
    Testing::TestServer server;
    DeviceDisk disk;
    DeviceRun run(disk, server.Address, {}, 15);
    run.TheLine->Cut = "GET /version";
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.HandOver.LevelGenInput = MakeLevelInput(7);
    scenes.LoadLevel();
    REQUIRE(run.Until([] { return MultiplayerManager::Instance()->LoggedIn(); }));
    scenes.LoadMenu(MenuState::START);
    run.Hand.Wait(1);
    CHECK(run.Question() == "");
    run.TheLine->Delay = 0;
}

TEST_CASE("A player who is asked about the server isn't also asked about saves that it didn't send") {
    for (const char* answer : {"okButton", "cancelButton"}) {
        CAPTURE(answer);
        Testing::TestServer server;
        DeviceDisk disk;
        DeviceRun run(disk, server.Address);
        SceneSwitcher::Instance()->LoadMenu(MenuState::START);
        run.Hand.Wait(1);
        run.TheLine->Cut = "GET /version";
        run.TheLine->Asked = "GET /cloudsave";
        run.TheLine->SaidStatus = 500;
        run.TheLine->Delayed.clear();
        run.TheLine->Delay = 100;
        ServerConnection::Instance().Connect();
        REQUIRE(run.Until([&] { return !run.Question().empty(); }));
        REQUIRE(run.Until([] { return CloudSaver::Instance()->Found.SyncFailed; }));
        run.Hand.Step(3);
        CHECK(run.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().size() == 1);
        run.TheLine->Cut.clear();
        run.TheLine->Asked.clear();
        run.Hand.Click(answer);
        run.Hand.Step(3);
        CHECK(run.Question() == "");
        run.TheLine->Delay = 0;
    }
}

TEST_CASE("Saves that are read once more don't interrupt an auction that the player has begun meanwhile") {
    TwoDevices devices;
    devices.PlayAlone(4);
    devices.PlayThere(5);
    DeviceRun here(devices.Here, devices.Server.Address, "GET /cloudsave");
    REQUIRE(here.Question() == "Try again");
    here.TheLine->Cut.clear();
    here.TheLine->Delay = 300;
    here.Hand.Click("okButton");
    SceneSwitcher::Instance()->BeginCampaign(CampaignManager::Instance()->FindCampaign("vantrel"), "", "vantrel");
    REQUIRE(here.Reaches(SceneNames::TownSceneName));
    here.Hand.Step(2);
    TownScreen& auction =
        MainStreet::Of(*here.App.FindScene(SceneNames::TownSceneName)).OpenScreen("screens/land_auction");
    REQUIRE(here.Until([] { return CloudSaver::Instance()->Found.NeedsChoice(); }));
    here.Hand.Wait(1);
    CHECK(here.Question() == "");
    auction.Close();
    REQUIRE(here.Until([&] { return !here.Question().empty(); }));
    CHECK(here.Question() == "This device’s (older)");
    here.TheLine->Delay = 0;
}

TEST_CASE("A player whose saves are too large for the server is told so, even if another device saves meanwhile") {
    TwoDevices devices;
    DeviceRun here(devices.Here, devices.Server.Address);
    here.Play(4);
    here.TheLine->Asked = "POST /cloudsave";
    here.TheLine->SaidStatus = 413;
    CHECK_FALSE(here.Copy());
    here.TheLine->Asked = "";
    here.ReceiveFromElsewhere(25);
    CHECK(here.Copy());
    SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
    here.Hand.Step(3);
    CHECK(here.IsTold("cloud_too_large"));
}

TEST_CASE("Each return to the menu's window finds another device's progress, but only new progress is uploaded") {
    TwoDevices devices;
    DeviceRun here(devices.Here, devices.Server.Address);
    SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
    here.Hand.Step(3);
    const auto returnToWindow = [&] {
        const int before = here.TheLine->Uploads;
        here.ReturnToWindow();
        return here.TheLine->Uploads - before;
    };
    CHECK(returnToWindow() == 0);
    here.ReceiveFromElsewhere(25);
    CHECK(returnToWindow() == 0);
    CHECK(here.GetYear() == 25);
    here.Play(26);
    CHECK(returnToWindow() == 1);
    here.Saves.AddedUnlockedUpgrade("mole");
    CHECK(returnToWindow() == 1);
    CHECK(returnToWindow() == 0);
}

TEST_CASE("An online year that was half played on another device goes on from there, though the campaign stayed open") {
    constexpr int Game = 5;
    for (const bool isPlayedHere : {false, true}) {
        CAPTURE(isPlayedHere);
        TwoDevices devices;
        DeviceRun here(devices.Here, devices.Server.Address);
        CampaignManager& campaigns = *CampaignManager::Instance();
        const auto open = [&] {
            campaigns.MultiplayerGameID = Game;
            campaigns.CampaignSave = here.Saves.LoadMultiplayerCampaign(Game);
            SceneSwitcher::Instance()->HandOver.Kind = {GameType::OnlineCampaign};
        };
        int opened = 0;
        MultiplayerCampaign::Instance()->LoadCampaign = [&](int game, const auto&...) {
            opened = game;
            open();
            return Engine::Promise<>::Resolved();
        };
        SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
        here.Hand.Step(3);
        open();
        campaigns.SaveCurrentCampaign(false);
        REQUIRE(here.Copy());
        here.ReceiveFromElsewhere([&](CloudSaveData& copy) {
            Dig(copy.MultiplayerSaves.at(0), 80);
            copy.MultiplayerSaves[0].SaveHistory.Add(1, 1);
        });
        if (isPlayedHere) Dig(*campaigns.CampaignSave, 20);
        here.ReturnToWindow();
        CHECK(here.Question().starts_with("This device’s") == isPlayedHere);
        if (isPlayedHere) here.Hand.Click("cancelButton");
        here.Hand.Step(5);
        CHECK(opened == Game);
        REQUIRE(campaigns.CampaignSave->LevelProgressData);
        CHECK(campaigns.CampaignSave->LevelProgressData->LastTick == 80);
    }
}

TEST_CASE("A half-played online year that the player has rejected on another device is archived here, too") {
    TwoDevices devices;
    DeviceRun here(devices.Here, devices.Server.Address);
    CampaignSave save;
    Dig(save, 20);
    REQUIRE((here.Saves.SaveMultiplayerCampaign(save, 5, false) && here.Copy()));
    here.ReceiveFromElsewhere([](CloudSaveData& copy) {
        CampaignSave& other = copy.MultiplayerSaves.at(0);
        other.LevelProgressData->LastTick = 80;
        other.SaveHistory.All.back().IsRejected = true;
        other.SaveHistory.Add(1, 1);
    });
    CHECK(here.Copy());
    CHECK(here.Saves.LoadMultiplayerCampaign(5).LevelProgressData->LastTick == 80);
    REQUIRE(here.Saves.ListArchivedSaves().size() == 1);
    CHECK(here.Saves.ListArchivedSaves()[0].Campaign->LevelProgressData->LastTick == 20);
}

TEST_CASE("A player whose year is over is only told that its time is up if no other device has finished it") {
    constexpr int Game = 5;
    for (const bool isFinishedElsewhere : {false, true}) {
        CAPTURE(isFinishedElsewhere);
        TwoDevices devices;
        DeviceRun here(devices.Here, devices.Server.Address);
        CampaignManager& campaigns = *CampaignManager::Instance();
        int opened = 0;
        MultiplayerCampaign::Instance()->LoadCampaign = [&](int game, const auto&...) {
            opened = game;
            return Engine::Promise<>::Resolved();
        };
        SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
        here.Hand.Step(3);
        campaigns.MultiplayerGameID = Game;
        campaigns.CampaignSave = here.Saves.LoadMultiplayerCampaign(Game);
        campaigns.CreateEmptyMultiplayerCampaign(campaigns.FindCampaign("gushmere"));
        campaigns.CampaignData()->Occasion = 2;
        campaigns.SaveCurrentCampaign(false);
        REQUIRE(here.Copy());
        if (isFinishedElsewhere) {
            here.ReceiveFromElsewhere([&](CloudSaveData& copy) {
                copy.MultiplayerSaves.at(0).MultiplayerData->PlayerOccasion = 3;
                copy.MultiplayerSaves[0].SaveHistory.Add(1, 1);
            });
        }
        Models::CampaignStatus status;
        status.PlayerStatuses.resize(1);
        status.PlayerStatuses[0].UserID = MultiplayerManager::Instance()->Session.UserID;
        status.PlayerStatuses[0].PlayerOccasion = 3;
        here.TheLine->Said = ToJson(status);
        here.TheLine->Asked = "GET /campaign/5/status";
        SceneSwitcher::Instance()->HandOver.Kind = {GameType::OnlineCampaign};
        here.App.OpenEmptyScene("land").GetRoot().Add<YearWatch>();
        for (int i = 0; i < 5000 && !opened && !here.IsTold("mp_year_over"); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            here.Hand.Step();
        }
        CHECK(here.IsTold("mp_year_over") == !isFinishedElsewhere);
        CHECK(opened == (isFinishedElsewhere ? Game : 0));
    }
}

TEST_CASE("A weekly challenge that stayed open goes on from another device's progress, also after a second try") {
    for (const auto& [isNextWeek, failsFirst] : {std::pair{false, false}, {true, false}, {false, true}}) {
        CAPTURE(isNextWeek);
        CAPTURE(failsFirst);
        TwoDevices devices;
        DeviceRun here(devices.Here, devices.Server.Address);
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        LevelGenInput land;
        land.Seed = 7;
        land.Province = "fertile";
        land.StartingMoney = 5000;
        scenes.LoadChallenge({land, GetLevelRules("classic")}, 12);
        const auto findLevel = [&] { return here.App.FindScene(SceneNames::LevelSceneName); };
        for (int i = 0; i < 100 && !findLevel(); ++i) here.Hand.Step();
        here.Hand.Step(3);
        REQUIRE(LevelScript::Of(*findLevel()).level->BuyRig(Fix32(0)));
        LevelScript::Of(*findLevel()).SaveLevelProgress();
        REQUIRE(here.Copy());
        here.ReceiveFromElsewhere([&](CloudSaveData& copy) {
            SingleGameSave& challenge = copy.SingleGameSaves.at(0);
            challenge.LevelProgressData->LastTick = 500;
            challenge.Timestamp.Ticks += 3600 * DateTime::TicksPerSecond;  // played later than here
            if (isNextWeek) ++challenge.ChallengeID;
            challenge.SaveHistory.Add(1, 1);
        });
        if (failsFirst) {
            here.TheLine->Cut = "GET /cloudsave";
            CloudSaver::Instance()->ReadCloud();
            here.App.FocusGained.Raise(here.App, 0);
            REQUIRE(here.Until([&] { return here.Question() == "Try again"; }));
            here.TheLine->Cut.clear();
            here.Hand.Click("okButton");
        } else {
            here.ReturnToWindow();
        }
        for (int i = 0; i < 300; ++i) here.Hand.Step();
        REQUIRE((findLevel() != nullptr) == !isNextWeek);
        if (isNextWeek) continue;
        CHECK(LevelScript::Of(*findLevel()).level->Data().CurrentTick >= 500);
        CHECK(GameKind::Now().ChallengeID == 12);
    }
}

TEST_CASE(
    "If the server's answer to an upload is lost, the cloud copy still counts as this device's; an unread copy is "
    "kept") {
    TwoDevices devices;
    {
        DeviceRun here(devices.Here, devices.Server.Address);
        here.Play(6);
        here.TheLine->LosesAnswer = "POST /cloudsave";
        CHECK_FALSE(here.Copy());
    }
    {
        DeviceRun here(devices.Here, devices.Server.Address);
        CHECK(here.Question() == "");
        CHECK(here.CanStart());
    }
    devices.PlayThere(7);
    {
        DeviceRun here(devices.Here, devices.Server.Address, "GET /cloudsave");
        // The game offers to repeat the failed request, since the server may have newer saves.
        CHECK(here.Question() == "Try again");
        here.Answer("cancelButton");
        CHECK(here.CanStart());  // all campaigns remain accessible
        here.Play(8);
        CHECK_FALSE(here.Copy());
        here.TheLine->Cut.clear();
        CHECK_FALSE(here.Copy());  // the game notices the other device's copy and doesn't overwrite it
    }
    DeviceRun there(devices.There, devices.Server.Address);
    CHECK(there.CanStart());
    CHECK(there.GetYear() == 7);
}

TEST_CASE("The last save before the window closes is copied to the server") {
    TwoDevices devices;
    {
        DeviceRun here(devices.Here, devices.Server.Address);
        here.Copy();
        // The player's own files beside the saves don't matter, even if they can't be read.
        const std::string user = std::to_string(here.Saves.GetUserID());
        fs::create_directories(here.UserFolder / "userdata" / user / "campaignsaves/mine.bytes");
        here.Play(9);
        CloudSaver::Instance()->CopyBeforeEnd();
        here.TheLine->Cut = "POST";
    }
    DeviceRun there(devices.There, devices.Server.Address);
    CHECK(there.GetYear() == 9);
}

TEST_CASE("Saves from the first session on a server are copied when the window closes") {
    Testing::TestServer server;
    DeviceDisk desk, bag;
    {
        DeviceRun run(desk, server.Address);
        run.Copy();
        run.Play(9);
        CloudSaver::Instance()->CopyBeforeEnd();
        run.TheLine->Cut = "POST";
    }
    fs::copy(desk.Folder / "account", bag.Folder / "account", fs::copy_options::recursive);
    DeviceRun run(bag, server.Address);
    CHECK(run.GetYear() == 9);
}

TEST_CASE("After a server was restored from a backup, the latest saves are copied again without a question") {
    for (const bool isClosing : {true, false}) {
        CAPTURE(isClosing);
        TwoDevices devices;
        {
            DeviceRun here(devices.Here, devices.Server.Address);
            const auto backup = devices.Server.OpenStore().List<Server::SaveCopy>("").at(0);
            for (const int year : {4, 5}) {
                here.Play(year);
                CHECK(here.Copy());
            }
            here.Play(6);
            devices.Server.OpenStore().Update(backup);
            if (isClosing) CloudSaver::Instance()->CopyBeforeEnd();
            here.Copy();
            CHECK(here.Question() == "");
            here.TheLine->Cut = "POST";
        }
        DeviceRun there(devices.There, devices.Server.Address);
        CHECK(there.Question() == "");
        CHECK(there.GetYear() == 6);
    }
}

TEST_CASE("If another device saved first while the window was closing, the next start resolves it with a message") {
    TwoDevices devices;
    {
        DeviceRun here(devices.Here, devices.Server.Address);
        here.Copy();
        here.ReceiveFromElsewhere(25);
        here.Play(4);
        CloudSaver::Instance()->CopyBeforeEnd();
        CHECK_FALSE(CloudSaver::Instance()->Found.HasMessage());
        CHECK(here.GetYear() == 4);
    }
    const DeviceRun again(devices.Here, devices.Server.Address);
    CHECK(CloudSaver::Instance()->Found.NeedsChoice());
}

TEST_CASE("Progress after a damaged save doesn't replace the later save on the server") {
    TwoDevices devices;
    std::string user;
    {
        DeviceRun here(devices.Here, devices.Server.Address);
        here.Play(4);
        here.Play(5);
        CHECK(here.Copy());
        user = std::to_string(here.Saves.GetUserID());
    }
    const fs::path file = devices.Here.Folder / "userdata" / user / "campaignsaves/gushmere.bytes";
    Base::Bytes bytes = Base::ReadBytes(file);
    bytes[bytes.size() / 2] ^= 1;
    std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
    {
        DeviceRun here(devices.Here, devices.Server.Address, "GET /cloudsave");
        here.Answer("cancelButton");  // continues without the cloud copy
        here.Play(1);
    }
    DeviceRun here(devices.Here, devices.Server.Address);
    CHECK(here.Question() == "This device’s (newer)");
    here.Answer("cancelButton");
    CHECK(here.GetYear() == 5);
}

TEST_CASE("A level that was finished offline isn't restored from the server's copy") {
    constexpr auto Challenge = SingleGameSaveType::WeeklyChallenge, Other = SingleGameSaveType::SingleGame;
    Testing::TestServer server;
    DeviceDisk disk;
    LevelProgressData level;
    level.TenantLevelInput = TenantLevelInput{};
    {
        DeviceRun run(disk, server.Address);
        for (const auto type : {Challenge, Other}) CHECK(run.Saves.SaveSingleGameSave({type, {}, level}));
        CHECK(run.Copy());
        run.TheLine->Cut = "POST /cloudsave";
        run.Saves.DeleteSingleGameSave(Challenge);
    }
    DeviceRun run(disk, server.Address);
    CHECK(run.CanStart());
    CHECK_FALSE(run.Saves.SingleGameSaveExists(Challenge));
    CHECK(run.Saves.SingleGameSaveExists(Other));
}

TEST_CASE("Drillfest results that were reset offline stay deleted, here and on the server") {
    constexpr auto Run = SingleGameSaveType::DrillfestChallenge;
    Testing::TestServer server;
    DeviceDisk disk;
    LevelProgressData level;
    level.TenantLevelInput = TenantLevelInput{};
    {
        DeviceRun run(disk, server.Address);
        run.Saves.DrillfestScores().RecordSeedScore(7, 9000);
        CHECK(run.Saves.SaveScores());
        CHECK(run.Saves.SaveSingleGameSave({Run, {}, level}));
        CHECK(run.Copy());
        run.TheLine->Cut = "POST /cloudsave";
        CHECK(run.Saves.ResetDrillfest());
        CHECK_FALSE(run.Copy());
    }
    {
        DeviceRun run(disk, server.Address);  // the game reads the server's old copy of the saves and replaces it
        CHECK(run.CanStart());
        CHECK(run.Saves.DrillfestScores().FindSeedScore(7) == nullptr);
        CHECK_FALSE(run.Saves.SingleGameSaveExists(Run));
    }
    DeviceDisk other;
    fs::copy(disk.Folder / "account", other.Folder / "account", fs::copy_options::recursive);
    DeviceRun there(other, server.Address);
    CHECK(there.CanStart());
    CHECK(there.Saves.DrillfestScores().FindSeedScore(7) == nullptr);
    CHECK_FALSE(there.Saves.SingleGameSaveExists(Run));
}

TEST_CASE("Only better values are accepted from a server's copy, and no name in it leads to another path") {
    Testing::TestServer server;
    DeviceDisk disk;
    const SeedScore low{7, 100}, high{7, 900};
    std::string token, key;
    const auto put = [&](const Base::Bytes& bytes) { ReplaceCopy(server.Address, token, bytes); };
    CloudSaveData copy;
    CampaignSave online;
    online.MultiplayerData->PlayerOccasion = 4;
    {
        DeviceRun run(disk, server.Address);
        run.Saves.DrillfestScores().SeedScores = {high, {8, 100}};
        run.Saves.SaveScores();
        online.MultiplayerData->PlayerOccasion = 5;
        run.Saves.SaveMultiplayerCampaign(online, 11, false);
        online.MultiplayerData->PlayerOccasion = 3;
        run.Saves.SaveMultiplayerCampaign(online, 12, false);
        online.MultiplayerData->PlayerOccasion = 4;
        online.MultiplayerData->OccasionRecaps.resize(1);
        run.Saves.SaveMultiplayerCampaign(online, 13, false);
        REQUIRE(run.Copy());
        token = MultiplayerManager::Instance()->Session.Token;
        key = InstallationAccount::GetSealKey();
        copy = run.Saves.GetCloudSaveData(run.Saves.Progress().LastCloudSave);
    }
    copy.DrillfestSaveData->SeedScores = {low, {8, 900}};
    for (CampaignSave& save : copy.MultiplayerSaves) {
        save.MultiplayerData->PlayerOccasion = 4;
        save.SaveHistory = {{{1, 1}}};
    }
    copy.CampaignSaves.resize(4);
    copy.CampaignSaveNames = {"../../../evil", "/tmp/evil", "", "vantrel"};
    put(PackCopy(copy, key));
    {
        DeviceRun run(disk, server.Address);
        CHECK(run.CanStart());
        CHECK(run.Saves.DrillfestScores().SeedScores[0].Score == 900);
        CHECK(run.Saves.DrillfestScores().SeedScores[1].Score == 900);
        CHECK(run.Saves.LoadMultiplayerCampaign(11).MultiplayerData->PlayerOccasion == 5);
        CHECK(run.Saves.LoadMultiplayerCampaign(12).MultiplayerData->PlayerOccasion == 4);
        CHECK(run.Saves.LoadMultiplayerCampaign(13).MultiplayerData->OccasionRecaps.size() == 1);
        CHECK(run.Saves.CampaignSaveExists("vantrel"));
        REQUIRE(run.Saves.FinishWriting());
        for (const auto& entry : fs::recursive_directory_iterator(run.UserFolder))
            CHECK(entry.path().filename() != "evil.bytes");
        CHECK_FALSE(fs::exists("/tmp/evil.bytes"));
        run.Play(2);
        CHECK(run.Copy());
    }
    for (const Base::Bytes& damaged : {Base::GzipCompress(Base::Bytes(17 << 20)), Base::Bytes(100, 'x')}) {
        put(damaged);
        DeviceRun run(disk, server.Address);
        CHECK(run.CanStart());
        CHECK(run.Copy());  // replaces the damaged copy
        CHECK(run.GetYear() == 2);
        // The player is told about it, and about a damaged file, even if they follow a link to another server now.
        GlobalPopup::Display(Localization::GetString("save_restored"));
        HandleSecondStart({"--server", "http://127.0.0.2:1"});
        SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
        run.Hand.Step(5);
        CHECK((run.IsTold("save_restored") && run.IsTold("cloud_replaced")));
    }
}

TEST_CASE("A copy without the player's signature brings nothing, even while the account folder is exchanged") {
    TwoDevices devices;
    DeviceDisk third;
    fs::copy(devices.Here.Folder / "account", third.Folder / "account", fs::copy_options::recursive);
    const auto forge = [&](DeviceRun& run) {
        CloudSaveData copy;
        CampaignSave& save = copy.CampaignSaves.emplace_back();
        copy.CampaignSaveNames = {PlayedCampaign};
        save.IsOver = true;
        save.SaveHistory = run.Saves.PeekCampaign(PlayedCampaign).value_or(CampaignSave{}).SaveHistory;
        save.SaveHistory.Add(1, 1);
        copy.Progress.UnlockedAchievements = {"forged"};
        const std::string token = MultiplayerManager::Instance()->Session.Token;
        REQUIRE(ReplaceCopy(devices.Server.Address, token, PackCopy(copy)) == 200);
    };
    {
        DeviceRun here(devices.Here, devices.Server.Address);
        forge(here);
        fs::rename(here.UserFolder / "account", here.UserFolder / "away");
        CHECK_FALSE(here.Copy());
        CHECK(here.GetYear() == 3);
    }
    DeviceRun empty(third, devices.Server.Address);
    CHECK(empty.CanStart());
    CHECK(empty.GetYear() == 0);
    CHECK(empty.Saves.Progress().UnlockedAchievements.empty());
}

TEST_CASE("A player has the same account on all devices and at all addresses of a server") {
    Testing::TestServer server;
    const std::string port = server.Address.substr(server.Address.rfind(':'));
    DeviceDisk first, second;
    {
        DeviceRun run(first, "http://127.0.0.2:1", "GET /version");
        run.Answer("cancelButton");  // the game has created the account's files by now; they are copied below
    }
    fs::copy(first.Folder / "account", second.Folder / "account", fs::copy_options::recursive);
    int user = 0;
    for (const std::string& address : {server.Address, "http://localhost" + port}) {
        for (DeviceDisk* disk : {&first, &second}) {
            DeviceRun run(*disk, address);
            CHECK(run.Question() == "");
            CHECK(run.CanStart());
            const int id = MultiplayerManager::Instance()->Session.UserID;
            if (user == 0) user = id;
            CHECK(id == user);
            CHECK(run.Saves.ConnectionString == server.Address);  // the server to which the saves on this disk belong
        }
    }
}

TEST_CASE("An account copied to another device finds its campaigns, and that device's campaigns stay") {
    Testing::TestServer server;
    DeviceDisk desk, bag;
    {
        DeviceRun run(desk, server.Address);
        run.Play(25);
        CHECK(run.Copy());
    }
    int former = 0;
    {
        DeviceRun run(bag, server.Address);
        run.Play(4);
        CHECK(run.Copy());
        former = MultiplayerManager::Instance()->Session.UserID;
    }
    fs::remove_all(bag.Folder / "account");
    fs::copy(desk.Folder / "account", bag.Folder / "account", fs::copy_options::recursive);
    DeviceRun run(bag, server.Address);
    CHECK(run.Question() == "This device’s (newer)");
    CHECK(run.GetYear() == 4);
    run.Answer("cancelButton");
    CHECK(run.Question() == "OK");  // the message says whose saves are on this device now
    run.Answer("okButton");
    CHECK(run.CanStart());
    CHECK(run.GetYear() == 25);
    CHECK(run.Saves.ListArchivedSaves().at(0).Campaign->higherLowerOccasion == 4);

    // The saves of an online campaign stay with the account that began it. The player must be able to switch to that
    // account and back.
    const int brought = MultiplayerManager::Instance()->Session.UserID;
    for (const int wanted : {former, brought}) {
        run.Hand.Step(3);
        run.Hand.Click("accountButton");
        run.Hand.Step(2);
        run.Hand.Click("cancelButton");
        for (int i = 0; i < 3000 && MultiplayerManager::Instance()->Session.UserID != wanted; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            run.Hand.Step();
        }
        CHECK(MultiplayerManager::Instance()->Session.UserID == wanted);
        CHECK(run.GetYear() == 25);
        CHECK(run.Question() == "");
    }
}

TEST_CASE("A player who has used the internal server temporarily finds the chosen server selected again") {
    Testing::TestServer server;
    DeviceDisk disk;
    {
        DeviceRun run(disk, server.Address, "GET /version");
        CHECK(run.Question() == "Try again");
        run.Answer("cancelButton");
        CHECK(run.CanStart());
        CHECK(MultiplayerManager::Instance()->BaseURL == InternalServerAddress);
    }
    const InsertedDisk inserted(disk);
    ClientGame next;
    CHECK(MultiplayerManager::Instance()->BaseURL == server.Address);
}
