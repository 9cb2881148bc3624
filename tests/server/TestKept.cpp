#include <filesystem>
#include <fstream>

#include "base/Binary.hpp"
#include "base/Files.hpp"
#include "base/Keys.hpp"
#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"
#include "tests/server/CampaignPlayer.hpp"
#include "tests/server/PostgresServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;

namespace {

// The files of a server from before accounts had marks, one for each kind of database. Ada came by her key and has
// played a year and a level, Bob by his secret; they are friends, and he has invited her.
void LayOut(const std::string& folder, const std::string& database) {
    namespace fs = std::filesystem;
    const fs::path kept = SourceFolder + "/tests/server/kept/" + (WantsPostgres() ? "postgresql" : "sqlite");
    fs::copy_file(kept / "token.key", folder + "/token.key");
    const std::string file = WantsPostgres() ? "/server.sql" : "/server.db";
    const std::string packed = Base::ReadText(kept.string() + file + ".gz");
    const auto bytes =
        Base::GzipDecompress({reinterpret_cast<const uint8_t*>(packed.data()), packed.size()}, 100 << 20);
    std::ofstream(folder + file, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
    if (WantsPostgres()) {
        REQUIRE(std::system(("psql --quiet --output=/dev/null '" + database + "' < " + folder + file).c_str()) == 0);
    }
}

}  // namespace

TEST_CASE("a server goes on with the database of an older one: accounts, games and whoever is logged in") {
    TestServer server([](Server::Settings& settings) { settings.Alone = true; }, LayOut);
    server.DoChores();  // takes over the games of the server that was
    std::ifstream tokens(SourceFolder + "/tests/server/kept/" + (WantsPostgres() ? "postgresql" : "sqlite") +
                         "/tokens");
    Player ada{.Address = server.Address}, bob = ada;
    tokens >> ada.Token >> bob.Token;
    CHECK(bob.Ask(Endpoints::GetFriends).at(0).Username == "Ada");
    const auto asked = ada.Ask(Endpoints::GetLoginQuestion);
    const Base::SigningKey key("ada" + asked.Server);
    const auto login =
        ada.Ask(Endpoints::LogInWithKey, {}, {key.Public, asked.Question, key.Sign(asked.Text()), "4711", "", {}});
    CHECK_FALSE(login.UserCreated);
    CHECK(login.UserName == "Ada");
    CHECK(server.Join("Bob").Refusal(Endpoints::GetFriends) == "200");

    for (const std::string& token : {ada.Token, login.AuthToken}) {
        ada.Token = token;
        ada.ID = login.UserID;
        CHECK(ada.Ask(Endpoints::GetCloudSave).has_value());
        CHECK(ada.Ask(Endpoints::GetActiveSingleGames).at(0).PlayedLevel);
        CHECK(ada.Ask(Endpoints::GetRoomInvites).SingleGameLobbies.size() == 1);
        CampaignPlayer game(ada, ada.Ask(Endpoints::GetActiveCampaigns).at(0).ID);
        CHECK(game.Act());
    }
    server.DoChores();

    // Her token is worth nothing to whoever gets her number after her.
    ada.Ask(Endpoints::DeleteUserData);
    server.DoChores();
    const Player eve = server.Join("Eve");
    server.OpenStore().Do("UPDATE users SET ID = ? WHERE ID = ?", login.UserID, eve.ID);
    CHECK(ada.Refusal(Endpoints::GetFriends) == "401");
}
