#include <filesystem>
#include <fstream>
#include <list>

#include "base/Binary.hpp"
#include "base/Keys.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/online/HalvaneLoginManager.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/multiplayer/Sites.hpp"
#include "core/records/Json.hpp"
#include "tests/FullDisk.hpp"
#include "tests/client/ServedGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("A player is logged in automatically, always with the same account") {
    ServedGame game;
    const Engine::Promise<> login = game.Server.LogIn();
    CHECK(game.Server.LogIn() == login);
    REQUIRE(game.Answers(login));
    login.Take();
    CHECK(game.Server.LoggedIn());
    const int user = game.Server.Session.UserID;
    CHECK(SavefileHelper::Instance()->GetUserID() == user);
    CHECK(game.Server.Session.FriendCode.size() == 8);

    const auto me = game.Server.Ask(Endpoints::FindUser, {{"id", std::to_string(user)}});
    REQUIRE(game.Answers(me));
    CHECK(me.Take().FriendCode == game.Server.Session.FriendCode);

    game.Server.LogOut();
    CHECK_FALSE(game.Server.LoggedIn());
    const auto stranger = game.Server.Ask(Endpoints::GetFriends);
    REQUIRE(game.Answers(stranger));
    CHECK_THROWS(stranger.Take());
    const Engine::Promise<> again = game.Server.LogIn();
    REQUIRE(game.Answers(again));
    again.Take();
    CHECK(game.Server.Session.UserID == user);
    CHECK(game.Server.RequestCount == 0);
    CHECK(game.Server.SpinnerRequestCount == 0);
}

namespace {

// A server that processes all requests, but whose first answers to changes get lost.
class LosingServer : public PromptServer {
public:
    using PromptServer::PromptServer;
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        if (Losses == 0 || call->Request.Method == "GET") return PromptServer::Send(std::move(call));
        --Losses;
        PromptServer::Send(std::make_shared<Engine::HttpCall>(requests.emplace_back(call->Request)));
        unanswered.push_back(std::move(call));
    }
    void Step() override {
        PromptServer::Step();
        for (const auto& call : unanswered) call->Answer({0, {}, "cut", Engine::HttpFailure::Lost});
        unanswered.clear();
    }
    int Losses = 0;

private:
    std::list<Engine::HttpRequest> requests;
    std::vector<std::shared_ptr<Engine::HttpCall>> unanswered;
};

}  // namespace

TEST_CASE("A lost answer is requested again, and the request takes effect once") {
    ServedGame game;
    auto made = std::make_unique<LosingServer>(game.App.Options);
    LosingServer& server = *made;
    game.App.Http.SetTransport(InternalServerAddress, std::move(made));
    REQUIRE(game.Answers(game.Server.LogIn()));
    const auto room = game.Server.Ask(Endpoints::FindRoom);
    REQUIRE(game.Answers(room));
    const std::string id = std::to_string(room.Take().GameID);
    server.Losses = 2;
    const auto loan = game.Server.Ask(Endpoints::LoanMoney, {{"game", id}, {"units", "1"}});
    REQUIRE(game.Answers(loan));
    loan.Take();
    CHECK(server.Losses == 0);
    const auto town = game.Server.Ask(Endpoints::GetOccasionData, {{"game", id}});
    REQUIRE(game.Answers(town));
    CHECK(town.Take().PlayerLoanUnits == 1);
}

TEST_CASE("A request whose token has expired is sent once more with a new one") {
    ServedGame game;
    REQUIRE(game.Answers(game.Server.LogIn()));
    for (const bool hasPublisherLogin : {true, false}) {
        CAPTURE(hasPublisherLogin);
        if (!hasPublisherLogin) HalvaneSdkHelper::Instance()->TokenExpiration = {};
        game.Server.Session.Token = "e30.e30.forged";
        const auto friends = game.Server.Ask(Endpoints::GetFriends), others = game.Server.Ask(Endpoints::GetFriends);
        REQUIRE(game.Answers(friends));
        REQUIRE(game.Answers(others));
        CHECK(friends.Take().empty());
        CHECK(others.Take().empty());
        CHECK(game.Server.Session.Token != "e30.e30.forged");
    }
}

