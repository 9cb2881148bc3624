#include "client/mpcampaign/cinematic/RankingPortrait.hpp"

#include "client/foundation/content/TenantMapping.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(RankingPortrait);

void RankingPortrait::Setup(const EndGamePlayer& player) {
    if (nameText) nameText->Text = GetPlayerName(player);
    if (rankText) rankText->Text = std::to_string(player.Rank);
    const int user = GetUser(player);
    if (portrait) user < 0 ? portrait->ShowTenant(player.TenantName) : portrait->UpdateCosmetics(user);
    if (!figure) return;
    if (user < 0) {
        if (const TenantMap* tenant = TenantMapping::Get().Find(player.TenantName)) figure->SetName(tenant->pawnPrefab);
        return;
    }
    const auto wear = [this](const CosmeticsManager::Ids& ids) {
        figure->SetName(CosmeticsManager::GetCosmeticWithType(ids, CosmeticType::PORTRAIT).pawn);
    };
    wear({});
    CosmeticsManager::Instance()->GetCosmeticIds(user).Then(this, wear).Catch(this, [](const std::exception&) {});
}

}  // namespace Gushmere::Client
