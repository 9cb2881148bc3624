#include "base/Keys.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/multiplayer/Sites.hpp"
#include "tests/client/ServedGame.hpp"
#include "tests/server/ServerProcess.hpp"
#include "tests/server/TestServer.hpp"

// Tests how the game identifies servers and what it sends to them. All requests use real connections with TLS.
using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

void EnableTls(Server::Settings& settings) { settings.PlainHttp = false; }

std::string At(const std::string& host, int port) { return host + ":" + std::to_string(port); }

int64_t CountUsers(const Testing::TestServer& server) {
    return server.OpenStore().Number("SELECT COUNT(*) FROM users");
}

struct Traveller : ServedGame {
    Traveller() { App.OpenEmptyScene(SceneNames::MenuSceneName); }  // questions wait for the menu
    // Logs in. Returns the player's id, or 0 if the login failed. If the game asks a question, the player presses
    // `button`.
    int LogIn(const char* button = nullptr) {
        const auto login = Server.LogIn();
        if (button) {
            REQUIRE(Until([&] { return !GetQuestion().empty(); }));
            Hand.Step(2);
            Hand.Click(button);
        }
        REQUIRE(Answers(login));
        CHECK(GetQuestion() == "");
        try {
            login.Take();
        } catch (const std::exception&) {
            return 0;
        }
        return Server.Session.UserID;
    }
    std::string GetQuestion() {
        const auto popups = App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
        return popups.empty() ? "" : popups.back()->noHeaderBodyText->Text;
    }
    bool CanAskFriends() {
        const auto friends = Server.Ask(Endpoints::GetFriends, {}, {}, {.Retries = 0});
        REQUIRE(Answers(friends));
        try {
            friends.Take();
            return true;
        } catch (const std::exception&) {
            return false;
        }
    }
};

}  // namespace

TEST_CASE("A server is recognised at any address, and another server at its address gets no data of it") {
    Testing::TestServer home(EnableTls), other(EnableTls);
    const int first = Testing::FindFreePort(), second = Testing::FindFreePort();
    home.MoveTo(first);
    Traveller game;
    REQUIRE(game.Server.SetBaseURL(At("127.0.0.1", first)));
    const int user = game.LogIn();
    REQUIRE(user != 0);
    const std::string games = SavefileHelper::Instance()->ConnectionString, token = game.Server.Session.Token;
    CHECK(game.CanAskFriends());

    // Another server now answers at the address that the game knows. The game must not send it anything, not even the
    // token.
    home.MoveTo(0);
    other.MoveTo(first);
    for (int i = 0; i < 3; ++i) CHECK_FALSE(game.CanAskFriends());
    CHECK(CountUsers(other) == 0);
    CHECK(game.Server.Session.Token == token);
    other.MoveTo(0);
    home.MoveTo(first);
    CHECK(game.CanAskFriends());

    // When the game is started again, it asks the player whether to accept the new server. The player may refuse.
    home.MoveTo(0);
    other.MoveTo(first);
    game.Server.ForgetIdentities();
    CHECK(game.LogIn("cancelButton") == 0);
    CHECK_FALSE(game.CanAskFriends());
    CHECK(CountUsers(other) == 0);
    const int newcomer = game.LogIn("okButton");
    CHECK(CountUsers(other) == 1);
    CHECK(newcomer != 0);
    CHECK(SavefileHelper::Instance()->ConnectionString != games);
    CHECK(game.LogIn() == newcomer);  // the accepted server is recognised from now on

    // The game accepts a known server without asking the player, even if the server's address and name have changed.
    home.MoveTo(second);
    for (const std::string& address : {At("localhost", second), At("127.0.0.1", second)}) {
        REQUIRE(game.Server.SetBaseURL(address));
        CHECK(game.LogIn() == user);
        CHECK(SavefileHelper::Instance()->ConnectionString == games);
    }
    other.MoveTo(0);
    home.MoveTo(first);
    REQUIRE(game.Server.SetBaseURL(At("127.0.0.1", first)));
    CHECK(game.LogIn() == user);
}

TEST_CASE(
    "If a different server answers at a known address, the player is asked even if the old one was found elsewhere") {
    Testing::TestServer home(EnableTls), other(EnableTls), plain;
    const int nearby = Testing::FindFreePort(), away = Testing::FindFreePort();
    Traveller game;
    for (const int port : {nearby, away}) {
        home.MoveTo(port);
        REQUIRE(game.Server.SetBaseURL(At("localhost", port)));
        REQUIRE(game.LogIn() != 0);
    }
    const std::string games = SavefileHelper::Instance()->ConnectionString;
    other.MoveTo(nearby);
    for (const char* name : {"localhost", "LocalHost"}) {
        REQUIRE(game.Server.SetBaseURL(At(name, nearby)));
        CHECK(game.LogIn("cancelButton") == 0);
    }
    CHECK(CountUsers(other) == 0);
    // Without TLS, the address differs, but not the folder that it names.
    other.MoveTo(0);
    plain.MoveTo(nearby);
    REQUIRE(game.Server.SetBaseURL("http://" + At("localhost", nearby)));
    CHECK(game.LogIn("cancelButton") == 0);
    CHECK(game.LogIn("okButton") != 0);
    CHECK_FALSE(SavefileHelper::ShareFolder(SavefileHelper::Instance()->ConnectionString, games));
}

