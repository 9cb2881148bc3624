#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "base/Files.hpp"
#include "base/Keys.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/ServerConnection.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/online/HalvaneLoginManager.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/publisher/sdk/HalvaneActivity.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/net/Http.hpp"
#include "tests/client/ServedGame.hpp"
#include "tests/client/publisher/HalvaneSdkDefault.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct LoginGame : ServedGame {
    LoginGame() {
        ServerConnection::Instance();
        App.OpenEmptyScene(SceneNames::MenuSceneName);  // messages wait for the menu
        listening +=
            Helper.loginEvent.Subscribe([this](auto&, bool isLoggedIn) { Heard += isLoggedIn ? "in " : "no "; });
        listening += Server.ChangeLoginEvent.Subscribe([this](auto&, bool) { ++Changes; });
    }
    HalvaneHelper& Helper = *HalvaneHelper::Instance();
    HalvaneActivity& Phone = *HalvaneActivity::Instance();
    std::string Heard;
    int Changes = 0;

private:
    Base::Subscriptions listening;
};

}  // namespace

TEST_CASE("Each login raises one event, and a renewed session none") {
    LoginGame game;
    const auto login = game.Server.LogIn();
    game.Server.LogIn();
    REQUIRE(game.Answers(login));
    CHECK(game.Heard == "in ");
    CHECK(game.Changes == 1);
    CHECK(HalvaneSdkHelper::Instance()->ActiveLogin->userId == InstallationAccount::Open().UserId);
    game.Hand.Step(2);
    CHECK(game.Phone.Reports == std::map<std::string, int>{{"2", 1}, {"3", 1}, {"4", 1}});

    game.Server.Session.Token = "e30.e30.old";
    REQUIRE(game.Answers(game.Server.RefreshSession()));
    CHECK(game.Server.Session.Token != "e30.e30.old");
    CHECK(game.Heard == "in ");
    CHECK(game.Changes == 1);
}

TEST_CASE("The publisher hears of a new account even if its login fails, which ends the publisher's login") {
    struct Faulty : PromptServer {
        Faulty(const Engine::AppOptions& options, std::string fault) : PromptServer(options), fault(std::move(fault)) {}
        void Send(std::shared_ptr<Engine::HttpCall> call) override {
            if (!call->Request.Url.ends_with(fault)) return PromptServer::Send(std::move(call));
            call->Answer({.Status = 0, .Body = "", .Failure = Engine::HttpFailure::NotSent});
        }
        std::string fault;
    };
    for (const auto& [fault, isKnown] : {std::pair{"/halvane/createuser", false}, {"/halvane/authenticate", true}}) {
        CAPTURE(fault);
        LoginGame game;
        game.App.Http.SetTransport(Server::InsideAddress, std::make_unique<Faulty>(game.App.Options, fault));
        game.Phone.Says.UserId = game.Phone.Says.Token = "Eve";
        const auto login = game.Server.LogIn();
        REQUIRE(game.Answers(login));
        CHECK_THROWS(login.Take());
        game.Hand.Step(2);
        CHECK(game.Phone.Reports.contains("2") == isKnown);
        CHECK(HalvaneSdkHelper::Instance()->ActiveLogin.has_value() == !isKnown);
    }
}

TEST_CASE("A refused login shows the publisher's reason once, and changes nothing else") {
    LoginGame game;
    REQUIRE(game.Answers(game.Server.LogIn()));
    const std::string token = game.Server.Session.Token;
    game.Phone.Says.Status = "7";
    game.Phone.Says.Memo = "Bad <b>luck</b>";
    game.Server.Session.Token.clear();
    const auto entering = HalvaneLoginManager::Instance()->CheckLoginThenLogin();
    REQUIRE(game.Answers(entering));
    CHECK_FALSE(entering.Take());
    CHECK(game.Heard == "in no ");
    CHECK(HalvaneSdkHelper::Instance()->ActiveLogin);
    const auto popups = game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
    REQUIRE(popups.size() == 1);
    CHECK(popups[0]->noHeaderBodyText->Text.find("luck") != std::string::npos);
    CHECK(game.App.FindScene(SceneNames::MenuSceneName));
}

