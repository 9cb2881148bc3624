#include "core/multiplayer/Sites.hpp"

#include <algorithm>
#include <string_view>

namespace Gushmere::Multiplayer {

std::string NormalizeAddress(const std::string& address) {
    const size_t scheme = address.find("://");
    if (scheme == std::string::npos) return "";
    std::string site = address.substr(0, address.find_first_of("/?#", scheme + 3));
    for (char& letter : site) letter = letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
    const std::string_view usual = site.starts_with("https:") ? ":443" : ":80";
    if (site.ends_with(usual)) site.resize(site.size() - usual.size());
    return site;
}

std::string GetHostName(const std::string& address) {
    const std::string site = NormalizeAddress(address);
    const std::string host = site.substr(std::min(site.size(), site.find("//") + 2));
    return host.starts_with('[') ? host.substr(1, host.find(']') - 1) : host.substr(0, host.find(':'));
}

}  // namespace Gushmere::Multiplayer
