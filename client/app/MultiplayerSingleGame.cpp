#include "client/app/MultiplayerSingleGame.hpp"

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
    if (progress && progress->IsFinishedLevel) return Submit(*progress);
    return MultiplayerManager::Instance()
        ->Ask(Endpoints::GetSingleGameInfo, {{"match", std::to_string(game.MatchID)}})
        .Then(Engine::NoOwner, [progress](const Models::SingleGameLevelInfo& level) {
            if (!progress) return LoadGame(level);
            SceneSwitcher::Instance()->ContinueMultiplayerSingleGame(*progress, ReadLevel(level), level.QueueType);
        });
}

// An answer that comes when another match is open leaves that one's save alone: this result is then sent once more.
Engine::Promise<> MultiplayerSingleGame::Submit(const LevelProgressData& level) {
    SavefileHelper& saves = *SavefileHelper::Instance();
    const auto isOpen = [&saves, match = saves.MatchID, user = saves.GetUserID()] {
        return saves.MatchID == match && saves.GetUserID() == user;
    };
    return MultiplayerManager::Instance()
        ->SubmitSingleGame(saves.MatchID, level)
        .Then(Engine::NoOwner,
              [&saves, isOpen] {
                  if (isOpen()) saves.DeleteSingleGameSave(Slot);
              })
        .Catch(Engine::NoOwner, [&saves, isOpen](const std::exception& error) {
            const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
            // What is refused for good would be sent again each time.
            if (refusal && refusal->Response.Status == 400 && isOpen()) saves.SetAsideSingleGameSave(Slot);
            TellRefusal(error);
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
