#include "client/level/views/RigScript.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/level/SpillWatch.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(RigScript);

void RigScript::Bound() {
    ShowLook();
    Rig& rig = Shown();
    timer->SetActive(rig.OverflowTimer > Fix32::Zero());
    isAlarmed = rig.OverflowTimer > Fix32::Zero() && rig.OverflowTimer >= GetLevel().Config().RigTimer;
    ShowAlarm();
    MoveOffCounters(*timer, timer->GetPosition().X, timerFill->GetNode().GetSize().X);

    Listen(rig.RigOverflowTimerStarted, [this] { timer->SetActive(true); });
    Listen(rig.RigOverflowTimerBreached, [this] {
        isAlarmed = true;
        ShowAlarm();
    });
    Listen(rig.RigOverflowTimerStopped, [this] {
        isAlarmed = false;
        GetApp().Audio.Stop(std::exchange(spillage, 0), 0.2f);
        timer->SetActive(false);
        ShowAlarm();
    });
    Listen(rig.RigSpilledOil, [this](Level&, const EventArgs::RigOilSpillageEventArgs& args) {
        Spill(oilSeconds, args.OilSpilled.Float());
        medium.Velocity -= torquePerSpillage * args.OilSpilled.Float();
        Audio& audio = GetApp().Audio;
        if (GetLevelScript().PlaySounds() && !audio.IsPlaying(spillage))
            spillage = audio.Play(audio.GetSound("level/rig_spillage"), {.Volume = 0.6f});
    });
    Listen(rig.RigSpilledGas, [this](Level&, const EventArgs::RigGasSpillageEventArgs& args) {
        Spill(gasSeconds, args.GasSpilled.Float());
    });
    Listen(rig.RigSpilledWater, [this](Level&, const EventArgs::RigWaterSpillageEventArgs& args) {
        Spill(waterSeconds, args.WaterSpilled.Float());
    });
    Listen(rig.ChildPipeProgressed, [this](Level&, const EventArgs::PipeProgressedEventArgs& args) {
        if (args.DrillingRock) {
            small.Velocity -= torquePerDrilling;
        } else if (!args.DrillingLava) {
            large.Velocity -= torquePerDrilling;
        }
    });
    Listen(rig.RigBoughtSpeedUpgrade, [this] { PlaySound("level/rig_upgraded"); });
    Listen(rig.RigBoughtDrillUpgrade, [this] {
        ShowDrill(true);
        PlaySound("level/rig_upgraded");
    });
    Listen(rig.Elbow().ElbowDrillUpgradePropagated, [this] { ShowDrill(true); });
}

// Shows the fine for all spilt oil on this land, so that it doesn't come as a surprise at the end.
void RigScript::ShowAlarm() {
    timerSign->ShowSprite(isAlarmed ? "hud/spillage" : "hud/clock");
    const double fine = GetSpillageFine(GetLevel());
    spillageText->Text = !isAlarmed  ? ""
                         : fine <= 0 ? Localization::GetString("spillage")
                                     : Localization::GetString("spillage_fined", {"fine", FormatMoney(fine)});
    // The sign is as high as the buyers' contract offers, which extend beyond their other controls.
    const bool hasOffers = GetLevel().CompanyCurrentDeal() > Fix32::Zero() &&
                           std::ranges::none_of(GetLevel().Data().Companies, &Company::DealTaken);
    const float offer = hasOffers ? 16.5f : 0;
    if (isAlarmed) MoveOffCounters(*words, 0, GetWordsWidth(), offer);
    if (isAlarmed && (HasHintNearby() || CoversSiloButton())) {
        spillageText->Text = Localization::GetString("spillage");
        MoveOffCounters(*words, 0, GetWordsWidth(), offer);
    }
    // Hides the sign while a character speaks, or if a neighbouring rig already shows one.
    words->SetActive(isAlarmed && !FindSpeechWindow(GetScene()) && !HasHintNearby());
}

float RigScript::GetWordsWidth() const {
    constexpr float Margin = 64;
    return (spillageText->GetPreferredSize().X + Margin) * words->GetScale().X;
}

// Returns whether a neighbouring rig already shows the fine. A second sign isn't necessary, because the fine applies to
// the whole land.
bool RigScript::HasHintNearby() const {
    const float here = words->GetWorldPosition().X;
    for (const RigScript* other : GetScene().GetRoot().GetAllBelow<RigScript>()) {
        if (other == this) return false;
        const float away = std::abs(other->words->GetWorldPosition().X - here);
        if (other->words->IsActive() && away < (GetWordsWidth() + other->GetWordsWidth()) / 2) return true;
    }
    return false;
}

// Returns whether the sign is so wide that it would lie behind a silo's upgrade button.
bool RigScript::CoversSiloButton() const {
    constexpr float Button = 8;  // the width of a button, in world units
    const float here = words->GetWorldPosition().X, reach = (GetWordsWidth() + Button) / 2;
    return std::ranges::any_of(GetLevel().Data().Silos, [&](const Silo& silo) {
        return !silo.Merged && !silo.Converted && std::abs(ToWorld(silo.Position) - here) < reach;
    });
}

// Moves a sign off the plots of the buyers, whose controls it would cover. `reach` is how far the controls at the
// sign's height extend from a buyer's house, if that is more than the plot.
void RigScript::MoveOffCounters(Node& sign, float place, float width, float reach) {
    constexpr float Mouse = 3;  // the width of the picture of a mouse beside the controls
    const float plot = std::max(reach, ToWorld(GetLevel().Config().CompanyHalfWidth) + Mouse);
    const float rig = ToWorld(Shown().Position), half = width / 2;
    float x = rig + place;
    for (const Company& buyer : GetLevel().Data().Companies) {
        const float house = ToWorld(buyer.Position);
        x = house > 0 ? std::min(x, house - plot - half) : std::max(x, house + plot + half);
    }
    sign.SetPosition({x - rig, sign.GetPosition().Y});
}

