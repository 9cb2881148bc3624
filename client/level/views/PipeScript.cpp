#include "client/level/views/PipeScript.hpp"

#include <algorithm>
#include <cmath>

#include "client/app/GameKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/looks/Palettes.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/pipes/PipeOffers.hpp"
#include "core/maths/TMath.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(PipeScript);

namespace {
constexpr float DrillLength = 0.9f;
}

void PipeScript::Bound() {
    const Pipe& shown = Shown();
    const Vec2 start = ToWorld(shown.StartElbow().Position), end = ToWorld(shown.EndElbow().Position);
    GetNode().SetPosition(start);
    // Planned courses must stay above all pipes. Their order in this layer is 899 or 900 (data/layouts/level).
    GetNode().SetOrder(shown.index % 700);
    pipe->GetNode().SetAngle((end - start).Angle());
    pipe->Length = Distance(start, end);
    course->GetNode().SetActive(!shown.Done);

    auto& touch = pipe->GetNode().Require<Touchable>();
    touch.HitSize = {pipe->Length, touchWidth};
    touch.HitOffset = {pipe->Length / 2, 0};
    Listen(touch.Clicked, [this](Touchable&, const PointerEvent& event) {
        CameraController& camera = CameraController::Of(GetScene());
        const Vec2 at = camera.GetCamera().ToWorld(event.Position);
        const bool isDoubleTap = camera.isZooming && event.TapCount == 2;
        if (camera.isPanning || isDoubleTap) return;
        PipeOffers& offers = PipeOffers::Of(GetScene());
        if (!offers.SetFocus(at, touchWidth / 2)) offers.ExplainMissingOffer(at, touchWidth / 2);
    });
    SubscribeToProgress();
    SubscribeToCollisions();
}

void PipeScript::SubscribeToProgress() {
    Pipe& events = Shown();
    Listen(events.PipeProgressed,
           [this](Level&, const EventArgs::PipeProgressedEventArgs& args) { ShowDrilling(args); });
    Listen(events.PipeFinished, [this] {
        StopSound();
        course->GetNode().SetActive(false);
    });
    Listen(events.PipeDestroyed, [this] { GetNode().Destroy(); });
    Listen(events.PipeUpgradeStarted, [this](Level&, const EventArgs::PipePurchaseEventArgs& args) {
        GetLevelScript().UpgradedPipe();
        PlaySound("level/pipe_upgrade");
        PlayLoop("level/pipe_upgrade_progress");
        const GamePosition from = Shown().StartElbow().Position, to = Shown().EndElbow().Position;
        ParticleManager::Of(GetScene()).EmitExpense(args.MoneySpent.Double(), from + (to - from) / Fix32::Two());
    });
    Listen(events.PipeUpgradeFinished, &PipeScript::StopSound);
}

namespace {

// Returns whether the town of the current campaign already sells a drill for rock.
bool SellsRockDrill() {
    const auto* campaign = GameKind::Now().IsCampaign() ? CampaignManager::Instance()->CampaignData() : nullptr;
    return campaign && std::ranges::any_of(campaign->GetAvailableUpgrades(campaign->ActivePlayer()),
                                           [](const auto* one) { return one->Name == "rig_rocks"; });
}

}  // namespace

bool TakesRockDrill(const Level& level, GamePosition at) {
    const RockWell* rock = RockAt(level.Data(), at);
    return rock && !rock->IsHardRock && RigDrillUpgradeUnlocked(level.Config());
}

// Shows effects and plays sounds when an obstacle stops a pipe.
void PipeScript::SubscribeToCollisions() {
    const auto listen = [this](auto& event, const char* sound, const char* text) {
        Listen(event, [=, this](Level&, const EventArgs::PipeCollisionEventArgs& hit) {
            PlaySound(sound);
            Say(text, hit);
        });
    };
    Pipe& events = Shown();
    Listen(events.HitRock, [this](Level&, const EventArgs::PipeCollisionEventArgs& hit) {
        PlaySound("level/pipe_hit_rock");
        ExplainRock(hit);
    });
    listen(events.HitDiamond, "level/pipe_hit_rock", "you_hit_a_diamond_refund");
    listen(events.HitGem, "level/pipe_hit_rock", "you_hit_a_gem_refund");
    listen(events.HitArtifact, "level/pipe_hit_rock", "you_hit_artifact_refund");
    listen(events.HitLava, "level/pipe_hit_lava", "you_hit_lava_refund");
    listen(events.CantAffordDrillRock, "level/pipe_cant_afford_drill_rock", "cant_afford_drill_rock_refund");
}

