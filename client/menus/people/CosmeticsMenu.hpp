#pragma once
#include <string>
#include <vector>

#include "client/online/FrameCosmeticData.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// Lets players choose their portrait, frame and name for online games.
class CosmeticsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<FrameCosmeticData>, currentFrameData),  // a preview
                     (Engine::Child<Engine::List>, portraits), (Engine::Child<Engine::List>, frames),
                     (Engine::Child<Engine::TextField>, usernameInput),
                     (Engine::Child<Engine::Label>, usernameErrorText),
                     (Engine::Child<Engine::Node>, usernameLoadingIndicator),
                     (Engine::Child<Engine::Button>, resetUsernameButton),
                     (Engine::Child<Engine::Button>, confirmationButton),
                     (Engine::Child<Engine::Node>, saveChangesLoadingIndicator))

    void Initialize();  // call it when the menu opens; discards unsaved changes
    void ShowUser();    // call it when the name or the user has changed
    void CloseMenu();   // asks about unsaved changes
    bool HasChanges() const;

    Base::Event<CosmeticsMenu, int> Closed;  // the player wants to leave the page
    Base::Event<CosmeticsMenu, int> Saved;   // the server has accepted the new look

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
    void AddUnsavedChanges(int more);
    void SaveLook();
    void RevertChanges();
    void UpdateSaveChangesButton();

    Look current, previous;           // `previous` is the look on the server
    bool hasLoadedCosmetics = false;  // otherwise `previous` is the default look
    bool usernameError = false;
    int saving = 0;                                     // the number of running requests
    bool isChecking = false, savesWhenChecked = false;  // pressing Save also ends the input of the name
    int userID = -1, checks = 0, loads = 0;             // for ignoring answers to earlier requests
};

}  // namespace Gushmere::Client
