#include "server/Limits.hpp"

#include <arpa/inet.h>
#include <netinet/in.h>

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "server/Settings.hpp"

namespace Gushmere::Server {
namespace {

// Some providers give a household a /56 network, others a /48 network. The limits for these networks are multiples of a
// household's limit, so that one /56 network can't use up the limit of the /48 network around it.
constexpr int HouseholdsPerPremises = 2, HouseholdsPerNetwork = 4;

std::string GetPrefix(in6_addr address, size_t bytes) {
    std::fill(std::begin(address.s6_addr) + bytes, std::end(address.s6_addr), uint8_t{0});
    std::array<char, INET6_ADDRSTRLEN> text{};
    inet_ntop(AF_INET6, &address, text.data(), text.size());
    return std::string(text.data()) + "/" + std::to_string(bytes * 8);
}

}  // namespace

Owner Owner::At(const std::string& address, std::string player) {
    in6_addr wide{};
    if (inet_pton(AF_INET6, address.c_str(), &wide) != 1) return {std::move(player), address, address, address};
    if (IN6_IS_ADDR_V4MAPPED(&wide)) {  // an IPv4 address as reported by a socket that also accepts IPv6
        const std::string narrow = address.substr(address.rfind(':') + 1);
        return {std::move(player), narrow, narrow, narrow};
    }
    return {std::move(player), GetPrefix(wide, 8), GetPrefix(wide, 7), GetPrefix(wide, 6)};
}

Limits::Share Limits::Of(Use use) const {
    const int64_t players = settings.PlayersPerHousehold;
    const auto forPlayer = [&](int64_t most, int64_t usual = 0) {
        return Share{.Player = most,
                     .Household = most * players,
                     .Premises = most * players * HouseholdsPerPremises,
                     .Network = most * players * HouseholdsPerNetwork,
                     .Usual = usual > 0 ? std::min(usual, most / 10) : std::max<int64_t>(1, most / 10)};
    };
    const auto forHousehold = [](int64_t most) {
        return Share{
            .Household = most, .Premises = most * HouseholdsPerPremises, .Network = most * HouseholdsPerNetwork};
    };
    constexpr int64_t Megabyte = 1 << 20;
    switch (use) {
        case Use::WrongLogins:  // not limited per network: an attacker could block everybody in it
            return {.Player = settings.LoginsPerMinute};
        case Use::NewAccounts:
            return forHousehold(settings.AccountsPerMinute);
        case Use::Searches:
            return forPlayer(settings.SearchesPerMinute);
        case Use::FriendCodes:
            return forPlayer(settings.CodesPerMinute);
        case Use::Invitations:
            return forPlayer(settings.InvitationsPerMinute);
        case Use::SavedBytes:  // limited because other requests have to wait while a save is stored
            return forPlayer(10 * Megabyte);
        case Use::Connections:
            return forHousehold(settings.ConnectionsPerHousehold);
        case Use::Requests:
            return {.Player = 250, .Room = 5000};
        case Use::LargeRequests:  // levels and saves; for a network, only their total size is limited
            return {.Player = 2};
        case Use::Bytes:
            return {.Room = 128 * Megabyte, .Usual = Megabyte / 2};
        case Use::KeptBytes:  // if the server runs on the player's own machine, there is no limit
            if (settings.Alone) return {};
            return forPlayer(settings.MegabytesPerPlayer * Megabyte, Megabyte / 2);
        case Use::RunningGames:
            return forPlayer(settings.GamesPerPlayer);
        case Use::FinishedGames:  // each kind of game has its own limit
            return forPlayer(settings.FinishedPerPlayer);
        case Use::Newcomers:
            return forHousehold(5 * players);
    }
    return {};
}

bool Limits::Add(Counts& counts, Use use, const Owner& who, int64_t more) const {
    const Share share = Of(use);
    const auto find = [&](const std::string& name) {
        const auto known = counts.find({use, name});
        return known == counts.end() ? 0 : known->second;
    };
    const std::string player = "player " + who.Name(), household = "household " + who.Household,
                      premises = "premises " + who.Premises, network = "network " + who.Network, all;
    const auto fits = [&](const std::string& name, int64_t most) { return most == 0 || find(name) + more <= most; };
    if (more > 0) {
        const bool isUsual = find(player) + more <= share.Usual;
        if (!fits(player, share.Player)) return false;
        const bool haveRoom =
            fits(household, share.Household) && fits(premises, share.Premises) && fits(network, share.Network);
        if (!isUsual && !haveRoom) return false;
        // A network may use at most as much as is left for all others, or twice as much for its players' usual
        // requests.
        const int64_t left = share.Room - find(all);
        if (share.Room > 0 && find(network) + more > (isUsual ? 2 * left : left)) return false;
    }
    for (const std::string& name : {player, household, premises, network, all}) {
        const auto place = counts.try_emplace({use, name}).first;
        if ((place->second += more) == 0) counts.erase(place);
    }
    return true;
}

bool Limits::TryUse(Use use, const Owner& who, DateTime now, int64_t amount) {
    const std::lock_guard lock(mutex);
    BeginMinute(now);
    return Add(times, use, who, amount);
}

bool Limits::HasRemainingLimit(Use use, const Owner& who, DateTime now) {
    const std::lock_guard lock(mutex);
    BeginMinute(now);
    const int64_t most = Of(use).Player;
    const auto known = times.find({use, "player " + who.Name()});
    return known == times.end() || known->second < most;
}

bool Limits::ShouldLog(const std::string& what, DateTime now) {
    const std::lock_guard lock(mutex);
    BeginMinute(now);
    return said.insert(what).second;
}

void Limits::BeginMinute(DateTime now) {
    if (std::exchange(minute, now.UnixSeconds() / 60) == minute) return;
    times.clear();
    said.clear();
}

bool Limits::Taken::Take(int64_t wanted) {
    if (wanted == amount) return true;
    const std::lock_guard lock(limits.mutex);
    if (!limits.Add(limits.taken, use, who, wanted - amount)) return false;
    amount = wanted;
    return true;
}

}  // namespace Gushmere::Server
