#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "core/level/BinaryRecords.hpp"
#include "tests/Processor.hpp"
#include "tests/Test.hpp"
#include "tests/server/CampaignPlayer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;

namespace {

// Returns a value for each parameter in a request's path and query. Ids refer to another player's objects, to test that
// the server protects them.
Multiplayer::Parameters FillIn(std::string_view path, const std::map<std::string, std::string, std::less<>>& ids) {
    Multiplayer::Parameters parameters;
    while (true) {
        const size_t start = path.find_first_of("{?&");
        if (start == std::string_view::npos) return parameters;
        const size_t end = path.find_first_of("}&/?", start + 1);
        const std::string name(path.substr(start + 1, end - start - 1));
        const auto known = ids.find(name);
        parameters.emplace_back(name, known == ids.end() ? "1" : known->second);
        if (end == std::string_view::npos) return parameters;
        path.remove_prefix(path[end] == '&' ? end : end + (path[end] == '}' ? 1 : 0));
    }
}

int Connect(const std::string& address) {
    sockaddr_in server{};
    server.sin_family = AF_INET;
    server.sin_port = htons(static_cast<uint16_t>(std::stoi(address.substr(address.rfind(':') + 1))));
    server.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
    REQUIRE(connect(socket, reinterpret_cast<const sockaddr*>(&server), sizeof server) == 0);
    return socket;
}

std::string MakeHostHeader(const std::string& address) {
    return " HTTP/1.1\r\nHost: " + address.substr(address.find("//") + 2) + "\r\n";
}

// Announces a request of `bytes` bytes and sends it slowly.
int SendSlowly(const std::string& address, size_t bytes, const std::string& token = "") {
    const int socket = Connect(address);
    const std::string start = "POST /cloudsave" + MakeHostHeader(address) + "Authorization: bearer " + token +
                              "\r\nContent-Length: " + std::to_string(bytes) + "\r\n\r\nslow";
    REQUIRE(write(socket, start.data(), start.size()) > 0);
    return socket;
}

}  // namespace

TEST_CASE("knowing another player's ids doesn't allow reading or changing anything") {
    TestServer server([](Server::Settings& settings) { settings.Alone = true; });
    server.RunBackgroundTasks();
    const Player ada = server.Join("Ada"), eve = server.Join("Eve"), nobody{.Address = server.Address};
    const CampaignPlayer game(ada);
    const std::map<std::string, std::string, std::less<>> ids{
        {"game", game.Game[0].second},
        {"gameid", game.Game[0].second},
        {"match", std::to_string(ada.Ask(Endpoints::FindSingleGame).MatchID)},
        {"id", std::to_string(ada.ID)},
        {"friend", std::to_string(ada.ID)},
        {"user", std::to_string(ada.ID)},
        {"userid", std::to_string(ada.ID)},
        {"challenge", std::to_string(ada.Ask(Endpoints::GetCurrentChallenge).ChallengeID)},
        {"name", "\xff\xfe"},
        {"Username", std::string("A\0da", 4)}};
    const auto look = [&] {
        return ToJson(ada.Ask(Endpoints::GetOccasionData, game.Game)) +
               ToJson(ada.Ask(Endpoints::GetActiveSingleGames)) + ToJson(ada.Ask(Endpoints::GetFriends)) +
               ToJson(ada.Ask(Endpoints::GetActiveCampaigns));
    };
    const std::string before = look();
    const auto knock = [&]<class Request, class Answer>(const Multiplayer::Endpoint<Request, Answer>& endpoint) {
        CAPTURE(endpoint.Name);
        if (endpoint.Name == "DeleteUserData") return;
        const auto parameters = FillIn(endpoint.Path, ids);
        const int anonymous = nobody.Try(endpoint, parameters, Request()).Status;
        if (endpoint.RequiredRole != Multiplayer::Who::Anyone) CHECK(anonymous == 401);
        const std::string method = endpoint.Method == Multiplayer::Verb::Post    ? "POST"
                                   : endpoint.Method == Multiplayer::Verb::Patch ? "PATCH"
                                                                                 : "GET";
        const std::string address = server.Address + Multiplayer::EndpointAddress(endpoint.Path, parameters);
        for (const std::string& body :
             {Multiplayer::EndpointText<Request>::Write(Request()), std::string("{"), std::string(60000, '['),
              std::string(
                  R"({"Username":"a\u0000b","EstateBids":[{"EstateID":-1,"MaxBid":2147483647}],"offer":-5})")}) {
            const WebAnswer answer = AskWeb(method, address, eve.Token, body);
            CHECK(answer.Status >= 200);
            CHECK(answer.Status < 500);
        }
    };
#define KNOCK(Name, ...) knock(Endpoints::Name);
    GUSHMERE_ENDPOINTS(KNOCK)
#undef KNOCK
    CHECK(look() == before);
}

