#pragma once
#include <string>
#include <vector>

#include "client/online/FrameCosmeticData.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// Here players choose how others see them: portrait, frame and name.
class CosmeticsMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<FrameCosmeticData>, currentFrameData),  // as it would look
                     (Engine::Child<Engine::List>, portraits), (Engine::Child<Engine::List>, frames),
                     (Engine::Child<Engine::TextField>, usernameInput),
                     (Engine::Child<Engine::Label>, usernameErrorText),
                     (Engine::Child<Engine::Node>, usernameLoadingIndicator),
                     (Engine::Child<Engine::Button>, resetUsernameButton),
                     (Engine::Child<Engine::Button>, confirmationButton),
                     (Engine::Child<Engine::Node>, saveChangesLoadingIndicator))

    void Initialize();  // whenever the hub opens: what wasn't saved is gone
    void ShowUser();    // he has another name, or is somebody else
    void CloseMenu();   // asks first if something isn't saved
    bool HasChanges() const;

    Base::Event<CosmeticsMenu, int> Closed;  // the player wants to leave the page
    Base::Event<CosmeticsMenu, int> Saved;   // the server has accepted his new look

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
    void TellNameError(const std::string& error);
    void CountSaving(int more);
    void SaveLook();
    void RevertChanges();
    void UpdateSaveChangesButton();

    Look current, previous;    // previous is what the server has
    bool isLookKnown = false;  // else previous is what everybody begins with
    bool usernameError = false;
    int saving = 0;  // answers that are awaited
    bool isChecking = false, savesWhenChecked = false;  // a press on Save ends the typing, too
    int userID = -1, checks = 0, loads = 0;             // answers to older ones come too late
};

}  // namespace Gushmere::Client
