#include "tests/Test.hpp"
#include "tests/server/TestServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

TEST_CASE("an account is created by the first login, and requires its secret afterwards") {
    TestServer server;
    const Player ada = server.LogIn("4711", "sesame");
    CHECK(ada.FriendCode.size() == 8);
    CHECK(server.LogIn("4711", "sesame").ID == ada.ID);
    CHECK_THROWS_WITH_AS(server.LogIn("4711", "guess"), "AuthHalvaneUser: 401 ", Refused);
    CHECK_FALSE(ada.Ask(Endpoints::RequestHalvaneUser, {}, {"4711", "guess", "", ""}).UserCreated);
    CHECK(server.LogIn("4711", "sesame").ID == ada.ID);  // a second login returns the same account
}

TEST_CASE("a token is valid for a week, on this server, and only unchanged") {
    TestServer server, other;
    Player ada = server.Join("Ada");
    const auto isValid = [](const Player& player) {
        return player.Refusal(Endpoints::ValidateCurrentSession) == "200";
    };
    CHECK(isValid(ada));
    const std::string token = ada.Token;
    const size_t dot = token.find('.'), lastDot = token.rfind('.');
    // The header {"alg":"none"}, which some libraries accept without a signature.
    const std::string unsignedToken = "eyJhbGciOiJub25lIn0" + token.substr(dot, lastDot - dot) + ".";
    std::string changed = token;
    changed[dot + 20] = changed[dot + 20] == 'A' ? 'B' : 'A';
    for (const std::string& forged : {std::string(), std::string("."), std::string(".."), unsignedToken, changed,
                                      token + "A", token.substr(0, lastDot + 1), other.Join("Ada").Token}) {
        CAPTURE(forged);
        ada.Token = forged;
        CHECK_FALSE(isValid(ada));
    }
    ada.Token = token;
    server.Pass(7 * 24h - 1s);
    CHECK(isValid(ada));
    server.Pass(2s);
    CHECK_FALSE(isValid(ada));
}

TEST_CASE("names are validated, unique regardless of case, and reserved for a week") {
    TestServer server;
    const Player ada = server.Join("Ädä");
    server.Join("Cyd D");
    for (const char* name : {"Ada", "Alina"}) server.Join(name);
    const Player bo = server.LogIn("bo", "secret");
    const auto ask = [](const Player& player, const char* name) {
        return player.Refusal(Endpoints::RequestHalvaneUsername, {}, {name, 1, ""});
    };
    const std::pair<const char*, const char*> names[] = {
        {"Bo", "400 username_wrong_length"},
        {"thirteen long", "400 username_wrong_length"},
        {"12345", "400 register_username_only_numbers"},
        {"Bo\tB", "400 username_invalid_characters"},
        {"Bo\xC2\x85"
         "B",
         "400 username_invalid_characters"},
        {"    ", "400 username_invalid_characters"},
        {"Bo\u0485bo", "400 username_invalid_characters"},  // marks that are barely visible on Latin letters
        {"Bo\u3099bo", "400 username_invalid_characters"},
        {"Bo\xF0\x9F\x98\x80", "400 username_invalid_characters"},
        {"äDÄ", "400 already_in_use"},
        {"Ä\u00ADdä", "400 already_in_use"},
        {"Cyd\u00A0\u3000D", "400 already_in_use"},
        {"王", "400 username_wrong_length"},
        {"김", "400 username_wrong_length"},
        {"\u0410da", "400 username_mixes_scripts"},          // a name with a Cyrillic A
        {"AIina", "400 username_looks_taken"},               // a name with a capital i in place of the l
        {"\u0410\u0501\u0430", "400 username_looks_taken"},  // a name that consists entirely of Cyrillic letters
        {"李明", "200"},
        {"李明", "200"},
        {"Bobo", "400 already_has_username"},
    };
    for (const auto& name : names) {
        CAPTURE(name.first);
        CHECK(ask(bo, name.first) == name.second);
    }
    CHECK(ask(server.LogIn("ji", "secret"), "지우") == "200");
    CHECK(ask(server.LogIn("wang", "secret"), "Wang 王") == "200");
    CHECK(ask(server.LogIn("olga", "secret"), "Ольга") == "200");
    CHECK(ada.Ask(Endpoints::FindUserID, {{"displayname", "李明"}}).UserID == bo.ID);
    CHECK(ada.Ask(Endpoints::FindUser, {{"id", std::to_string(bo.ID)}}).DisplayName == "李明");
    CHECK(ada.Refusal(Endpoints::FindUserID, {{"displayname", "Cy"}}) == "400 user_with_name_not_found");

    const auto change = [](const Player& player, const char* name) {
        return player.Refusal(Endpoints::PostUsernameChange, {}, {name, 1, ""});
    };
    CHECK(change(bo, "Bobo") == "200");
    CHECK(change(bo, "Bobo") == "200");
    CHECK(change(bo, "Bobobo") == "400 username_changed_lately");
    CHECK_FALSE(bo.Ask(Endpoints::GetTimerAllowsUsernameChange));
    CHECK(bo.Ask(Endpoints::GetUsernameChangeTimeRemaining) == 7);
    server.Pass(7 * 24h);
    CHECK(change(server.LogIn("bo", "secret"), "Bobobo") == "200");
}

TEST_CASE("a banned player can log in to be told so, but do nothing else; unknown players have to log in") {
    TestServer server;
    const Player ada = server.Join("Ada");
    server.OpenStore().Do("UPDATE users SET Blocked = 1 WHERE ID = ?", ada.ID);
    CHECK(ada.Ask(Endpoints::AuthHalvaneUser, {}, {"account of Ada", "secret of Ada", "", ""}).Blocked);
    CHECK(ada.Refusal(Endpoints::ValidateCurrentSession) == "403 login_blocked");
    server.OpenStore().Do("DELETE FROM users WHERE ID = ?", ada.ID);
    CHECK(ada.Refusal(Endpoints::ValidateCurrentSession) == "401");
}

TEST_CASE("players can't choose their number, because it could be another player's") {
    TestServer server;
    for (const char* id : {"1987654321", "7", "2147483648", "12x", "-5", "0"}) {
        const int number = server.LogIn(id, "secret").ID;
        CHECK(number > 0);
        CHECK(std::to_string(number) != id);
    }
}

TEST_CASE("the host names the administrators by their friend codes") {
    TestServer server([](Server::Settings& settings) { settings.Administrators = {"ADASC0DE"}; });
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    const auto ban = [&] { return ada.Refusal(Endpoints::BanUser, {{"userid", std::to_string(bob.ID)}}); };
    CHECK(ban() == "403");
    server.OpenStore().Do("UPDATE users SET FriendCode = 'ADASC0DE' WHERE ID = ?", ada.ID);
    CHECK(ban() == "200");
    CHECK(bob.Refusal(Endpoints::GetFriends) == "403 login_blocked");
}