void PipeScript::ShowDrilling(const EventArgs::PipeProgressedEventArgs& args) {
    PlayLoop(args.DrillingRock     ? "level/pipe_drill_rock"
             : args.ConsumingWater ? "level/pipe_drill_water"
                                   : "level/pipe_drill");
    if (GetLevelScript().isReplaySkipping) return;
    const bool isFromStart = &args.Elbow == &Shown().StartElbow();
    const float drilled = (isFromStart ? Shown().ProgressStart : Shown().ProgressEnd).Float() * pipe->Length;
    const Vec2 tip{drilled + (isFromStart ? DrillLength : -DrillLength), 0};
    dust->Emit({.Position = tip.Rotated(pipe->GetNode().GetAngle()),
                .Tint = args.DrillingRock ? std::optional(Color::FromHex("#c9ccd8")) : std::nullopt});
}

float PipeScript::GetDistance(Vec2 at) const {
    const Vec2 start = ToWorld(Shown().StartElbow().Position), end = ToWorld(Shown().EndElbow().Position);
    return TMath::PointSegmentNearestDistance(at.X, at.Y, start.X, start.Y, end.X, end.Y);
}

// Explains which obstacle has stopped the pipe, and what would help.
void PipeScript::ExplainRock(const EventArgs::PipeCollisionEventArgs& hit) {
    const Level& level = GetLevel();
    const RockWell* rock = RockAt(level.Data(), hit.CollisionPosition);
    const bool isGranite = rock && rock->IsHardRock;
    Say(isGranite && CanAffordDynamite(level.Data())   ? "you_hit_granite_dynamite_refund"
        : isGranite                                    ? "you_hit_granite_refund"
        : TakesRockDrill(level, hit.CollisionPosition) ? "you_hit_a_soft_rock_refund"
        : SellsRockDrill()                             ? "you_hit_a_drillable_rock_refund"
                                                       : "you_hit_a_rock_refund",
        hit);
}

void PipeScript::Say(const char* key, const EventArgs::PipeCollisionEventArgs& hit) {
    if (GetLevelScript().IsShowMeReplay) return;  // a clip's picture is too small for text
    std::string words = Localization::GetString(key, {"amount", FormatMoney(hit.Refund.Double())});
    // Removes the line about the refund if nothing is refunded.
    if (hit.Refund < 1) words = words.substr(0, words.find('\n'));
    ParticleManager::Of(GetScene()).Explain(words, hit.CollisionPosition);
}

void PipeScript::Update() {
    const Pipe& shown = Shown();
    // Shows the planned course during drilling.
    if (!shown.Done) course->Show(ToWorld(shown.StartElbow().Position), ToWorld(shown.EndElbow().Position), false);
    const float length = pipe->Length;
    pipe->IsDone = shown.Done;
    pipe->Begun = shown.ProgressStart.Float() * length;
    pipe->Ended = (1 - shown.ProgressEnd.Float()) * length;
    pipe->Upgraded = shown.Upgrading ? std::max(shown.UpgradeProgress.Float(), 0.01f) : 0;
    const Level& level = GetLevel();
    UpdateFlow(pipe->Oil, GetFlow(&Container::Oil, GetPipeOilTransferSpeed(level.Config(), shown)));
    UpdateFlow(pipe->Gas, GetFlow(&Container::Gas, GetPipeGasTransferSpeed(level.Config(), shown)));
    UpdateFlow(pipe->Water, GetWaterFlow());
    UpdateColors();
}

float PipeScript::GetFlow(Fluid fluid, Fix32 speed) const {
    return speed > Fix32::Zero() ? (Shown().Flow.*fluid).Float() / speed.Float() : 0;
}

