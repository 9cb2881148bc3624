#pragma once
#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// Controls which data the server may store. The player is asked before data is stored for the first time, and before it
// is deleted.
class PrivacySettingsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, challengeDataCollectionToggle),
                     (Engine::Child<Engine::Label>, challengeDataCollectionText),
                     (Engine::Child<Engine::Toggle>, onlineDataCollectionToggle),
                     (Engine::Child<Engine::Button>, privacyPolicyButton))
    void Created() override;
    void Enabled() override;
    void OnAllowDataCollectionChallengeClicked();
    void OpenPrivacyPolicy();

private:
    void Allow(bool isAllowed);
    void DeleteData();
};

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
    void Created() override;
    void Enabled() override;
    void OnAntiAddictionRulesPressed();
    void OnCloseButtonPressed();
    void OnLogOutPressed();
};

}  // namespace Gushmere::Client
