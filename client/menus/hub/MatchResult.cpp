#include "client/menus/hub/MatchResult.hpp"

#include <algorithm>

#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MatchResult);

void MatchResult::Created() {
    Listen(close->Clicked, [this] { GetNode().SetActive(false); });
}

void MatchResult::Show(int match, Models::SingleGameResult result) {
    auto& players = result.PlayerResults;
    std::ranges::stable_sort(players, std::greater{}, &Models::SingleGameResult::PlayerResult::Score);
    std::vector<MpGameResult> ranks;
    for (size_t i = 0; i < players.size(); ++i) ranks.push_back({players[i].PlayerID, static_cast<int32_t>(i)});
    SavefileHelper& saves = *SavefileHelper::Instance();
    saves.Progress().MpSingleGameResults[match] = std::move(ranks);
    saves.SaveProgress();

    GetNode().SetActive(true);
    const int user = MultiplayerManager::Instance()->Session.UserID;
    rows->Show(players.size(), [players, user](Engine::ListRow& row, size_t i) {
        const bool isOwn = players[i].UserID == user;
        row.Get<Engine::Label>("rank").Text = std::to_string(i + 1);
        row.Get<Engine::Label>("name").Text = isOwn ? Localization::GetString("lobby_you") : players[i].UserName;
        row.Get<Engine::Label>("score").Text = FormatCurrencyDisplayStringSymbol(players[i].Score);
        row.GetNode().Find("own")->SetActive(isOwn);
    });
}

}  // namespace Gushmere::Client
