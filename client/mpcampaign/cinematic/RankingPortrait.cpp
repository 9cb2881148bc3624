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
    if (const TenantMap* tenant = TenantMapping::Get().Find(player.TenantName)) figure->SetName(tenant->pawnPrefab);
    FollowPortrait(*this, user, [this](const Cosmetic& worn) {
        // Characters without their own figure use a default one.
        const char* anybody = worn.isMale ? "people/gus" : "people/nell";
        figure->SetName(worn.pawn.empty() ? anybody : worn.pawn);
    });
}

}  // namespace Gushmere::Client
