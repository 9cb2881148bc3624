#include "client/hud/buttons/PlacementButtons.hpp"

#include <cmath>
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

ENGINE_COMPONENT(BuyRigButton);
ENGINE_COMPONENT(BuyDowserButton);
ENGINE_COMPONENT(BuySiloButton);
ENGINE_COMPONENT(BuyWagonButton);
ENGINE_COMPONENT(BuyMoleButton);
ENGINE_COMPONENT(BuyDynamiteButton);
ENGINE_COMPONENT(BuyScannerButton);

namespace {

bool IsInGround(const Level& level, GamePosition at) {
    return at.J > Fix32::Zero() && at.J < level.Data().CurrentGroundHeight;
}

// Returns a position outside the land. The scanner's preview stays there until the pointer is over the ground.
GamePosition Outside(Engine::Scene& scene) { return GushmereHelper::Of(scene).ToGamePosition({1000, 10}); }

}  // namespace

std::string BuyRigButton::GetPriceText() const {
    return GetLevel().IsDeepMode() ? std::to_string(GetLevel().Data().OwnedRigs) : BuyButton::GetPriceText();
}

void BuyWagonButton::Start() {
    BuyButton::Start();
    GetNode().Find("counter")->SetActive(HaveWagonCounter(GetLevel().Config()));
}

void BuyWagonButton::Update() {
    SetLimit(!IsAvailable(), "tooltip_hud_wagon_herd_limit_reached", "tooltip_hud_wagon");
    BuyButton::Update();
    GetNode().Find<Engine::Label>("count")->Text = std::to_string(WagonCount(GetLevel().Data()));
}

void BuyMoleButton::Start() {
    BuyButton::Start();
    const std::string look = GetMoleLook(GetLevel().Config());
    GetNode().Find<Engine::Image>("icon")->Picture = GetApp().Resources.GetSprite("hud/" + look);
    ghostSprite = GetApp().Resources.GetSprite("whole/" + look);
}

bool BuyMoleButton::Fits(GamePosition at) const { return IsInGround(GetLevel(), at); }
bool BuyDynamiteButton::Fits(GamePosition at) const { return IsInGround(GetLevel(), at); }

bool BuyDynamiteButton::IsOffered() const {
    if (CanAffordDynamite(GetLevel().Data())) return true;
    CampaignManager& campaigns = *CampaignManager::Instance();
    if (!GameKind::Now().IsCampaign() || !campaigns.CampaignInitialized()) return false;
    const int first = campaigns.Campaign()->StartingDynamiteOfferOccasion;
    return first > 0 && campaigns.CampaignData()->Occasion >= first;
}

void BuyDynamiteButton::Update() {
    SetLimit(!IsAvailable(), "tooltip_hud_dynamite_none", "tooltip_hud_dynamite");
    BuyButton::Update();
}

ScannerGhost* BuyScannerButton::Placed() const { return IsPlacing() ? GetLevel().Data().ScannerGhost.get() : nullptr; }

double BuyScannerButton::PlacedPrice() const {
    const ScannerGhost* ghost = Placed();
    return ghost ? std::ceil(ghost->Price().Double()) : Price();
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
    Engine::Audio& audio = GetApp().Audio;
    if (!grows) {
        audio.Stop(std::exchange(growing, 0), 0.1f);
    } else if (!growing && GetLevelScript().PlaySounds()) {
        growing = audio.Play(audio.GetSound("level/scanner_grow"), {.Loops = true});
    }
}

void BuyScannerButton::Disabled() { GetApp().Audio.Stop(std::exchange(growing, 0), 0.1f); }

}  // namespace Gushmere::Client
