#include "client/menus/settings/AccountSettings.hpp"

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/online/LoginManager.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/ServerAddress.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(PrivacySettingsMenu);
ENGINE_COMPONENT(UserSettingsMenu);

// ---- Data on the server

void PrivacySettingsMenu::Created() {
    Listen(challengeDataCollectionToggle->Changed, &PrivacySettingsMenu::OnAllowDataCollectionChallengeClicked);
    Listen(privacyPolicyButton->Clicked, &PrivacySettingsMenu::OpenPrivacyPolicy);
}

void PrivacySettingsMenu::Enabled() {
    const bool isOnlineAllowed = Settings::KeepsOnlineData.IsOn();
    onlineDataCollectionToggle->On = isOnlineAllowed;
    // The player can't change this toggle, because creating the account implies agreement.
    onlineDataCollectionToggle->Interactable = false;
    challengeDataCollectionToggle->On = Settings::KeepsChallengeData.IsOn();
    challengeDataCollectionToggle->Interactable = isOnlineAllowed;
    challengeDataCollectionText->GetNode().SetOpacity(isOnlineAllowed ? 1 : 0.5f);
}

void PrivacySettingsMenu::Allow(bool isAllowed) {
    Settings::KeepsChallengeData.Set(isAllowed);
    challengeDataCollectionToggle->On = isAllowed;
}

void PrivacySettingsMenu::OnAllowDataCollectionChallengeClicked() {
    const bool isAllowed = Settings::KeepsChallengeData.IsOn();
    // Undoes the click on the toggle until the player has answered the question.
    challengeDataCollectionToggle->On = isAllowed;
    GlobalPopupConfig question;
    question.HasOkButton = question.HasCancelButton = true;
    question.HighlightsOk = isAllowed;
    question.BodyText = Localization::GetString(isAllowed ? "challenge_data_delete" : "challenge_data_collection");
    question.OkButtonText = Localization::GetString(isAllowed ? "button_confirm" : "data_collection_agree");
    question.CancelButtonText = Localization::GetString(isAllowed ? "button_decline" : "data_collection_disagree");
    question.OkButtonCallback = {this, [this, isAllowed] { isAllowed ? DeleteData() : Allow(true); }};
    question.CancelButtonCallback = {this, [this, isAllowed] { Allow(isAllowed); }};
    GlobalPopup::Display(std::move(question));
}

void PrivacySettingsMenu::DeleteData() {
    LoadingOverlay::During([] {
        return MultiplayerManager::Instance()->Ask(Endpoints::DeleteChallengeData);
    }).Then(this, [this] {
          Allow(false);
      }).Catch(this, [this](const std::exception&) {
        GlobalPopup::Display(Localization::GetString("delete_data_error"));
        Allow(true);
    });
}

void PrivacySettingsMenu::OpenPrivacyPolicy() { HalvaneWrapper::Instance()->Start("Privacy", "", ""); }

// ---- The account

void UserSettingsMenu::Created() {
    Listen(accountCenterButton->Clicked, [] { HalvaneWrapper::Instance()->AccountCenter(); });
    Listen(helpButton->Clicked, [] { HalvaneWrapper::Instance()->Helper(); });
    Listen(userAgreementButton->Clicked, [] { HalvaneWrapper::Instance()->Start("Protocol", "", ""); });
    Listen(privacyPolicyButton->Clicked, [] { HalvaneWrapper::Instance()->Start("Privacy", "", ""); });
    Listen(logOutButton->Clicked, &UserSettingsMenu::OnLogOutPressed);
    Listen(antiAddictionButton->Clicked, &UserSettingsMenu::OnAntiAddictionRulesPressed);
    Listen(closeButton->Clicked, &UserSettingsMenu::OnCloseButtonPressed);
}

void UserSettingsMenu::Enabled() {
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    const std::string& name = server.Session.Username;
    if (!server.LoggedIn()) {
        account->Text = Localization::GetString("settings_logged_out");
    } else if (server.BaseURL == InternalServerAddress) {
        account->Text = Localization::GetString("settings_logged_in_here");
    } else if (name.empty()) {
        account->Text = Localization::GetString("settings_logged_in_nameless");
    } else {
        account->Text = Localization::GetString("settings_logged_in", {"name", Engine::PlainText(name)});
    }
    auto& label = logOutButton->GetNode().Find("label")->Require<TextLocalizer>();
    label.localizationTag = server.LoggedIn() ? "settings_log_out" : "settings_log_in";
    label.Localize();
}

void UserSettingsMenu::OnAntiAddictionRulesPressed() {
    antiAddiction->SetActive(true);
    buttonContainer->SetActive(false);
}

void UserSettingsMenu::OnCloseButtonPressed() {
    antiAddiction->SetActive(false);
    buttonContainer->SetActive(true);
}

// Returns to the start screen. The player stays logged out until they use this button again or open an online game.
void UserSettingsMenu::OnLogOutPressed() {
    if (!MultiplayerManager::Instance()->LoggedIn()) {
        LoginManager::Instance()->CheckLoginThenLogin().Then(this, [this](bool) { Enabled(); });
        return;
    }
    HalvaneWrapper::Instance()->Logout(
        [](const std::string& result) { HalvaneHelper::Instance()->LogoutCallback(result); });
}

}  // namespace Gushmere::Client