TEST_CASE("levels that take too much processor time are aborted") {
    TestServer server([](Server::Settings& settings) { settings.LevelSeconds = 0; });
    const Player ada = server.Join("Ada");
    const auto level = ada.Ask(Endpoints::FindSingleGame);
    const Multiplayer::Parameters match{{"match", std::to_string(level.MatchID)}};
    auto played = PlayMatch(server, level);
    // The level is refused because checking it takes longer than the limit, LevelSeconds.
    CHECK(ada.Refusal(Endpoints::SubmitSingleGame, match, played) == "400 level_not_accepted");
    played.ReplayCommandsBase64 = Base::ToBase64(Base::GzipCompress(Base::Bytes(100 << 20)));
    CHECK(ada.Refusal(Endpoints::SubmitSingleGame, match, played) == "400 level_not_accepted");
    played.ReplayCommandsBase64 = std::string(11 << 20, 'A');
    CHECK(ada.Refusal(Endpoints::SubmitSingleGame, match, played) == "413");
}

TEST_CASE("slow senders delay nobody, not even in their own household") {
    TestServer server([](Server::Settings& settings) { settings.PlayersPerHousehold = 8; });
    std::vector<int> slow;
    for (int i = 0; i < 100; ++i) slow.push_back(SendSlowly(server.Address, 100'000));
    for (int i = 0; i < 20; ++i) {  // each user who is logged in may send two large requests at a time
        const std::string token = server.Join("Eve " + std::to_string(i)).Token;
        for (int again = 0; again < 2; ++again) slow.push_back(SendSlowly(server.Address, 2'000'000, token));
    }
    const Player ada = server.Join("Ada");
    CHECK(ada.Refusal(Endpoints::GetFriends) == "200");
    CHECK(ada.Refusal(Endpoints::PostCloudSave, {}, {std::string(90'000, 'x')}) == "200");
    for (const int socket : slow) close(socket);
}

TEST_CASE("a client that uses all connections of its household doesn't block others there, also behind a proxy") {
    for (const bool isBehindProxy : {false, true}) {
        CAPTURE(isBehindProxy);
        TestServer server([&](Server::Settings& settings) {
            settings.ConnectionsPerHousehold = 10;
            settings.BehindProxy = isBehindProxy;
            settings.PublicAddress = "https://play.example.org";
        });
        const Player eve = server.Join("Eve");
        std::vector<int> silent;
        for (int i = 0; i < 15; ++i) {
            silent.push_back(Connect(server.Address));
            silent.push_back(SendSlowly(server.Address, 50'000, eve.Token));
        }
        for (int i = 0; i < 3; ++i) CHECK(AskWeb("GET", server.Address + "/version").Status == 200);
        for (const int socket : silent) close(socket);
    }
}

TEST_CASE("an interrupted TLS handshake costs the server nothing") {
    TestServer server([](Server::Settings& settings) { settings.PlainHttp = false; });
    std::vector<int> slow;
    const std::string hello("\x16\x03\x01\x02\x00\x01\x00\x01\xfc\x03\x03", 11);
    for (int i = 0; i < 20; ++i) {
        slow.push_back(Connect(server.Address));
        REQUIRE(write(slow.back(), hello.data(), hello.size()) > 0);
    }
    CHECK(server.Join("Ada").Refusal(Endpoints::GetFriends) == "200");
    const double before = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID);
    std::this_thread::sleep_for(std::chrono::seconds(1));
    CHECK(ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID) - before < 0.2);
    for (const int socket : slow) close(socket);
}

TEST_CASE("the number of failed logins is limited") {
    TestServer server([](Server::Settings& settings) {
        settings.LoginsPerMinute = 3;
        settings.PlayersPerHousehold = 4;
    });
    for (const char* name : {"4711", "4712"}) server.LogIn(name, "sesame");
    for (int i = 0; i < 20; ++i) {  // failed logins with keys don't count towards the limit
        const Models::KeyLogin garbage{"key " + std::to_string(i), "", ""};
        CHECK(Player{.Address = server.Address}.Refusal(Endpoints::LogInWithKey, {}, garbage) == "401");
    }
    for (int i = 0; i < 3; ++i) CHECK_THROWS_WITH(server.LogIn("4711", "guess"), "AuthHalvaneUser: 401 ");
    CHECK_THROWS_WITH(server.LogIn("4711", "sesame"), "AuthHalvaneUser: 429 ");
    for (int i = 0; i < 9; ++i)
        CHECK(server.LogIn("4712", "sesame").ID > 0);  // another user at this address needn't wait
}

TEST_CASE("behind a proxy, redirections use the public address, and only the proxy can name clients") {
    for (const bool isBehindProxy : {true, false}) {
        CAPTURE(isBehindProxy);
        TestServer server([&](Server::Settings& settings) {
            settings.BehindProxy = isBehindProxy;
            if (isBehindProxy) settings.PublicAddress = "https://play.example.org";
            settings.LoginsPerMinute = 3;
        });
        const Player ada = server.Join("Ada");
        ada.Ask(Endpoints::FindRoom);
        CHECK(ada.Ask(Endpoints::GetActiveCampaigns).at(0).CampaignServerUrl ==
              (isBehindProxy ? "https://play.example.org" : server.Address));

        const auto guess = [&](const std::string& madeUp, const std::string& real) {
            return AskWeb("POST", server.Address + "/halvane/authenticate", "",
                          ToJson(Models::HalvaneAuthUserRequest{"4711", "guess", "gushmere", ""}),
                          {"X-Forwarded-For: " + madeUp, "X-Forwarded-For: " + real})
                .Status;
        };
        server.LogIn("4711", "sesame");
        for (int i = 0; i < 3; ++i) guess("10.0.0." + std::to_string(i), "192.0.2.1");
        CHECK(guess("10.0.0.9", "192.0.2.1") == 429);
        CHECK(guess("10.0.0.9", "192.0.2.2") == (isBehindProxy ? 401 : 429));
    }
}

TEST_CASE("a request with two different lengths is refused, and the rest isn't read") {
    TestServer server;
    const int socket = Connect(server.Address);
    const std::string second = "GET /version" + MakeHostHeader(server.Address) + "\r\n";
    const std::string request = "POST /halvane/createuser" + MakeHostHeader(server.Address) +
                                "Content-Length: 0\r\nContent-Length: " + std::to_string(second.size()) + "\r\n\r\n" +
                                second;
    REQUIRE(write(socket, request.data(), request.size()) > 0);
    std::string answer(10000, 0);
    size_t size = 0;
    for (ssize_t more; (more = read(socket, answer.data() + size, answer.size() - size)) > 0;) {
        size += static_cast<size_t>(more);
    }
    close(socket);
    answer.resize(size);
    CHECK(answer.starts_with("HTTP/1.1 400"));
    CHECK(answer.find("HTTP/1.1 200") == std::string::npos);
}
