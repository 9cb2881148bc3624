#include "client/level/views/RefineryScript.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/app/TimeManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/views/Tanks.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(RefineryScript);

void RefineryScript::Bound() {
    Refinery& refinery = Shown();
    body->SetScale(GetTankScale(GetScene()));
    GetNode().SetZ(static_cast<float>(-refinery.ElbowIndex1));  // gives overlapping refineries a fixed order
    Listen(boostButton->Pressed, &RefineryScript::OnButtonDown);
    Listen(boostButton->Released, &RefineryScript::OnButtonUp);
    Listen(refinery.EnabledStateChanged,
           [this] { PlaySound(Shown().Enabled ? "level/refinery_turn_on" : "level/refinery_turn_off"); });
    Listen(refinery.BoostedStateChanged, [this] {
        if (!Shown().Boosted) PlaySound("level/refinery_boost_stop");
    });
    Listen(refinery.OverheatingStarted, [this] { PlaySound("level/refinery_overheat_start"); });
    Listen(refinery.Exploded, [this] { PlaySound("level/refinery_break"); });
}

// --- Touch input

void RefineryScript::OnButtonDown() {
    if (GetLevel().IsReplay || TimeManager::Of(GetScene()).BlocksPointer() || PlacementMode::Of(GetScene()).IsActive())
        return;
    isPressed = true;
    wasEnabled = Shown().Enabled;
    heldSeconds = 0;
    if (Shown().HasExploded) {
        if (repairSeconds >= 0 || !GetLevel().Config().RefineryRepairable) return;
        repairSeconds = 0;
        PlaySound("level/refinery_repair");
    } else if (!wasEnabled) {
        GetLevel().ToggleRefineryEnabled(Shown());
    }
}

void RefineryScript::OnButtonUp() {
    if (!isPressed) return;
    isPressed = false;
    const float held = std::exchange(heldSeconds, 0.f);
    Refinery& refinery = Shown();
    wasBoosting = refinery.Boosted;
    if (refinery.HasExploded) return;
    if (wasEnabled && refinery.Enabled && held <= boostStartHoldDuration) GetLevel().ToggleRefineryEnabled(refinery);
    if (refinery.Boosted) GetLevel().SetRefineryBoosted(refinery, false);
}

void RefineryScript::UpdateHeld() {
    Refinery& refinery = Shown();
    if (repairSeconds >= 0) {
        repairSeconds += GetClock().RealDelta;
        if (repairSeconds >= repairDelay) {
            repairSeconds = -1;
            if (!GetLevel().RepairRefinery(refinery)) PlaySound("level/cannot_pay");
        }
    }
    heldSeconds += GetClock().RealDelta;
    const bool isHeld = isPressed && CanBoost() && !refinery.HasExploded && heldSeconds > 0.1f * boostStartHoldDuration;
    Audio& audio = GetApp().Audio;
    if (isHeld && boostStart == 0) boostStart = audio.Play(audio.GetSound("level/refinery_boost_start"));
    if (!isPressed) audio.Stop(std::exchange(boostStart, 0), 0.2f);
    if (!isPressed || refinery.HasExploded) return;
    if (!CanBoost() || heldSeconds <= boostStartHoldDuration || refinery.Boosted) return;
    GetLevel().SetRefineryBoosted(refinery, true);
    AchievementManager::Instance()->EarnAchievement("ach_refinery_boost");
}

// --- Pictures and sounds

void RefineryScript::Update() {
    if (!TimeManager::Of(GetScene()).BlocksPointer()) UpdateHeld();
    UpdateTanks();
    UpdateButton();
    UpdateHeat();
    UpdateParticles();
    UpdateSounds();
}

void RefineryScript::UpdateTanks() {
    const Refinery& refinery = Shown();
    const LevelConfig& rules = GetLevel().Config();
    front->ShowSprite(refinery.HasExploded                ? "world/refinery_exploded"
                      : GetLevelScript().IsProvinceSnow() ? "world/refinery_snow"
                                                          : "world/refinery");
    const auto share = [](Fix64 supply, Fix32 storage) {
        return storage > Fix32::Zero() ? supply.Float() / storage.Float() : 0;
    };
    ShowTankFill(*oil, *front->Picture, "oil_fill", "oil_size", share(refinery.OilSupply, rules.RefineryOilStorage));
    fire->GetNode().SetPosition(oil->GetPosition() +
                                Vec2{0, oil->Require<Image>().GetNaturalSize().Y * oil->GetScale().Y});
    // Less than one tick's consumption doesn't count as water.
    const bool hasWater = refinery.WaterSupply >= Fix64(rules.TickDelay);
    ShowTankFill(*water, *front->Picture, "water_fill", "water_size",
                 hasWater ? share(refinery.WaterSupply, rules.RefineryWaterStorage) : 0);
    ShowTankFill(*petrol, *front->Picture, "petrol_fill", "petrol_size",
                 share(refinery.PetrolSupply, rules.RefineryPetrolStorage));
}