TEST_CASE("A proxy between player and server learns nothing that allows a login") {
    Testing::TestServer home(EnableTls), other(EnableTls);
    const int port = Testing::FindFreePort();
    // Simulates an attacker between the game and the real server. The attacker has another key, forwards the real
    // server's description and waits for the login.
    struct Between : Engine::HttpTransport {
        Between(std::string real, std::string own) : real(std::move(real)), own(std::move(own)) {}
        void Send(std::shared_ptr<Engine::HttpCall> call) override {
            const std::string& key = call->Request.ServerKey;
            // Simulates how a real connection checks the server's key. The real check is tested at the end of the next
            // test case.
            if (key != Engine::HttpRequest::AnyKey && key != own)
                return call->Answer({.Body = "", .Failure = Engine::HttpFailure::Unproven});
            const std::string path = call->Request.Url.substr(call->Request.Url.find('/', 8));
            Heard += call->Request.Method + path + call->Request.Body + ";";
            const auto answer = Testing::AskWeb(call->Request.Method, real + path, "", call->Request.Body);
            call->Answer({.Status = answer.Status, .Body = answer.Body});
        }
        std::string Heard;

    private:
        const std::string real, own;
    };
    Traveller game;
    auto made = std::make_unique<Between>(home.Address, Base::GetPin(other.Game->Key.Public));
    const Between& between = *made;
    game.App.Http.SetTransport("https://" + At("127.0.0.1", port), std::move(made));
    game.Server.SetBaseURL(At("127.0.0.1", port));
    CHECK(game.LogIn() == 0);
    CHECK(between.Heard.find("POST") == std::string::npos);
    CHECK(CountUsers(home) == 0);

    // The network layer must refuse a server whose key isn't the expected one.
    other.MoveTo(port);
    const auto ask = [&](const std::string& scheme, const std::string& key) {
        const auto sent =
            game.App.Http.Send({.Url = scheme + "localhost:" + std::to_string(port) + "/version", .ServerKey = key});
        REQUIRE(game.Answers(sent));
        try {
            return std::to_string(sent.Take().Status);
        } catch (const Engine::HttpError& error) {
            return std::string(error.Response.Failure == Engine::HttpFailure::Unproven ? "unproven" : "lost");
        }
    };
    CHECK(ask("https://", Base::GetPin(other.Game->Key.Public)) == "200");
    CHECK(ask("https://", Base::GetPin(home.Game->Key.Public)) == "unproven");
    CHECK(ask("https://", "") == "unproven");  // refused, because the server has no trusted certificate
    CHECK(ask("http://", "") == "lost");
}

TEST_CASE("A late answer from the former server has no effect on the session with the next one") {
    Testing::TestServer former, next;
    next.Join("Ada");  // so that the player has another id there
    // The former server no longer accepts the player's token, and then hangs.
    struct Hanging : Engine::HttpTransport {
        void Send(std::shared_ptr<Engine::HttpCall> call) override {
            if (call->Request.Url.ends_with("/friends")) return call->Answer({.Status = 401, .Body = ""});
            Held.push_back(std::move(call));
        }
        std::vector<std::shared_ptr<Engine::HttpCall>> Held;
    };
    for (const bool isRenewal : {false, true}) {
        CAPTURE(isRenewal);
        Traveller game;
        REQUIRE(game.Server.SetBaseURL(former.Address));
        if (isRenewal) REQUIRE(game.LogIn() != 0);
        auto made = std::make_unique<Hanging>();
        const Hanging& line = *made;
        game.App.Http.SetTransport(former.Address, std::move(made));
        isRenewal ? game.Server.Ask(Endpoints::GetFriends).Watch() : game.Server.LogIn().Watch();
        REQUIRE(game.Until([&] { return !line.Held.empty(); }));
        REQUIRE(game.Server.SetBaseURL(next.Address));
        REQUIRE(game.LogIn() != 0);
        for (const auto& call : line.Held) call->Answer({.Status = 401, .Body = ""});
        game.Hand.Wait(1);
        CHECK(game.Server.LoggedIn());
    }
}
