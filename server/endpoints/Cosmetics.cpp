#include <algorithm>

#include "server/endpoints/Endpoints.hpp"
#include "server/games/Faces.hpp"

// Players' portraits and frames.
namespace Gushmere::Server {
namespace {

int32_t FindOfType(Call& call, const std::vector<int32_t>& ids, int type) {
    const auto fits = [&](const CosmeticDefinition& known) {
        return known.type == type && std::ranges::find(ids, known.id) != ids.end();
    };
    const auto& all = call.Server.Rules.Cosmetics();
    const auto found = std::ranges::find_if(all, fits);
    if (found == all.end()) throw Refusal("bad_request");
    return found->id;
}

}  // namespace

Models::EquippedCosmetics GetEquippedCosmetics(Call& call) { return {GetCosmetics(call, call.Number("userID"))}; }

// Sets the player's portrait and frame. The request must contain one of each.
Models::EquippedCosmetics SetEquippedCosmetics(Call& call, const Models::EquippedCosmetics& wish) {
    if (wish.CosmeticIDs.size() != 2) throw Refusal("bad_request");
    const Looks looks{call.User.ID, FindOfType(call, wish.CosmeticIDs, CosmeticDefinition::Portrait),
                      FindOfType(call, wish.CosmeticIDs, CosmeticDefinition::Frame)};
    if (!call.Db.Insert(looks)) call.Db.Update(looks);
    return {{looks.Portrait, looks.Frame}};
}

}  // namespace Gushmere::Server