// Returns the flow of water towards the drill.
float PipeScript::GetWaterFlow() const {
    const Pipe& shown = Shown();
    if (shown.Done && !shown.Upgrading) {
        return GetFlow(&Container::Water, GetPipeWaterTransferSpeed(GetLevel().Config(), shown));
    }
    if (!shown.ConsumingWater) return 0;
    return !shown.Done && shown.ProgressEnd < Fix32::One() ? -1 : 1;
}

void PipeScript::UpdateFlow(float& shown, float now) {
    if (GetScene().IsPaused()) return;
    // Makes the smoothing independent of the frame rate; the factor is for 30 frames a second.
    const float keep = std::pow(displayFluxFactor, GetClock().RealDelta * 30);
    shown = std::clamp(shown * keep + now * (1 - keep), -0.98f, 0.98f);
    if (std::abs(now) < std::abs(shown) && std::abs(shown) < fluxThreshold) shown = 0;
}

// Returns whether the pipe belongs to a closed ring of pipes that isn't needed any more, because the gas inside it
// can't grow further.
bool PipeScript::IsRingDone() const {
    const auto isFed = [this](const Well& well) {
        const auto& ring = GetLevelScript().Wells->Of(well).ThermalRing;
        return well.ThermalGrowthPossible() && well.Supply.Gas > 0 && std::ranges::find(ring, &Shown()) != ring.end();
    };
    return Shown().Loops && std::ranges::none_of(GetLevel().Data().Wells, isFed);
}

void PipeScript::UpdateColors() {
    const Pipe& shown = Shown();
    const Palettes& palettes = *Palettes::Instance();
    const auto ofTier = [&](const char* name, int tier) {
        const auto& all = palettes.GetAll("level", name);
        return all[std::min(static_cast<size_t>(tier), all.size() - 1)];
    };
    const auto look = [&](int tier) {
        return PipeGraphic::Look{ofTier("PipeInside", tier), ofTier("PipeOutside", tier),
                                 PipeGraphic::WidthOfTier(tier)};
    };
    pipe->Now = look(shown.Tier);
    pipe->Next = look(shown.Tier + 1);
    pipe->OilTint = palettes.Get("level", "PipeOil");
    const Elbow &start = shown.StartElbow(), &end = shown.EndElbow();
    if (start.Closed && end.Closed && ThermalEnabled(GetLevel().Config()) && !IsRingDone()) {
        const std::string kind = shown.Loops ? "PipeLoop" : "PipeThermal";
        for (PipeGraphic::Look* one : {&pipe->Now, &pipe->Next}) {
            one->Inside = palettes.Get("level", kind + "Inside");
            one->Outside = palettes.Get("level", kind + "Outside");
        }
    }
    if (mouseOver && !shown.Upgrading && !PipeIsMaxTier(GetLevel().Config(), shown)) {
        pipe->Now.Inside = palettes.Get("level", "PipeMouseOverInside");
        pipe->Now.Outside = palettes.Get("level", "PipeMouseOverOutside");
        pipe->OilTint = palettes.Get("level", "PipeOilMouseOver");
    }
    const float heat = std::min(1.f, (start.Heat + end.Heat).Float() / 2);
    if (heat <= 0.2f) return;
    for (PipeGraphic::Look* one : {&pipe->Now, &pipe->Next}) {
        one->Outside = Lerp(one->Outside, palettes.Get("level", "PipeHeat"), heat);
        one->Width *= 1 + 0.2f * heat;
    }
}

void PipeScript::PlayLoop(std::string_view path) {
    if (!GetLevelScript().PlaySounds()) return;
    Audio& audio = GetApp().Audio;
    if (playing == path && audio.IsPlaying(voice)) return;
    StopSound();
    playing = path;
    voice = audio.Play(audio.GetSound(path), {.Loops = true, .PlaysWhilePaused = false});
}

void PipeScript::StopSound() {
    GetApp().Audio.Stop(voice, 0.15f);
    voice = 0;
    playing.clear();
}

}  // namespace Gushmere::Client