// Places the rig's moving parts and jets where its picture defines them.
void RigScript::ShowLook() {
    const char* look = GetLevelScript().isDeepMode()       ? "world/rig_deep"
                       : GetLevelScript().IsProvinceSnow() ? "world/rig_snow"
                                                           : "world/rig";
    figure->SetName(look);
    const Sprite* body = GetApp().Resources.GetSprite(look);
    const auto place = [&](const char* point) {
        return body->GetPoint(point) * (figure->GetNode().GetScale().X / GetScene().PixelsPerUnit);
    };
    oilLine->SetPosition(place("oil_start"));
    lineHeight = place("oil_end").Y - place("oil_start").Y;
    for (Particles* spill : {oilSpillage.Get(), waterSpillage.Get()}) spill->GetNode().SetPosition(place("spill"));
    splash->GetNode().SetPosition({place("spill").X, 0});
    chimney->GetNode().SetPosition(place("smoke"));
    large.At = figure->GetPart("wheelLarge");
    medium.At = figure->GetPart("wheelMedium");
    small.At = figure->GetPart("wheelSmall");
    if (Node* pump = figure->GetPart("pump")) pump->SetActive(GetLevelScript().isDeepMode());
    ShowDrill(Shown().Elbow().HasDrill);
}

void RigScript::ShowDrill(bool hasDrill) {
    for (const char* part : {"drill", "wheelSmall"}) {
        if (Node* node = figure->GetPart(part)) node->SetActive(hasDrill);
    }
}

void RigScript::Spill(float& seconds, float amount) {
    constexpr float Longest = 1.5f;
    if (!GetLevelScript().isReplaySkipping) seconds = std::min(seconds + amount * spillageDuration, Longest);
}

void RigScript::Pour(Particles& jet, float& seconds) {
    const bool pours = seconds > 0;
    seconds = std::max(0.f, seconds - GetClock().Delta);
    jet.SetPlaying(pours);
}

// Starts the splashes when the first drops of a jet reach the ground, and ends them with the last drops.
void RigScript::Splash() {
    constexpr float FlightSeconds = 1.35f;
    fallSeconds = oilSpillage->Count() > 0 ? fallSeconds + GetClock().Delta : 0;
    splash->SetPlaying(fallSeconds > FlightSeconds);
}

void RigScript::Update() {
    const Rig& rig = Shown();
    oilLine->SetSize({oilLine->GetSize().X, lineHeight * std::clamp(rig.OilFillFactor().Float(), 0.f, 1.f)});
    const float patience = GetLevel().Config().RigTimer.Float();
    timerFill->Fill = patience > 0 ? std::clamp(rig.OverflowTimer.Float() / patience, 0.f, 1.f) : 0;
    UpdateSounds();
    if (isAlarmed) ShowAlarm();
    if (GetScene().IsPaused()) return;

    Pour(*oilSpillage, oilSeconds);
    Splash();
    Pour(*gasSpillage, gasSeconds);
    Pour(*waterSpillage, waterSeconds);
    const bool pumps =
        GetLevelScript().isDeepMode() ? UsesWater() : rig.LastElbowTransfer.Oil > 0 || rig.LastElbowTransfer.Gas > 0;
    chimney->SetPlaying(pumps);
    ClipPlayer& clips = figure->GetPlayer();
    clips.Play(!pumps ? "rest" : rig.Elbow().SpeedTier > 0 ? "pump_fast" : "pump", 1, 0.4f);
    const float time = GetClock().Delta;
    medium.Velocity -= torquePerUnitOil * std::max(0.f, rig.LastElbowTransfer.Oil.Float()) * time;
    for (Wheel* wheel : {&large, &medium, &small}) {
        if (!wheel->At) continue;
        wheel->Velocity *= std::exp(-wheelFriction * time);
        wheel->Velocity = std::max(wheel->Velocity, -420.f);
        const float turn = wheel->Velocity * time;
        if (turn != 0) wheel->At->SetAngle(wheel->At->GetAngle() + turn);
    }
}

// Returns whether the rig has used water within the last 0.3 seconds. The amount of water only changes with each tick.
bool RigScript::UsesWater() {
    const float water = GetLevel().GetTotalWaterInNetwork().Float();
    pumpSeconds = water < lastWaterInNetwork ? 0.3f : pumpSeconds - GetClock().Delta;
    lastWaterInNetwork = water;
    return pumpSeconds > 0;
}

void RigScript::UpdateSounds() {
    const Container& flow = Shown().LastElbowTransfer;
    const bool isHeard = IsWorkAudible();
    UpdateContinuousSound(oilPump, "level/rig_oil_pump", isHeard && flow.Oil > 0);
    UpdateContinuousSound(gasPump, "level/rig_gas_pump", isHeard && flow.Gas > 0);
    UpdateContinuousSound(oilBoost, "level/rig_oil_boost", isHeard && flow.Oil > 0 && flow.Gas > 0);
    UpdateContinuousSound(timerTick, "level/rig_timer", isHeard && timer->IsActive() && !isAlarmed);
    UpdateContinuousSound(alarm, "level/rig_alarm", isHeard && isAlarmed);
}

void RigScript::Disabled() {
    for (VoiceId* voice : {&spillage, &oilPump, &gasPump, &oilBoost, &timerTick, &alarm})
        UpdateContinuousSound(*voice, {}, false);
}

}  // namespace Gushmere::Client
