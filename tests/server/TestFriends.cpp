/*
 * Plays several users against a test server to check friendships, searches, cosmetics, copies of
 * saves and news. Each test starts its own server, acts as one player and mostly looks at the
 * result through another, so that both sides of a change are covered. Expected refusals are
 * compared as text made of the status and, for some, an error name. Where limits or announcements
 * depend on time, the test moves the server's clock with Pass.
 */
#include <cctype>

#include "tests/Test.hpp"
#include "tests/server/TestServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;

namespace {

// The server accepts a player's name in the same parameter, which the first test uses.
Multiplayer::Parameters FriendParameter(const Player& player) { return {{"friend", std::to_string(player.ID)}}; }
size_t CountFriends(const Player& player) { return player.Ask(Endpoints::GetFriends).size(); }

}  // namespace

TEST_CASE("friends are found by name, id or code, and confirmed by both sides") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob & Co"), cyd = server.Join("Cyd"),
                 dot = server.Join("Dot");
    // The name is found regardless of case, and its spaces and "&" must survive the encoding in
    // the address. The repeated request must not create a second one, so Bob sees exactly one
    // below.
    ada.Ask(Endpoints::MakeFriendRequest, {{"friend", "bob & co"}});
    ada.Ask(Endpoints::MakeFriendRequest, {{"friend", "bob & co"}});
    CHECK(ada.Ask(Endpoints::GetOpenOutgoingRequests).at(0).UserID == bob.ID);
    REQUIRE(bob.Ask(Endpoints::GetOpenIncommingRequests).size() == 1);
    // Nobody has sent Ada a friend request.
    CHECK(ada.Refusal(Endpoints::AcceptFriendRequest, FriendParameter(bob)) == "400 friend_request_gone");
    bob.Ask(Endpoints::AcceptFriendRequest, FriendParameter(ada));
    // Accepting again, for example after a lost answer, is no error and adds no second friendship.
    CHECK(bob.Refusal(Endpoints::AcceptFriendRequest, FriendParameter(ada)) == "200");
    CHECK(CountFriends(ada) == 1);

    std::string typed = cyd.FriendCode;
    // Codes are typed by hand, so lower case has to work as well.
    for (char& letter : typed) letter = static_cast<char>(std::tolower(letter));
    CHECK(ada.Ask(Endpoints::GetFriendCodeSearchResult, {{"code", typed}}).value().UserID == cyd.ID);
    ada.Ask(Endpoints::MakeFriendCodeFriendRequest, {{"code", typed}});
    // Now each of the two players has sent the other a request.
    cyd.Ask(Endpoints::MakeFriendRequest, FriendParameter(ada));
    // Two requests in opposite directions make a friendship without anyone accepting. Ada's
    // friends are now Bob and Cyd.
    CHECK(CountFriends(ada) == 2);
    CHECK(ada.Ask(Endpoints::GetOpenOutgoingRequests).empty());

    dot.Ask(Endpoints::MakeFriendRequest, FriendParameter(ada));
    ada.Ask(Endpoints::DenyFriendRequest, FriendParameter(dot));
    CHECK(dot.Ask(Endpoints::GetOpenOutgoingRequests).empty());
    bob.Ask(Endpoints::RemoveFriend, FriendParameter(ada));
    // Bob ended the friendship, but it is gone for Ada too, and only Cyd is left.
    CHECK(CountFriends(ada) == 1);
    CHECK(ada.Refusal(Endpoints::MakeFriendRequest, FriendParameter(ada)) == "400 friend_yourself");
    CHECK(ada.Refusal(Endpoints::MakeFriendCodeFriendRequest, {{"code", "AAAAAAAA"}}) ==
          "400 user_with_code_not_found");
}

TEST_CASE("a search returns the first twenty results and their total number") {
    TestServer server([](Server::Settings& settings) { settings.SearchesPerMinute = 3; });
    const Player ada = server.Join("Ada");
    // Two players more than a search returns, so that the list and the total number differ.
    for (int i = 0; i < 22; ++i) server.Join("Miner_" + std::to_string(i));
    const auto found = ada.Ask(Endpoints::GetFriendSearchResults, {{"name", "mINER_"}});
    CHECK(found.Matches.size() == 20);
    CHECK(found.TotalMatches == 22);
    // In an SQL LIKE pattern "%" would match every name. Here it must be taken literally, and no
    // name contains it.
    CHECK(ada.Ask(Endpoints::GetFriendSearchResults, {{"name", "%"}}).TotalMatches == 0);
    ada.Ask(Endpoints::GetFriendSearchResults, {{"name", "a"}});
    // The fourth search within the same minute, after the three that the settings allow.
    CHECK(ada.Refusal(Endpoints::GetFriendSearchResults, {{"name", "a"}}) == "429");
    server.Pass(std::chrono::minutes(1));
    CHECK(ada.Refusal(Endpoints::GetFriendSearchResults, {{"name", "a"}}) == "200");
}

