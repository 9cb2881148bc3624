#include <algorithm>
#include <filesystem>
#include <thread>

#include "base/Binary.hpp"
#include "base/Files.hpp"
#include "base/Keys.hpp"
#include "core/level/BinaryRecords.hpp"
#include "tests/Test.hpp"
#include "tests/server/CampaignPlayer.hpp"

// What one account can make the server keep, and the others wait for.
using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

namespace {

Multiplayer::Parameters ForMatch(int match) { return {{"match", std::to_string(match)}}; }

std::string ToUrl(std::string text) {
    text.erase(text.find_last_not_of('=') + 1);
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    return text;
}
std::string ToUrlBase64(const std::string& text) {
    return ToUrl(Base::ToBase64({reinterpret_cast<const uint8_t*>(text.data()), text.size()}));
}

}  // namespace

TEST_CASE("invitations keep whom they invite, not all that was sent, and nobody sits in hundreds of games") {
    TestServer server([](Server::Settings& settings) { settings.GamesPerPlayer = 2; });
    const Player bob = server.Join("Bob");
    std::vector<Player> hosts;
    for (const char* name : {"Ada", "Cyd", "Dot"}) hosts.push_back(server.Join(name));
    for (const Player& host : hosts) {
        const std::vector<int32_t> often(5000, bob.ID);
        host.Ask(Endpoints::MakePrivateSingleGame, {}, {often, 1234567892, "plains", 12000, 800, 2, 0});
    }
    const auto invited = bob.Ask(Endpoints::GetRoomInvites).SingleGameLobbies;
    REQUIRE(invited.size() == 3);
    CHECK(invited[0].SingleGameLevelInfo->UserIDs.size() == 2);
    const auto accept = [&](size_t i) {
        return bob.Refusal(Endpoints::AcceptSingleGameInvite, {{"lobby", std::to_string(invited[i].ID)}});
    };
    CHECK(accept(0) == "200");
    CHECK(accept(1) == "200");
    CHECK(accept(1) == "200");  // sent again
    CHECK(accept(2) == "400 too_many_games");
}

TEST_CASE("of finished levels the newest stay, as they were read") {
    TestServer server([](Server::Settings& settings) { settings.FinishedPerPlayer = 2; });
    const Player ada = server.Join("Ada");
    for (int i = 0; i < 5; ++i) {
        const auto level = ada.Ask(Endpoints::FindSingleGame);
        const auto played = PlayMatch(server, level);
        auto padded = LevelCommandListFromBase64(played.ReplayCommandsBase64);
        for (LevelCommand& command : padded) command.Arguments.resize(200, Fix32(i));
        ada.Ask(Endpoints::SubmitSingleGame, ForMatch(level.MatchID), {0, ToBase64(padded), played.ReplayVersion});
        const int seat = ada.Ask(Endpoints::GetMatchResult, ForMatch(level.MatchID)).PlayerResults.at(0).PlayerID;
        auto own = ForMatch(level.MatchID);
        own.emplace_back("playerid", std::to_string(seat));
        CHECK(ada.Ask(Endpoints::GetSingleGameReplay, own).ReplayCommandsBase64 == played.ReplayCommandsBase64);
        server.Pass(2min);
    }
    CHECK(ada.Ask(Endpoints::GetActiveSingleGames).size() == 3);
    CHECK(server.OpenStore().Number("SELECT COUNT(*) FROM recordings") == 3);
}

TEST_CASE("a level may be left while it is checked") {
    TestServer server;
    const Player ada = server.Join("Ada");
    for (int round = 0; round < 10; ++round) {
        const auto level = ada.Ask(Endpoints::FindSingleGame);
        const auto played = PlayMatch(server, level);
        std::string submitted;
        std::thread sender(
            [&] { submitted = ada.Refusal(Endpoints::SubmitSingleGame, ForMatch(level.MatchID), played); });
        std::this_thread::sleep_for(std::chrono::milliseconds(round * 3));
        CHECK(ada.Refusal(Endpoints::LeaveSingleGame, ForMatch(level.MatchID)) == "200");
        sender.join();
        CHECK((submitted == "200" || submitted == "404"));
    }
}

TEST_CASE("whoever comes and goes doesn't hold the first year for ever") {
    TestServer server([](Server::Settings& settings) { settings.MinutesUntilMachines = 10'000; });
    const auto join = [&](const std::string& name) {
        CampaignPlayer player(server.Join(name));
        player.Player.Ask(Endpoints::SubmitReplay, player.With("occasion", 1), player.PlayLevel("idle").value());
        return player;
    };
    const CampaignPlayer ada = join("Ada");
    for (const char* name : {"Bob", "Cyd"}) CHECK(join(name).Game == ada.Game);
    CampaignPlayer last = join("Dot");
    const auto findEnd = [&] { return ada.Player.Ask(Endpoints::GetActiveCampaigns).at(0).TurnEnd; };
    const int64_t end = findEnd();
    for (const char* name : {"Eve", "Fay", "Gus"}) {
        server.Pass(1h);
        last.Player.Ask(Endpoints::LeaveGame, last.Game);
        CHECK(findEnd() == end);
        const CampaignPlayer next = join(name);
        CHECK(next.Game == ada.Game);
        CHECK(findEnd() == end);
        last.Player = next.Player;
    }
}

TEST_CASE("whoever does something at the last moment doesn't hold a year for ever") {
    TestServer server([](Server::Settings& settings) { settings.MinutesUntilMachines = 0; });
    CampaignPlayer ada(server.Join("Ada"));
    const CampaignPlayer eve(server.Join("Eve"));
    server.DoChores();
    while (ada.Act()) continue;
    server.Pass(48h);
    eve.Player.Ask(Endpoints::LoanMoney, eve.With("units", 1));
    server.DoChores();
    CHECK(ada.Act());
}

TEST_CASE("a token that makes no sense, though it is signed here, is none") {
    TestServer server;
    const Base::Bytes key = Base::FromBase64(Base::ReadText(server.Game->Options.Folder + "/token.key"));
    for (const char* claims : {R"({"sub":"1","role":"user"})", R"({"sub":1})", "[]", "", "{"}) {
        const std::string text = ToUrlBase64(R"({"alg":"HS256","typ":"JWT"})") + "." + ToUrlBase64(claims);
        const std::string digits = Base::Hmac({reinterpret_cast<const char*>(key.data()), key.size()}, text);
        std::string seal;
        for (size_t i = 0; i < digits.size(); i += 2) {
            seal += static_cast<char>(std::stoi(digits.substr(i, 2), nullptr, 16));
        }
        CHECK(AskWeb("GET", server.Address + "/friends", text + "." + ToUrlBase64(seal)).Status == 401);
    }
    CHECK(server.Join("Ada").Refusal(Endpoints::GetFriends) == "200");
}
