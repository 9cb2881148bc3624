#pragma once
#include <functional>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

class GlobalPopup;

struct GlobalPopupOutput {
    GlobalPopup* popUp = nullptr;
    std::string textboxOutput;  // what stands in its input field
};

// What a button of a popup does. Popups outlive scenes, so the first argument owns the action, as with promises: once
// it is destroyed, nothing is called.
class PopupCallback {
public:
    PopupCallback() = default;
    template <class F>
    PopupCallback(Engine::PromiseOwner owner, F action)
        : owner(std::move(owner)), action([action = std::move(action)](const GlobalPopupOutput& output) mutable {
              if constexpr (std::is_invocable_v<F&, const GlobalPopupOutput&>) {
                  action(output);
              } else {
                  action();
              }
          }) {}
    void Call(const GlobalPopupOutput& output) const;  // an exception is logged
    bool IsGiven() const { return action != nullptr; }

private:
    Engine::PromiseOwner owner = Engine::NoOwner;
    std::function<void(const GlobalPopupOutput&)> action;
};

// Texts come localized. Start from an empty record and set what you need.
struct GlobalPopupConfig {
    static GlobalPopupConfig Notice(std::string text);    // with an OK
    static GlobalPopupConfig Question(std::string text);  // with a yes and a no

    std::string HeaderText;  // blank: a popup without a header
    std::string BodyText;
    std::string OkButtonText;
    std::string CancelButtonText;
    std::string InputPlaceholderText;
    bool HasOkButton = false;
    bool HasCancelButton = false;
    bool HasCloseButton = false;
    bool HasInputField = false;
    bool DontCloseOnOk = false;    // the caller closes it
    bool IsGrave = false;          // its OK can't be undone: that button warns, and the other invites
    bool IsCancelGrave = false;    // the same of its cancel: nobody loses anything by OK
    bool EscapeSaysNo = false;     // also where the No does something
    bool ShowSmallWindow = false;  // a wish that the window, which fits its text, need not heed
    PopupCallback OkButtonCallback;
    PopupCallback CancelButtonCallback;
    PopupCallback PopupClosedCallback;  // after the others, whenever a button closes it
};

// The one window in which the game speaks to the player. It lies over all else and stays through changes of scene.
//
//   GlobalPopup::Display(Localization::GetString("auction_closed"));
//
//   GlobalPopupConfig config = GlobalPopupConfig::Question(Localization::GetString("delete_save"));
//   config.OkButtonCallback = {this, [this] { DeleteSave(); }};
//   GlobalPopup::Display(std::move(config));
//
// Escape closes it, says OK to what only tells and No to a question, unless the No does something, too.
//
// Who keeps the popup keeps a Handle. Its widgets are there to be used while it is open.
class GlobalPopup : public Engine::Component {
public:
    static GlobalPopup& Display(GlobalPopupConfig config);
    static GlobalPopup& Display(const std::string& text, bool small = false);

    void SetBodyText(const std::string& text);
    GlobalPopupOutput GetOutput();
    void Destroy();  // closes it; no callback runs

    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, bodyText), (Engine::Child<Engine::Label>, headerText),
                     (Engine::Child<Engine::Label>, noHeaderBodyText), (Engine::Child<Engine::Label>, okButtonText),
                     (Engine::Child<Engine::Label>, cancelButtonText), (Engine::Child<Engine::Button>, okButton),
                     (Engine::Child<Engine::Button>, cancelButton), (Engine::Child<Engine::Button>, closeButton),
                     (Engine::Child<Engine::Node>, closeButtonObject), (Engine::Child<Engine::TextField>, inputField),
                     (Engine::Child<Engine::Label>, inputPlaceholder),
                     (Engine::Child<Engine::Node>, loadingIndicator),  // callers show it while they wait
                     (Engine::Child<Engine::Node>, headerObject), (Engine::Child<Engine::Node>, buttonRow))

private:
    void Fill(GlobalPopupConfig next);
    void Confirm();
    void Cancel();
    void Close();
    void Escape();

    GlobalPopupConfig config;
};

}  // namespace Gushmere::Client
