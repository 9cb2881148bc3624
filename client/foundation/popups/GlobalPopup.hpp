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
    std::string textboxOutput;  // the content of the input field
};

// The action of a popup's button. Since popups outlive scenes, the first argument is the action's owner: when it has
// been destroyed, the action isn't called.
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
    void Call(const GlobalPopupOutput& output) const;  // calls the action and logs its exceptions
    bool HasAction() const { return action != nullptr; }
    bool HasLostOwner() const { return !owner.IsAlive(); }

private:
    Engine::PromiseOwner owner = Engine::NoOwner;
    std::function<void(const GlobalPopupOutput&)> action;
};

// The content of a popup, with translated texts. Only the fields that differ from the defaults need to be set.
struct GlobalPopupConfig {
    static GlobalPopupConfig Notice(std::string text);  // returns a message with an OK button
    // Returns a question with an OK and a cancel button. `ok` and `cancel` are the keys of their texts.
    static GlobalPopupConfig Question(std::string text, const char* ok = "button_confirm",
                                      const char* cancel = "button_decline");

    std::string HeaderText;  // no header if empty
    std::string BodyText;
    std::string OkButtonText;
    std::string CancelButtonText;
    std::string InputPlaceholderText;
    bool HasOkButton = false;
    bool HasCancelButton = false;
    bool HasCloseButton = false;
    bool HasInputField = false;
    bool DontCloseOnOk = false;     // OK doesn't close the popup; the caller does
    bool HighlightsOk = false;      // highlights the OK button, usually because its action can't be undone
    bool HighlightsCancel = false;  // highlights the cancel button, as HighlightsOk does for the OK button
    bool EscapeCancels = false;     // Escape presses No even if No has an action
    bool ShowSmallWindow = false;   // has no effect, because the window's size depends on the text
    PopupCallback OkButtonCallback;
    PopupCallback CancelButtonCallback;
    PopupCallback PopupClosedCallback;  // called last, whichever button closes the popup
};

// The popup window for messages and questions. It is above everything else. Messages survive changes of scenes, but a
// question closes when the owner of its OK button's action has been destroyed, because an answer would have no effect.
//
//   GlobalPopup::Display(Localization::GetString("auction_closed"));
//
//   GlobalPopupConfig config = GlobalPopupConfig::Question(Localization::GetString("delete_save"), "delete");
//   config.OkButtonCallback = {this, [this] { DeleteSave(); }};
//   GlobalPopup::Display(std::move(config));
//
// Escape presses OK in messages and No in questions. If No has its own action, Escape only presses it if EscapeCancels
// is set. Return presses OK: in messages at once, in questions once the player can have seen it, unless a button warns.
//
// To keep a reference to the popup, use a Handle. Its widgets can be accessed while it is open.
class GlobalPopup : public Engine::Component {
public:
    static GlobalPopup& Display(GlobalPopupConfig config);
    static GlobalPopup& Display(const std::string& text, bool small = false);
    static bool IsAnyOpen();
    // Closes the questions of a former server or player, without answering them. Messages stay, because the player may
    // not have read them yet.
    static void CloseQuestions();
    // Asks before an action that can't be undone, and highlights the OK button, which calls it.
    static void Ask(GlobalPopupConfig question, PopupCallback act);

    void SetBodyText(const std::string& text);
    GlobalPopupOutput GetOutput() { return {this, inputField->Text}; }
    void Destroy() { GetNode().Destroy(); }  // closes the popup without calling any action
    void Update() override;

    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, bodyText), (Engine::Child<Engine::Label>, headerText),
                     (Engine::Child<Engine::Label>, noHeaderBodyText), (Engine::Child<Engine::Label>, okButtonText),
                     (Engine::Child<Engine::Label>, cancelButtonText), (Engine::Child<Engine::Button>, okButton),
                     (Engine::Child<Engine::Button>, cancelButton), (Engine::Child<Engine::Button>, closeButton),
                     (Engine::Child<Engine::Node>, closeButtonObject), (Engine::Child<Engine::TextField>, inputField),
                     (Engine::Child<Engine::Label>, inputPlaceholder),
                     (Engine::Child<Engine::Node>, loadingIndicator),  // shown while the caller waits for a result
                     (Engine::Child<Engine::Node>, headerObject), (Engine::Child<Engine::Node>, buttonRow))

private:
    void Fill(GlobalPopupConfig next);
    void Confirm();
    void Cancel();
    void Close();
    void Escape();
    bool IsQuestion() const;  // whether the player can decide against the OK button's action

    GlobalPopupConfig config;
};

}  // namespace Gushmere::Client
