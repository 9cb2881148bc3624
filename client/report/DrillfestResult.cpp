#include "client/app/SceneSwitcher.hpp"
#include "client/app/drillfest/DrillfestChallengeDefinition.hpp"
#include "client/app/drillfest/DrillfestInfoPanelUI.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Returns the score of this run, not the best one so far.
static std::optional<int> FindScoreOfThisRun() {
    const SceneSwitcher& given = *SceneSwitcher::Instance();
    if (!given.isExcerptTotal)
        return given.LevelStats ? std::optional(given.LevelStats->CalcMoneyEarned()) : std::nullopt;
    const auto* campaign = CampaignManager::Instance()->CampaignData();
    return campaign && campaign->PlayerWon() ? std::optional(campaign->ActivePlayer().Money()) : std::nullopt;
}

// Shows the medal that was won in a Drillfest level or campaign, and the score that the next medal requires. Hidden in
// other reports.
class DrillfestResult : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, wonMedal), (Engine::Child<Engine::Label>, medalText))

    void Start() override {
        const SceneSwitcher& given = *SceneSwitcher::Instance();
        const DrillfestChallengeDefinition* challenge = DrillfestChallengeDefinition::GetCurrentChallenge();
        const bool isOver = challenge && !given.HasReplay() && challenge->IsCampaign() == given.isExcerptTotal;
        GetNode().SetActive(isOver);
        if (!isOver) return;
        const Engine::Sprite* medal = challenge->GetMedalFor(FindScoreOfThisRun());
        wonMedal->Picture = medal ? medal : GetApp().Resources.GetSprite("medal/none");
        // Plays the medal's sound after the sound of the level's result.
        Engine::Audio& audio = GetApp().Audio;
        if (medal) fanfare = audio.Play(audio.GetSound("interface/achievement"), {.Delay = 2.2f});
        medalText->Text =
            Localization::GetString(medal ? "fest_won" : "fest_not_won") + "<br>" + DescribeDrillfestScore(*challenge);
    }

    // Stops the medal's sound, which would otherwise be heard in the next scene if the player leaves quickly.
    void Disabled() override { GetApp().Audio.Stop(fanfare, 0.3f); }

private:
    Engine::VoiceId fanfare = 0;
};
ENGINE_COMPONENT(DrillfestResult);

}  // namespace Gushmere::Client
