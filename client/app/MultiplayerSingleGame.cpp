#include "client/app/MultiplayerSingleGame.hpp"

#include <utility>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/records/Json.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {
namespace {

constexpr auto Slot = SingleGameSaveType::MultiplayerSingleGame;

SceneSwitcher::ServerLevel ReadLevel(const Models::SingleGameLevelInfo& level) {
    return {level.ToLevelGenInput(), FromJson<LevelConfig>(level.LevelConfig), level.Upgrades, level.Campaign};
}

// Saves and results are those of this match from now on.
void Choose(int match, const std::string& server) {
    SavefileHelper::Instance()->MatchID = match;
    MultiplayerManager::Instance()->SingleGameServerUrl = server;
}

// Saves are those of this match as long as it stands, whichever is open.
struct OpenMatch {
    explicit OpenMatch(int match) : open(std::exchange(SavefileHelper::Instance()->MatchID, match)) {}
    ~OpenMatch() { SavefileHelper::Instance()->MatchID = open; }
    const int open;
};

}  // namespace

void MultiplayerSingleGame::LoadGame(const Models::SingleGameLevelInfo& level) {
    const auto read = ReadLevel(level);
    Choose(level.MatchID, level.ServerAddress);
    SceneSwitcher::Instance()->LoadMultiplayerSingleGame(read, level.QueueType);
}

Engine::Promise<> MultiplayerSingleGame::OpenGame(const Models::SingleGameInfo& game) {
    if (game.Completed) {
        SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
        SceneSwitcher::Instance()->SingleGameRecapToDisplay = game.MatchID;
    }
    if (game.Completed || game.PlayedLevel) return Engine::Promise<>::Resolved();
    Choose(game.MatchID, game.ServerAddress);
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(Slot);
    const auto progress = save ? save->LevelProgressData : std::nullopt;
    if (progress && progress->IsFinishedLevel) return SendResult(game.MatchID, game.ServerAddress, *progress);
    return MultiplayerManager::Instance()
        ->Ask(Endpoints::GetSingleGameInfo, {{"match", std::to_string(game.MatchID)}})
        .Then(Engine::NoOwner, [progress](const Models::SingleGameLevelInfo& level) {
            if (!progress) return LoadGame(level);
            SceneSwitcher::Instance()->ContinueMultiplayerSingleGame(*progress, ReadLevel(level), level.QueueType);
        });
}

std::optional<LevelProgressData> MultiplayerSingleGame::FindResult(int match) {
    const OpenMatch own(match);
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(Slot);
    if (!save || !save->LevelProgressData || !save->LevelProgressData->IsFinishedLevel) return std::nullopt;
    return save->LevelProgressData;
}

Engine::Promise<> MultiplayerSingleGame::SendResult(int match, const std::string& address,
                                                    const LevelProgressData& level) {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    server.SingleGameServerUrl = address;
    const auto isSame = [user = SavefileHelper::Instance()->GetUserID()] {
        return SavefileHelper::Instance()->GetUserID() == user;
    };
    return server.SubmitSingleGame(match, level)
        .Then(Engine::NoOwner,
              [match, isSame] {
                  const OpenMatch own(match);
                  if (isSame()) SavefileHelper::Instance()->DeleteSingleGameSave(Slot);
              })
        .Catch(Engine::NoOwner, [match, isSame](const std::exception& error) {
            const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
            if (refusal && refusal->Response.Status == 400 && isSame()) {  // or it would be sent again for ever
                const OpenMatch own(match);
                SavefileHelper::Instance()->SetAsideSingleGameSave(Slot);
                TellRefusal(error);
            }
            throw;
        });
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
