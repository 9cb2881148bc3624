#include "client/menus/campaigns/CampaignMenu.hpp"

#include <algorithm>
#include <vector>

#include "client/app/CampaignOptions.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(CampaignMenu);

void CampaignMenu::Created() {
    Listen(back->Clicked, [this] { GetNode().SetActive(false); });
    Listen(characterSelect->back->Clicked, [this] { OpenCampaignMenu(true); });
}

void CampaignMenu::OpenCampaignMenu(bool newGame) {
    startingNewGame = newGame;
    heading->Text = Localization::GetString(newGame ? "start_new_campaign" : "continue_campaign");
    std::vector<const CampaignKind*> shown;
    for (const CampaignKind& kind : CampaignKinds) {
        if (newGame || kind.HasSave()) shown.push_back(&kind);
    }
    GetNode().SetActive(true);
    constexpr float KindWidth = 570;  // the width of a campaign's column, including the gap
    kinds->GetNode().SetSize({KindWidth * static_cast<float>(shown.size()), kinds->GetNode().GetSize().Y});
    kinds->PerLine = static_cast<int>(shown.size());
    const std::string last = newGame ? "" : GetLastPlayedCampaign();
    kinds->Show(shown.size(), [this, shown, last](Engine::ListRow& row, size_t i) {
        ShowKind(row, *shown[i]);
        row.GetNode().Find("last")->SetActive(last == shown[i]->SaveName);
    });
}

void CampaignMenu::ShowKind(Engine::ListRow& row, const CampaignKind& kind) {
    const std::string name = kind.SaveName;
    const GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    row.Get<Engine::Image>("picture").Picture = GetApp().Resources.GetSprite(kind.Picture);
    row.Get<Engine::Label>("name").Text = Localization::GetString("campaign_title_" + name);
    auto& about = row.Get<Engine::Label>("about");
    about.Text = startingNewGame ? Localization::GetString("campaign_about_" + name) : DescribeCampaignSave(kind);
    // Descriptions of new campaigns have several lines; those of saves have one, which is centred.
    about.Align = startingNewGame ? Engine::TextSide::Left : Engine::TextSide::Centre;
    row.GetNode().Find("won")->SetActive(progress.*kind.IsWon || progress.*kind.IsExpertWon);
    row.Listen(row.Get<Engine::Button>("choose").Clicked, [this, &kind] { Choose(kind); });
}

void CampaignMenu::Choose(const CampaignKind& kind) {
    if (!startingNewGame) {
        LoadGame(kind);
        if (kind.HasSave()) return;  // otherwise the save was damaged and has been archived
        if (std::ranges::any_of(CampaignKinds, &CampaignKind::HasSave)) return OpenCampaignMenu(false);
        return GetNode().SetActive(false);
    }
    if (!kind.NeedsWarning()) return OpenCharacterSelect(kind);
    SavefileHelper::Instance()->TakeWarning(kind.Warning);
    const std::string text = std::string("warning_campaign_") + kind.Warning;
    GlobalPopupConfig question = MakeQuestion(text.c_str(), "warning_go_on", "back");
    question.HeaderText = Localization::GetString(std::string("campaign_title_") + kind.SaveName);
    question.OkButtonCallback = {this, [this, &kind] { OpenCharacterSelect(kind); }};
    GlobalPopup::Display(std::move(question));
}

void CampaignMenu::OpenCharacterSelect(const CampaignKind& kind) {
    const auto open = [this, &kind] {
        GetNode().SetActive(false);
        characterSelect->OnModeSelect(kind, false);
    };
    if (!kind.HasSave()) return open();
    GlobalPopupConfig question = GlobalPopupConfig::Question(
        Localization::GetString(HasCampaignEnded(kind) ? "start_anew_over_question" : "start_anew_confirm_question",
                                {"save", DescribeCampaignSave(kind)}),
        "start_anew_agree");
    question.HeaderText = Localization::GetString("start_anew");
    question.HighlightsOk = !HasCampaignEnded(kind);
    question.OkButtonCallback = {this, open};
    GlobalPopup::Display(std::move(question));
}

void CampaignMenu::LoadGame(const CampaignKind& kind) {
    AnalyticsFactory::Instance()->CustomEvent("continue_campaign", "campaign_name", kind.SaveName);
    SceneSwitcher::Instance()->ContinueCampaign(kind.SaveName);
}

}  // namespace Gushmere::Client
