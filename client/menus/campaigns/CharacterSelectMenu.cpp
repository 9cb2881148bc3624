#include "client/menus/campaigns/CharacterSelectMenu.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TenantNames.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(CharacterSelectMenu);

void CharacterSelectMenu::Created() {
    const auto change = [this](Engine::Toggle& tab, bool isExpert) {
        Listen(tab.Changed, [this, isExpert](auto&, bool isOn) {
            if (isOn && kind) OnModeSelect(*kind, isExpert);
        });
    };
    change(*normalMode, false);
    change(*expertMode, true);
    Listen(selectButton->Clicked, &CharacterSelectMenu::SelectCharacter);
    Listen(back->Clicked, [this] { GetNode().SetActive(false); });
}

void CharacterSelectMenu::OnModeSelect(const CampaignKind& chosen, bool isExpert) {
    kind = &chosen;
    campaign = CampaignManager::Instance()->FindCampaign(chosen.GetDefinitionName(isExpert));
    if (!campaign) throw std::runtime_error("There is no campaign " + chosen.GetDefinitionName(isExpert));
    selected.reset();
    normalMode->On = !isExpert;
    expertMode->On = isExpert;
    modes->SetActive(SavefileHelper::Instance()->Progress().*chosen.IsWon);
    photo->ShowSprite(chosen.Picture);
    campaignName->Text = Localization::GetString(std::string("campaign_title_") + chosen.SaveName);
    GetNode().SetActive(true);
    Show();
}

void CharacterSelectMenu::Show() {
    ShowSide(*leftCharacters, 0);
    ShowSide(*rightCharacters, 1);
    leftDialogBox->GetNode().SetActive(false);
    rightDialogBox->GetNode().SetActive(false);
    welcome->SetActive(expertMode->On);
    postcard->SetActive(!expertMode->On);
    selectButton->Interactable = selected.has_value();
    selectButton->GetNode().Find("label")->Require<Engine::Label>().Text =
        Localization::GetString(selected ? "select_a_character" : "please_select_a_character");
}

// Fills one of the two lists with every second character, beginning with number `first`.
void CharacterSelectMenu::ShowSide(Engine::List& side, size_t first) {
    const size_t all = campaign->PossibleTenants.size();
    side.Show((all + 1 - first) / 2, [this, first](Engine::ListRow& row, size_t i) {
        const size_t id = i * 2 + first;
        const std::string& name = campaign->PossibleTenants[id].Name;
        if (const TenantMap* map = TenantMapping::Get().Find(name)) {
            row.Get<Engine::Image>("portrait").Picture = map->portraitSprite;
            row.Get<Engine::Image>("background").Tint = map->tenantColor;
        }
        row.Get<Engine::Label>("name").Text = GetTenantName(name);
        row.GetNode().Find("chosen")->SetActive(selected == id);
        row.Listen(row.Get<Engine::Button>("choose").Clicked, [this, id] { OnCharacterSelect(id); });
    });
}

void CharacterSelectMenu::OnCharacterSelect(size_t id) {
    selected = id;
    Show();
    ShowSpeech(id);
}

// Shows what a character says about themselves, and their special power, in a bubble that points at their card.
void CharacterSelectMenu::ShowSpeech(size_t id) {
    constexpr size_t NumBubbles = 4;
    const auto& tenant = campaign->PossibleTenants[id];
    const TenantMap* map = TenantMapping::Get().Find(tenant.Name);
    const bool isLeft = id % 2 == 0;
    Engine::Image& box = isLeft ? *leftDialogBox : *rightDialogBox;
    Engine::Label& text = isLeft ? *leftDialoxBoxText : *rightDialoxBoxText;
    box.GetNode().SetActive(true);
    box.ShowSprite("menu/speech_" + std::to_string(id % NumBubbles));
    text.Text = Localization::GetString("prelude_" + (map ? map->localizationKey : tenant.Name));
    if (!tenant.SpecialPowerLocTag.empty()) text.Text += "\n\n" + Localization::GetString(tenant.SpecialPowerLocTag);
    GetApp().Audio.Stop(voice, 0.1f);
    if (!map) return;
    text.Tint = map->tenantSpeechColor;
    voice = GetApp().Audio.Play(map->voice);
}

void CharacterSelectMenu::SelectCharacter() {
    if (!selected) return;
    const std::string tenant = campaign->PossibleTenants[*selected].Name;
    AnalyticsFactory::Instance()->CustomEvent(
        "start_new_campaign",
        {{"campaign_name", campaign->Name}, {"tenant", tenant}, {"expert", expertMode->On ? "True" : "False"}});
    SceneSwitcher::Instance()->BeginCampaign(campaign, tenant, kind->SaveName);
}

}  // namespace Gushmere::Client
