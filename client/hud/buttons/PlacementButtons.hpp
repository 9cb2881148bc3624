#pragma once
#include "client/hud/BuyButton.hpp"

namespace Gushmere::Client {

class BuyRigButton : public BuyButton {
public:
    double Price() const override { return GetLevel().Config().RigPrice.Double(); }
    bool CanAfford() const override { return GetLevel().CanAffordRig(); }
    bool Fits(GamePosition at) const override { return GetLevel().RigFits(at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuyRig(at.I); }
    // Where rigs come with the land, their number stands in the price's place.
    std::string GetPriceText() const override;
    bool IsAvailable() const override { return !GetLevel().IsDeepMode() || GetLevel().Data().OwnedRigs > 0; }
};

class BuyDowserButton : public BuyButton {
public:
    double Price() const override { return GetLevel().Config().DowserPrice.Double(); }
    bool CanAfford() const override { return GetLevel().CanAffordDowser(); }
    bool Fits(GamePosition at) const override { return GetLevel().DowserFits(at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuyDowser(at.I); }
};

class BuySiloButton : public BuyButton {
public:
    double Price() const override { return GetLevel().SiloPrice().Double(); }
    bool CanAfford() const override { return GetLevel().CanAffordSilo(); }
    bool Fits(GamePosition at) const override { return GetLevel().SiloFits(at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuySilo(at.I); }
};

class BuyWagonButton : public BuyButton {
public:
    double Price() const override { return GetLevel().WagonPrice().Double(); }
    bool CanAfford() const override { return GetLevel().CanAffordWagon(); }
    bool Fits(GamePosition at) const override { return GetLevel().WagonFits(at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuyWagon(at.I); }
    bool IsAvailable() const override { return !GetLevel().WagonLimitReached(); }
};

// Both dig where they are put.
class BuyMoleButton : public BuyButton {
public:
    double Price() const override { return GetLevel().Config().MolePrice.Double(); }
    bool CanAfford() const override { return GetLevel().CanAffordMole(); }
    bool IsUnderground() const override { return true; }
    bool Fits(GamePosition at) const override;
    bool Buy(GamePosition at) override { return GetLevel().BuyMole(at); }
    bool IsOffered() const override { return Price() > 0; }
};

class BuyDynamiteButton : public BuyButton {
public:
    double Price() const override { return 0; }
    bool CanAfford() const override { return GetLevel().CanAffordDynamite(); }
    bool IsUnderground() const override { return true; }
    bool Fits(GamePosition at) const override;
    bool Buy(GamePosition at) override { return GetLevel().BuyDynamite(at); }
    bool IsOffered() const override { return GetLevel().CanAffordDynamite(); }
    bool IsAvailable() const override { return GetLevel().CanAffordDynamite(); }
    std::string GetPriceText() const override { return std::to_string(GetLevel().Data().RemainingDynamite); }
};

}  // namespace Gushmere::Client
