#include "server/games/Faces.hpp"

#include <algorithm>
#include <iterator>
#include <map>

#include "server/GameServer.hpp"

namespace Gushmere::Server {
namespace {

// Returns how many other players in this player's games use each portrait.
std::map<int32_t, int> CountPortraitUses(Call& call, int32_t user) {
    std::map<int32_t, int> worn;
    for (const CosmeticDefinition& one : call.Server.Rules.Cosmetics()) {
        if (one.type == CosmeticDefinition::Portrait) worn[one.id] = 0;
    }
    const auto others = call.Db.List<Looks>(
        "WHERE UserID <> ? AND UserID IN (SELECT other.UserID FROM matchseats own JOIN matchseats other ON "
        "other.MatchID = own.MatchID WHERE own.UserID = ? UNION SELECT other.UserID FROM gameseats own JOIN gameseats "
        "other ON other.GameID = own.GameID WHERE own.UserID = ?)",
        user, user, user);
    for (const Looks& other : others) {
        if (const auto known = worn.find(other.Portrait); known != worn.end()) ++known->second;
    }
    return worn;
}

}  // namespace

std::vector<int32_t> GetCosmetics(Call& call, int32_t user) {
    const auto looks = call.Db.Find<Looks>("WHERE UserID = ?", user);
    if (!looks) return {};
    if (looks->Frame == Looks::Unchosen) return {looks->Portrait};
    return {looks->Portrait, looks->Frame};
}

void AssignPortraits(Call& call, std::vector<int32_t> users) {
    std::ranges::sort(users);  // locks users in a fixed order, to prevent deadlocks
    for (const int32_t user : users) {
        const auto own = call.Db.Find<Looks>("WHERE UserID = ?", user);
        if (own && own->Frame != Looks::Unchosen) continue;
        const std::map<int32_t, int> worn = CountPortraitUses(call, user);
        // The default portrait, which clients show until the server assigns one. The player keeps it unless another
        // portrait is used less.
        const int32_t usual = std::next(worn.begin(), user % std::ssize(worn))->first;
        // Another version of the server may have assigned a portrait that this one doesn't have.
        const int32_t before = own && worn.contains(own->Portrait) ? own->Portrait : usual;
        const auto rarest = std::ranges::min_element(worn, {}, [](const auto& one) { return one.second; });
        const int32_t portrait = worn.at(before) == rarest->second ? before : rarest->first;
        if (own && own->Portrait == portrait) continue;
        const Looks looks{user, portrait, Looks::Unchosen};
        if (!call.Db.Insert(looks)) call.Db.Update(looks);
    }
}

}  // namespace Gushmere::Server