TEST_CASE("A secret for one server is never sent to another one") {
    LoginGame game;
    const auto first = game.Server.LogIn();
    game.Server.SetBaseURL("https://games.example.org");
    struct Deaf : Engine::HttpTransport {
        explicit Deaf(std::string& heard) : heard(heard) {}
        void Send(std::shared_ptr<Engine::HttpCall> call) override {
            heard += call->Request.Body;
            call->Answer({.Status = 503, .Body = ""});
        }
        std::string& heard;
    };
    std::string heard;
    game.App.Http.SetTransport("https://games.example.org", std::make_unique<Deaf>(heard));
    const auto second = game.Server.LogIn();
    REQUIRE(game.Answers(second));
    CHECK_THROWS(first.Take());
    CHECK_THROWS(second.Take());
    CHECK(heard.find(InstallationAccount::Open().Token) == std::string::npos);

    // An answer to one server's question must not be valid for another server or another question.
    const auto one = InstallationAccount::Answer("now", "one", "here"),
               other = InstallationAccount::Answer("now", "two", "here"),
               later = InstallationAccount::Answer("later", "one", "here");
    CHECK(one.Key != other.Key);
    CHECK(one.Key == later.Key);
    CHECK(Base::IsSignedBy(one.Key, "here now", one.Signature));
    CHECK_FALSE(Base::IsSignedBy(one.Key, "here later", one.Signature));
}

TEST_CASE("A campaign belongs to the player who began it, even if another one logs in meanwhile") {
    LoginGame game;
    REQUIRE(game.Answers(game.Server.LogIn()));
    CampaignManager& campaigns = *CampaignManager::Instance();
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    SavefileHelper& saves = *SavefileHelper::Instance();
    scenes.BeginCampaign(campaigns.FindCampaign("vantrel"), "", "vantrel");
    game.Hand.Step(3);
    campaigns.CampaignData()->ActivePlayer().CurrentEstateID = campaigns.CampaignData()->Estates.at(0).ID;
    scenes.LoadCampaignEstate();
    game.Hand.Step(3);
    REQUIRE(game.App.FindScene(SceneNames::LevelSceneName));
    saves.DeleteCampaignSave("vantrel");  // removes the save, so that only the account switch can restore it

    const int user = saves.GetUserID();
    const std::string first = game.App.Preferences.GetString(InstallationAccount::OwnerOfSaves);
    const auto logInAs = [&](const char* name) {
        game.Phone.Says.UserId = name;
        game.Phone.Says.Token = name;
        HalvaneSdk::Instance().SwitchAccount("");
        game.Hand.Step(3);
        REQUIRE(game.Until([&] { return game.Server.LoggedIn(); }));
    };
    logInAs("somebody else");
    CHECK(game.App.FindScene(SceneNames::MenuSceneName));
    CHECK_FALSE(game.App.FindScene(SceneNames::LevelSceneName));
    CHECK(saves.GetUserID() != user);
    CHECK_FALSE(saves.CampaignSaveExists("vantrel"));
    // Restores the previous owner, as if the game had ended before it could store the change of the account.
    game.App.Preferences.SetString(InstallationAccount::OwnerOfSaves, first);
    logInAs("somebody else");
    logInAs("");  // switches back to the first account
    CHECK(saves.GetUserID() == user);
    CHECK(saves.PeekCampaign("vantrel")->LevelProgressData);
}

TEST_CASE("A logged-out player stays logged out until the next login, with the same account") {
    LoginGame game;
    REQUIRE(game.Answers(game.Server.LogIn()));
    const int user = game.Server.Session.UserID;
    HalvaneWrapper::Instance()->Logout([&](const std::string& result) { game.Helper.LogoutCallback(result); });
    game.Hand.Step(3);
    CHECK(SavefileHelper::Instance()->LoadLoginSession().value_or(LoginSession{}).Token.empty());
    const Engine::Scene* start = game.App.FindScene(SceneNames::StartupSceneName);
    REQUIRE(start);
    game.Hand.Click(Engine::PixelPoint{400, 250});  // skips the opening titles
    REQUIRE(game.Until([&] { return start->GetRoot().Find("startButton")->IsActiveInScene(); }));
    game.Hand.Wait(1);
    CHECK_FALSE(game.Server.LoggedIn());
    REQUIRE(game.Answers(HalvaneLoginManager::Instance()->CheckLoginThenLogin()));
    CHECK(game.Server.Session.UserID == user);
    CHECK_FALSE(game.Helper.HasLoggedOut());
}

