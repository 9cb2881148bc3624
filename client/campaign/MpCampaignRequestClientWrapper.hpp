#pragma once
#include "client/online/MultiplayerManager.hpp"
#include "engine/async/Promise.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

// A question about an online campaign that failed. Who handles it keeps the player where he is; if nobody does, he is
// taken to the online menu.
class CampaignRequestError : public Engine::HttpError {
public:
    CampaignRequestError(const HttpError& error, int game, std::string_view question)
        : HttpError(error), CampaignGameID(game), Question(question) {}
    int CampaignGameID;
    std::string_view Question;  // the endpoint's name

    // A machine has it. Other questions are answered 404 as well, by games that haven't come so far yet.
    bool IsSeatLost() const;
    // Why the player can't go on in this game, in words; empty: he may, later.
    std::string ExplainEnd() const;
};

// Every question about an online campaign, to the server that plays it. When that one answers that the game has moved,
// it is looked for and asked again. A question keeps to its own game, whichever is opened meanwhile.
//
//   MpCampaignRequestClientWrapper::Ask(Endpoints::LoanMoney, {{"game", game}, {"units", "2"}});
class MpCampaignRequestClientWrapper {
public:
    static constexpr int MIGRATING_CODE = 491;
    static constexpr float RETRY_DELAY = 3;  // seconds of real time
    static constexpr int MAX_RETRIES = 5;

    struct Game {
        int ID;
        std::string Server;
        std::string_view Question;
        std::string Player = MultiplayerManager::Instance()->GetPlayer();  // who asks
    };
    static Game OpenGame(std::string_view question);

    template <class Request, class Answer>
    static Engine::Promise<MultiplayerManager::AnswerOf<Answer>> Ask(
        const Multiplayer::Endpoint<Request, Answer>& endpoint, const Multiplayer::Parameters& parameters,
        const std::type_identity_t<Request>& sent = {}, RequestHelper how = {}) {
        return AskAbout(OpenGame(endpoint.Name), endpoint, parameters, sent, how);
    }
    // Also of a game that isn't open.
    template <class Request, class Answer>
    static Engine::Promise<MultiplayerManager::AnswerOf<Answer>> AskAbout(
        const Game& game, const Multiplayer::Endpoint<Request, Answer>& endpoint,
        const Multiplayer::Parameters& parameters, const std::type_identity_t<Request>& sent = {},
        RequestHelper how = {}) {
        using Result = MultiplayerManager::AnswerOf<Answer>;
        const auto ask = [endpoint, parameters, sent, how](const std::string& server) mutable {
            how.Server = server;
            return MultiplayerManager::Instance()->Ask(endpoint, parameters, sent, how);
        };
        Engine::Promise<Result> result;
        Try<Result>(ask, result, game, MAX_RETRIES);
        return result;
    }

private:
    template <class Result>
    using Question = std::function<Engine::Promise<Result>(const std::string& server)>;

    template <class Result>
    static void Try(const Question<Result>& ask, Engine::Promise<Result> result, const Game& game, int retries) {
        const auto tryAgain = [ask, result, game, retries](const std::string& server) {
            Try<Result>(ask, result, {game.ID, server, game.Question, game.Player}, retries - 1);
        };
        const auto giveUp = [result](std::exception_ptr failure) mutable { result.Reject(failure); };
        const auto sent = ask(game.Server);
        const auto passOn = [sent, result, game, retries, tryAgain, giveUp]() mutable {
            try {
                Settle(result, sent);
            } catch (const std::exception& error) {
                HandleException(error, game, retries, tryAgain, giveUp);
            }
        };
        sent.Finally(Engine::NoOwner, passOn).Catch(Engine::NoOwner, [](const std::exception&) {});
    }
    // Throws what the answer failed with.
    template <class Result>
    static void Settle(Engine::Promise<Result>& result, const Engine::Promise<Result>& answer) {
        if constexpr (std::is_void_v<Result>) {
            answer.Take();
            result.Resolve();
        } else {
            result.Resolve(answer.Take());
        }
    }
    // Within the failure's catch block.
    static void HandleException(const std::exception& error, const Game& game, int retries,
                                std::function<void(const std::string& server)> tryAgain,
                                std::function<void(std::exception_ptr)> giveUp);
};

}  // namespace Gushmere::Client