TEST_CASE("cosmetics and copies of saves belong to their player") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    const Multiplayer::Parameters ofAda{{"userID", std::to_string(ada.ID)}};
    CHECK(bob.Ask(Endpoints::GetEquippedCosmetics, ofAda).CosmeticIDs.empty());
    ada.Ask(Endpoints::SetEquippedCosmetics, {}, {{3, 14}});
    // The second choice replaces the first as a whole instead of adding to it.
    ada.Ask(Endpoints::SetEquippedCosmetics, {}, {{4, 13}});
    CHECK(bob.Ask(Endpoints::GetEquippedCosmetics, ofAda).CosmeticIDs == std::vector{4, 13});
    // The sets lack a second ID, have 4 in second place although it is accepted above only in
    // first place, or contain a number that is out of range.
    for (const std::vector<int32_t>& wrong : {std::vector<int32_t>{3}, {3, 4}, {3, 999}, {-1, 13}}) {
        CHECK(ada.Refusal(Endpoints::SetEquippedCosmetics, {}, {wrong}) == "400 bad_request");
    }

    CHECK_FALSE(ada.Ask(Endpoints::GetCloudSave).has_value());
    // The length is given because the text contains a zero byte, at which the constructor would
    // otherwise stop. The bytes aren't valid UTF-8 either, so they show that saves are kept as raw
    // data.
    const std::string save("\x1f\x8b\0any\xff", 7);
    ada.Ask(Endpoints::PostCloudSave, {}, {save});
    const auto bytes = Base::FromBase64(ada.Ask(Endpoints::GetCloudSave).value().SaveDataBase64);
    CHECK(std::string(bytes.begin(), bytes.end()) == save);
    CHECK_FALSE(bob.Ask(Endpoints::GetCloudSave).has_value());
    // One byte more than 16 MiB.
    CHECK(ada.Refusal(Endpoints::PostCloudSave, {}, {std::string((16 << 20) + 1, 'x')}) == "413");
}

TEST_CASE("players without a chosen portrait get one that is unique in their games") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob"), cyd = server.Join("Cyd");
    const auto look = [&](const Player& player) {
        return ada.Ask(Endpoints::GetEquippedCosmetics, {{"userID", std::to_string(player.ID)}}).CosmeticIDs;
    };
    const int32_t match = ada.Ask(Endpoints::FindSingleGame).MatchID;
    const int32_t given = look(ada).at(0);
    // Bob chooses the very portrait that Ada was given, before he joins her match. A chosen
    // portrait takes precedence, so Ada has to get another one.
    bob.Ask(Endpoints::SetEquippedCosmetics, {}, {{given, 14}});
    for (const Player& other : {bob, cyd}) REQUIRE(other.Ask(Endpoints::FindSingleGame).MatchID == match);
    CHECK(look(bob) == std::vector{given, 14});
    CHECK(look(ada) != std::vector{given});
    CHECK(look(cyd) != std::vector{given});
    CHECK(look(ada) != look(cyd));
}

TEST_CASE("a copy of saves can only be replaced by a device that has read it") {
    TestServer server;
    const Player desk = server.LogIn("ada", "a long secret");
    server.Pass(std::chrono::seconds(1));  // a login at a later time gets a different token
    const Player bag = server.LogIn("ada", "a long secret");
    // The parameter names the copy that the device believes to be stored, by its hash or as
    // "none". The server refuses with 409 if it holds a different one.
    const auto post = [](const Player& device, const std::string& replaced, const std::string& save) {
        return device.Refusal(Endpoints::PostCloudSave, {{"overwrite", replaced}}, {save});
    };
    const auto read = [](const Player& device) { return device.Ask(Endpoints::GetCloudSave).value().SaveDataBase64; };
    CHECK(post(desk, "none", "year 1") == "200");
    CHECK(post(bag, "none", "year 9") == "409");
    // The hash is taken of the Base64 text as it was received, not of the decoded bytes.
    const std::string first = Server::HashSecret(read(desk));
    CHECK(post(desk, first, "year 2") == "200");
    CHECK(post(desk, first, "year 2") == "200");  // repeats the request, as if the first answer had been lost
    // The hash of "year 1" is out of date, since "year 2" is stored by now. The desk's repetition
    // passed only because it sent what was already stored.
    CHECK(post(bag, first, "year 9") == "409");
    CHECK(post(bag, "true", "year 9") == "409");
    // By reading, the second device learns the current hash and may replace the copy. This in turn
    // makes the desk's knowledge out of date.
    const std::string second = Server::HashSecret(read(bag));
    CHECK(post(bag, second, "year 3") == "200");
    CHECK(post(desk, second, "year 9") == "409");
    // "year 3" was the last accepted copy, so none of the refused "year 9" posts has left a trace.
    const auto kept = Base::FromBase64(read(desk));
    CHECK(std::string(kept.begin(), kept.end()) == "year 3");

    // A device that already has the server's copy of the saves only learns that nothing has changed.
    for (const auto& [known, isSent] : {std::pair(second, true), std::pair(Server::HashSecret(read(desk)), false)}) {
        const auto answer = desk.Ask(Endpoints::GetCloudSave, {{"known", known}});
        // There is an answer in both cases, so an empty text for an unchanged copy can't be
        // confused with having no copy at all.
        REQUIRE(answer);
        CHECK(answer->SaveDataBase64.empty() == !isSent);
    }
}

TEST_CASE("news is read from the settings") {
    TestServer quiet, loud([](Server::Settings&settings) {
        settings.Message = "Back at noon";
        settings.NextUpdate = 1'800'003'600;
    });
    // These players have an address but no token, because news must be readable without logging
    // in.
    const Player nobody{.Address = quiet.Address}, other{.Address = loud.Address};
    CHECK(nobody.Ask(Endpoints::GetLatestGameVersion).value().MajorVersion == quiet.Game->Rules.GameVersion());
    CHECK(nobody.Refusal(Endpoints::GetNextUpdate) == "404");
    CHECK(nobody.Ask(Endpoints::GetLatestMotd).MotdItems.empty());
    CHECK(other.Ask(Endpoints::GetNextUpdate).updateTime() == DateTime::FromUnixSeconds(1'800'003'600));
    loud.Pass(std::chrono::hours(24 * 365 * 20));
    CHECK(other.Refusal(Endpoints::GetNextUpdate) == "404");  // the announced time of the update has passed
    // Unlike the announced update, the message doesn't expire.
    CHECK(other.Ask(Endpoints::GetLatestMotd).MotdItems.at(0).Message == "Back at noon");
}
