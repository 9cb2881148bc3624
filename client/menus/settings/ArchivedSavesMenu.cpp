#include "client/menus/settings/ArchivedSavesMenu.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/SaveTexts.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ArchivedSavesMenu);

namespace {

std::string GetTitle(const SavefileHelper::KeptSave& save) {
    return save.Level ? NameLand(*save.Level) : NameCampaign(save.Name, save.Campaign.value());
}

std::string GetState(const SavefileHelper::KeptSave& save) {
    return save.Level ? Localization::GetString("settings_saves_land") : DescribePlay(save.Campaign.value());
}

}  // namespace

void ArchivedSavesMenu::Enabled() { Show(); }

void ArchivedSavesMenu::Show() {
    kept = SavefileHelper::Instance()->ListKept();
    explanation->Text = Localization::GetString(kept.empty() ? "settings_saves_none" : "settings_saves_some");
    saves->Show(kept.size(), [this](Engine::ListRow& row, size_t i) { ShowSave(row, kept[i]); });
}

void ArchivedSavesMenu::ShowSave(Engine::ListRow& row, const KeptSave& save) {
    row.Get<Engine::Label>("title").Text = Localization::GetString(
        "settings_saves_title", {"save", GetTitle(save), "time", FormatSaveTime(save.GetStamp())});
    row.Get<Engine::Label>("state").Text = GetState(save);
    row.Listen(row.Get<Engine::Button>("takeBack").Clicked, [this, save] { TakeBack(save); });
    row.Listen(row.Get<Engine::Button>("delete").Clicked, [this, save] { AskToDelete(save); });
}

// Restores a save, then opens the main menu again to update its campaigns.
void ArchivedSavesMenu::TakeBack(const KeptSave& save) {
    if (!SavefileHelper::Instance()->TakeBack(save))
        return GlobalPopup::Display(Localization::GetString("progress_not_saved")), void();
    GlobalPopup::Display(Localization::GetString("settings_saves_taken", {"save", GetTitle(save)}));
    SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
}

void ArchivedSavesMenu::AskToDelete(const KeptSave& save) {
    GlobalPopupConfig question = GlobalPopupConfig::Question(
        Localization::GetString("settings_saves_delete", {"save", GetTitle(save), "state", GetState(save)}),
        "settings_saves_delete_one");
    question.IsGrave = true;
    question.OkButtonCallback = {this, [this, save] {
                                     SavefileHelper::Instance()->DeleteKept(save);
                                     Show();
                                 }};
    GlobalPopup::Display(std::move(question));
}

}  // namespace Gushmere::Client
