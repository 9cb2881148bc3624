#include "client/hud/buttons/PlacementButtons.hpp"

#include <utility>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/views/Digging.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(BuyMoleButton);
ENGINE_COMPONENT(BuyScannerButton);

static bool IsInGround(const Level& level, GamePosition at) {
    return at.J > Fix32::Zero() && at.J < level.Data().CurrentGroundHeight;
}

// Returns a position outside the land. The scanner's preview stays there until the pointer is over the ground.
static GamePosition Outside(Engine::Scene& scene) { return GushmereHelper::Of(scene).ToGamePosition({1000, 10}); }

class BuyRigButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYRIG; }
    double Price() const override { return GetLevel().Config().RigPrice.Double(); }
    bool CanAfford() const override { return CanAffordRig(GetLevel().Data(), GetLevel().Config()); }
    bool ShowsPrice() const override { return GetLevel().Data().OwnedRigs == 0; }
    bool Fits(GamePosition at) const override { return RigFits(GetLevel().Data(), GetLevel().Config(), at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuyRig(at.I); }
    // Returns the number of rigs instead of a price if the rigs come with the land.
    std::string GetPriceText() const override {
        return GetLevel().IsDeepMode() ? std::to_string(GetLevel().Data().OwnedRigs) : BuyButton::GetPriceText();
    }

    bool IsAvailable() const override { return !GetLevel().IsDeepMode() || GetLevel().Data().OwnedRigs > 0; }
};
ENGINE_COMPONENT(BuyRigButton);

class BuyDowserButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYDOWSER; }
    double Price() const override { return GetLevel().Config().DowserPrice.Double(); }
    bool CanAfford() const override { return CanAffordDowser(GetLevel().Data(), GetLevel().Config()); }
    bool Fits(GamePosition at) const override { return DowserFits(GetLevel().Data(), GetLevel().Config(), at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuyDowser(at.I); }
};
ENGINE_COMPONENT(BuyDowserButton);

class BuySiloButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYSILO; }
    double Price() const override { return SiloPrice(GetLevel().Config()).Double(); }
    bool CanAfford() const override { return CanAffordSilo(GetLevel().Data(), GetLevel().Config()); }
    bool Fits(GamePosition at) const override { return SiloFits(GetLevel().Data(), GetLevel().Config(), at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuySilo(at.I); }
};
ENGINE_COMPONENT(BuySiloButton);

class BuyWagonButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYWAGON; }
    double Price() const override { return WagonPrice(GetLevel().Config()).Double(); }
    bool CanAfford() const override { return CanAffordWagon(GetLevel().Data(), GetLevel().Config()); }
    bool Fits(GamePosition at) const override { return WagonFits(GetLevel().Data(), GetLevel().Config(), at.I); }
    bool Buy(GamePosition at) override { return GetLevel().BuyWagon(at.I); }
    bool IsAvailable() const override { return !WagonLimitReached(GetLevel().Data(), GetLevel().Config()); }
    void Start() override {
        BuyButton::Start();
        GetNode().Find("counter")->SetActive(HaveWagonCounter(GetLevel().Config()));
    }

    void Update() override {
        SetLimit(!IsAvailable(), "tooltip_hud_wagon_herd_limit_reached", "tooltip_hud_wagon");
        BuyButton::Update();
        GetNode().Find<Engine::Label>("count")->Text = std::to_string(WagonCount(GetLevel().Data()));
    }
};
ENGINE_COMPONENT(BuyWagonButton);

void BuyMoleButton::Start() {
    BuyButton::Start();
    const std::string look = GetMoleLook(GetLevel().Config());
    GetNode().Find<Engine::Image>("icon")->ShowSprite("hud/" + look);
    ghostSprite = GetApp().Resources.GetSprite("whole/" + look);
}

bool BuyMoleButton::Fits(GamePosition at) const { return IsInGround(GetLevel(), at); }

