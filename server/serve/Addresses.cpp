#include "server/serve/Addresses.hpp"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <memory>

namespace Gushmere::Server {

std::vector<std::string> FindOwnAddresses() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return {};
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> all(first, &freeifaddrs);
    std::vector<std::string> found;
    for (const ifaddrs* one = first; one; one = one->ifa_next) {
        const bool isConnected = (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
        if (!isConnected || !one->ifa_addr || one->ifa_addr->sa_family != AF_INET) continue;
        const in_addr address = reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr;
        char text[INET_ADDRSTRLEN] = "";
        if (inet_ntop(AF_INET, &address, text, sizeof text)) found.emplace_back(text);
    }
    return found;
}

}  // namespace Gushmere::Server
