/*
 * Edits the wishes for a private campaign. Wish holds the state: the controls write their values
 * into it, and Show copies it back to the controls and texts, so what is displayed follows from
 * Wish alone. Changes of the computer players, money and turn time are also announced through
 * Changed.
 */
#include "client/menus/hub/CampaignSettings.hpp"

#include <cmath>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/menus/hub/LobbyTexts.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

namespace {
constexpr int NoTimeLimit = 108;  // the slider's maximum in hours, which means "no limit"
}

ENGINE_COMPONENT(CampaignSettings);

void CampaignSettings::Created() {
    // Show runs before Changed is raised, so listeners find the menu up to date. The handlers
    // below copy this lambda, because it is local to Created.
    const auto set = [this](auto& field, auto value) {
        field = value;
        Show();
        Changed.Raise(*this, 0);
    };
    Listen(aiEnabledToggle->Changed, [this, set](auto&, bool on) { set(Wish.EnableAI, on); });
    for (size_t i = 0; i < aiDifficultyToggles.size(); ++i) {
        // Toggles and difficulties are matched by position. More toggles than difficulties would
        // make at() throw.
        const int difficulty = PrivateCampaign::Difficulties.at(i);
        aiDifficultyToggles[i]->GetNode().Find("label")->Require<Engine::Label>().Text =
            Localization::GetString("mp_difficulty_name_" + std::to_string(difficulty));
        Listen(aiDifficultyToggles[i]->Changed, [this, set, difficulty](auto&, bool on) {
            // The toggle that is switched off is ignored; otherwise it would store its own
            // difficulty again.
            if (on) set(Wish.Difficulty, difficulty);
        });
    }
    Listen(startingMoneySlider->onValueChanged,
           [this, set](auto&, float money) { set(Wish.StartingMoney, static_cast<int>(std::lround(money))); });
    // The remainder turns the slider's maximum into 0, which stands for no limit: 107.6 is rounded
    // to 108 and stored as 0, while 107 stays 107. Show does the reverse and puts the slider at
    // its end for 0.
    Listen(turnTimerSlider->onValueChanged, [this, set](auto&, float hours) {
        set(Wish.TurnHours, static_cast<int>(std::lround(hours)) % NoTimeLimit);
    });
}

void CampaignSettings::Show() {
    ShowCampaigns();
    campaignDescription->Text = Localization::GetString("mp_campaign_desc_" + Wish.GetName());
    aiEnabledToggle->On = Wish.EnableAI;
    for (size_t i = 0; i < aiDifficultyToggles.size(); ++i) {
        aiDifficultyToggles[i]->On = PrivateCampaign::Difficulties.at(i) == Wish.Difficulty;
        // Without computer players the difficulty can't be changed, but Wish keeps it for when
        // they are switched on again.
        aiDifficultyToggles[i]->Interactable = Wish.EnableAI;
    }
    difficultyDescription->Text = Localization::GetString(
        Wish.EnableAI ? "mp_difficulty_desc_" + std::to_string(Wish.Difficulty) : "private_no_ai");
    startingMoneySlider->GetNode().Require<Engine::Slider>().Value = static_cast<float>(Wish.StartingMoney);
    startingMoneyIndicator->Text = FormatMoney(Wish.StartingMoney);
    turnTimerSlider->GetNode().Require<Engine::Slider>().Value =
        static_cast<float>(Wish.TurnHours == 0 ? NoTimeLimit : Wish.TurnHours);
    turnTimerIndicator->Text =
        Wish.TurnHours == 0 ? Localization::GetString("off")
                            : Localization::Join(std::to_string(Wish.TurnHours), Localization::GetString("hours"));
}

void CampaignSettings::ShowCampaigns() {
    campaigns->Show(PrivateCampaign::Kinds.size(), [this](Engine::ListRow& row, size_t i) {
        const PrivateCampaign::Kind& kind = PrivateCampaign::Kinds.at(i);
        row.Get<Engine::Image>("picture").ShowSprite(std::string("area/") + kind.Province);
        row.Get<Engine::Label>("name").Text = GetCampaignTitle(std::string(kind.Name));
        row.GetNode().Find("chosen")->SetActive(i == Wish.Chosen);
        // Stores the row's index and calls Show, which builds the rows again and so moves the mark
        // to the new choice.
        row.Listen(row.Get<Engine::Button>("choose").Clicked, [this, i] {
            Wish.Chosen = i;
            Show();
        });
    });
}

}  // namespace Gushmere::Client
