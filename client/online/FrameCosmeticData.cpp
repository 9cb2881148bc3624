#include "client/online/FrameCosmeticData.hpp"

#include <utility>

#include "client/foundation/content/TenantMapping.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FrameCosmeticData);

void FrameCosmeticData::Created() {
    Listen(CosmeticsManager::Instance()->Changed, [this](auto&, int userID) {
        if (userID == shownUserID) UpdateCosmetics(userID);
    });
}

void FrameCosmeticData::UpdateCosmetics(int userID) {
    if (std::exchange(shownUserID, userID) != userID) {
        SelectAll({});
        tenant->GetNode().SetActive(false);
    }
    // Ignores late answers about another player, whom this row showed before it was reused.
    const auto show = [this, userID](const CosmeticsManager::Ids& ids) {
        if (userID == shownUserID) SelectAll(ids);
    };
    CosmeticsManager::Instance()
        ->GetCosmeticIds(userID)
        .Then(this, show)
        .Catch(this, [show, userID](const std::exception&) { show({CosmeticsManager::GetUsualPortrait(userID)}); });
}

void FrameCosmeticData::ShowTenant(const std::string& name) {
    shownUserID.reset();
    SelectAll({});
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
}

void FrameCosmeticData::SelectAll(const CosmeticsManager::Ids& ids) {
    for (const auto type : {CosmeticType::PORTRAIT, CosmeticType::PORTRAIT_FRAME}) {
        Wear(CosmeticsManager::GetCosmeticWithType(ids, type));
    }
}

}  // namespace Gushmere::Client
