#pragma once
#include <cstdint>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <utility>

#include "core/level/DateTime.hpp"

namespace Gushmere::Server {

struct Settings;

// Identifies who is responsible for a request, a connection, or stored data. One person may have several accounts and,
// with IPv6, any number of addresses. Therefore, everything is also counted for the network from which the requests
// come.
struct Owner {
    std::string Player{};     // an account's ID, or the name in a login attempt; empty otherwise
    std::string Household{};  // an IPv4 address, or the /64 network of an IPv6 address
    std::string Premises{};   // an IPv4 address, or the /56 network of an IPv6 address
    std::string Network{};    // an IPv4 address, or the /48 network of an IPv6 address

    // `address` is in text form, such as "2001:db8::7".
    static Owner At(const std::string& address, std::string player = "");
    std::string Name() const { return Player.empty() ? Household : Player; }
};

// Limits how much each user may do. Each server process counts separately. Stored data is counted in the database: see
// games/StorageLimits.hpp.
class Limits {
public:
    enum class Use {
        // The following uses are counted per minute:
        WrongLogins,
        NewAccounts,
        Searches,
        FriendCodes,
        Invitations,
        SavedBytes,
        // For the following uses, the limit is how many can exist at the same time:
        Connections,
        Requests,
        LargeRequests,
        Bytes,
        // The amounts of the following resources are stored in the database:
        KeptBytes,
        RunningGames,
        FinishedGames,
        Newcomers
    };
    // The maximum amounts of a limited resource, for one player and for larger and larger groups of network addresses.
    // 0 means unlimited.
    struct Share {
        int64_t Player = 0, Household = 0, Premises = 0, Network = 0;
        // The limit for all users together. Normally, a network can't use more than what is still free, so that no
        // single network uses up everything.
        int64_t Room = 0;
        // The amount that a player can always use, even if others in the same home network have used up the shared
        // limit.
        int64_t Usual = 0;
    };
    Share Of(Use use) const;  // returns the limits for a kind of use

    explicit Limits(const Settings& settings) : settings(settings) {}

    // Counts the use and returns true, or returns false if the limit is reached.
    bool TryUse(Use use, const Owner& who, DateTime now, int64_t amount = 1);
    // Returns whether the player's own limit still allows this use, without counting it.
    bool HasRemainingLimit(Use use, const Owner& who, DateTime now);
    bool ShouldLog(const std::string& what, DateTime now);  // whether to log this message now: at most once per minute

    // An amount of a limited resource that a user occupies until this object is destroyed.
    class Taken {
    public:
        Taken(Limits& limits, Use use, Owner who) : limits(limits), use(use), who(std::move(who)) {}
        ~Taken() { Take(0); }
        Taken(const Taken&) = delete;
        // Sets the total amount that is occupied. Returns false and changes nothing if this exceeds the limit.
        bool Take(int64_t wanted = 1);

    private:
        Limits& limits;
        const Use use;
        const Owner who;
        int64_t amount = 0;
    };

private:
    using Counts = std::map<std::pair<Use, std::string>, int64_t>;
    bool Add(Counts& counts, Use use, const Owner& who, int64_t more) const;
    void BeginMinute(DateTime now);

    const Settings& settings;
    std::mutex mutex;
    int64_t minute = 0;
    Counts times, taken;
    std::set<std::string> said;
};

}  // namespace Gushmere::Server
