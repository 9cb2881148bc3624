/*
 * Draws a joint and turns touches on it into pipes, valve turns or explanations. Press starts a
 * touch and claims the placement mode if no tool is active; Drag turns it into a planned pipe once
 * the finger leaves the joint; Release buys that pipe or handles a tap. Meanwhile, Update redraws
 * the plan, or fills the wheel that turns the valve. The flags set by Press connect these steps,
 * and CancelConstruction ends a touch from any of them, after which the rest of the touch is
 * ignored.
 */
#include "client/level/views/ElbowScript.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/app/TimeManager.hpp"
#include "client/foundation/looks/Palettes.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/foundation/widgets/UITooltip.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/heat/HeatExpansionEffect.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/hints/LevelHints.hpp"
#include "client/level/pipes/PipeOffers.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ElbowScript);

namespace {
constexpr float JointRadius = 1;  // the radius of a joint's picture, in world units
}

// The touch area of a joint. If several overlap, the nearest joint receives the touch.
class ElbowTouch : public Engine::Touchable {
public:
    // `point` is relative to this joint, so its length is the distance to the touch. A touch 1.2
    // away is refused if another joint is 0.9 away.
    bool Contains(Engine::Vec2 point) const override {
        if (!Touchable::Contains(point)) return false;
        const Vec2 at = GetNode().GetWorldPosition() + point;
        if (at.Y > JointRadius) return false;  // above the ground, the touch may be meant for buildings and wagons
        const GushmereHelper& places = GushmereHelper::Of(GetScene());
        const auto& elbows = LevelScript::Of(GetScene()).level->Data().Elbows;
        return std::none_of(elbows.begin(), elbows.end(), [&](const Elbow& other) {
            // The loop also meets this joint itself. The margin of 0.01 keeps rounding from making
            // the joint refuse its own touch.
            return !other.Destroyed && Distance(places.ToWorldPosition(other.Position), at) < point.Length() - 0.01f;
        });
    }
};
ENGINE_COMPONENT(ElbowTouch);

void ElbowScript::Bound() {
    amplitude = pulsateAmplitude;
    Elbow& elbow = Shown();
    // EnableRenderers only switches pictures on, so all of them must be off first. `planned` isn't
    // in this list and stays visible until the joint is finished.
    for (Image* image : {background.Get(), core.Get(), fill.Get(), ring.Get(), plus.Get(), cross.Get()}) {
        image->GetNode().SetActive(false);
    }
    wheel->SetActive(false);
    // A joint that was finished before this view was bound gets its pictures here instead of
    // through the event below.
    if (elbow.Done) EnableRenderers();
    Listen(elbow.ElbowFinished, [this] {
        EnableRenderers();
        // The pictures must change even while a replay skips ahead; only the effects are left out.
        // Joints of rigs and refineries appear without them, too.
        if (GetLevelScript().isReplaySkipping || Shown().Rig() || Shown().Refinery()) return;
        const Well* well = Shown().Well();
        finished->Play();
        if (well && well->Supply.Oil > 0) PlaySound("level/elbow_finish_oil");
        if (well && well->Supply.Gas > 0) PlaySound("level/elbow_finish_gas");
        if (well && well->Supply.Water > 0) PlaySound("level/elbow_finish_water");
        if (!well && Shown().OnLava) PlaySound("level/elbow_finish_lava");
    });
    Listen(elbow.ElbowToggled, [this](Level&, const EventArgs::ElbowEventArgs& args) {
        PlaySound(Shown().Closed ? "level/elbow_close" : "level/elbow_open");
        auto& particles = ParticleManager::Of(GetScene());
        // Opening an unfinished joint is shown as a refund, for which the amount changes its sign:
        // -50 spent becomes 50 returned. Closing a joint, or opening a finished one, is shown as
        // an expense.
        if (Shown().Done || Shown().Closed) {
            particles.EmitExpense(args.MoneySpent.Double(), Shown().Position);
        } else {
            particles.EmitRefund(-args.MoneySpent.Double(), Shown().Position);
        }
    });
    Listen(elbow.ElbowDestroyed, [this] { GetNode().Destroy(); });

    const char* inlet = elbow.Company() ? "pipe_to_company" : elbow.Refinery() ? "pipe_to_refinery" : nullptr;
    if (inlet) GetNode().Add<ButtonTip>().localizationTag = inlet;

    Touchable& touch = GetNode().Require<Touchable>();
    Listen(touch.Pressed, &ElbowScript::Press);
    Listen(touch.Dragged, [this](Touchable&, const PointerEvent& event) { Drag(event); });
    Listen(touch.Released, [this](Touchable&, const PointerEvent& event) { Release(event); });
}

