#include "client/menus/hub/MatchResult.hpp"

#include <algorithm>
#include <functional>
#include <ranges>

#include "client/app/MultiplayerSingleGame.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/multiplayer/LevelCheck.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MatchResult);

void MatchResult::Created() {
    Listen(close->Clicked, [this] { GetNode().SetActive(false); });
    Listen(skipOverlay->Clicked, &MatchResult::SkipAnimations);
}

void MatchResult::Show(int match, const std::string& server, const Models::SingleGameResult& result, bool isKnown) {
    const auto& players = result.PlayerResults;
    std::vector<size_t> ranking;  // players with equal results keep the server's order
    for (size_t i = 0; i < players.size(); ++i) ranking.push_back(i);
    std::ranges::stable_sort(ranking, std::greater{}, [&](size_t i) { return players[i].Score; });
    std::vector<MpGameResult> ranks;
    for (const auto& player : players) {  // gives players with equal results the same rank
        const auto better = std::ranges::count_if(players, [&](const auto& one) { return one.Score > player.Score; });
        ranks.push_back({player.PlayerID, static_cast<int32_t>(better)});
    }
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (saves.Progress().MpSingleGameResults.try_emplace(match, ranks).second) saves.SaveProgress(SaveTime::Soon);

    if (players.empty()) return static_cast<void>(GlobalPopup::Display(Localization::GetString("result_nobody")));
    GetNode().SetActive(true);
    StopRoutines();
    while (rows->ChildCount() > 0) rows->GetChild(0).Destroy();
    sheets.assign(players.size(), nullptr);
    for (size_t i = 0; i < players.size(); ++i) {
        const auto order = std::ranges::find(ranking, i) - ranking.begin();
        auto& added = rows->AddTemplate(sheet, std::to_string(i)).Require<ResultSheet>();
        added.Setup(players[i], ranks[i].Rank);
        added.Listen(added.watch->Clicked,
                     [this, match, server, player = players[i]] { StartRoutine(Watch(match, server, player)); });
        sheets[static_cast<size_t>(order)] = added;
    }
    skipOverlay->GetNode().SetActive(true);
    isKnown ? SkipAnimations() : static_cast<void>(StartRoutine(Display()));
}

Engine::Routine MatchResult::Display() {
    int turn = 0;
    for (const auto& one : sheets | std::views::reverse) {
        one->StartRoutine(one->DropIn(turn++));
        co_await Engine::Seconds{dropDelay};
    }
    for (const auto& one : sheets) {
        if (!one->HasBadge()) continue;
        one->StartRoutine(one->Stamp());
        co_await Engine::Seconds{stampDelay};
    }
    skipOverlay->GetNode().SetActive(false);
    for (const auto& one : sheets) {
        if (one->IsBest()) one->StartRoutine(one->Crown());
    }
}

void MatchResult::SkipAnimations() {
    StopRoutines();
    for (const auto& one : sheets) one->ShowAll();
    skipOverlay->GetNode().SetActive(false);
}

// Requests and opens a recording, unless the player closes the result first.
Engine::Routine MatchResult::Watch(int match, std::string server, ResultSheet::Player player) {
    try {
        auto asked = MultiplayerSingleGame::GetReplay(match, player.PlayerID, server);
        const Models::GetChallengeReplay replay = co_await asked;
        const auto& level = replay.LevelInput;
        SceneSwitcher::Instance()->LoadReplay(
            {level.ReplayVersion, Multiplayer::LevelCheck::Unpack(replay.ReplayCommandsBase64), 0,
             ReplayInfo::CreateMPSingleLevelInfo(GetName(player)), PreReplayMenuState::SingleGameMatchRecap(match)},
            SceneSwitcher::ServerLevel{level.ToLevelGenInput(), ReadLevelRules(level.LevelConfig), level.Upgrades,
                                       level.Campaign, level.Dynamites});
    } catch (const std::exception& error) {
        DisplayRefusal(error);
    }
}

}  // namespace Gushmere::Client