namespace {

// The internal server behind a connection that is interrupted while `IsHeld` is set.
struct SlowServer : PromptServer {
    using PromptServer::PromptServer;
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        if (!IsHeld) return PromptServer::Send(std::move(call));
        held.push_back(std::move(call));
    }
    void Release() {
        IsHeld = false;
        for (auto& call : std::exchange(held, {})) {
            if (call->IsWanted()) PromptServer::Send(std::move(call));
        }
    }
    bool IsHeld = false;

private:
    std::vector<std::shared_ptr<Engine::HttpCall>> held;
};

struct SlowLogin : LoginGame {
    SlowLogin() {
        auto made = std::make_unique<SlowServer>(App.Options);
        Slow = made.get();
        App.Http.SetTransport(Server::InsideAddress, std::move(made));
    }
    SlowServer* Slow;
};

}  // namespace

TEST_CASE("A login or a renewal that is still running when the player logs out has no effect") {
    for (const bool isRenewal : {false, true}) {
        CAPTURE(isRenewal);
        SlowLogin game;
        game.App.Preferences.SetInt("playerpref_agewarning_firsttime", 1);
        if (isRenewal) REQUIRE(game.Answers(game.Server.LogIn()));
        game.Slow->IsHeld = true;
        const auto slow = isRenewal ? game.Server.RefreshSession() : game.Server.LogIn();
        game.Hand.Step(3);
        game.Helper.LogoutCallback("");
        game.Hand.Step(3);
        if (!isRenewal) CHECK(slow.IsSettled());  // nobody waits for it any more
        game.Slow->Release();
        REQUIRE(game.Answers(slow));
        CHECK_THROWS_AS(slow.Take(), AbandonedLoginError);
        game.Hand.Wait(1);
        CHECK_FALSE(game.Server.LoggedIn());
        CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().empty());
        REQUIRE(game.Answers(HalvaneLoginManager::Instance()->CheckLoginThenLogin()));
        CHECK(game.Server.LoggedIn());
    }
}

TEST_CASE("The player waits a minute for a login at most, and a slower server still lets them in") {
    SlowLogin game;
    game.Slow->IsHeld = true;
    const auto entering = HalvaneLoginManager::Instance()->CheckLoginThenLogin();
    game.Hand.Wait(61);
    REQUIRE(entering.IsSettled());
    CHECK_FALSE(entering.Take());
    CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().size() == 1);
    game.Slow->Release();
    CHECK(game.Until([&] { return game.Server.LoggedIn(); }));
}

TEST_CASE("A login with another account replaces one that is still running") {
    SlowLogin game;
    game.Slow->IsHeld = true;
    const auto login = game.Server.LogIn();
    game.Hand.Step(3);
    game.Phone.Says.UserId = game.Phone.Says.Token = "somebody else";
    HalvaneSdk::Instance().SwitchAccount("");
    game.Hand.Step(3);
    game.Slow->Release();
    REQUIRE(game.Answers(login));
    CHECK_NOTHROW(login.Take());
    CHECK(game.Heard == "in ");
    CHECK(game.Server.LoggedIn());
    CHECK(HalvaneSdkHelper::Instance()->ActiveLogin->userId == "somebody else");
    CHECK(game.App.Preferences.GetString(InstallationAccount::OwnerOfSaves) == "somebody else");
}

