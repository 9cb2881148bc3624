#include "client/hud/upgrades/OfferButton.hpp"

#include "client/app/TimeManager.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(OfferRow);

void OfferButton::Update() {
    const double price = Price();
    const bool canAfford = price >= 0 && price <= GetLevel().Data().Money.Double();
    GetNode().SetOpacity(canAfford ? 1 : 0.55f);
}

void OfferButton::OnClick() {
    if (PlacementMode::Of(GetScene()).IsActive() || TimeManager::Of(GetScene()).StopsHand()) return;
    UpgradeButtonUI::Of(GetScene())
        .Show({.Description = [this] { return Description(); },
               .Price = [this] { return Price(); },
               .BuyCallback =
                   [this] {
                       const double price = Price();
                       const Vec2 at = GetNode().GetWorldPosition();
                       if (!Buy()) return false;
                       if (!IsToldByLevel()) ParticleManager::Of(GetScene()).EmitExpense(price, at);
                       return true;
                   },
               .IsOffered = [this] { return IsOffered(); },
               .Owner = &GetNode()});
}

void OfferRow::Start() {
    for (OfferButton* button : GetNode().GetAllBelow<OfferButton>()) buttons.emplace_back(button);
    Update();
}

void OfferRow::Update() {
    GetNode().SetTouchable(!PlacementMode::Of(GetScene()).IsActive());  // nor does it cover the ground then
    const bool canBuy = !GetLevel().IsReplay && !GetLevel().Data().Done;
    for (const Handle<OfferButton>& button : buttons) {
        if (button) button->GetNode().SetActive(canBuy && button->IsOffered());
    }
}

}  // namespace Gushmere::Client
