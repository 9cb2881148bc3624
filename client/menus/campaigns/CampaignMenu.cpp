#include "client/menus/campaigns/CampaignMenu.hpp"

#include <algorithm>
#include <vector>

#include "base/Log.hpp"
#include "client/app/CampaignOptions.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/InfoBox.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(CampaignMenu);

void CampaignMenu::Created() {
    Listen(back->Clicked, [this] { GetNode().SetActive(false); });
    Listen(characterSelect->back->Clicked, [this] { OpenCampaignMenu(true); });
    Listen(normalDifficulty->Clicked, [this] { ChooseCampaign(false); });
    Listen(expertDifficulty->Clicked, [this] { ChooseCampaign(true); });
    Listen(closeDifficulty->Clicked, [this] { difficulty->SetActive(false); });
}

void CampaignMenu::OpenCampaignMenu(bool newGame) {
    startingNewGame = newGame;
    heading->Text = Localization::GetString(newGame ? "start_new_campaign" : "continue_campaign");
    std::vector<const CampaignKind*> shown;
    for (const CampaignKind& kind : CampaignKinds) {
        if (newGame || kind.HasSave()) shown.push_back(&kind);
    }
    GetNode().SetActive(true);
    difficulty->SetActive(false);
    constexpr float KindWidth = 570;  // the width of a campaign's column, including the gap
    kinds->GetNode().SetSize({KindWidth * static_cast<float>(shown.size()), kinds->GetNode().GetSize().Y});
    kinds->PerLine = static_cast<int>(shown.size());
    const std::string last = newGame ? "" : GetLastPlayedCampaign().SaveName;
    kinds->Show(shown.size(), [this, shown, last](Engine::ListRow& row, size_t i) {
        ShowKind(row, *shown[i]);
        row.GetNode().Find("last")->SetActive(last == shown[i]->SaveName);
    });
}

void CampaignMenu::ShowKind(Engine::ListRow& row, const CampaignKind& kind) {
    const std::string name = kind.SaveName;
    const GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    row.Get<Engine::Image>("picture").ShowSprite(kind.Picture);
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
        LoadGame(kind).Then(this, [this, &kind] {
            if (kind.HasSave()) return;  // otherwise the save was damaged and has been archived
            if (std::ranges::any_of(CampaignKinds, &CampaignKind::HasSave)) return OpenCampaignMenu(false);
            GetNode().SetActive(false);
        });
        return;
    }
    if (!kind.NeedsWarning()) {
        const bool hasWon = SavefileHelper::Instance()->Progress().*kind.IsWon;
        return hasWon ? AskForDifficulty(kind) : OpenCharacterSelect(kind, false);
    }
    SavefileHelper::Instance()->TakeWarning(kind.Warning);
    const std::string suffix = kind.TextKeySuffix;
    OpenInfoBox("campaign_name" + suffix, "warning" + suffix + "_campaign",
                {this, [this, &kind] { OpenCharacterSelect(kind, false); }});
}

void CampaignMenu::AskForDifficulty(const CampaignKind& kind) {
    chosen = &kind;
    difficultyName->Text = Localization::GetString(std::string("campaign_title_") + kind.SaveName);
    difficulty->SetActive(true);
}

void CampaignMenu::ChooseCampaign(bool expert) {
    difficulty->SetActive(false);
    OpenCharacterSelect(*chosen, expert);
}

void CampaignMenu::OpenCharacterSelect(const CampaignKind& kind, bool expert) {
    Base::Log("MainMenu").Info("OpenCharacterSelect({}, {})", kind.SaveName, expert);
    const auto open = [this, &kind, expert] {
        GetNode().SetActive(false);
        characterSelect->OnModeSelect(kind, expert);
    };
    if (!kind.HasSave()) return open();
    OpenInfoBox("start_anew", "start_anew_confirm_question", {this, open}, {"save", DescribeCampaignSave(kind)},
                "button_confirm");
}

Engine::Promise<> CampaignMenu::LoadGame(const CampaignKind& kind) {
    AnalyticsFactory::Instance()->CustomEvent("continue_campaign", "campaign_name", kind.SaveName);
    return SaveQuestions::Instance().BeforePlay().Then(
        Engine::NoOwner, [name = kind.SaveName] { SceneSwitcher::Instance()->ContinueCampaign(name); });
}

}  // namespace Gushmere::Client
