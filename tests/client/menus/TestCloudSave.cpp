#include <chrono>
#include <thread>

#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "tests/client/ClientGame.hpp"
#include "tests/server/TestServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
namespace fs = std::filesystem;

namespace {

constexpr const char* PlayedCampaign = SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE;

// To the real server, as well as it goes today.
struct CloudLine : Engine::HttpTransport {
    std::string Cut, LosesAnswer, Hangs;  // requests that begin so: "POST /cloudsave"
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        const auto& [method, url, body, type, headers, timeout, retries, delay, most] = call->Request;
        const std::string asked = method + " " + url.substr(url.find('/', 7));
        const auto fails = [&](const std::string& begin) { return !begin.empty() && asked.starts_with(begin); };
        if (fails(Cut)) return call->Answer({.Body = "cut", .Failure = Engine::HttpFailure::Lost});
        if (fails(Hangs)) return;
        std::string token;
        for (const auto& [name, value] : headers) {
            if (name == "Authorization") token = value.substr(value.find(' ') + 1);
        }
        const Testing::WebAnswer answer = Testing::AskWeb(method, url, token, body);
        if (fails(LosesAnswer)) return call->Answer({.Body = "lost", .Failure = Engine::HttpFailure::Lost});
        call->Answer({.Status = answer.Status, .Body = answer.Body});
    }
};

// What stays of a device while the game isn't running.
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

// One run of the game on a device, up to the question or the start button.
struct DeviceRun : InsertedDisk, ClientGame {
    DeviceRun(DeviceDisk& disk, const std::string& address, const std::string& cut = {})
        : InsertedDisk(disk), ClientGame(), disk(disk) {
        auto made = std::make_unique<CloudLine>();
        TheLine = made.get();
        TheLine->Cut = cut;
        App.Http.SetTransport(address, std::move(made));
        App.Preferences.SetInt("playerpref_agewarning_firsttime", 1);
        MultiplayerManager::Instance()->SetBaseURL(address);
        CloudSaver::Instance();
        App.OpenScene(SceneNames::StartupSceneName);
        Hand.Step(3);
        Hand.Click(Engine::PixelPoint{400, 250});  // skips the names
        WaitForPlayer();
    }
    ~DeviceRun() {
        Copy();                // comes after those under way
        Saves.SaveProgress();  // after what is still on its way to the disk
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
    void Answer(const char* button) {
        Hand.Click(button);
        WaitForPlayer();
    }
    // In real time: copies are packed on a thread.
    void WaitForPlayer() {
        for (Hand.Step(2); !CanStart() && Question().empty(); Hand.Step()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    void Play(int year) {
        CampaignSave save;
        save.higherLowerOccasion = year;
        CHECK(Saves.SaveCampaign(save, PlayedCampaign));
    }
    int GetYear() {
        int year = 0;
        SaveTrouble trouble{};
        const fs::path file =
            UserFolder / "userdata" / std::to_string(Saves.GetUserID()) / "campaignsaves/gushmere.bytes";
        SaveFile(file).Read([&](auto& reader) { year = ReadCampaignSave(reader).higherLowerOccasion; }, trouble);
        return year;
    }
    // Whether the copy arrived.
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

    CloudLine* TheLine = nullptr;
    SavefileHelper& Saves = *SavefileHelper::Instance();
    DeviceDisk& disk;
};

// Two devices of one player. He has played until year 3, and both know it.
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
        if (!there.CanStart()) there.Answer("okButton");
        there.Play(year);
        CHECK(there.Copy());
    }
    Testing::TestServer Server;
    DeviceDisk Here, There;
};

}  // namespace

TEST_CASE(
    "Saves follow their player to his other device; where both went on he chooses, and no failure costs him one") {
    struct {
        const char *Button, *Fails;
        int YearHere, YearThere;  // in the end
    } const cases[] = {{"okButton", "", 4, 4},
                       {"cancelButton", "", 5, 5},
                       {"okButton", "POST /cloudsave", 4, 4},
                       {"cancelButton", "GET /cloudsave", 5, 5}};
    for (const auto& [button, fails, yearHere, yearThere] : cases) {
        CAPTURE(button);
        CAPTURE(fails);
        TwoDevices devices;
        devices.PlayThere(5);
        {
            DeviceRun here(devices.Here, devices.Server.Address);
            CHECK(here.Question() == "This device’s (older)");
            here.Play(4);  // as if he had, without a network
            CHECK_FALSE(here.CanStart());
            CHECK_FALSE(here.Copy());  // nothing is written over the other's
            if (*fails) {
                here.TheLine->Cut = fails;
                here.Answer(button);
                CHECK(here.Question() == "Try again");
                CHECK(here.GetYear() == 4);
                here.TheLine->Cut.clear();
                here.Answer("okButton");
            }
            here.Answer(button);
            CHECK(here.Question() == "");
            CHECK(here.CanStart());
            CHECK(here.GetYear() == yearHere);
            CHECK(fs::exists(here.UserFolder / "userdata" / std::to_string(here.Saves.GetUserID()) /
                             "unwanted_saves.gz"));
        }
        DeviceRun there(devices.There, devices.Server.Address);
        if (yearHere == 4) there.Answer("cancelButton");  // he is asked there, too
        CHECK(there.CanStart());
        CHECK(there.GetYear() == yearThere);
    }
}

