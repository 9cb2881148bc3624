#include "client/publisher/HalvaneWrapper.hpp"

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {

void HalvaneWrapper::Start(const std::string& plugName, const std::string&, const std::string&) {
    GlobalPopup::Display(Localization::GetString(plugName == "Privacy" ? "publisher_privacy" : "publisher_protocol"));
}

}  // namespace Gushmere::Client
