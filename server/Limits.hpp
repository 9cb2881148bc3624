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
// with IPv6, any number of addresses. Therefore everything is counted for the household as well.
struct Owner {
    std::string Player{};     // an account's number, or the name in a login attempt; empty if not logged in
    std::string Household{};  // an IPv4 address, or the /64 network that an IPv6 household has at least
    std::string Premises{};   // the same for IPv4; of IPv6 the /56 that many providers give a home, with 256 of those
    std::string Network{};    // the same for IPv4; of IPv6 the /48 that others give a customer, with 65,536

    // `address` in text form, such as "2001:db8::7".
    static Owner At(const std::string& address, std::string player = "");
    std::string Name() const { return Player.empty() ? Household : Player; }
};

// Defines how much each user may do and counts it, separately in each process. Stored data is counted in the database:
// see games/StorageLimits.hpp.
class Limits {
public:
    enum class Use {
        // per minute
        WrongLogins,
        NewAccounts,
        Searches,
        FriendCodes,
        Invitations,
        SavedBytes,
        // at the same time
        Connections,
        Requests,
        LargeRequests,
        Bytes,
        // in the database
        KeptBytes,
        RunningGames,
        FinishedGames,
        Newcomers
    };
    // The shares of a limited resource. 0 means unlimited.
    struct Share {
        int64_t Player = 0, Household = 0, Premises = 0, Network = 0;
        int64_t Room = 0;  // for everybody together; no network can take more than it leaves for others
        // The amount that a player can always use, even if the rest of the household has used up its share.
        int64_t Usual = 0;
    };
    Share Of(Use use) const;  // the only place that defines these numbers

    explicit Limits(const Settings& settings) : settings(settings) {}

    // Counts the use and returns true, unless the limit is reached.
    bool May(Use use, const Owner& who, DateTime now, int64_t amount = 1);
    // Doesn't count anything, and checks only the player's own limit.
    bool HasRemainingLimit(Use use, const Owner& who, DateTime now);
    bool MaySay(const std::string& what, DateTime now);  // true at most once per minute for each message to the log

    // Something that a user occupies until the object is destroyed.
    class Taken {
    public:
        Taken(Limits& limits, Use use, Owner who) : limits(limits), use(use), who(std::move(who)) {}
        ~Taken() { Take(0); }
        Taken(const Taken&) = delete;
        // The total amount; returns false and changes nothing if there isn't enough room.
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
