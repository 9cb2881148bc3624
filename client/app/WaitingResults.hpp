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

// Finished online levels that wait for their server. Each stays on the disk, apart for every server and account, until
// that server has booked it or has named a reason why it never will. Any other failure, such as the error page of a
// proxy, means that it is sent again later. A server books a result once, however often it arrives.
class WaitingResults : public Singleton<WaitingResults> {
public:
    enum class Kind { Challenge, Match, CampaignYear };
    struct Game {
        WaitingResults::Kind Kind{};
        int ID = 0;
        std::string Server{};  // that plays it; empty: the chosen one
    };
    using Result = std::variant<ChallengeSubmission, LevelProgressData>;

    // Sends a result that is already saved. Resolves with true once the server has booked it, and with false if the
    // server refuses it for good: the player has been told why. Fails if the result keeps waiting; it is then sent
    // again by itself while a menu is open. Calls while an answer is awaited get the same promise.
    Engine::Promise<bool> Send(const Game& game, const Result& result);

    // Send what waits for the listed games. Return what the player earned in levels that their server doesn't know yet,
    // by match or campaign.
    std::map<int, int> SendListed(const std::vector<Models::SingleGameInfo>& games);
    std::map<int, int> SendListed(const std::vector<Models::ActiveCampaign>& campaigns);
    void SendChallenge();  // the score that waits, of whichever challenge

    static bool IsChallengeWaiting(int challengeID);
    static std::optional<LevelProgressData> FindMatch(int match);  // its finished level, if that waits

    Base::Event<WaitingResults, Game> Settled;  // its result waits no more

private:
    using Place = std::tuple<std::string, Kind, int>;  // the server with the player's account there, and the game
    struct Attempt {
        Engine::Promise<bool> Answer;
        std::string Server;
        float Pause = 2;  // seconds until the next one
        int Number = 0;
    };
    static Place GetPlace(const Game& game);
    void SendAgain(const Game& game, const Result& result);
    void TryLater(const Place& place, const Game& game, const Result& result);
    const std::optional<LevelProgressData>& Look(const Game& game);

    std::map<Place, Attempt> attempts;                         // the last one for each result that waits
    std::map<Place, std::optional<LevelProgressData>> levels;  // as read from the disk: the boards ask all the time
};

}  // namespace Gushmere::Client
