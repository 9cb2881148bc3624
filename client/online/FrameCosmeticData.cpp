#include "client/online/FrameCosmeticData.hpp"

#include <utility>

#include "client/foundation/content/TenantMapping.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FrameCosmeticData);

void FrameCosmeticData::Created() {
    Listen(CosmeticsManager::Instance()->Changed, [this](auto&, int userID) {
        if (userID == shownUserID) UpdateCosmetics(userID, played);
    });
}

void FrameCosmeticData::UpdateCosmetics(int userID, const std::string& playedTenant) {
    played = playedTenant;
    if (std::exchange(shownUserID, userID) != userID) {
        WearAll({});
        tenant->GetNode().SetActive(false);
    }
    // Rows are used again: a late answer may be about somebody else.
    const auto show = [this, userID](const CosmeticsManager::Ids& ids) {
        if (userID == shownUserID) WearAll(ids);
    };
    CosmeticsManager::Instance()->GetCosmeticIds(userID).Then(this, show).Catch(this, [show](const std::exception&) {
        show({});
    });
}

void FrameCosmeticData::ShowTenant(const std::string& name) {
    shownUserID.reset();
    played.clear();
    WearAll({});
    if (const TenantMap* look = TenantMapping::Get().Find(name)) {
        tenant->Picture = look->portraitSprite;
        background->Tint = look->tenantColor;
    }
}

void FrameCosmeticData::Wear(const Cosmetic& cosmetic) {
    if (cosmetic.Is(CosmeticType::PORTRAIT)) {
        tenant->Picture = cosmetic.sprite;
        tenant->GetNode().SetActive(true);
        return;
    }
    topFrame->Picture = cosmetic.sprite;
    bottomFrame->Picture = cosmetic.frontSprite;
    if (!keepsBackground) background->Tint = cosmetic.background;
}

void FrameCosmeticData::WearAll(const CosmeticsManager::Ids& ids) {
    for (const auto type : {CosmeticType::PORTRAIT, CosmeticType::PORTRAIT_FRAME}) {
        Wear(CosmeticsManager::GetCosmeticWithType(ids, type));
    }
    const TenantMap* own = played.empty() ? nullptr : TenantMapping::Get().Find(played);
    if (own && !CosmeticsManager::FindWorn(ids, CosmeticType::PORTRAIT)) tenant->Picture = own->portraitSprite;
}

}  // namespace Gushmere::Client
