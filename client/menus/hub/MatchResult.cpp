#include "client/menus/hub/MatchResult.hpp"

#include <algorithm>

#include "client/app/MultiplayerSingleGame.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/menus/hub/LobbyWords.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/records/Json.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MatchResult);

namespace {

std::string GetName(const Models::SingleGameResult::PlayerResult& player) {
    return player.UserID < 0 ? GetMachineName(player.UserName) : player.UserName;
}

void ShowBadge(Engine::Image& image, const std::string& badge) {
    Engine::Resources& resources = image.GetApp().Resources;
    const std::string stamp = "stamp/" + badge;
    const bool isKnown = !badge.empty() && resources.HasSprite(stamp);
    image.GetNode().SetActive(isKnown);
    if (!isKnown) return;
    image.Picture = resources.GetSprite(stamp);
    image.GetNode().Require<ButtonTip>().localizationTag = badge + "_tooltip";
}

}  // namespace

void MatchResult::Created() {
    Listen(close->Clicked, [this] { GetNode().SetActive(false); });
}

void MatchResult::Show(int match, const std::string& server, Models::SingleGameResult result) {
    auto& players = result.PlayerResults;
    std::ranges::stable_sort(players, std::greater{}, &Models::SingleGameResult::PlayerResult::Score);
    std::vector<MpGameResult> ranks;
    for (size_t i = 0; i < players.size(); ++i) ranks.push_back({players[i].PlayerID, static_cast<int32_t>(i)});
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (saves.Progress().MpSingleGameResults.try_emplace(match, std::move(ranks)).second) saves.SaveProgress();

    if (players.empty()) return static_cast<void>(GlobalPopup::Display(Localization::GetString("result_nobody")));
    GetNode().SetActive(true);
    constexpr float Frame = 190, Line = 108;
    Engine::Node& window = *GetNode().Find("window");
    window.SetSize({window.GetSize().X, Frame + Line * static_cast<float>(std::max<size_t>(players.size(), 2))});
    const int user = MultiplayerManager::Instance()->Session.UserID;
    rows->Show(players.size(), [this, match, server, players, user](Engine::ListRow& row, size_t i) {
        constexpr const char* Medals[]{"board/medal_first", "board/medal_second", "board/medal_third"};
        const bool isOwn = players[i].UserID == user, hasMedal = i < std::size(Medals);
        auto& medal = row.Get<Engine::Image>("medal");
        medal.GetNode().SetActive(hasMedal);
        if (hasMedal) medal.Picture = GetApp().Resources.GetSprite(Medals[i]);
        row.Get<Engine::Label>("rank").Text = std::to_string(i + 1);
        row.Get<Engine::Label>("name").Text = isOwn ? Localization::GetString("lobby_you") : GetName(players[i]);
        auto& portrait = row.Get<FrameCosmeticData>("portrait");
        players[i].UserID < 0 ? portrait.ShowTenant(players[i].UserName) : portrait.UpdateCosmetics(players[i].UserID);
        auto& score = row.Get<Engine::Label>("score");
        score.Text = FormatCurrencyDisplayStringSymbol(players[i].Score);
        score.Tint = GetApp().Resources.GetColor(players[i].Score < 0 ? "red" : "teal");
        ShowBadge(row.Get<Engine::Image>("badge"), players[i].Badge);
        row.GetNode().Find("own")->SetActive(isOwn);
        auto& watch = row.Get<Engine::Button>("watch");
        watch.GetNode().SetActive(players[i].Score != 0);  // who never dug has no recording
        row.Listen(watch.Clicked, [this, match, server, player = players[i]] { Watch(match, server, player); });
    });
}

void MatchResult::Watch(int match, const std::string& server, const Models::SingleGameResult::PlayerResult& player) {
    MultiplayerSingleGame::GetReplay(match, player.PlayerID, server)
        .Then(this,
              [match, name = GetName(player)](const Models::GetChallengeReplay& replay) {
                  const auto& level = replay.LevelInput;
                  SceneSwitcher& scenes = *SceneSwitcher::Instance();
                  scenes.LoadReplay(
                      {level.ReplayVersion, LevelCommandListFromBase64(replay.ReplayCommandsBase64), 0,
                       ReplayInfo::CreateMPSingleLevelInfo(name)},
                      SceneSwitcher::ServerLevel{level.ToLevelGenInput(), FromJson<LevelConfig>(level.LevelConfig),
                                                 level.Upgrades, level.Campaign, level.Dynamites});
                  scenes.PreReplayMenuState = PreReplayMenuState::SingleGameMatchRecap(match);
              })
        .Catch(this, [](const std::exception& error) { TellRefusal(error); });
}

}  // namespace Gushmere::Client