void ElbowScript::EnableRenderers() {
    planned->GetNode().SetActive(false);
    const auto show = [](std::initializer_list<Image*> images) {
        for (Image* image : images) image->GetNode().SetActive(true);
    };
    if (Shown().Company()) return show({fill.Get(), ring.Get(), cross.Get()});
    if (Shown().Rig()) return show({fill.Get(), ring.Get(), plus.Get()});
    show({background.Get(), core.Get()});
}

void ElbowScript::Update() {
    const CameraController& camera = CameraController::Of(GetScene());
    // The area grows with the zoom factor but never gets smaller than the picture: a factor of 2
    // gives 6 units, while 0.25 would give 0.75 and is raised to 1.
    GetNode().Require<Touchable>().Radius = std::max(JointRadius, touchRadius * camera.zoomFactor());
    UpdateColors();
    UpdateHeatEffect();
    // Comes before the two steps below, so that a cancelled touch neither fills the wheel nor
    // shows the plan again in this frame.
    if (isPlanning && (InputManager::Instance()->Cancel.WasPressed || camera.isPinchZooming)) CancelConstruction();
    if (isPressed && !isPlanning && !isCanceled && MayUsePointer()) UpdateWheel();
    if (isPlanning) UpdatePlan();
}

// Updates the planned pipe in each frame. The view may move while the finger rests; the pipe's end stays under it.
void ElbowScript::UpdatePlan() {
    PointAt(finger);
    PipePlanner::Of(GetScene()).Show(PipePlan::Make(GetLevel(), Shown(), plannedEnd), Shown());
}

void ElbowScript::PointAt(PixelPoint point) {
    // Keeps the pixel position as well, because UpdatePlan has to convert it again whenever the
    // camera has moved.
    finger = point;
    plannedEnd =
        GushmereHelper::Of(GetScene()).ToGamePosition(CameraController::Of(GetScene()).GetCamera().ToWorld(point));
}

bool ElbowScript::MayUsePointer() const { return PlacementMode::Of(GetScene()).IsOwnedBy(*this); }

bool ElbowScript::UsesHeat() const {
    const Well* well = Shown().Well();
    if (!well) return false;
    // Oil takes precedence: a well with both oil and gas depends on heat conversion alone. A well
    // with only water doesn't use heat.
    return well->Supply.Oil > 0 ? HeatConversionEnabled(GetLevel().Config())
                                : well->Supply.Gas > 0 && HeatGrowthEnabled(GetLevel().Config());
}

