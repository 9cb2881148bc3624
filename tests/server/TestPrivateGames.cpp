/*
 * Checks private campaigns and private levels from the invitation to the result, using the
 * requests that a player's client sends. Each case starts its own server, lets players join, and
 * takes the lobby or match number from one answer to use it in the next request. A lobby becomes a
 * game once everybody has accepted. A declined one stays listed, and for a level its host can then
 * start without that player or invite another.
 */
#include <algorithm>

#include "tests/Test.hpp"
#include "tests/server/CampaignPlayer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

TEST_CASE("a private game begins when all have accepted, and ends if one declines") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob"), cyd = server.Join("Cyd");
    Models::MakePrivateRoom room;
    room.UserIDs = {ada.ID, bob.ID, cyd.ID};
    room.CampaignName = "gushmere_mpmap";
    ada.Ask(Endpoints::MakePrivateRoom, {}, room);
    const auto invites = bob.Ask(Endpoints::GetRoomInvites);
    REQUIRE(invites.Lobbies.size() == 1);
    const auto& lobby = invites.Lobbies[0];
    CHECK(lobby.CreatorName == "Ada");
    CHECK(lobby.Users.size() == 3);
    // The host counts as accepted from the start, so only Bob and Cyd have to answer.
    CHECK(lobby.Users[0].Accepted);
    // The request set neither the money nor the timer, so these are the default values.
    CHECK(lobby.MpCampaignSettings->StartingMoney == 20000);
    CHECK(lobby.MpCampaignSettings->TurnTimerMinutes == 48 * 60);
    const Multiplayer::Parameters where{{"lobby", std::to_string(lobby.ID)}};

    // Dot wasn't invited, and Bob uses the request for levels with the lobby of a campaign. Both
    // get the answer for a lobby that doesn't exist.
    CHECK(server.Join("Dot").Refusal(Endpoints::AcceptInvite, where) == "404");
    CHECK(bob.Refusal(Endpoints::AcceptSingleGameInvite, where) == "404");
    bob.Ask(Endpoints::AcceptInvite, where);
    // Cyd hasn't answered yet, so there must be no game.
    CHECK(ada.Ask(Endpoints::GetActiveCampaigns).empty());
    cyd.Ask(Endpoints::AcceptInvite, where);
    CHECK(cyd.Refusal(Endpoints::AcceptInvite, where) == "200");  // a repeated request succeeds, but changes nothing
    const auto game = ada.Ask(Endpoints::GetActiveCampaigns).at(0);
    CHECK(game.QueueType == Models::QueueType::Private);
    CHECK(game.Money == 20000);
    // Three people and a bot, which takes the last place. The request left EnableAI at its
    // default.
    CHECK(game.PlayerStatuses.size() == 4);
    CHECK(game.PlayerStatuses[3].IsBot);
    CHECK(ada.Ask(Endpoints::GetRoomInvites).Lobbies.empty());

    room.EnableAI = false;
    // The list may contain the host, as above, or leave her out, as here. Either way Ada comes
    // first and Bob is Users.at(1).
    room.UserIDs = {bob.ID};
    // The server adjusts values beyond its limits instead of refusing them: INT32_MAX becomes
    // 100,000, and 1 minute becomes 60.
    room.StartingMoney = INT32_MAX;
    room.TurnTimerMinutes = 1;  // too short for a guest to play a year
    ada.Ask(Endpoints::MakePrivateRoom, {}, room);
    // An invitation names the values with which the game will begin.
    const auto settings = bob.Ask(Endpoints::GetRoomInvites).Lobbies.at(0).MpCampaignSettings;
    CHECK(settings->StartingMoney == 100'000);
    CHECK(settings->TurnTimerMinutes == 60);
    const Multiplayer::Parameters second{
        {"lobby", std::to_string(bob.Ask(Endpoints::GetRoomInvites).Lobbies.at(0).ID)}};
    bob.Ask(Endpoints::DeclineInvite, second);
    // The declined lobby remains visible to the host, and a later attempt to accept it gets an
    // error that names the reason.
    CHECK(ada.Ask(Endpoints::GetRoomInvites).Lobbies.at(0).Users.at(1).Declined);
    CHECK(bob.Refusal(Endpoints::AcceptInvite, second) == "400 privategame_declined");

    ada.Ask(Endpoints::MakePrivateRoom, {}, room);
    const auto open = bob.Ask(Endpoints::GetRoomInvites).Lobbies;
    // Bob's list still contains the lobby that he declined, so the test looks for the other one.
    const auto third = std::ranges::find_if(open, [](const auto& one) { return !one.Users.at(1).Declined; });
    // The campaign existed when Ada sent the invitation. Accepting must check it again and answer
    // with an error instead of starting a game.
    server.OpenStore().Do("UPDATE lobbies SET Wish = REPLACE(Wish, 'gushmere_mpmap', 'removed')");  // as by an update
    CHECK(bob.Refusal(Endpoints::AcceptInvite, {{"lobby", std::to_string(third->ID)}}) == "400 bad_request");

    room.UserIDs = {};
    CHECK(ada.Refusal(Endpoints::MakePrivateRoom, {}, room) == "400 privategame_wrong_number");
    // No player has this ID. The error differs from the one for an empty list.
    room.UserIDs = {99};
    CHECK(ada.Refusal(Endpoints::MakePrivateRoom, {}, room) == "400 user_with_name_not_found");
}

