#include "client/menus/hub/MatchResult.hpp"

#include <algorithm>

#include "client/app/MultiplayerSingleGame.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/menus/hub/LobbyTexts.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/multiplayer/LevelCheck.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MatchResult);
ENGINE_COMPONENT(ResultSheet);

std::string GetName(const ResultSheet::Player& player) {
    return player.UserID < 0 ? GetBotName(player.UserName) : player.UserName;
}

void ResultSheet::Setup(const Player& player, int place) {
    constexpr std::array Medals{"board/medal_first", "board/medal_second", "board/medal_third"};
    isBest = place == 0;
    const bool isOwn = player.UserID == MultiplayerManager::Instance()->Session.UserID;
    const auto medalOf = static_cast<size_t>(place);
    own->SetActive(isOwn);
    medal->GetNode().SetActive(medalOf < Medals.size());
    if (medalOf < Medals.size()) medal->ShowSprite(Medals[medalOf]);
    rank->Text = std::to_string(place + 1);
    name->Text = isOwn ? Localization::GetString("lobby_you") : GetName(player);
    player.UserID < 0 ? portrait->ShowTenant(player.UserName) : portrait->UpdateCosmetics(player.UserID);
    score->Text = FormatMoney(player.Score);
    score->Tint = GetApp().Resources.GetColor(player.Score < 0 ? "red" : "ink");
    badge->SetStamp(player.Badge);
    if (badge->HasStamp()) {  // makes room for the stamp
        constexpr Vec2 Aside{-60, 0};
        for (Node* one : {&medal->GetNode(), &rank->GetNode()}) one->SetPosition(one->GetPosition() + Aside);
    }
    sheet->SetPosition({0, dropHeight});
    banner->SetActive(false);
    banner->Find<Label>("text")->Text = Localization::GetString(player.Score > 0 ? "result_best" : "result_first");
}

void ResultSheet::ShowAll() {
    StopRoutines();
    sheet->SetPosition({});
    badge->ShowAtOnce();
    laurel->ShowAtOnce(*banner, isBest);
}

void MatchResult::Created() {
    Listen(close->Clicked, [this] { GetNode().SetActive(false); });
    Listen(skipOverlay->Clicked, &MatchResult::SkipAnimations);
}

void MatchResult::Show(const Models::SingleGameInfo& game, const Models::SingleGameResult& result, bool isKnown) {
    const auto& players = result.PlayerResults;
    std::vector<size_t> ranking;  // from the lowest result; equal ones keep the server's order
    for (size_t i = 0; i < players.size(); ++i) ranking.push_back(i);
    std::ranges::stable_sort(ranking, {}, [&](size_t i) { return players[i].Score; });
    std::vector<MpGameResult> ranks;
    for (const auto& player : players) {  // gives players with equal results the same rank
        const auto better = std::ranges::count_if(players, [&](const auto& one) { return one.Score > player.Score; });
        ranks.push_back({player.PlayerID, static_cast<int32_t>(better)});
    }
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (saves.Progress().MpSingleGameResults.try_emplace(game.MatchID, ranks).second) saves.SaveProgress();

    if (players.empty()) return static_cast<void>(GlobalPopup::Display(Localization::GetString("result_nobody")));
    GetNode().SetActive(true);
    StopRoutines();
    while (rows->ChildCount() > 0) rows->GetChild(0).Destroy();
    sheets.assign(players.size(), nullptr);
    for (size_t i = 0; i < players.size(); ++i) {
        const auto order = std::ranges::find(ranking, i) - ranking.begin();
        auto& added = rows->AddTemplate(sheet, std::to_string(i)).Require<ResultSheet>();
        added.Setup(players[i], ranks[i].Rank);
        added.Listen(added.watch->Clicked, [this, match = game.MatchID, server = game.ServerAddress,
                                            player = players[i]] { StartRoutine(Watch(match, server, player)); });
        sheets[static_cast<size_t>(order)] = added;
    }
    ShowMissing(game, result);
    skipOverlay->GetNode().SetActive(true);
    isKnown ? SkipAnimations() : static_cast<void>(StartRoutine(Display()));
}

// Mentions the players who gave up or didn't play in time. Seats that stay free in public games had no player.
void MatchResult::ShowMissing(const Models::SingleGameInfo& game, const Models::SingleGameResult& result) {
    const bool isPrivate = game.QueueType == Models::QueueType::Private;
    const auto count = std::ranges::count_if(game.PlayerResults, [&](const auto& seat) {
        const bool isListed = std::ranges::count(result.PlayerResults, seat.PlayerID, &ResultSheet::Player::PlayerID);
        return !isListed && (isPrivate || !seat.IsOpenSpot);
    });
    missing->GetNode().SetActive(count > 0);
    missing->Text = Localization::GetString("result_missing", {"count", std::to_string(count)});
}

Routine MatchResult::Display() {
    int turn = 0;
    for (const auto& one : sheets) {
        one->StartRoutine(one->DropIn(turn++));
        co_await Seconds{dropDelay};
    }
    for (size_t i = 0; i < rows->ChildCount(); ++i) {
        ResultSheet& one = rows->GetChild(i).Require<ResultSheet>();
        if (!one.HasBadge()) continue;
        one.StartRoutine(one.Stamp());
        co_await Seconds{stampDelay};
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
Routine MatchResult::Watch(int match, std::string server, ResultSheet::Player player) {
    try {
        auto asked = MultiplayerSingleGame::GetReplay(match, player.PlayerID, server);
        const Models::GetChallengeReplay replay = co_await asked;
        const auto& level = replay.LevelInput;
        SceneSwitcher::Instance()->LoadReplay(
            {level.ReplayVersion, Multiplayer::LevelCheck::Unpack(replay.ReplayCommandsBase64), 0,
             ReplayInfo::CreateMPSingleLevelInfo(GetName(player)), PreReplayMenuState::SingleGameMatchRecap(match)},
            SceneSwitcher::ReadLevel(level));
    } catch (const std::exception& error) {
        DisplayRefusal(error);
    }
}

}  // namespace Gushmere::Client