void ElbowScript::UpdateColors() {
    const Elbow& elbow = Shown();
    const auto& companies = GetLevel().Data().Companies;
    const Company* company = elbow.Company();
    // The first match wins, so a closed joint at a company looks closed. The result becomes part
    // of a palette name, such as \"ElbowLeftFill\".
    const std::string usual = elbow.Closed                              ? "Closed"
                              : company && company == companies.Find(0) ? "Left"
                              : company                                 ? "Right"
                              : elbow.HasDrill                          ? "Rock"
                                                                        : "Open";
    const bool isHovered = isPressed && !isPlanning && !isCanceled;
    const auto look = [&](bool isConverter) { return isHovered ? "Mouseover" : isConverter ? "Converter" : usual; };
    const Palettes& palettes = *Palettes::Instance();
    // The core shows the converter's color only if heat affects this well, but the rim shows it
    // for each converter. A converter on a water well therefore has a converter's rim around a
    // usual core.
    const Color inner = palettes.Get("level", "Elbow" + look(elbow.Converter() && UsesHeat()) + "Fill");
    Color outer = palettes.Get("level", "Elbow" + look(elbow.Converter()) + "Outer");
    // Heat blends the rim towards the hot color and has its full effect at 1: 0.4 gives 40
    // percent, and 1.5 looks like 1.
    if (elbow.Heat > Fix32::Zero())
        outer = Lerp(outer, palettes.Get("level", "ElbowHeat"), std::min(1.f, elbow.Heat.Float()));
    core->Tint = fill->Tint = inner;
    background->Tint = ring->Tint = plus->Tint = cross->Tint = outer;
    planned->Tint = palettes.Get("level", elbow.Closed ? "ElbowPlannedClosed" : "ElbowPlanned");

    const Container& flow = elbow.LastWellTransfer;
    const float seconds = Engine::GetMotionTime(*this, false);
    // Wraps at a full circle, so that the phase stays small and keeps its precision. At a speed of
    // 10, a pulse takes about 0.63 seconds.
    pulsatePhase = std::fmod(pulsatePhase + seconds * pulsateSpeed, 6.2831853f);
    const bool flows = flow.Oil > 0 || flow.Gas > 0 || flow.Water > 0;
    // When the flow ends, the pulse fades instead of stopping abruptly. It loses 40 percent of its
    // full strength per second, so it is gone after 2.5 seconds.
    amplitude = flows ? pulsateAmplitude : std::max(0.f, amplitude - 0.4f * pulsateAmplitude * seconds);
    const float size = 1 + pulsateAmplitude;
    // With an amplitude of 0.12, the core swings between 0.88 and 1.12. As the pulse fades, it
    // settles at 1.12; a joint without a well stays at 0.88.
    core->GetNode().SetScale(elbow.WellIndex >= 0 ? size - amplitude * (std::cos(pulsatePhase) + 1)
                                                  : 1 - pulsateAmplitude);
}

void ElbowScript::UpdateHeatEffect() {
    const Level& level = GetLevel();
    const bool works = Shown().Converter() && Shown().Well() && !Shown().Destroyed &&
                       (HeatGrowthEnabled(level.Config()) || HeatConversionEnabled(level.Config()));
    // Acts only when the state changes, so that the call in each frame neither adds a second
    // effect nor destroys one twice.
    if (works == static_cast<bool>(heatExpansionEffect)) return;
    if (!works) {
        heatExpansionEffect->Destroy();
        heatExpansionEffect = nullptr;
        return;
    }
    auto& effect = GetLevelScript().GetNode().AddTemplate<HeatExpansionEffect>("level/heat_expansion");
    effect.Bind(Shown());
    heatExpansionEffect = &effect.GetNode();
}

// --- Touch input

bool ElbowScript::CanTouch() const {
    // Checked only when a touch begins. Later events of the touch rely on `isPressed`.
    return !GetLevel().IsReplay && !TimeManager::Of(GetScene()).BlocksPointer() &&
           PlacementMode::Of(GetScene()).AllowsPipes();
}

void ElbowScript::Press() {
    if (!CanTouch()) return;
    isPressed = true;
    GetApp().Device.Vibrate(0.02f, 1 / 255.f);  // a very weak, silent vibration
    isCanceled = isDragged = false;
    turnsValve = true;
    heldSeconds = 0;
    // Real time also counts while the game is paused, so that taps are recognized then, too.
    pressedAt = GetClock().RealTime;
    PipeConstructionStarted.Raise(*this, 0);
    PlacementMode& mode = PlacementMode::Of(GetScene());
    // A tool that is already active keeps the pointer for now. Drag may still take it over when a
    // pipe is pulled into the ground.
    if (!mode.IsActive()) mode.Enter(*this);
}

void ElbowScript::Drag(const PointerEvent& event) {
    if (!isPressed || isCanceled) return;
    // Must come first, since the checks below compare the new `plannedEnd`.
    PointAt(event.Position);
    // If a lesson forbids new pipes, cancels the drag as soon as the finger has left this joint.
    if (LessonLocks::Of(GetScene()).Any(&LessonLock::Pipes)) {
        const float moved = Distance(ToWorld(plannedEnd), GetNode().GetWorldPosition());
        if (moved <= touchRadius) return;
        CancelConstruction();
        return LevelHints::Of(GetScene()).Explain(Shown());
    }
    isDragged = true;
    // A pipe begins only when its end has left this joint. Once it has begun, moving the finger
    // back doesn't end it, and Update does the drawing.
    if (isPlanning || ElbowAt(GetLevel().Data(), GetLevel().Config(), plannedEnd) == &Shown()) return;
    if (!MayUsePointer() && plannedEnd.J <= Fix32::Zero()) return;  // the player is moving a wagon along the surface
    PlacementMode::Of(GetScene()).Enter(*this);
    isPlanning = CameraController::Of(GetScene()).isEdgeScrolling = true;
    wheel->SetActive(false);
}

