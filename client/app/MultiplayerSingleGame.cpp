/*
 * Decides what opening an online match leads to, and requests results and recordings of matches.
 * OpenGame checks the match's state first, then the local save, and asks the server for the level
 * only if there is something left to play. New and continued games both pass through ReadLevel, so
 * the same rules apply to them.
 */
#include "client/app/MultiplayerSingleGame.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/app/WaitingResults.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

static OnlineMatch GetMatch(const Models::SingleGameLevelInfo& level) {
    return {level.MatchID, level.ServerAddress, level.QueueType};
}

static SceneSwitcher::ServerLevel ReadLevel(const Models::SingleGameLevelInfo& level) {
    // The version is checked before the level's configuration is read.
    Versions::Instance()->RequireRules(level.ReplayVersion);
    return {level.ToLevelGenInput(), ReadLevelRules(level.LevelConfig), level.Upgrades, level.Campaign, 0,
            level.ReplayVersion};
}

void MultiplayerSingleGame::LoadGame(const Models::SingleGameLevelInfo& level) {
    SceneSwitcher::Instance()->LoadMultiplayerSingleGame(ReadLevel(level), GetMatch(level));
}

Engine::Routine MultiplayerSingleGame::OpenGame(Models::SingleGameInfo game) {
    if (game.Completed) {
        SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
        SceneSwitcher::Instance()->SingleGameRecapToDisplay = game.MatchID;
    }
    // A completed match has been dealt with above. In an unfinished one, a level already played
    // means that the others are still playing.
    if (game.Completed || game.PlayedLevel) co_return;
    const auto save =
        SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::MultiplayerSingleGame, game.MatchID);
    // A missing save and a save without level progress are treated alike: the level starts from
    // the beginning.
    const auto progress = save ? save->LevelProgressData : std::nullopt;
    // The server doesn't count the level as played, yet the save is finished, so the result is
    // sent instead of playing again.
    if (progress && progress->IsFinishedLevel) {
        auto sent = WaitingResults::Instance()->Send({WaitingResults::Kind::Match, game.MatchID, game.ServerAddress},
                                                     *progress);
        co_await sent;
        co_return;
    }
    auto asked =
        MultiplayerManager::Instance()->Ask(Endpoints::GetSingleGameInfo, {{"match", std::to_string(game.MatchID)}});
    const Models::SingleGameLevelInfo level = co_await asked;
    // The level is requested even if progress exists, because the save supplies only the progress,
    // while the rules, upgrades and match data come from the answer.
    if (!progress) co_return LoadGame(level);
    SceneSwitcher::Instance()->ContinueMultiplayerSingleGame(*progress, ReadLevel(level), GetMatch(level));
}

// Asks the server passed by the caller, whereas OpenGame's request for the level names none.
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