TEST_CASE("after a declined invitation the host can start without that player or invite another one") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob"), cyd = server.Join("Cyd"), dot = server.Join("Dot");
    const auto find = [](const Player& player) { return player.Ask(Endpoints::GetRoomInvites).SingleGameLobbies; };
    // Names Ada's first open lobby in a parameter. The same ID serves as "lobby" to answer or
    // start it, and as "replaces" to put another invitation in its place.
    const auto of = [&](const char* name) {
        return Multiplayer::Parameters{{name, std::to_string(find(ada).at(0).ID)}};
    };
    const Models::MakePrivateSingleGame wish{{bob.ID, cyd.ID}, 1234567892, "plains", 12000, 800, 2, 0};
    // Creates the situation in which each part begins: Cyd has declined, Bob has accepted, and the
    // lobby waits for Ada's decision. Ada must have no other open lobby at this point, because the
    // parameters name the first one in her list.
    const auto invite = [&] {
        ada.Ask(Endpoints::MakePrivateSingleGame, {}, wish);
        cyd.Ask(Endpoints::DeclineSingleGameInvite, of("lobby"));
        bob.Ask(Endpoints::AcceptSingleGameInvite, of("lobby"));
        CHECK(find(bob).at(0).Users.at(1).Accepted);
    };
    const auto countGames = [](const Player& player) { return player.Ask(Endpoints::GetActiveSingleGames).size(); };

    invite();
    // Kept in a variable, because the repeated request below must name the same lobby even after
    // its game has begun.
    const auto where = of("lobby");
    // Only the host may start without the others. Bob gets the same answer as for an unknown
    // lobby.
    CHECK(bob.Refusal(Endpoints::StartWithoutDeclined, where) == "404");
    // Sends the request twice, as after a lost answer. The second one succeeds too, but Bob still
    // has a single game.
    for (int sent = 0; sent < 2; ++sent) CHECK(ada.Refusal(Endpoints::StartWithoutDeclined, where) == "200");
    CHECK(countGames(bob) == 1);
    CHECK(countGames(cyd) == 0);

    invite();
    auto other = wish;
    other.UserIDs = {bob.ID, dot.ID};
    // Stored before the replacement, since Ada's first lobby is a different one afterwards.
    const auto former = of("replaces");
    CHECK(dot.Refusal(Endpoints::MakePrivateSingleGame, former, other) == "404");
    // The repetition must not create another lobby, which the next check proves.
    for (int sent = 0; sent < 2; ++sent) ada.Ask(Endpoints::MakePrivateSingleGame, former, other);
    REQUIRE(find(ada).size() == 1);
    CHECK(find(cyd).empty());
    // The level is unchanged, so Bob's acceptance carries over, and the match begins as soon as
    // Dot accepts.
    CHECK(find(bob).at(0).Users.at(1).Accepted);
    dot.Ask(Endpoints::AcceptSingleGameInvite, of("lobby"));
    CHECK(countGames(bob) == 2);

    invite();
    other.OilSupply -= 1000;  // the level now differs from the one that the player accepted
    ada.Ask(Endpoints::MakePrivateSingleGame, of("replaces"), other);
    CHECK_FALSE(find(bob).at(0).Users.at(1).Accepted);
    // The host declines her own invitation, which ends it for all. Bob still finds the lobby but
    // can no longer accept.
    ada.Ask(Endpoints::DeclineSingleGameInvite, of("lobby"));
    CHECK(bob.Refusal(Endpoints::AcceptSingleGameInvite, {{"lobby", std::to_string(find(bob).at(0).ID)}}) ==
          "400 privategame_declined");
}

