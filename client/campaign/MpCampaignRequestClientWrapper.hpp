#pragma once
#include <stdexcept>
#include <string_view>

#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/async/Promise.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

// A request about an online campaign that failed. If the caller handles the error, the player stays in the current
// scene; otherwise the online menu opens.
class CampaignRequestError : public Engine::HttpError {
public:
    CampaignRequestError(const HttpError& error, int game, std::string_view question)
        : HttpError(error), CampaignGameID(game), Question(question) {}
    int CampaignGameID;
    std::string_view Question;  // the name of the requested endpoint

    // Returns whether an AI has taken the player's seat. Status 404 doesn't always prove this: for some requests, it
    // can also mean that the game hasn't reached that year yet.
    bool IsSeatLost() const;
    // Returns the reason why the player can't continue this game, or an empty text if they can try again later.
    std::string ExplainEnd() const;
};

// Sends requests about an online campaign to the server that plays it. If the game has moved to another server, finds
// that server and repeats the request. A request always refers to the same game, even if another one is opened
// meanwhile.
//
//   MpCampaignRequestClientWrapper::Ask(Endpoints::LoanMoney, {{"game", game}, {"units", "2"}});
class MpCampaignRequestClientWrapper {
public:
    static constexpr int MIGRATING_CODE = 491, GAME_NOT_FOUND_ON_CAMPAIGN_SERVER_CODE = MIGRATING_CODE;
    static constexpr float RETRY_DELAY = 3;  // seconds of real time until a failed request is repeated
    static constexpr int MAX_RETRIES = 5;

    struct Game {
        int ID;
        std::string Server;
        std::string_view Question;
        std::string Player = MultiplayerManager::Instance()->GetPlayer();  // the account that sends the request
    };
    static Game OpenGame(std::string_view question);

    template <class Request, class Answer>
    static Engine::Promise<MultiplayerManager::AnswerOf<Answer>> Ask(
        const Multiplayer::Endpoint<Request, Answer>& endpoint, const Multiplayer::Parameters& parameters,
        const std::type_identity_t<Request>& sent = {}, RequestHelper how = {}) {
        return AskAbout(OpenGame(endpoint.Name), endpoint, parameters, sent, how);
    }
    // Sends a request about any of the player's games, even if another game is open.
    template <class Request, class Answer>
    static Engine::Promise<MultiplayerManager::AnswerOf<Answer>> AskAbout(
        const Game& game, const Multiplayer::Endpoint<Request, Answer>& endpoint,
        const Multiplayer::Parameters& parameters, const std::type_identity_t<Request>& sent = {},
        RequestHelper how = {}) {
        using Result = MultiplayerManager::AnswerOf<Answer>;
        if (game.ID < 0 && endpoint.Path.find("{game}") != std::string_view::npos)
            return Engine::Promise<Result>::Rejected(std::runtime_error("The campaign isn't open any more."));
        const auto ask = [endpoint, parameters, sent, how](const std::string& server) mutable {
            how.Server = server;
            return MultiplayerManager::Instance()->Ask(endpoint, parameters, sent, how);
        };
        return Try<Result>(ask, game, MAX_RETRIES);
    }

private:
    template <class Result>
    using Question = std::function<Engine::Promise<Result>(const std::string& server)>;

    template <class Result>
    static Engine::Promise<Result> Try(const Question<Result>& ask, const Game& game, int retries) {
        return Recover(ask(game.Server), Engine::NoOwner, [ask, game, retries](const std::exception& error) {
            return FindNewServer(error, game, retries).Then(Engine::NoOwner, [=](const std::string& server) {
                return Try<Result>(ask, {game.ID, server, game.Question, game.Player}, retries - 1);
            });
        });
    }

    // Returns the server to which the game has moved. Fails if the request has failed for another reason, or too often.
    // Handles the current exception, so it must be called within a catch block.
    static Engine::Promise<std::string> FindNewServer(const std::exception& error, const Game& game, int retries);
};

}  // namespace Gushmere::Client
