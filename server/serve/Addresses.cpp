#include "server/serve/Addresses.hpp"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <cstdint>
#include <memory>

namespace Gushmere::Server {
namespace {

// Returns whether an address is private: 10.*, 172.16.* to 172.31.*, 192.168.* or 169.254.*.
bool IsPrivateAddress(uint32_t address) {
    return address >> 24 == 10 || address >> 20 == 0xAC1 || address >> 16 == 0xC0A8 || address >> 16 == 0xA9FE;
}

}  // namespace

std::vector<std::string> FindPrivateAddresses() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return {};
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> all(first, &freeifaddrs);
    std::vector<std::string> found;
    for (const ifaddrs* one = first; one; one = one->ifa_next) {
        const bool isConnected = (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
        if (!isConnected || !one->ifa_addr || one->ifa_addr->sa_family != AF_INET) continue;
        const in_addr address = reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr;
        char text[INET_ADDRSTRLEN] = "";
        if (!IsPrivateAddress(ntohl(address.s_addr)) || !inet_ntop(AF_INET, &address, text, sizeof text)) continue;
        found.emplace_back(text);
    }
    return found;
}

}  // namespace Gushmere::Server
