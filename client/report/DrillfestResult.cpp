#include "client/report/DrillfestResult.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/app/drillfest/DrillfestChallengeDefinition.hpp"
#include "client/app/drillfest/DrillfestInfoPanelUI.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(DrillfestResult);

namespace {

// Returns the score of this run, not the best one so far.
std::optional<int> FindScoreOfThisRun() {
    const SceneSwitcher& given = *SceneSwitcher::Instance();
    if (!given.isExcerptTotal)
        return given.LevelStats ? std::optional(given.LevelStats->CalcMoneyEarned()) : std::nullopt;
    const auto* campaign = CampaignManager::Instance()->CampaignData();
    return campaign && campaign->PlayerWon() ? std::optional(campaign->ActivePlayer().Money()) : std::nullopt;
}

}  // namespace

void DrillfestResult::Start() {
    const SceneSwitcher& given = *SceneSwitcher::Instance();
    const DrillfestChallengeDefinition* challenge = DrillfestChallengeDefinition::GetCurrentChallenge();
    const bool isOver = challenge && !given.HasReplay() && challenge->IsCampaign() == given.isExcerptTotal;
    GetNode().SetActive(isOver);
    if (!isOver) return;
    const Engine::Sprite* medal = challenge->GetMedalFor(FindScoreOfThisRun());
    wonMedal->Picture = medal ? medal : GetApp().Resources.GetSprite("medal/none");
    // Plays the medal's sound after the sound of the level's result.
    if (medal) PlaySound(*this, "interface/achievement", {.Delay = 2.2f});
    medalText->Text =
        Localization::GetString(medal ? "fest_won" : "fest_not_won") + "<br>" + DescribeDrillfestScore(*challenge);
}

}  // namespace Gushmere::Client
