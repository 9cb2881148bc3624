/*
 * Fills one row of a score table. Both public calls go through Init, which first puts the row back
 * to its bare state, so that a row can be used again for another rank or score without leftovers.
 * ShowScore then adds the score's details on top.
 */
#include "client/menus/challenges/HighscoreEntry.hpp"

#include <array>

#include "client/foundation/texts/Money.hpp"
#include "client/menus/ChallengeTexts.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(HighscoreEntry);

void HighscoreEntry::ShowRank(int ranking) { Init(ranking, false); }

void HighscoreEntry::ShowScore(int ranking, const Multiplayer::Models::PlayerScore& score) {
    Init(ranking, score.UserID == MultiplayerManager::Instance()->Session.UserID);
    // Has to follow Init, which hides this button and clears the texts. The replay and ban buttons
    // stay hidden, so a caller that wants them must switch them on after this call. A depth of 0
    // leaves its text empty.
    profile->GetNode().SetActive(true);
    username->Text = GetScorerName(score);
    money->Text = FormatMoney(score.Score);
    if (score.Depth != 0) depth->Text = ShowDepth(score.Depth);
}

void HighscoreEntry::Init(int ranking, bool isPlayer) {
    constexpr std::array Places{"first", "second", "third"};
    const bool hasMedal = ranking <= static_cast<int>(Places.size());
    const Engine::Color color = isPlayer ? currentPlayer : ranking % 2 == 1 ? evenColor : unevenColor;
    for (const auto& text : {rank, username, depth}) text->Tint = color;
    money->Tint = isPlayer ? currentPlayer : moneyColor;
    for (const auto& text : {username, depth, money}) text->Text.clear();
    rank->Text = FormatAmount(ranking);
    backgroundImage->SetActive(isPlayer);
    for (const auto& image : {medal, laurel}) image->GetNode().SetActive(hasMedal);
    for (const auto& button : {profile, replayButton, banButton}) button->GetNode().SetActive(false);
    auto& replay = replayButton->GetNode().Require<Engine::Image>();
    const auto picture = [&](const std::string& name) { return GetApp().Resources.GetSprite("board/" + name); };
    replay.Tint = hasMedal ? Engine::Color{1, 1, 1, 1} : color;
    replay.Picture = picture("replay");
    if (!hasMedal) return;
    // Ranks start at 1: rank 2 gives index 1 and so the picture board/medal_second, while rank 0
    // would pass as a medal and make at() throw.
    const std::string place = Places.at(static_cast<size_t>(ranking - 1));
    medal->Picture = picture("medal_" + place);
    laurel->Picture = picture("laurel_" + place);
    replay.Picture = picture("replay_" + place);
}

}  // namespace Gushmere::Client
