#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "client/online/MultiplayerManager.hpp"
#include "core/level/Level.hpp"
#include "core/records/Json.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

namespace Gallery {

// The server's answers about a challenge with `Count` results. If OwnRank isn't 0, the result with this rank belongs to
// the player, whose id is 1.
struct FakeChallenge {
    int Count = 0, OwnRank = 0;
    std::string Province = "snow";
    int Hours = 24;

    using PlayerScore = Gushmere::Client::Models::PlayerScore;

    PlayerScore GetScore(int rank) const {
        constexpr const char* Names[] = {"Delphine_III", "石油大王", "Bo", "Florence", "Ezra",  "Gwen",
                                         "Humphrey",     "老王",     "Cy", "Mathilda", "Isidor"};
        const bool isOwn = rank == OwnRank, isDeep = Province == "deepmode";
        const std::string name = isOwn ? "Ada" : Names[static_cast<size_t>(rank - 1) % std::size(Names)];
        return {rank,
                name,
                std::max(48210 / (rank + 2) * 3, 250),
                isDeep ? std::max(9990 - rank * 120, 200) : 0,
                isOwn ? 1 : rank + 1,
                Gushmere::Level::LATEST_REPLAY_VERSION};
    }
    std::vector<PlayerScore> GetPage(int page) const {
        std::vector<PlayerScore> scores;
        for (int rank = page * 10 + 1; rank <= std::min(Count, page * 10 + 10); ++rank)
            scores.push_back(GetScore(rank));
        return scores;
    }

    void Tell(FakeServer::Answers& answers) const {
        using namespace Gushmere;
        constexpr int64_t Hour = 3600 * DateTime::TicksPerSecond;
        const int64_t end = DateTime::Now().Ticks + Hour * 7 + Hour / 3 + 20 * DateTime::TicksPerSecond;
        answers["/challenge/current"] = {
            ToJson(Client::Models::GetChallengeInfo{7, GetPage(0), Province, "gushmere", end - Hours * Hour, end})};
        const PlayerScore own = GetScore(std::max(OwnRank, 1));
        answers["/challenge/score"] = {
            ToJson(Client::Models::GetChallengeScore{1, 7, 1, own.Score, own.Depth, OwnRank}), OwnRank > 0 ? 200 : 404};

        constexpr const char* Provinces[] = {"desert", "island", "fertile", "volcano", "valley"};
        std::vector<Client::Models::GetChallenge> all{{7, end - Hours * Hour, end, Province}};
        for (int i = 1; i < 10; ++i) {
            const int64_t ended = end - (Hours + 24 * (i - 1)) * Hour;
            all.push_back({7 - i, ended - 24 * Hour, ended, Provinces[i % 5]});
        }
        answers["/challenge/"] = {"[]"};  // all other challenges have no results
        answers["/challenge/?"] = {ToJson(all)};
        answers["/challenge/6/top/numrows"] = {ToJson(Client::Models::RowCount{})};
        answers["/challenge/7/top/numrows"] =
            answers["/challenge/7/my/numrows"] = {ToJson(Client::Models::RowCount{Count})};
        const int ownPage = (std::max(OwnRank, 1) - 1) / 10;
        for (const int page : {0, 1, ownPage}) {
            answers["/challenge/7/top/?offset=" + std::to_string(page * 10)] = {ToJson(GetPage(page))};
        }
        answers["/challenge/7/my/?"] = {ToJson(Client::Models::MyNearHighscore{GetPage(ownPage), ownPage})};
        if (OwnRank == 0) answers["/challenge/7/my/?"] = {"challenge_not_submitted_score", 400};
    }
};

}  // namespace Gallery