TEST_CASE("An SDK that answers during the call also logs the player in") {
    LoginGame game;
    HalvaneSdkDefault sdk;
    sdk.Login([&](const std::string& result) { game.Helper.LoginCallback(result); });
    REQUIRE(game.Until([&] { return !game.Heard.empty(); }));
    CHECK(game.Heard == "in ");
    CHECK(HalvaneSdkHelper::Instance()->ActiveLogin->userId == "4711");
}

TEST_CASE("An incomplete answer is shown to the player and isn't logged") {
    LoginGame game;
    std::string log;
    Base::ConfigureLogging([&](auto, std::string_view line) { log += line; }, Base::LogLevel::Info);
    game.Helper.LoginCallback(R"({"status":"1","token":"sesame)");
    REQUIRE(game.Until([&] { return !game.Heard.empty(); }));
    const auto popups = game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
    REQUIRE(popups.size() == 1);
    CHECK(popups[0]->noHeaderBodyText->Text.size() > 20);

    struct Broken : Engine::HttpTransport {
        void Send(std::shared_ptr<Engine::HttpCall> call) override {
            const bool isLast = call->Request.Url.find("uth") != std::string::npos;
            call->Answer({.Status = 200, .Body = isLast ? R"({"authToken":"sesame)" : "{}"});
        }
    };
    game.Server.SetBaseURL("https://games.example.org");
    game.App.Http.SetTransport("https://games.example.org", std::make_unique<Broken>());
    const auto login = game.Server.LogIn();
    REQUIRE(game.Answers(login));
    CHECK_THROWS(login.Take());
    CHECK(log.find("Catch promise exception") != std::string::npos);
    CHECK(log.find("sesame") == std::string::npos);
}

TEST_CASE("Deleting an account doesn't delete its saves") {
    LoginGame game;
    REQUIRE(game.Answers(game.Server.LogIn()));
    SavefileHelper& saves = *SavefileHelper::Instance();
    saves.AddedUnlockedUpgrade("drill");
    const std::string before = HalvaneSdkHelper::Instance()->ActiveLogin->userId;
    const std::filesystem::path folder = game.App.Options.UserFolder;
    const auto damage = [&] {
        for (const char* file : {"account.json", "account_backup.json"})
            std::ofstream(folder / "account" / file) << "{";
        REQUIRE(game.Answers(game.Server.LogIn()));
    };
    damage();  // the first time, the game restores the account from "accounts_used"
    CHECK(HalvaneSdkHelper::Instance()->ActiveLogin->userId == before);
    std::filesystem::remove_all(folder / "accounts_used");
    damage();
    CHECK(HalvaneSdkHelper::Instance()->ActiveLogin->userId != before);
    CHECK(saves.Progress().UnlockedUpgrades == std::vector<std::string>{"drill"});
}

TEST_CASE("One damaged byte in an account file doesn't create a new player") {
    LoginGame game;
    const auto who = [] { return InstallationAccount::Answer("who?", "server", "site").Key; };
    const std::string before = who();
    const std::filesystem::path folder = game.App.Options.UserFolder / "account";
    const std::string text = Base::ReadText(folder / "account.json");
    for (size_t at = 0; at < text.size(); at += 11) {
        CAPTURE(at);
        std::string damaged = text;
        damaged[at] = static_cast<char>(damaged[at] ^ 1);
        std::ofstream(folder / "account.json") << damaged;
        CHECK(who() == before);
    }
}

TEST_CASE("An account file of an earlier version has single texts instead of lists of addresses, and still works") {
    LoginGame game;
    InstallationAccount::Open();
    const std::filesystem::path file = game.App.Options.UserFolder / "account" / "account.json";
    auto account = nlohmann::json::parse(Base::ReadText(file));
    account.erase("sum");
    account["servers"] = {{"local://server", "a former secret"}, {"known", "https://a.example.org"}};
    std::ofstream(file) << account;
    const auto login = game.Server.LogIn();
    REQUIRE(game.Answers(login));
    CHECK(game.Server.LoggedIn());
    InstallationAccount::KeepServer("known", "https://b.example.org");
    for (const std::string address : {"https://a.example.org", "https://b.example.org"})
        CHECK(InstallationAccount::KnowsOtherServer("other", [&](const std::string& one) { return one == address; }));
}
