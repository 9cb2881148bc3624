#pragma once
#include "client/hud/BuyButton.hpp"
#include "engine/audio/Audio.hpp"

namespace Gushmere::Client {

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
    void Disabled() override { UpdateContinuousSound(growing, {}, false); }

protected:
    void OnClick() override;

private:
    ScannerGhost* Placed() const { return IsPlacing() ? GetLevel().Data().ScannerGhost.get() : nullptr; }
    Engine::VoiceId growing = 0;
    float lastRadius = 0;
    double lastGrowth = -1;
    Engine::PixelPoint lastPointer;
};

}  // namespace Gushmere::Client