void ElbowScript::Release(const PointerEvent& event) {
    if (!isPressed) return;
    constexpr double LongestTap = 0.25;  // in seconds; a longer press was meant for the valve
    const auto& touches = GetApp().Input.GetTouches();
    const bool isLifted = std::ranges::none_of(touches, [&](const Touch& touch) {
        return touch.Id == event.Touch && touch.Phase == TouchPhase::Canceled;  // the system has cancelled the touch
    });
    // Has to be determined before CancelConstruction, which changes `isCanceled` and gives up the
    // placement mode that MayUsePointer asks for. A press of 0.2 seconds can be a tap, one of 0.3
    // can't.
    const bool isTap =
        isLifted && !isPlanning && !isCanceled && MayUsePointer() && GetClock().RealTime - pressedAt < LongestTap;
    const bool isCovered = ClickGuard::Of(GetApp()).IsOverKnown(event.Position);
    // Clears `isPlanning` so that CancelConstruction doesn't report the pipe as not bought;
    // BuyPlanned reports the real result. If the system has cancelled the touch, the flag stays
    // set and CancelConstruction reports the failure.
    const bool isPlanned = isLifted && std::exchange(isPlanning, false);
    CancelConstruction();
    // Comes after CancelConstruction, which does nothing unless `isPressed` is set and which sets
    // `isCanceled`.
    isPressed = isCanceled = false;
    const Vec2 place = CameraController::Of(GetScene()).GetCamera().ToWorld(event.Position);
    if (isPlanned) BuyPlanned(place, isCovered);
    if (isTap) Tap(place);
}

// Buys the planned pipe, or explains why that isn't possible. `isCovered` is true if the player has released it over a
// sign or a button.
void ElbowScript::BuyPlanned(Vec2 place, bool isCovered) {
    const LessonLocks& lessons = LessonLocks::Of(GetScene());
    const bool isAllowed = lessons.AllowsPipe(GetLevel(), plannedEnd);
    // The order matters: the purchase is attempted only if the lesson allows it and nothing covers
    // the end.
    const bool isBought = isAllowed && !isCovered && GetLevel().BuyPipe(Shown(), plannedEnd);
    PipeConstructionEnded.Raise(*this, isBought);
    if (isBought) return;
    if (isAllowed && !isCovered) return ExplainBlockedJoint();
    // A lesson that marks a well darkens and covers everything else.
    const bool hasMarks = lessons.Any(&LessonLock::RequiredWell);
    HintBalloon::Of(GetScene()).Refuse(hasMarks ? "hint_pipe_to_marks" : "hint_pipe_covered", place, JointRadius);
}

// Explains the joint, or offers to widen the pipe beside it if the player has rather tapped on that.
void ElbowScript::Tap(Vec2 place) {
    // `isDragged` is checked first, because `plannedEnd` may still come from an earlier touch if
    // the finger hasn't moved. A drag that ended on its own joint was probably meant as a pipe, so
    // it gets the reason for a refusal.
    const bool hasSlipped = isDragged && ElbowAt(GetLevel().Data(), GetLevel().Config(), plannedEnd) == &Shown();
    if (hasSlipped) return ExplainBlockedJoint();
    // The touch area is usually wider than the picture. A tap 2 units away hits this joint but may
    // be meant for a pipe, so an offer is tried first, then the reason for a missing one, and the
    // joint last.
    const bool isBeside = Distance(place, GetNode().GetWorldPosition()) > JointRadius;
    PipeOffers& offers = PipeOffers::Of(GetScene());
    if (isBeside && offers.SetFocus(place, touchRadius / 2)) return;
    if (isBeside && offers.ExplainMissingOffer(place, HintBalloon::PipeReach)) return;
    LevelHints::Of(GetScene()).Explain(Shown());
}

