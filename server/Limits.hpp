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

// Whose something is: a request, a connection, the bytes of either, a row in the database. One person may have many
// accounts, and where IPv6 is used as many addresses as he likes: so all is counted by his home as well.
struct Owner {
    std::string Player{};     // an account's number, or who he says he is; empty: not logged in
    std::string Household{};  // an IPv4 address, or the /64 that each home has of IPv6
    std::string Premises{};   // the same for IPv4; of IPv6 the /56 that many providers give a home, with 256 of those
    std::string Network{};    // the same for IPv4; of IPv6 the /48 that others give a customer, with 65,536

    static Owner At(const std::string& address, std::string player = "");  // as text, "2001:db8::7"
    std::string Name() const { return Player.empty() ? Household : Player; }
};

// How much each may take, and who has taken what. Each process counts for itself. What stays is counted in the
// database: see games/Holdings.hpp.
class Limits {
public:
    enum class Use {
        // in a minute
        WrongLogins,
        NewAccounts,
        Searches,
        FriendCodes,
        Invitations,
        SavedBytes,
        // at once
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
    // 0: as much as he likes.
    struct Share {
        int64_t Player = 0, Household = 0, Premises = 0, Network = 0;
        int64_t Room = 0;   // of all together. Nobody's network takes more of it than it leaves to others
        int64_t Usual = 0;  // so much a player finds there, too, where others at his home have taken all
    };
    Share Of(Use use) const;  // the one place that says so

    explicit Limits(const Settings& settings) : settings(settings) {}

    // Counts it, unless there were too many.
    bool May(Use use, const Owner& who, DateTime now, int64_t amount = 1);
    bool MightAgain(Use use, const Owner& who, DateTime now);  // looks only, and at him alone
    bool MaySay(const std::string& what, DateTime now);        // once a minute, in the log

    // What somebody takes at once, until this ends.
    class Taken {
    public:
        Taken(Limits& limits, Use use, Owner who) : limits(limits), use(use), who(std::move(who)) {}
        ~Taken() { Take(0); }
        Taken(const Taken&) = delete;
        bool Take(int64_t wanted = 1);  // so much altogether. False: there is no room for more, and it stays as it was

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
