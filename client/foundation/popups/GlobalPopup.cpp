#include "client/foundation/popups/GlobalPopup.hpp"

#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "engine/app/Guard.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(GlobalPopup);

static bool IsBlank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == std::string::npos; }

static void Paint(Engine::Button& button, const std::string& colour) {
    button.GetNode().Require<Engine::StateLook>().SetPictures("ui/button_" + colour);
}

void PopupCallback::Call(const GlobalPopupOutput& output) const {
    if (action && owner.IsAlive()) Engine::CallGuarded("a popup's button", [&] { action(output); });
}

GlobalPopupConfig GlobalPopupConfig::Notice(std::string text) {
    GlobalPopupConfig config;
    config.BodyText = std::move(text);
    config.HasOkButton = true;
    config.OkButtonText = Localization::GetString("ok");
    return config;
}

GlobalPopupConfig GlobalPopupConfig::Question(std::string text, const char* ok, const char* cancel) {
    GlobalPopupConfig config = Notice(std::move(text));
    config.HasCancelButton = true;
    config.OkButtonText = Localization::GetString(ok);
    config.CancelButtonText = Localization::GetString(cancel);
    return config;
}

void GlobalPopup::Ask(GlobalPopupConfig question, PopupCallback act) {
    question.HighlightsOk = true;
    question.OkButtonCallback = std::move(act);
    Display(std::move(question));
}

GlobalPopup& GlobalPopup::Display(GlobalPopupConfig config) {
    Engine::Node& overlay = GetRunningApp().GetOverlay().GetRoot();
    auto& popup = overlay.AddTemplate<GlobalPopup>("Prefabs/GlobalPopup");
    popup.Fill(std::move(config));
    Engine::Audio& audio = GetRunningApp().Audio;
    audio.Play(audio.GetSound("interface/popup_open"));
    return popup;
}

GlobalPopup& GlobalPopup::Display(const std::string& text, bool small) {
    GlobalPopupConfig config = GlobalPopupConfig::Notice(text);
    config.ShowSmallWindow = small;
    return Display(std::move(config));
}

bool GlobalPopup::IsAnyOpen() { return !GetRunningApp().GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().empty(); }

void GlobalPopup::CloseQuestions() {
    for (GlobalPopup* popup : GetRunningApp().GetOverlay().GetRoot().GetAllBelow<GlobalPopup>()) {
        if (popup->cancelButton->GetNode().IsActive()) popup->Destroy();
    }
}

void GlobalPopup::Fill(GlobalPopupConfig next) {
    config = std::move(next);
    const bool hasHeader = !IsBlank(config.HeaderText);
    headerObject->SetActive(hasHeader);
    if (hasHeader) headerText->Text = config.HeaderText;
    SetBodyText(config.BodyText);

    okButton->GetNode().SetActive(config.HasOkButton);
    cancelButton->GetNode().SetActive(config.HasCancelButton);
    buttonRow->SetActive(config.HasOkButton || config.HasCancelButton);
    closeButtonObject->SetActive(config.HasCloseButton);
    inputField->GetNode().SetActive(config.HasInputField);
    if (config.HighlightsOk) Paint(*okButton, "red");
    if (config.HighlightsOk) Paint(*cancelButton, "teal");
    if (config.HighlightsCancel) Paint(*cancelButton, "red");
    okButtonText->Text = config.OkButtonText;
    cancelButtonText->Text = config.CancelButtonText;
    inputPlaceholder->Text = config.InputPlaceholderText;

    if (config.HasInputField) {
        GetApp().Pointers.Select(&*inputField);
        Listen(inputField->Ended, [this] {
            if (GetApp().Input.IsEntered() && okButton->Interactable) Confirm();
        });
    }
    Listen(okButton->Clicked, &GlobalPopup::Confirm);
    Listen(cancelButton->Clicked, &GlobalPopup::Cancel);
    Listen(closeButton->Clicked, &GlobalPopup::Close);
    GetNode().Add<DeactivateWithEscape>([this](auto& escape) {
        escape.closesWhileTyping = true;
        escape.Close = [this] { Escape(); };
    });
    auto& keys = GetNode().Require<InputNavigator>();
    keys.framesAnswer = IsQuestion();
    // If a button of a question warns the player, Return waits for a choice.
    if (!IsQuestion() || !(config.HighlightsOk || config.HighlightsCancel))
        keys.answer = config.HasOkButton ? *okButton : *closeButton;
}

bool GlobalPopup::IsQuestion() const {
    return config.HasCancelButton || config.HasInputField ||
           (config.HasCloseButton && config.OkButtonCallback.HasAction());
}

void GlobalPopup::Update() {
    if (IsQuestion() && config.OkButtonCallback.HasLostOwner()) Close();
}

void GlobalPopup::SetBodyText(const std::string& text) {
    const bool hasHeader = !IsBlank(headerText->Text);
    Engine::Label& body = hasHeader ? *bodyText : *noHeaderBodyText;
    body.Text = text;
    // Texts with up to CentredLines lines are centred, longer ones are aligned to the left.
    constexpr float CentredLines = 3.5f, LineHeight = 1.25f;
    const float height = body.GetPreferredSize(body.GetNode().GetSize().X).Y;
    body.Align = height > CentredLines * LineHeight * body.FontSize ? Engine::TextSide::Left : Engine::TextSide::Centre;
    bodyText->GetNode().SetActive(hasHeader);
    noHeaderBodyText->GetNode().SetActive(!hasHeader);
}

// Closes the popup and calls its action. The popup is only destroyed at the end of the frame, so the action can still
// read its content.
void GlobalPopup::Confirm() {
    if (!config.DontCloseOnOk) Destroy();
    config.OkButtonCallback.Call(GetOutput());
    if (!config.DontCloseOnOk) return config.PopupClosedCallback.Call(GetOutput());
    // Selects the input field again, so that the player can correct the input.
    if (config.HasInputField && GetNode().IsActiveInScene()) inputField->Begin();
}

void GlobalPopup::Cancel() {
    Destroy();
    config.CancelButtonCallback.Call(GetOutput());
    config.PopupClosedCallback.Call(GetOutput());
}

void GlobalPopup::Close() {
    Destroy();
    config.PopupClosedCallback.Call(GetOutput());
}

void GlobalPopup::Escape() {
    if (config.HasCloseButton) return Close();
    if (config.HasCancelButton && (config.EscapeCancels || !config.CancelButtonCallback.HasAction())) return Cancel();
    if (config.HasOkButton && !config.HasCancelButton) Confirm();
}

}  // namespace Gushmere::Client