void RefineryScript::UpdateButton() {
    const Refinery& refinery = Shown();
    const LevelConfig& rules = GetLevel().Config();
    const bool isOn = refinery.Enabled && !refinery.HasExploded;
    const char* sign = refinery.HasExploded ? "mark/repair" : refinery.Boosted ? "mark/boost" : "mark/power";
    icon->ShowSprite(sign);
    const auto pulse = 0.5f + 0.5f * std::sin(static_cast<float>(std::fmod(GetClock().RealTime, 600.0)) * 6);
    const Color lit = Color::FromHex(refinery.IsOverheating ? "#ff6a3c" : "#c8f27a"), cream = Color::FromHex("#f9ecd0");
    icon->Tint = isOn ? Lerp(cream, lit, pulse) : refinery.HasExploded ? cream : cream.WithAlpha(0.6f);
    boostButton->GetNode().SetActive(!refinery.HasExploded || rules.RefineryRepairable);

    // Fills while the button is held, and drains after the boost.
    const float time = (heldSeconds - boostStartDialStartDelay) / (boostStartHoldDuration - boostStartDialStartDelay);
    const float dial = refinery.Boosted                      ? 1
                       : refinery.HasExploded || !CanBoost() ? 0
                       : isPressed                           ? time
                       : wasBoosting                         ? 1 - time
                                                             : 0;
    buttonDial->Fill = std::clamp(dial, 0.f, 1.f);

    const char* hint = !refinery.Enabled ? "refinery_disabled_tooltip"
                       : CanBoost()      ? "refinery_enabled_boost_tooltip"
                                         : "refinery_enabled_tooltip";
    const std::string cost = FormatMoney(rules.RefineryRepairCost.Double());
    tooltipText->Text = refinery.HasExploded ? cost : Localization::GetString(hint);
    const bool canRepair = GetLevel().Data().Money >= rules.RefineryRepairCost;
    words->Tint = Color::FromHex(refinery.HasExploded && canRepair ? "#f9ecd0" : "#f0705a");
    PlaceWords();
    words->Text.clear();
    if (refinery.HasExploded && rules.RefineryRepairable) words->Text = cost;
    if (!refinery.IsOverheating) return;
    const bool isFull = refinery.HasRequiredWaterSupply() && !refinery.HasFreePetrolStorage();
    words->Text = Localization::GetString(isFull ? "refinery_petrol_full" : "refinery_overheating");
}

// Places the warning above the refinery, or beside it when the whole ground is open and the toolbar covers that place.
void RefineryScript::PlaceWords() {
    constexpr float AboveWreck = 12.1f, AboveChimney = 16, Middle = 1.62f, Toolbar = 10.5f;
    constexpr Vec2 Beside{21, 7};
    const CameraController& camera = CameraController::Of(GetScene());
    const float highest = camera.GetCamera().GetView().Max.Y - Toolbar * camera.zoomFactor();
    const float above = Shown().HasExploded ? AboveWreck : AboveChimney;
    const float inwards = Shown().Position > 0 ? -Beside.X : Beside.X;
    const bool fits = Shown().HasExploded || above * body->GetScale().Y < highest;  // the wreck's price is a short line
    words->GetNode().GetParent()->SetPosition(fits ? Vec2{Middle, above} : Vec2{inwards, Beside.Y});
}

void RefineryScript::UpdateHeat() {
    const Refinery& refinery = Shown();
    const float patience = GetLevel().Config().RefineryOverheatTimer.Float();
    const float heat = patience > 0 ? std::clamp(refinery.OverheatTimer.Float() / patience, 0.f, 1.f) : 0;
    heatPlate->SetActive(refinery.Enabled && !refinery.HasExploded);
    // After an explosion, the same dial shows the repair.
    overheatTimer->SetActive(refinery.HasExploded ? repairSeconds >= 0 : heat > 0);
    overheatTimerFill->Fill = refinery.HasExploded ? 1 - repairSeconds / repairDelay : heat;
    overheatGlow->Tint = Color{1, 0.15f, 0.05f, heat * maxOverheatAlpha};
}

void RefineryScript::UpdateParticles() {
    const Refinery& refinery = Shown();
    const bool isSeen = !GetLevelScript().isReplaySkipping && !GetScene().IsPaused() && !GetLevel().Data().Done;
    const auto keep = [&](Particles& particles, bool plays) { particles.SetPlaying(plays && isSeen); };
    const bool isBlack = refinery.IsBurningOil || refinery.IsOverheating;
    smoke->StartTint = Color::FromHex(isBlack                ? "#2a2320"
                                      : refinery.HasExploded ? "#808080"
                                                             : "#ffffff")
                           .WithAlpha(0.7f);
    smoke->RateFactor = smoke->SpeedFactor = steam->RateFactor = steam->SpeedFactor =
        refinery.Boosted ? boostSmokeMultiplier : 1;
    smoke->SizeFactor = isBlack ? 1.6f : 1;
    if (isBlack) smoke->RateFactor *= 2;
    keep(*smoke, refinery.IsProducingPetrol || isBlack);
    keep(*conversion, refinery.Enabled && !refinery.HasExploded);
    keep(*fire, refinery.IsBurningOil);
    keep(*steam, refinery.IsEvaporatingWater || refinery.IsOverheating);
    keep(*oilLeak, refinery.IsLeakingOil);
    keep(*petrolLeak, refinery.IsLeakingPetrol);
    keep(*waterLeak, refinery.IsLeakingWater);
}

void RefineryScript::UpdateSounds() {
    const Refinery& refinery = Shown();
    const bool isHeard = IsWorkAudible();
    const bool isTroubled = refinery.IsOverheating || refinery.IsEvaporatingWater;
    UpdateContinuousSound(refining, "level/refinery_refining", isHeard && refinery.Enabled && !isTroubled);
    UpdateContinuousSound(overheating, "level/refinery_overheat", isHeard && refinery.IsOverheating);
    UpdateContinuousSound(vaporizing, "level/refinery_vaporizing", isHeard && refinery.IsEvaporatingWater);
    UpdateContinuousSound(boosting, "level/refinery_boosting", isHeard && refinery.Boosted);
}

void RefineryScript::Disabled() {
    for (VoiceId* voice : {&refining, &overheating, &vaporizing, &boosting, &boostStart})
        UpdateContinuousSound(*voice, {}, false);
}

}  // namespace Gushmere::Client