TEST_CASE("two friends choose a level, play it, and see the same result") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    Models::MakePrivateSingleGame wish{{ada.ID, bob.ID}, 1234567892, "plains", 12000, 800, 2, 0};
    auto unfair = wish;
    // Unlike the starting money of a campaign, an excessive oil supply is refused and not
    // adjusted.
    unfair.OilSupply = 1'000'000;
    CHECK(ada.Refusal(Endpoints::MakePrivateSingleGame, {}, unfair) == "400 bad_request");
    ada.Ask(Endpoints::MakePrivateSingleGame, {}, wish);
    const auto lobby = bob.Ask(Endpoints::GetRoomInvites).SingleGameLobbies.at(0);
    CHECK(lobby.SingleGameLevelInfo->Seed == wish.Seed);
    bob.Ask(Endpoints::AcceptSingleGameInvite, {{"lobby", std::to_string(lobby.ID)}});
    // Ada, as the host, needs no acceptance of her own, so Bob's alone has started the match.
    const int match = ada.Ask(Endpoints::GetActiveSingleGames).at(0).MatchID;
    const Multiplayer::Parameters where{{"match", std::to_string(match)}};
    const auto level = bob.Ask(Endpoints::GetSingleGameInfo, where);
    CHECK(level.OilSupply == wish.OilSupply);
    // One result isn't enough to complete the match. The two play in different styles, so the
    // comparison at the end doesn't depend on equal recordings.
    ada.Ask(Endpoints::SubmitSingleGame, where, PlayMatch(server, level, "sound"));
    CHECK_FALSE(ada.Ask(Endpoints::GetActiveSingleGames).at(0).Completed);
    bob.Ask(Endpoints::SubmitSingleGame, where, PlayMatch(server, level, "lean"));
    CHECK(bob.Ask(Endpoints::GetActiveSingleGames).at(0).Completed);
    // Comparing the whole answers as JSON reveals a difference in any field that it contains.
    const auto show = [&](const Player& player) { return ToJson(player.Ask(Endpoints::GetMatchResult, where)); };
    CHECK(show(ada) == show(bob));
}

TEST_CASE("a player who leaves a private level doesn't delay the others") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    ada.Ask(Endpoints::MakePrivateSingleGame, {}, {{bob.ID}, 1234567892, "plains", 12000, 800, 2, 0});
    const int lobby = bob.Ask(Endpoints::GetRoomInvites).SingleGameLobbies.at(0).ID;
    bob.Ask(Endpoints::AcceptSingleGameInvite, {{"lobby", std::to_string(lobby)}});
    const Multiplayer::Parameters where{
        {"match", std::to_string(ada.Ask(Endpoints::GetActiveSingleGames).at(0).MatchID)}};
    ada.Ask(Endpoints::SubmitSingleGame, where, PlayMatch(server, ada.Ask(Endpoints::GetSingleGameInfo, where)));
    // Ada's result is already stored, so Bob's place is the last open one. Leaving settles it
    // without a result.
    bob.Ask(Endpoints::LeaveSingleGame, where);
    CHECK(ada.Ask(Endpoints::GetActiveSingleGames).at(0).Completed);
}

TEST_CASE("in each private campaign and difficulty, every player gets a first land") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    for (const char* name : {"gushmere_mpmap", "gushmere", "vantrel"}) {
        for (const int difficulty : {10, 20, 30}) {
            // If a check fails, doctest prints the captured name and difficulty, which tell the
            // nine combinations apart.
            CAPTURE(name);
            CAPTURE(difficulty);
            ada.Ask(Endpoints::MakePrivateRoom, {}, {{bob.ID}, name, difficulty, -1, -1, true});
            const int lobby = bob.Ask(Endpoints::GetRoomInvites).Lobbies.at(0).ID;
            bob.Ask(Endpoints::AcceptInvite, {{"lobby", std::to_string(lobby)}});
            server.Pass(1s);  // lets the next game begin later, since the latest is listed first
            CHECK(ada.Ask(Endpoints::GetActiveCampaigns).at(0).HaveEstate);
        }
    }
}