TEST_CASE("The first login takes over the earlier progress, and only the first") {
    ServedGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    CampaignSave campaign;
    REQUIRE(saves.SaveCampaign(campaign, "vantrel"));
    {
        const FullDisk full;
        saves.SetSaveOwner(5);
        CHECK(saves.CampaignSaveExists("vantrel"));
    }
    saves.Progress().HasCompletedClassicTutorial = true;  // progress that the player makes after the disk was full
    saves.SaveProgress();
    saves.SetSaveOwner(5);
    CHECK(saves.GetUserID() == 5);
    CHECK(saves.CampaignSaveExists("vantrel"));
    CHECK(saves.Progress().HasCompletedClassicTutorial);
    saves.SetUserID(6);
    saves.SetSaveOwner(7);
    CHECK(saves.GetUserID() == 6);
    CHECK_FALSE(saves.Progress().HasCompletedClassicTutorial);
    game.Lines.clear();
}

TEST_CASE("Saves of a server's games aren't used for another server at the same address") {
    ServedGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    REQUIRE(game.Answers(game.Server.LogIn()));
    CHECK(saves.ConnectionString == InternalServerAddress);
    CampaignSave seen;
    REQUIRE(saves.SaveMultiplayerCampaign(seen, 12, false));
    const auto folder = game.App.Options.UserFolder;
    game.App.Http.SetTransport(InternalServerAddress, nullptr);
    for (const auto& file : std::filesystem::directory_iterator(folder / "server")) std::filesystem::remove_all(file);
    game.App.Http.SetTransport(InternalServerAddress, std::make_unique<PromptServer>(game.App.Options));
    game.Server.LogOut();
    REQUIRE(game.Answers(game.Server.LogIn()));
    CHECK(saves.ConnectionString != InternalServerAddress);
    CHECK_FALSE(saves.MultiplayerSaveExists(12));
}

TEST_CASE("Secrets are only sent over safe connections") {
    struct {
        const char *Given, *Tidy;
        bool IsValid;
    } const cases[] = {{"local://server", "local://server", true},
                       {"games.example.org", "https://games.example.org", true},
                       {" https://games.example.org/ ", "https://games.example.org", true},
                       {"http://https://games.example.org", "https://games.example.org", true},
                       {"http://games.example.org", "http://games.example.org", false},
                       {"192.168.0.7:8080", "https://192.168.0.7:8080", true},
                       {"http://attic:8080", "http://attic:8080", true},
                       {"http://192.168.0.7.example.org", "http://192.168.0.7.example.org", false},
                       {"https://me@games.example.org", "https://me@games.example.org", false},
                       {"ftp://games.example.org", "ftp://games.example.org", false},
                       {"", "", false}};
    for (const auto& [given, tidy, isValid] : cases) {
        CAPTURE(given);
        CHECK(NormalizeServerAddress(given) == tidy);
        CHECK(IsValidUrl(NormalizeServerAddress(given)) == isValid);
    }

    ServedGame game;
    const auto elsewhere = game.Server.Ask(Endpoints::GetMatchResult, {{"match", "1"}}, {}, {.Server = "https://two"});
    CHECK_THROWS_WITH(elsewhere.Take(), "This server's identity couldn't be confirmed.");
}