class BuyDynamiteButton : public BuyButton {
public:
    CommandIDs Command() const override { return CommandIDs::BUYDYNAMITE; }
    double Price() const override { return 0; }
    bool CanAfford() const override { return CanAffordDynamite(GetLevel().Data()); }
    bool IsUnderground() const override { return true; }
    bool Fits(GamePosition at) const override { return IsInGround(GetLevel(), at); }
    bool Buy(GamePosition at) override { return GetLevel().BuyDynamite(at); }
    // Returns true if the campaign sells dynamite, even while the player has none.
    bool IsOffered() const override {
        if (CanAffordDynamite(GetLevel().Data())) return true;
        CampaignManager& campaigns = *CampaignManager::Instance();
        if (!GameKind::Now().IsCampaign() || !campaigns.CampaignInitialized()) return false;
        const int first = campaigns.Campaign()->StartingDynamiteOfferOccasion;
        return first > 0 && campaigns.CampaignData()->Occasion >= first;
    }

    bool IsAvailable() const override { return CanAffordDynamite(GetLevel().Data()); }
    std::string GetPriceText() const override { return std::to_string(GetLevel().Data().RemainingDynamite); }
    void Update() override {
        SetLimit(!IsAvailable(), "tooltip_hud_dynamite_none", "tooltip_hud_dynamite");
        BuyButton::Update();
    }
};
ENGINE_COMPONENT(BuyDynamiteButton);

double BuyScannerButton::PlacedPrice() const {
    const ScannerGhost* ghost = Placed();
    return ghost ? ghost->Price().Double() : Price();
}

float BuyScannerButton::Radius() const {
    const ScannerGhost* ghost = Placed();
    return ghost ? ghost->Radius().Float() : 0;
}

void BuyScannerButton::OnClick() {
    const bool wasPlacing = IsPlacing();
    BuyButton::OnClick();
    if (wasPlacing || !IsPlacing()) return;
    if (!GetLevel().CreateScannerGhost(Outside(GetScene())))
        Base::Log("BuyScannerButton").Error("Failed to create scanner ghost!");
    lastRadius = Radius();
}

bool BuyScannerButton::Fits(GamePosition at) const {
    return InBounds(GetLevel().Config(), at) && IsInGround(GetLevel(), at);
}

void BuyScannerButton::Follow(GamePosition at) {
    ScannerGhost* ghost = Placed();
    if (!ghost) return;
    const GamePosition before = ghost->Position;
    // Hides the preview outside the land while the ground at the pointer isn't open yet. Otherwise, its radius and
    // price would grow.
    ghost->MoveTo(IsInGround(GetLevel(), at) ? at : Outside(GetScene()));
    // The view sinks as the ground opens. The preview counts as still while the player's hand is, and keeps growing.
    const Engine::PixelPoint pointer = GetApp().Input.GetPointer();
    const bool isStill = std::exchange(lastPointer, pointer) == pointer;
    if (isStill && !CameraController::Of(GetScene()).isEdgeScrolling)
        ghost->PreviousPosition = ghost->PreviousPosition + (ghost->Position - before);
}

bool BuyScannerButton::Buy(GamePosition) {
    const ScannerGhost* ghost = Placed();
    return ghost && GetLevel().BuyScanner(ghost->Position, ghost->StillTime);
}

void BuyScannerButton::Update() {
    BuyButton::Update();
    // The sound continues for this many seconds after the preview has last grown. The preview grows only in the level's
    // ticks, which are less frequent than frames.
    constexpr double Patience = 0.2;
    const float radius = Radius();
    if (radius > lastRadius) lastGrowth = GetClock().RealTime;
    lastRadius = radius;
    const bool grows = radius > 0 && !GetScene().IsPaused() && GetClock().RealTime - lastGrowth < Patience;
    UpdateContinuousSound(growing, "level/scanner_grow", grows && GetLevelScript().PlaySounds());
}

}  // namespace Gushmere::Client