void ElbowScript::ExplainBlockedJoint() {
    GetLevelScript().PlayAudioInvalidPlacement();
    const PipePlan plan = PipePlan::Make(GetLevel(), Shown(), plannedEnd);
    // If the joint itself can't take another branch, the hint points at it instead of at the
    // planned end. A plan without a refusal leaves the price as the explanation.
    const GamePosition place = CanBranchElbow(GetLevel().Config(), Shown()) ? plan.End : Shown().Position;
    HintBalloon::Of(GetScene()).Refuse(plan.Refusal ? plan.Refusal : "hint_too_dear", ToWorld(place), JointRadius);
}

// Shows the price for turning the valve as long as the joint is pressed, and a wheel that fills until the valve turns.
void ElbowScript::UpdateWheel() {
    if (!ElbowToggleAvailable(GetLevel().Config()) || LessonLocks::Of(GetScene()).Any(&LessonLock::Valves)) return;
    const bool canPay = CanAffordElbowToggle(GetLevel().Data(), GetLevel().Config());
    // Must precede the activation of the wheel: an inactive wheel marks the first frame, so the
    // sound isn't repeated while the finger rests.
    if (!canPay && !wheel->IsActive()) GetLevelScript().PlayAudioInvalidPlacement();
    wheel->SetActive(true);
    const float near = CameraController::Of(GetScene()).zoomFactor();
    wheel->SetScale(near);
    wheel->SetPosition({0, wheelOffset * near});
    const double price = GetLevel().Config().ElbowWrapPrice.Double();
    wheelPrice->GetNode().SetActive(price > 0);
    wheelPrice->Text = FormatPrice(price);
    confirmationFill->Tint =
        canPay ? GetLevelScript().IngameTextColor() : Palettes::Instance()->Get("level", "ErrorColor");
    SetReadableTint(*wheelPrice, confirmationFill->Tint);
    wheelBack->Tint = wheelPrice->OutlineColor.WithAlpha(0.63f);
    noMoneyBar->Show(price);

    const auto& touches = GetApp().Input.GetTouches();
    const float deviation = maxDeviationForInputConfirmation * GetApp().Screen.Dpi / 96;
    // The limit applies to the movement within one frame, scaled to the screen: 12 becomes 24
    // pixels at 192 dpi. After a larger movement, the valve stays as it is until the next press,
    // though the price remains visible.
    if (!touches.empty() && touches.front().Change.Length() > deviation) turnsValve = false;
    wheelBack->GetNode().SetActive(turnsValve);
    if (!turnsValve) return;
    // Without enough money the wheel stands still, so `progress` can't reach 1.
    if (canPay) heldSeconds += GetClock().RealDelta;
    const float progress = std::min(heldSeconds / confirmationTime, 1.f);
    // The wheel shows the valve's state: it fills while an open valve is being closed and empties
    // while a closed one is being opened. Halfway, both give 0.5 and an angle of -90 degrees.
    confirmationFill->Fill = Shown().Closed ? 1 - progress : progress;
    confirmationWheel->GetNode().SetAngle(-180 * confirmationFill->Fill);
    if (progress >= 1) ToggleElbow();
}

void ElbowScript::ToggleElbow() {
    if (!GetLevel().ToggleElbow(Shown())) PlaySound("level/cannot_pay");
    // Ends the touch even if the valve couldn't be turned. Otherwise the full wheel would try
    // again in the next frame.
    CancelConstruction();
}

void ElbowScript::CancelConstruction() {
    // The planner, edge scrolling and placement mode are shared by all joints. Without this check,
    // disabling an untouched joint would interrupt a pipe that is being dragged from another.
    if (!isPressed) return;
    // `isPressed` stays set until Release, so this may run several times for one touch. Clearing
    // the flag here reports the end of a plan just once.
    if (std::exchange(isPlanning, false)) PipeConstructionEnded.Raise(*this, false);
    isCanceled = true;
    wheel->SetActive(false);
    PipePlanner::Of(GetScene()).Hide();
    CameraController::Of(GetScene()).isEdgeScrolling = false;
    PlacementMode::Of(GetScene()).Leave(*this);
}

}  // namespace Gushmere::Client