TEST_CASE("A server at home can name other servers there, but no paths on other devices") {
    struct Home : Engine::HttpTransport {
        void Send(std::shared_ptr<Engine::HttpCall> call) override {
            const std::string& url = call->Request.Url;
            if (url.starts_with(Named)) AvoidsHome = call->Request.AvoidsPrivateNetworks;
            const Base::SigningKey key("made up");
            const std::string site = Multiplayer::NormalizeAddress(url.substr(0, url.find("/halvane")));
            const bool isQuestion = url.ends_with("/question");
            call->Answer({.Status = 200,
                          .Body = isQuestion
                                      ? ToJson(Models::LoginQuestion{
                                            key.Public, "who?", key.Sign(Multiplayer::MakeLoginText(site, "who?"))})
                                      : ToJson(Models::GameServer{Named}),
                          .IsFromPrivateNetwork = true});
        }
        std::string Named;
        bool AvoidsHome = false;
    };
    ServedGame game;
    auto made = std::make_unique<Home>();
    Home& home = *made;
    game.App.Http.SetTransport("http://", std::move(made));
    REQUIRE(game.Server.SetBaseURL("http://192.168.0.7:8190"));
    const auto ask = [&](const std::string& server) {
        const auto asked = game.Server.Ask(Endpoints::GetGameServer, {{"gameid", "1"}}, {}, {.Server = server});
        CHECK(game.Answers(asked));
        asked.Watch();
    };
    REQUIRE(game.Answers(game.Server.Ask(Endpoints::GetLatestGameVersion, {{"platform", "1"}})));
    const auto makeLogin = [](const std::string& claims) {
        const auto bytes = std::span(reinterpret_cast<const uint8_t*>(claims.data()), claims.size());
        return Models::HalvaneAuthUserResponse{"e30." + Base::ToBase64(bytes) + ".x", "Ada", 13, false, "ABCDEFGH"};
    };
    CHECK_THROWS(game.Server.SetSession(makeLogin(R"({"exp":999999999999999})")));  // beyond the year 9999
    game.Server.SetSession(makeLogin(R"({"exp":9999999999})"));
    for (const auto& [named, avoidsHome] :
         {std::pair("http://192.168.0.9:8190", false), std::pair("http://192.168.0.9/reboot", true)}) {
        CAPTURE(named);
        home.Named = named;
        ask("");
        ask(named);
        CHECK(home.AvoidsHome == avoidsHome);
    }
    const auto late = game.Server.Ask(Endpoints::GetGameServer, {{"gameid", "1"}});
    game.Server.ForgetIdentities();  // the player reconnects before the server answers
    CHECK(game.Answers(late));
    ask(home.Named);
    CHECK(home.AvoidsHome);
}

TEST_CASE("A player's saves are available on every server") {
    ServedGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    const auto save = [&](int year) {
        CampaignSave campaign;
        campaign.CampaignData.emplace(CampaignManager::Instance()->FindCampaign("gushmere"));
        campaign.CampaignData->ID = "gushmere";
        campaign.CampaignData->Occasion = year;
        REQUIRE(saves.SaveCampaign(campaign, "gushmere"));
    };
    const auto getYear = [&] { return saves.GetCloudSaveData({}).CampaignSaves.at(0).CampaignData->Occasion; };
    REQUIRE(game.Answers(game.Server.LogIn()));
    save(8);
    auto elsewhere = Models::HalvaneAuthUserResponse{game.Server.Session.Token, "Ada", 13, false, "ABCDEFGH"};
    game.Server.SetSession(elsewhere);
    CHECK(getYear() == 8);
    CHECK(game.Server.Session.UserID == 13);
}

TEST_CASE("A damaged account is restored from its backup or archived with a message, also if the disk is full") {
    ServedGame game;
    const auto folder = game.App.Options.UserFolder / "account";
    const auto damage = [&](const char* file) { std::ofstream(folder / file) << "{\"userId\": "; };
    const auto account = InstallationAccount::Open();
    damage("account.json");
    CHECK(InstallationAccount::Open().Token == account.Token);
    game.Hand.Step(2);
    game.Hand.Click("okButton");  // confirms the message about the damaged file

    damage("account.json");
    damage("account_backup.json");
    CHECK(InstallationAccount::Open().Token != account.Token);
    CHECK(std::filesystem::exists(folder / "account.corrupted"));
    game.Hand.Step(2);
    CHECK(game.Hand.Find("okButton").IsActiveInScene());
    game.Hand.Click("okButton");

    std::filesystem::remove_all(folder);
    std::ofstream(folder) << "no folder";
    game.App.OpenEmptyScene("menu");
    const auto login = HalvaneLoginManager::Instance()->CheckLoginThenLogin();
    game.Hand.Step(2);
    REQUIRE(login.IsSettled());
    CHECK_FALSE(login.Take());
    CHECK(game.App.FindScene("menu")->GetRoot().ChildCount() == 0);  // no loading indicator covers the screen
}
