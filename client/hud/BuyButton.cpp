#include "client/hud/BuyButton.hpp"

#include "client/foundation/helpers/Money.hpp"
#include "client/level/Palettes.hpp"

namespace Gushmere::Client {

std::string BuyButton::GetPriceText() const { return FormatPriceDisplayString(Price()); }

void BuyButton::Start() { GetNode().SetActive(IsOffered()); }

void BuyButton::Update() {
    if (!GetLevel().IsReplay && !GetScene().IsPaused()) GushmereButton::Update();
    GetButton().Interactable = IsAvailable() && !GetLevel().IsReplay;
    if (!IsAvailable()) PlacementMode::Of(GetScene()).Leave(*this);
    price->Text = GetPriceText();
    price->Tint = Palettes::Instance()->Get("level", CanAfford() ? "TextDefault" : "GhostPriceNoMoney");
    selected->SetActive(IsPlacing());
}

void BuyButton::OnClick() {
    PlacementMode& mode = PlacementMode::Of(GetScene());
    if (IsPlacing()) {
        mode.Leave(*this);
    } else {
        mode.Enter(*this);
    }
}

}  // namespace Gushmere::Client
