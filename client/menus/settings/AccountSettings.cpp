#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/online/HalvaneLoginManager.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/ServerAddress.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "client/publisher/Links.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// Controls which data the server may store. The player is asked before it is stored, and before it is deleted.
class PrivacySettingsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, challengeDataCollectionToggle),
                     (Engine::Child<Engine::Label>, challengeDataCollectionText),
                     (Engine::Child<Engine::Toggle>, onlineDataCollectionToggle),
                     (Engine::Child<Engine::Button>, privacyPolicyButton))

    void Created() override {
        Listen(challengeDataCollectionToggle->Changed, &PrivacySettingsMenu::OnAllowDataCollectionChallengeClicked);
        Listen(privacyPolicyButton->Clicked, &PrivacySettingsMenu::OpenPrivacyPolicy);
    }

    void Enabled() override {
        const bool isOnlineAllowed = Settings::KeepsOnlineData.IsOn();
        onlineDataCollectionToggle->On = isOnlineAllowed;
        // The player can't change this toggle, because creating the account implies agreement.
        onlineDataCollectionToggle->Interactable = false;
        challengeDataCollectionToggle->On = Settings::KeepsChallengeData.IsOn();
        challengeDataCollectionToggle->Interactable = isOnlineAllowed;
        challengeDataCollectionText->GetNode().SetOpacity(isOnlineAllowed ? 1 : 0.5f);
    }

    void OnAllowDataCollectionChallengeClicked() {
        const bool isAllowed = Settings::KeepsChallengeData.IsOn();
        // Undoes the click on the toggle until the player has answered the question.
        challengeDataCollectionToggle->On = isAllowed;
        GlobalPopupConfig question =
            isAllowed ? GlobalPopupConfig::Question(Localization::GetString("challenge_data_delete"))
                      : GlobalPopupConfig::Question(Localization::GetString("challenge_data_collection"),
                                                    "data_collection_agree", "data_collection_disagree");
        question.HighlightsOk = isAllowed;
        question.OkButtonCallback = {this, [this, isAllowed] { isAllowed ? DeleteData() : Allow(true); }};
        question.CancelButtonCallback = {this, [this, isAllowed] { Allow(isAllowed); }};
        GlobalPopup::Display(std::move(question));
    }

    // Opens the web page about privacy, or the publisher's text if there is no page.
    void OpenPrivacyPolicy() {
        const std::string page = GetSetting("privacyPage");
        page.empty() ? HalvaneWrapper::Instance()->Start("Privacy", "", "") : HalvaneOpenUrlHelper::OpenUrl(page);
    }

private:
    void Allow(bool isAllowed) {
        Settings::KeepsChallengeData.Set(isAllowed);
        challengeDataCollectionToggle->On = isAllowed;
    }

    void DeleteData() {
        LoadingOverlay::During([] {
            return MultiplayerManager::Instance()->Ask(Endpoints::DeleteChallengeData);
        }).Then(this, [this] {
              Allow(false);
          }).Catch(this, [this](const std::exception&) {
            GlobalPopup::Display(Localization::GetString("delete_data_error"));
            Allow(true);
        });
    }
};
ENGINE_COMPONENT(PrivacySettingsMenu);

// The settings page for the player's account. Shows the accepted terms and a button for logging out.
class UserSettingsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, accountCenterButton), (Engine::Child<Engine::Button>, helpButton),
                     (Engine::Child<Engine::Button>, userAgreementButton),
                     (Engine::Child<Engine::Button>, privacyPolicyButton),
                     (Engine::Child<Engine::Button>, logOutButton),
                     (Engine::Child<Engine::Button>, antiAddictionButton),
                     // The window that explains the limits on playing time.
                     (Engine::Child<Engine::Node>, antiAddiction),
                     // Closes the window that explains the limits on playing time.
                     (Engine::Child<Engine::Button>, closeButton), (Engine::Child<Engine::Node>, buttonContainer),
                     (Engine::Child<Engine::Label>, account))

    void Created() override {
        Listen(accountCenterButton->Clicked, [] { HalvaneWrapper::Instance()->AccountCenter(); });
        Listen(helpButton->Clicked, [] { HalvaneWrapper::Instance()->Helper(); });
        Listen(userAgreementButton->Clicked, [] { HalvaneWrapper::Instance()->Start("Protocol", "", ""); });
        Listen(privacyPolicyButton->Clicked, [] { HalvaneWrapper::Instance()->Start("Privacy", "", ""); });
        Listen(logOutButton->Clicked, &UserSettingsMenu::OnLogOutPressed);
        Listen(antiAddictionButton->Clicked, &UserSettingsMenu::OnAntiAddictionRulesPressed);
        Listen(closeButton->Clicked, &UserSettingsMenu::OnCloseButtonPressed);
    }

    void Enabled() override {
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

    void OnAntiAddictionRulesPressed() {
        antiAddiction->SetActive(true);
        buttonContainer->SetActive(false);
    }

    void OnCloseButtonPressed() {
        antiAddiction->SetActive(false);
        buttonContainer->SetActive(true);
    }

    // Returns to the start screen. The player stays logged out until they use this button again or open an online game.
    void OnLogOutPressed() {
        if (!MultiplayerManager::Instance()->LoggedIn()) {
            HalvaneLoginManager::Instance()->CheckLoginThenLogin().Then(this, [this](bool) { Enabled(); });
            return;
        }
        HalvaneWrapper::Instance()->Logout(
            [](const std::string& result) { HalvaneHelper::Instance()->LogoutCallback(result); });
    }
};
ENGINE_COMPONENT(UserSettingsMenu);

}  // namespace Gushmere::Client
