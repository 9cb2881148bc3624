#include "client/menus/InfoBox.hpp"

namespace Gushmere::Client {

void OpenInfoBox(const std::string& titleLz, const std::string& contentLz, PopupCallback onOkButton,
                 const Localization::Values& values, const char* okTextLz) {
    GlobalPopupConfig box = GlobalPopupConfig::Notice(Localization::GetStringWithOptionalValues(contentLz, values));
    box.HeaderText = Localization::GetString(titleLz);
    box.OkButtonText = Localization::GetString(okTextLz);
    box.HasCloseButton = true;
    box.OkButtonCallback = std::move(onOkButton);
    GlobalPopup::Display(std::move(box));
}

}  // namespace Gushmere::Client
