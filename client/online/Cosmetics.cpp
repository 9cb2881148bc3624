#include "client/online/Cosmetics.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <stdexcept>

#include "base/Log.hpp"
#include "client/foundation/content/Content.hpp"
#include "client/online/MultiplayerManager.hpp"

namespace Gushmere::Client {
namespace {

struct CosmeticsDefinitions {
    GUSHMERE_MEMBERS((std::vector<Cosmetic>, definitions))
};

}  // namespace

CosmeticsManager::CosmeticsManager() {
    std::set<int> ids;
    for (const Cosmetic& one : GetDefinitions()) {
        if (!ids.insert(one.id).second) Base::Log("CosmeticsManager").Error("Duplicate id for cosmetic: {}", one.id);
    }
}

const std::vector<Cosmetic>& CosmeticsManager::GetDefinitions() {
    return GetContent<CosmeticsDefinitions>("cosmetics").definitions;
}

const Cosmetic* CosmeticsManager::FindSelected(const Ids& ids, CosmeticType type) {
    const std::vector<Cosmetic>& all = GetDefinitions();
    for (const int id : ids) {
        // Servers may send ids that only newer versions of the game know.
        const auto found = std::ranges::find(all, id, &Cosmetic::id);
        if (found != all.end() && found->Is(type)) return &*found;
    }
    return nullptr;
}

const Cosmetic& CosmeticsManager::GetCosmeticWithType(const Ids& ids, CosmeticType type) {
    if (const Cosmetic* worn = FindSelected(ids, type)) return *worn;
    const std::vector<Cosmetic>& all = GetDefinitions();
    const auto usual = std::ranges::find_if(all, [type](const Cosmetic& one) { return one.Is(type); });
    if (usual == all.end()) {
        throw std::logic_error(fmt::format("No matching cosmetic definition found in array for type {}",
                                           NamesOf(type).at(static_cast<size_t>(type))));
    }
    return *usual;
}

int CosmeticsManager::GetUsualPortrait(int userID) {
    std::vector<int> portraits;
    for (const Cosmetic& one : GetDefinitions()) {
        if (one.Is(CosmeticType::PORTRAIT)) portraits.push_back(one.id);
    }
    return portraits.at(static_cast<size_t>(std::max(userID, 0)) % portraits.size());
}

Engine::Promise<CosmeticsManager::Ids> CosmeticsManager::GetCosmeticIds(int userID, bool forceReload) {
    if (userID < 0) return Engine::Promise<Ids>::Resolved();  // free seats and AIs have negative ids and no cosmetics
    const auto known = cosmeticsCache.find(userID);
    MultiplayerManager* server = MultiplayerManager::Instance();
    if (known != cosmeticsCache.end() && !forceReload) {
        Look& look = known->second;
        const Ids worn = look.Worn;
        const int64_t age = DateTime::Now().Ticks - look.Asked.Ticks;
        if (age >= RefreshSeconds * DateTime::TicksPerSecond) {
            look.Asked = DateTime::Now();
            GetCosmeticIds(userID, true).Catch(Engine::NoOwner, [](const std::exception&) {});
        }
        return Engine::Promise<Ids>::Resolved(worn);
    }
    return server
        ->Ask(Endpoints::GetEquippedCosmetics, {{"userID", std::to_string(userID)}}, {}, {.ShowSpinner = false})
        .Then(Engine::NoOwner, [this, userID](const Models::EquippedCosmetics& answer) {
            SetCosmeticIds(userID, answer.CosmeticIDs);
            return cosmeticsCache[userID].Worn;
        });
}

void CosmeticsManager::SetCosmeticIds(int userID, Ids ids) {
    if (!FindSelected(ids, CosmeticType::PORTRAIT)) ids.push_back(GetUsualPortrait(userID));
    Look& look = cosmeticsCache[userID];
    look.Asked = DateTime::Now();
    if (look.Worn == ids) return;
    look.Worn = std::move(ids);
    Changed.Raise(*this, userID);
}

static void Follow(Engine::Component& owner, int userID, CosmeticType type,
                   const std::function<void(const Cosmetic&)>& wear) {
    if (userID < 0) return;
    CosmeticsManager& all = *CosmeticsManager::Instance();
    const auto show = [wear, type](const CosmeticsManager::Ids& ids) {
        if (const Cosmetic* worn = CosmeticsManager::FindSelected(ids, type)) wear(*worn);
    };
    const auto ask = [&owner, &all, userID, show] {
        all.GetCosmeticIds(userID).Then(&owner, show).Catch(&owner, [](const std::exception&) {});
    };
    ask();
    owner.Listen(all.Changed, [userID, ask](auto&, int whose) {
        if (whose == userID) ask();
    });
}

void FollowPortrait(Engine::Component& owner, int userID, const std::function<void(const Cosmetic&)>& wear) {
    Follow(owner, userID, CosmeticType::PORTRAIT, wear);
}

void FollowFrame(Engine::Component& owner, int userID, const std::function<void(const Cosmetic&)>& wear) {
    Follow(owner, userID, CosmeticType::PORTRAIT_FRAME, wear);
}

}  // namespace Gushmere::Client
