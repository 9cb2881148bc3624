#include "client/app/MultiplayerSingleGame.hpp"

#include <map>
#include <string>
#include <utility>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/records/Json.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {
namespace {

constexpr auto Slot = SingleGameSaveType::MultiplayerSingleGame;

OnlineMatch GetMatch(const Models::SingleGameLevelInfo& level) {
    return {level.MatchID, level.ServerAddress, level.QueueType};
}

SceneSwitcher::ServerLevel ReadLevel(const Models::SingleGameLevelInfo& level) {
    Versions::Instance()->RequireRules(level.ReplayVersion);
    return {level.ToLevelGenInput(), FromJson<LevelConfig>(level.LevelConfig), level.Upgrades, level.Campaign, 0,
            level.ReplayVersion};
}

std::optional<LevelProgressData> FindProgress(int match) {
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(Slot, match);
    return save ? save->LevelProgressData : std::nullopt;
}

}  // namespace

void MultiplayerSingleGame::LoadGame(const Models::SingleGameLevelInfo& level) {
    SceneSwitcher::Instance()->LoadMultiplayerSingleGame(ReadLevel(level), GetMatch(level));
}

Engine::Promise<> MultiplayerSingleGame::OpenGame(const Models::SingleGameInfo& game) {
    if (game.Completed) {
        SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
        SceneSwitcher::Instance()->SingleGameRecapToDisplay = game.MatchID;
    }
    if (game.Completed || game.PlayedLevel) return Engine::Promise<>::Resolved();
    const auto progress = FindProgress(game.MatchID);
    if (progress && progress->IsFinishedLevel) return SendResult(game.MatchID, game.ServerAddress, *progress);
    return MultiplayerManager::Instance()
        ->Ask(Endpoints::GetSingleGameInfo, {{"match", std::to_string(game.MatchID)}})
        .Then(Engine::NoOwner, [progress](const Models::SingleGameLevelInfo& level) {
            if (!progress) return LoadGame(level);
            SceneSwitcher::Instance()->ContinueMultiplayerSingleGame(*progress, ReadLevel(level), GetMatch(level));
        });
}

std::optional<LevelProgressData> MultiplayerSingleGame::FindResult(int match) {
    auto progress = FindProgress(match);
    return progress && progress->IsFinishedLevel ? std::move(progress) : std::nullopt;
}

static Engine::Promise<> Send(int match, const std::string& server, const LevelProgressData& level) {
    const auto isSame = [user = SavefileHelper::Instance()->GetUserID()] {
        return SavefileHelper::Instance()->GetUserID() == user;
    };
    return MultiplayerManager::Instance()
        ->SubmitSingleGame(match, server, level)
        .Then(Engine::NoOwner,
              [match, isSame] {
                  if (isSame()) SavefileHelper::Instance()->DeleteSingleGameSave(Slot, match);
              })
        .Catch(Engine::NoOwner, [match, isSame](const std::exception& error) {
            const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
            if (refusal && refusal->Response.Status == 400 && isSame()) {  // or it would be sent again for ever
                SavefileHelper::Instance()->SetAsideSingleGameSave(Slot, match);
                TellRefusal(error);
            }
            throw;
        });
}

namespace {

// By their matches. A board that opens before the answer has come waits for the same.
struct ResultsUnderWay {
    std::map<std::pair<std::string, int>, Engine::Promise<>> Sent;
};

}  // namespace

Engine::Promise<> MultiplayerSingleGame::SendResult(int match, const std::string& address,
                                                    const LevelProgressData& level) {
    auto& sent = GetRunningApp().Members.GetOrAdd<ResultsUnderWay>().Sent;
    const auto underWay = sent.find({address, match});
    if (underWay != sent.end() && !underWay->second.IsSettled()) return underWay->second;
    return sent.insert_or_assign({address, match}, Send(match, address, level)).first->second;
}

Engine::Promise<Models::SingleGameResult> MultiplayerSingleGame::GetMatchResult(int match, const std::string& server) {
    return MultiplayerManager::Instance()->Ask(Endpoints::GetMatchResult, {{"match", std::to_string(match)}}, {},
                                               {.Server = server});
}

Engine::Promise<Models::GetChallengeReplay> MultiplayerSingleGame::GetReplay(int match, int player,
                                                                             const std::string& server) {
    return MultiplayerManager::Instance()->Ask(Endpoints::GetSingleGameReplay,
                                               {{"match", std::to_string(match)}, {"playerid", std::to_string(player)}},
                                               {}, {.Server = server});
}

}  // namespace Gushmere::Client
