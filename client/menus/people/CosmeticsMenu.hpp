#pragma once
#include <string>

#include "client/online/FrameCosmeticData.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// Lets players choose their portrait, frame and name for online games.
class CosmeticsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<FrameCosmeticData>, currentFrameData),  // a preview of the chosen look
                     (Engine::Child<Engine::List>, portraits), (Engine::Child<Engine::List>, frames),
                     (Engine::Child<Engine::TextField>, usernameInput), (Engine::Child<Engine::Label>, friendCodeText),
                     (Engine::Child<Engine::Label>, usernameErrorText),
                     (Engine::Child<Engine::Node>, usernameLoadingIndicator),
                     (Engine::Child<Engine::Button>, resetUsernameButton),
                     (Engine::Child<Engine::Button>, confirmationButton),
                     (Engine::Child<Engine::Node>, saveChangesLoadingIndicator))

    void Initialize();  // loads the player's look when the menu opens; discards unsaved changes
    void ShowUser();    // updates the page; must be called when the name or the user has changed
    void CloseMenu();   // closes the menu, but first asks about unsaved changes
    bool HasChanges() const;

    Base::Event<CosmeticsMenu, int> Closed;  // raised when the player wants to leave the page
    Base::Event<CosmeticsMenu, int> Saved;   // raised when the server has accepted the new look

    void Created() override;
    void Enabled() override;

private:
    struct Look {
        int Portrait = 0, Frame = 0;
        bool operator==(const Look&) const = default;
    };
    static Look ReadLook(const CosmeticsManager::Ids& ids);
    Engine::Promise<> LoadLook();
    void ShowLook();
    void ShowOptions(Engine::List& list, CosmeticType type, int Look::*chosen);

    void CheckIfUsernameChangeTimerAllows();
    void OnEnteredNewUsername();
    void ResetUsername();
    void SaveChanges();
    void SaveName();
    void ChangeName(const std::string& name);
    void ShowNameError(const std::string& error);
    void CountSaving(int more);
    void SaveLook();
    void RevertChanges();
    void UpdateSaveChangesButton();

    Look current, previous;           // `previous` is the look on the server
    bool hasLoadedCosmetics = false;  // whether the look was loaded from the server; if not, `previous` is the default
    bool usernameError = false;
    int saving = 0;                 // the number of running requests that save changes
    bool isChecking = false;        // whether the server is checking the typed name
    bool savesWhenChecked = false;  // whether the player has pressed Save during this check
    // `checks` and `loads` count requests, so that outdated answers can be ignored.
    int userID = -1, checks = 0, loads = 0;
};

}  // namespace Gushmere::Client
