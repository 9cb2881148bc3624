#include "client/menus/challenges/HighscoreEntry.hpp"

#include "client/foundation/texts/Money.hpp"
#include "client/menus/ChallengeTexts.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(HighscoreEntry);

void HighscoreEntry::ShowRank(int ranking) {
    constexpr const char* Medals[]{"board/medal_first", "board/medal_second", "board/medal_third"};
    const bool hasMedal = ranking <= 3;
    medal->GetNode().SetActive(hasMedal);
    if (hasMedal) medal->Picture = GetApp().Resources.GetSprite(Medals[ranking - 1]);
    rank->Text = FormatAmount(ranking);
    for (const auto& text : {username, depth, money}) text->Text.clear();
    own->SetActive(false);
    for (const Engine::Component* part :
         std::initializer_list<const Engine::Component*>{&*portrait, &*profile, &*replayButton, &*banButton}) {
        part->GetNode().SetActive(false);
    }
}

void HighscoreEntry::ShowScore(int ranking, const Multiplayer::Models::PlayerScore& score) {
    ShowRank(ranking);
    own->SetActive(score.UserID == MultiplayerManager::Instance()->Session.UserID);
    portrait->GetNode().SetActive(true);
    portrait->UpdateCosmetics(score.UserID);
    profile->GetNode().SetActive(true);
    username->Text = GetScorerName(score);
    money->Text = FormatMoney(score.Score);
    if (score.Depth != 0) depth->Text = ShowDepth(score.Depth);
}

}  // namespace Gushmere::Client
