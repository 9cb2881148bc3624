#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/SaveTexts.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

static std::string GetTitle(const SavefileHelper::ArchivedSave& save) {
    return save.Level ? GetLandTitle(*save.Level) : GetCampaignTitle(save.Name, *save.Campaign);
}

static std::string GetState(const SavefileHelper::ArchivedSave& save) {
    return save.Level ? Localization::GetString("settings_saves_land") : DescribePlay(*save.Campaign);
}

// Lists saves that were replaced, for example because a campaign was continued on two devices. The player can restore
// or delete them.
class ArchivedSavesMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, saves), (Engine::Child<Engine::Label>, explanation))
    void Enabled() override { Show(); }

private:
    using ArchivedSave = SavefileHelper::ArchivedSave;

    void Show() {
        kept = SavefileHelper::Instance()->ListArchivedSaves();
        explanation->Text = Localization::GetString(kept.empty() ? "settings_saves_none" : "settings_saves_some");
        saves->Show(kept.size(), [this](Engine::ListRow& row, size_t i) { ShowSave(row, kept[i]); });
    }

    void ShowSave(Engine::ListRow& row, const ArchivedSave& save) {
        row.Get<Engine::Label>("title").Text = Localization::GetString(
            "settings_saves_title", {"save", GetTitle(save), "time", FormatSaveTime(save.GetStamp())});
        row.Get<Engine::Label>("state").Text = GetState(save);
        row.Listen(row.Get<Engine::Button>("takeBack").Clicked, [this, save] { RestoreSave(save); });
        row.Listen(row.Get<Engine::Button>("delete").Clicked, [this, save] { AskToDelete(save); });
    }

    // Restores a save, then opens the main menu again to update its campaigns.
    void RestoreSave(const ArchivedSave& save) {
        if (!SavefileHelper::Instance()->RestoreSave(save))
            return GlobalPopup::Display(Localization::GetString("progress_not_saved")), void();
        GlobalPopup::Display(Localization::GetString("settings_saves_taken", {"save", GetTitle(save)}));
        SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
    }

    void AskToDelete(const ArchivedSave& save) {
        GlobalPopupConfig question = GlobalPopupConfig::Question(
            Localization::GetString("settings_saves_delete", {"save", GetTitle(save), "state", GetState(save)}),
            "settings_saves_delete_one");
        GlobalPopup::Ask(std::move(question), {this, [this, save] {
                                                   SavefileHelper::Instance()->DeleteArchivedSave(save);
                                                   Show();
                                               }});
    }

    std::vector<ArchivedSave> kept;
};
ENGINE_COMPONENT(ArchivedSavesMenu);

}  // namespace Gushmere::Client
