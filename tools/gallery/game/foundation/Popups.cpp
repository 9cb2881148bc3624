/*
 * Shows four popups at once, one in each quarter of the screen. They are opened through the same
 * calls that the game uses, and Place then moves each window away from the middle. The page itself
 * only serves to reach the app's overlay.
 */
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "engine/app/App.hpp"
#include "tools/gallery/Page.hpp"

using namespace Gushmere::Client;

namespace {

// Places popups side by side, although each would normally cover the screen.
void Place(const GlobalPopup& popup, Engine::Vec2 at) {
    Engine::Node& node = popup.GetNode();
    node.Find("veil")->SetActive(false);
    node.Find("window")->SetPosition(at);
}

}  // namespace

GALLERY_PAGE(global_popup, "Popups  对话框") {
    static_cast<void>(page);
    GlobalPopupConfig config;
    config.HeaderText = Localization::GetString("gallery_name_heading");
    config.BodyText = Localization::GetString("gallery_name_body");
    config.InputPlaceholderText = Localization::GetString("gallery_name_hint");
    config.HasInputField = config.HasOkButton = config.HasCancelButton = config.HasCloseButton = true;
    config.OkButtonText = Localization::GetString("ok");
    config.CancelButtonText = Localization::GetString("cancel");
    Place(GlobalPopup::Display(config), {-460, 190});

    // The config is used a second time: header and OK button carry over, and what the waiting
    // popup doesn't need is switched off.
    config.HasInputField = config.HasCancelButton = config.HasCloseButton = false;
    config.InputPlaceholderText.clear();
    GlobalPopup& waiting = GlobalPopup::Display(config);
    waiting.SetBodyText(Localization::GetString("gallery_waiting"));
    waiting.loadingIndicator->SetActive(true);
    waiting.okButton->Interactable = false;
    Place(waiting, {460, 190});

    Place(NoConnectionPopup::Display(), {-460, -270});
    CloseApplicationDialog::DisplayPopup();
    Engine::Node& overlay = page.GetScene().GetApp().GetOverlay().GetRoot();
    // DisplayPopup isn't used for a result here, so the dialog is fetched as the overlay's last
    // child. This must come before anything else is added to the overlay.
    Place(overlay.GetChild(overlay.ChildCount() - 1).Require<GlobalPopup>(), {460, -270});
}
