#include "client/hud/upgrades/OfferButton.hpp"

#include <algorithm>
#include <cmath>

#include "client/app/TimeManager.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(OfferRow);

void OfferButton::Update() {
    const double price = Price();
    ButtonTip& tip = GetNode().Require<ButtonTip>();
    tip.localizationTag = price >= 0 ? "tooltip_offer" : "tooltip_no_offer";
    tip.Values = {"offer", Description(), "price", FormatPrice(price)};
    const bool canAfford = price >= 0 && price <= GetLevel().Data().Money.Double();
    GetNode().SetOpacity(canAfford ? 1 : 0.55f);
}

void OfferButton::OnClick() {
    if (PlacementMode::Of(GetScene()).IsActive() || TimeManager::Of(GetScene()).BlocksPointer()) return;
    UpgradeButtonUI::Of(GetScene())
        .Show({.Description = [this] { return Description(); },
               .Price = [this] { return Price(); },
               .BuyCallback =
                   [this] {
                       const double price = Price();
                       const Vec2 at = GetNode().GetWorldPosition();
                       if (!Buy()) return false;
                       if (!IsReportedByLevel()) ParticleManager::Of(GetScene()).EmitExpense(price, at);
                       return true;
                   },
               .IsOffered = [this] { return IsOffered(); },
               .Owner = &GetNode(),
               .IsSilo = IsSilo()});
}

namespace {

// All columns of offer buttons in a level, which must not overlap.
struct OfferColumns {
    std::vector<const OfferRow*> All;
};

}  // namespace

void OfferRow::Start() {
    for (OfferButton* button : GetNode().GetAllBelow<OfferButton>())
        buttons.push_back({button, button->GetNode().GetPosition()});
    home = GetNode().GetPosition();
    if (columnHeight > 0) GetScene().Members.GetOrAdd<OfferColumns>().All.push_back(this);
    Update();
}

void OfferRow::Destroyed() {
    if (auto* columns = GetScene().Members.Get<OfferColumns>()) std::erase(columns->All, this);
}

void OfferRow::Update() {
    // While the player is placing an object, clicks must reach the ground behind these buttons.
    GetNode().SetTouchable(!PlacementMode::Of(GetScene()).IsActive());
    const bool canBuy = !GetLevel().IsReplay && !GetLevel().Data().Done;
    for (const Offer& one : buttons) {
        if (one.Button) one.Button->GetNode().SetActive(canBuy && one.Button->IsOffered());
    }
}

void OfferRow::LateUpdate() {
    if (columnHeight > 0 && IsCrowded() != isColumn) Arrange(!isColumn);
}

bool OfferRow::IsCrowded() const {
    constexpr float Width = 13;  // rows overlap if their centres are closer than this
    const float here = GetNode().GetWorldPosition().X;
    return std::ranges::any_of(GetScene().Members.GetOrAdd<OfferColumns>().All, [&](const OfferRow* other) {
        return other != this && std::abs(other->GetNode().GetWorldPosition().X - here) < Width;
    });
}

void OfferRow::Arrange(bool asColumn) {
    isColumn = asColumn;
    GetNode().SetPosition(isColumn ? Vec2{home.X, columnHeight} : home);
    constexpr float Step = 66;
    float height = 0;
    for (const Offer& one : buttons) {
        if (!one.Button) continue;
        one.Button->GetNode().SetPosition(isColumn ? Vec2{0, height} : one.Place);
        height += Step;
    }
}

}  // namespace Gushmere::Client
