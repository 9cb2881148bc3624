#pragma once
#include "client/hud/BuyButton.hpp"
#include "engine/audio/Audio.hpp"

namespace Gushmere::Client {

class BuyRigButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYRIG; }
    double Price() const override { return GetLevel().Config().RigPrice.Double(); }
    bool CanAfford() const override { return CanAffordRig(GetLevel().Data(), GetLevel().Config()); }
    bool ShowsPrice() const override { return GetLevel().Data().OwnedRigs == 0; }
    bool Fits(GamePosition at) const override { return RigFits(GetLevel().Data(), GetLevel().Config(), at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuyRig(at.I); }
    // Returns the number of rigs instead of a price if the rigs come with the land.
    std::string GetPriceText() const override;
    bool IsAvailable() const override { return !GetLevel().IsDeepMode() || GetLevel().Data().OwnedRigs > 0; }
};

class BuyDowserButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYDOWSER; }
    double Price() const override { return GetLevel().Config().DowserPrice.Double(); }
    bool CanAfford() const override { return CanAffordDowser(GetLevel().Data(), GetLevel().Config()); }
    bool Fits(GamePosition at) const override { return DowserFits(GetLevel().Data(), GetLevel().Config(), at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuyDowser(at.I); }
};

class BuySiloButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYSILO; }
    double Price() const override { return SiloPrice(GetLevel().Config()).Double(); }
    bool CanAfford() const override { return CanAffordSilo(GetLevel().Data(), GetLevel().Config()); }
    bool Fits(GamePosition at) const override { return SiloFits(GetLevel().Data(), GetLevel().Config(), at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuySilo(at.I); }
};

class BuyWagonButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYWAGON; }
    double Price() const override { return WagonPrice(GetLevel().Config()).Double(); }
    bool CanAfford() const override { return CanAffordWagon(GetLevel().Data(), GetLevel().Config()); }
    bool Fits(GamePosition at) const override { return WagonFits(GetLevel().Data(), GetLevel().Config(), at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuyWagon(at.I); }
    bool IsAvailable() const override { return !WagonLimitReached(GetLevel().Data(), GetLevel().Config()); }
    void Start() override;
    void Update() override;
};

// The button for buying moles and dynamite, which are placed underground.
class BuyMoleButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYMOLE; }
    double Price() const override { return GetLevel().Config().MolePrice.Double(); }
    bool CanAfford() const override { return CanAffordMole(GetLevel().Data(), GetLevel().Config()); }
    bool IsUnderground() const override { return true; }
    bool Fits(GamePosition at) const override;
    bool Buy(GamePosition at) override { return GetLevel().BuyMole(at); }
    void Start() override;  // uses another picture for trained moles
};

class BuyDynamiteButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYDYNAMITE; }
    double Price() const override { return 0; }
    bool CanAfford() const override { return CanAffordDynamite(GetLevel().Data()); }
    bool IsUnderground() const override { return true; }
    bool Fits(GamePosition at) const override;
    bool Buy(GamePosition at) override { return GetLevel().BuyDynamite(at); }
    // Returns true if the campaign sells dynamite, even while the player has none.
    bool IsOffered() const override;
    bool IsAvailable() const override { return CanAffordDynamite(GetLevel().Data()); }
    std::string GetPriceText() const override { return std::to_string(GetLevel().Data().RemainingDynamite); }
    void Update() override;
};

// A button for scanners, which explore the ground around the pointer. The longer the pointer is held still, the larger
// and more expensive the scanned area becomes.
class BuyScannerButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYSCANNER; }
    double Price() const override { return GetLevel().Config().ScannerBasePrice.Double(); }
    double PlacedPrice() const override;
    bool CanAfford() const override { return PlacedPrice() <= GetLevel().Data().Money.Double(); }
    bool IsUnderground() const override { return true; }
    bool MarksPanel() const override { return false; }
    bool Fits(GamePosition at) const override;
    void Follow(GamePosition at) override;
    float Radius() const override;
    bool Buy(GamePosition at) override;
    void Update() override;
    void Disabled() override;

protected:
    void OnClick() override;

private:
    ScannerGhost* Placed() const;
    Engine::VoiceId growing = 0;
    float lastRadius = 0;
    double lastGrowth = -1;
    Engine::PixelPoint lastPointer;
};

}  // namespace Gushmere::Client
