#include "client/hud/buttons/PlacementButtons.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(BuyRigButton);
ENGINE_COMPONENT(BuyDowserButton);
ENGINE_COMPONENT(BuySiloButton);
ENGINE_COMPONENT(BuyWagonButton);
ENGINE_COMPONENT(BuyMoleButton);
ENGINE_COMPONENT(BuyDynamiteButton);

namespace {

bool IsInGround(const Level& level, GamePosition at) {
    return at.J > Fix32::Zero() && at.J < level.Data().CurrentGroundHeight;
}

}  // namespace

std::string BuyRigButton::GetPriceText() const {
    return GetLevel().IsDeepMode() ? std::to_string(GetLevel().Data().OwnedRigs) : BuyButton::GetPriceText();
}

bool BuyMoleButton::Fits(GamePosition at) const { return IsInGround(GetLevel(), at); }
bool BuyDynamiteButton::Fits(GamePosition at) const { return IsInGround(GetLevel(), at); }

}  // namespace Gushmere::Client
