#pragma once
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {

// Shows a message with the keys of its title and text. The OK button closes it and calls the action; the close button
// only closes it.
void OpenInfoBox(const std::string& titleLz, const std::string& contentLz, PopupCallback onOkButton,
                 const Localization::Values& values = {}, const char* okTextLz = "ok");

}  // namespace Gushmere::Client
