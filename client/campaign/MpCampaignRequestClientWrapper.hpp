#pragma once
#include "client/online/MultiplayerManager.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Every question about the open online campaign, to the server that plays it. When that one answers that the game has
// moved, it is looked for and asked again. After any other failure the player is taken to the online menu.
//
//   MpCampaignRequestClientWrapper::Ask(Endpoints::LoanMoney, {{"game", game}, {"units", "2"}});
class MpCampaignRequestClientWrapper {
public:
    static constexpr int MIGRATING_CODE = 491;
    static constexpr float RETRY_DELAY = 3;  // seconds of real time
    static constexpr int MAX_RETRIES = 5;

    template <class Request, class Answer>
    static Engine::Promise<MultiplayerManager::AnswerOf<Answer>> Ask(
        const Multiplayer::Endpoint<Request, Answer>& endpoint, const Multiplayer::Parameters& parameters,
        const std::type_identity_t<Request>& sent = {}, RequestHelper how = {}) {
        using Result = MultiplayerManager::AnswerOf<Answer>;
        const auto ask = [endpoint, parameters, sent, how]() mutable {
            MultiplayerManager& server = *MultiplayerManager::Instance();
            how.Server = server.CampaignServerUrl;
            return server.Ask(endpoint, parameters, sent, how);
        };
        Engine::Promise<Result> result;
        Try<Result>(ask, result, MAX_RETRIES);
        return result;
    }

private:
    template <class Result>
    static void Try(std::function<Engine::Promise<Result>()> ask, Engine::Promise<Result> result, int retries) {
        const auto sent = ask();
        sent.Finally(Engine::NoOwner,
                     [ask, sent, result, retries]() mutable {
                         try {
                             if constexpr (std::is_void_v<Result>) {
                                 sent.Take();
                                 result.Resolve();
                             } else {
                                 result.Resolve(sent.Take());
                             }
                         } catch (const std::exception& error) {
                             const auto tryAgain = [ask, result, retries] { Try<Result>(ask, result, retries - 1); };
                             const auto giveUp = [result](std::exception_ptr failure) mutable {
                                 result.Reject(failure);
                             };
                             HandleException(error, retries, tryAgain, giveUp);
                         }
                     })
            .Catch(Engine::NoOwner, [](const std::exception&) {});  // `result` tells of it
    }
    // Within the failure's catch block.
    static void HandleException(const std::exception& error, int retries, std::function<void()> tryAgain,
                                std::function<void(std::exception_ptr)> giveUp);
};

}  // namespace Gushmere::Client