TEST_CASE("A copy whose answer got lost is still this device's, and an unread one is never written over") {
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
    devices.PlayThere(7);  // after a question that he answers with his own
    {
        DeviceRun here(devices.Here, devices.Server.Address, "GET /cloudsave");
        CHECK(here.CanStart());  // nobody is kept from his campaigns
        here.Play(8);
        CHECK_FALSE(here.Copy());
        here.TheLine->Cut.clear();
        CHECK_FALSE(here.Copy());  // now it sees whose it is
    }
    DeviceRun there(devices.There, devices.Server.Address);
    CHECK(there.CanStart());
    CHECK(there.GetYear() == 7);
}

TEST_CASE("A level finished while the server can't be reached doesn't come back from the copy") {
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

TEST_CASE("A Drillfest wiped while the server can't be reached stays wiped, here and on the server") {
    constexpr auto Run = SingleGameSaveType::DrillfestChallenge;
    Testing::TestServer server;
    DeviceDisk disk;
    LevelProgressData level;
    level.TenantLevelInput = TenantLevelInput{};
    {
        DeviceRun run(disk, server.Address);
        run.Saves.DrillfestScores().BookSeedScore(7, 9000);
        CHECK(run.Saves.SaveScores());
        CHECK(run.Saves.SaveSingleGameSave({Run, {}, level}));
        CHECK(run.Copy());
        run.TheLine->Cut = "POST /cloudsave";
        CHECK(run.Saves.ResetDrillfest());
        CHECK_FALSE(run.Copy());
    }
    {
        DeviceRun run(disk, server.Address);  // reads the old copy, and replaces it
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

TEST_CASE("Of a copy only what is better than this device's is taken in, and none of its names leads elsewhere") {
    Testing::TestServer server;
    DeviceDisk disk;
    const SeedScore low{7, 100}, high{7, 900};
    std::string token;
    const auto put = [&](const Base::Bytes& bytes) {
        const std::string body(bytes.begin(), bytes.end());
        Testing::AskWeb("POST", server.Address + "/cloudsave?overwrite=true", token, body);
    };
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
        copy = run.Saves.GetCloudSaveData(run.Saves.Progress().LastCloudSave);
    }
    copy.DrillfestSaveData->SeedScores = {low, {8, 900}};
    for (CampaignSave& save : copy.MultiplayerSaves) save.MultiplayerData->PlayerOccasion = 4;
    copy.CampaignSaves.resize(4);
    copy.CampaignSaveNames = {"../../../evil", "/tmp/evil", "", "vantrel"};
    Base::BinaryWriter writer;
    Write(writer, copy);
    put(Base::GzipCompress(writer.Data()));
    {
        DeviceRun run(disk, server.Address);
        CHECK(run.CanStart());
        CHECK(run.Saves.DrillfestScores().SeedScores[0].Score == 900);
        CHECK(run.Saves.DrillfestScores().SeedScores[1].Score == 900);
        CHECK(run.Saves.LoadMultiplayerCampaign(11).MultiplayerData->PlayerOccasion == 5);
        CHECK(run.Saves.LoadMultiplayerCampaign(12).MultiplayerData->PlayerOccasion == 4);
        CHECK(run.Saves.LoadMultiplayerCampaign(13).MultiplayerData->OccasionRecaps.size() == 1);
        CHECK(run.Saves.CampaignSaveExists("vantrel"));
        for (const auto& entry : fs::recursive_directory_iterator(run.UserFolder))
            CHECK(entry.path().filename() != "evil.bytes");
        CHECK_FALSE(fs::exists("/tmp/evil.bytes"));
        run.Play(2);
        CHECK(run.Copy());
    }
    for (const Base::Bytes& damaged : {Base::GzipCompress(Base::Bytes(17 << 20)), Base::Bytes(100, 'x')}) {
        put(damaged);
        DeviceRun run(disk, server.Address);
        CHECK_FALSE(run.CanStart());
        run.Answer("cancelButton");
        CHECK(run.CanStart());
        CHECK_FALSE(run.Copy());  // it stays, as he wished
        CHECK(run.GetYear() == 2);
    }
    DeviceRun run(disk, server.Address);
    run.Answer("okButton");
    CHECK(run.Copy());
}

TEST_CASE("Who finds a server at another address stays the same player there, if he says that it is the same server") {
    Testing::TestServer server;
    DeviceDisk disk;
    int user = 0;
    {
        DeviceRun run(disk, server.Address);
        user = MultiplayerManager::Instance()->Session.UserID;
        run.Play(3);
        CHECK(run.Copy());
    }
    const std::string moved = "http://localhost" + server.Address.substr(server.Address.rfind(':'));
    {
        DeviceRun run(disk, moved);
        CHECK(run.Question() == "Yes");
        run.Answer("cancelButton");
        CHECK(run.Question() == "Try again");
    }
    {
        DeviceRun run(disk, moved);
        run.App.Http.SetTransport(server.Address, std::make_unique<CloudLine>());
        run.TheLine->Hangs = "POST /";
        run.Hand.Click("okButton");  // but he doesn't wait for the answer
        run.Hand.Step(3);
        run.Hand.Click("serverButton");
        run.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().back()->inputField->Set(server.Address);
        run.Answer("okButton");
        CHECK(run.CanStart());
        CHECK(MultiplayerManager::Instance()->Session.UserID == user);
    }
    for (int i = 0; i < 2; ++i) {
        DeviceRun run(disk, moved);
        if (i == 0) run.Answer("okButton");
        CHECK(run.CanStart());
        CHECK(MultiplayerManager::Instance()->Session.UserID == user);
    }
}
