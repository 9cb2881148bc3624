#include "client/app/drillfest/DrillfestInfoPanelUI.hpp"

#include "client/app/drillfest/DrillfestChallengeDefinition.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

std::string DescribeDrillfestScore(const DrillfestChallengeDefinition& challenge) {
    const auto say = [](const char* key, int amount) {
        return Localization::GetString(key, {"amount", FormatMoney(amount)});
    };
    const std::optional<int> score = challenge.GetScore();
    const MedalStep* next = challenge.GetNextStep();
    std::string text = score ? say("fest_yours", *score) : "";
    if (!next) return text + Localization::GetString("fest_all_won");
    if (next->score < 0) return text + Localization::GetString("fest_next_win");
    const bool isFirst = !challenge.GetMedal();
    return text + say(challenge.IsCampaign() ? "fest_next_money"
                      : isFirst              ? "fest_next_first"
                                             : "fest_next",
                      next->score);
}

// Shows the player's medal in the corner of a Drillfest level or town, and the description of the challenge when the
// player clicks it. Hidden in other games.
class DrillfestInfoPanelUI : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, inDrillfestIndicatorButton),
                     (Engine::Child<Engine::Node>, note),  // visible while the panel is open
                     (Engine::Child<Engine::Label>, challengeName),
                     (Engine::Child<Engine::Label>, challengeDescription), (Engine::Child<Engine::Label>, score),
                     (Engine::Child<Engine::Image>, currentMedalImage))

    void Created() override {
        Listen(inDrillfestIndicatorButton->Clicked, [this] {
            note->SetActive(!note->IsActive());
            Show();
        });
    }

    void Start() override {
        GetNode().SetActive(DrillfestChallengeDefinition::GetCurrentChallenge() != nullptr);
        Show();
    }

private:
    void Show() {
        const DrillfestChallengeDefinition* challenge = DrillfestChallengeDefinition::GetCurrentChallenge();
        if (!challenge) return;
        challengeName->Text = Localization::GetString(challenge->challengeName);
        challengeDescription->Text = Localization::GetString(challenge->challengeDescription);
        // Names the starting money in the text, because medals for single levels depend on the profit, but the screen
        // shows the player's money.
        if (const auto* level = dynamic_cast<const DrillfestSeedChallenge*>(challenge)) {
            challengeDescription->Text +=
                "<br>" +
                Localization::GetString("fest_counter", {"amount", FormatMoney(level->GetInput().StartingMoney)});
        }
        score->Text = DescribeDrillfestScore(*challenge);
        const Engine::Sprite* medal = challenge->GetMedal();
        currentMedalImage->Picture = medal ? medal : GetApp().Resources.GetSprite("medal/none");
    }
};
ENGINE_COMPONENT(DrillfestInfoPanelUI);

}  // namespace Gushmere::Client
