#include "client/online/ServerAddress.hpp"

#include <regex>

#include "client/foundation/texts/Localization.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

std::string NormalizeServerAddress(std::string address) {
    static const std::regex spaces("^\\s+|\\s+$"), scheme("^(https?://)+", std::regex::icase);
    address = std::regex_replace(address, spaces, "");
    std::smatch found;
    if (std::regex_search(address, found, scheme)) {
        // Keeps a single "http://", which has 7 characters. Any other match becomes "https://".
        const bool isPlain = found.length() == 7;
        address = (isPlain ? "http://" : "https://") + found.suffix().str();
    } else if (!address.empty() && address.find("://") == std::string::npos) {
        address = "https://" + address;
    }
    while (address.ends_with('/') && !address.ends_with("//")) address.pop_back();
    return address;
}

bool IsValidUrl(const std::string& address) {
    if (address == InternalServerAddress) return true;
    static const std::regex url(R"((https?)://([a-z0-9.-]+|\[[0-9a-f:]+\])(:\d{1,5})?(/[\w./-]*)?)", std::regex::icase);
    static const std::regex nearby(
        R"(localhost|127\.\d+\.\d+\.\d+|10\.\d+\.\d+\.\d+|192\.168\.\d+\.\d+|172\.(1[6-9]|2\d|3[01])\.\d+\.\d+)"
        R"(|169\.254\.\d+\.\d+|\[::1\]|\[f[cd][0-9a-f:]+\]|\[fe80[0-9a-f:]+\]|[a-z0-9-]+(\.local)?)",
        std::regex::icase);
    std::smatch parts;
    if (!std::regex_match(address, parts, url)) return false;
    return parts[1].length() == 5 || std::regex_match(parts[2].str(), nearby);
}

GlobalPopupConfig MakeUnknownServerQuestion(const std::string& address) {
    const std::string shown = address.substr(address.find("//") + 2);
    GlobalPopupConfig popup = GlobalPopupConfig::Question(
        Localization::GetString("startup_other_server", {"address", Engine::PlainText(shown)}), "startup_join_other",
        "startup_avoid_other");
    popup.EscapeCancels = true;
    return popup;
}

}  // namespace Gushmere::Client
