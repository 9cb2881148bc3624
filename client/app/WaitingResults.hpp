#pragma once
#include <map>
#include <optional>
#include <string>
#include <tuple>
#include <variant>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "client/online/MultiplayerManager.hpp"

namespace Gushmere::Client {

// Sends finished online levels to their servers. Each result stays on the disk, separately for every server and
// account, until the server has accepted it or refused it for good. After any other failure, such as a proxy's error
// page, the result is sent again later. A server counts a result only once, however often it arrives.
class WaitingResults : public Singleton<WaitingResults> {
public:
    enum class Kind { Challenge, Match, CampaignYear };
    struct Game {
        WaitingResults::Kind Kind{};
        int ID = 0;
        std::string Server{};  // the server that runs the game; if empty, the one the player has chosen
    };
    using Result = std::variant<ChallengeSubmission, LevelProgressData>;

    // Sends a result that is already saved. Resolves with true if the server accepts the result. Resolves with false if
    // the server refuses it for good, after telling the player why, or if the player logs out; the next login sends it
    // again. Fails for any other reason; the result is then sent again automatically while a menu is open. Calls during
    // a request return the same promise.
    Engine::Promise<bool> Send(const Game& game, const Result& result);

    // Sends the waiting results of the listed games. For each match or campaign, returns how much the player has earned
    // in levels that the server doesn't know yet.
    std::map<int, int> SendListed(const std::vector<Models::SingleGameInfo>& games);
    std::map<int, int> SendListed(const std::vector<Models::ActiveCampaign>& campaigns);
    void SendChallenge();  // sends the score of a finished challenge, if one is waiting

    // Returns the text for a player whose result waits because of this error.
    static std::string DescribeDelay(const std::exception& error);
    static bool IsChallengeWaiting(int challengeID);
    // Returns the match's finished level if its result hasn't been accepted or refused yet.
    static std::optional<LevelProgressData> FindMatch(int match);

    Base::Event<WaitingResults, Game> Settled;  // raised when a game's result has been accepted or refused for good

private:
    // Identifies a result: the server and the player's account, the kind of game, and the game's id.
    using Place = std::tuple<std::string, Kind, int>;
    struct Attempt {
        Engine::Promise<bool> Answer;
        std::string Server;
        float Pause = 2;  // seconds until the next attempt
        int Number = 0;
    };
    static Place GetPlace(const Game& game);
    void SendAgain(const Game& game, const Result& result);
    void TryLater(const Place& place, const Game& game, const Result& result);
    const std::optional<LevelProgressData>& Look(const Game& game);

    std::map<Place, Attempt> attempts;  // the last attempt to send each waiting result
    // The finished levels on the disk. They are kept in memory because the lists of games often ask for them.
    std::map<Place, std::optional<LevelProgressData>> levels;
};

}  // namespace Gushmere::Client
