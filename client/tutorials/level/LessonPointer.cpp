#include "client/tutorials/level/LessonPointer.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(LessonPointer);

void LessonPointer::Show(LessonSpot spot, std::string_view what, float size) {
    shown = spot;
    gesture = what;
    fingerSize = size;
    finger->GetNode().SetActive(true);
    finger->Play(what);
    PlaceFinger();
}

// Places the finger at the lower edge of a widget, so that the widget's text and price stay visible. Near the bottom of
// the screen, the finger is at the upper edge and points down. At the round wagon buttons, it is at the right edge,
// because the number of wagons is below them. Beside the window's right edge, the hand is mirrored, so that it stays
// visible.
void LessonPointer::PlaceFinger() {
    constexpr float Hand = 130, ToEdge = 0.45f;
    const Vec2 middle = Find(*shown);
    const bool isShort = gesture == "Point" || gesture == "Tap", isLow = isShort && middle.Y < Hand;
    const Node* widget = shown->IsWidget ? shown->Widget.Get() : nullptr;
    const Vec2 half = isShort && widget ? FindArea(*widget).Size() * ToEdge : Vec2{};
    const bool isRound = half.X < half.Y * 1.5f, isBeside = isRound && widget && widget->GetSpace() == Space::World;
    const float side = middle.X + Hand / 2 > GetNode().GetRect().Width() ? -1.f : 1.f;
    finger->GetNode().SetPosition(middle + (isBeside ? Vec2{side * half.X, 0} : Vec2{0, isLow ? half.Y : -half.Y}));
    constexpr float Wave = 0.7f, More = 0.5f;
    const float part = std::min(1.f, highlighted / Wave);
    const float size = fingerSize * (1 + More * std::sin(std::numbers::pi_v<float> * part));
    finger->GetNode().SetScale({side * size, isLow ? -size : size});
}

void LessonPointer::Mark(LessonSpot spot, float radius) {
    Node& root = marks->AddChild("mark");
    for (int i = 0; i < 4; ++i) {
        auto& wedge = root.AddChild("wedge").Add<MeshGraphic>();
        const float end = markLength / 2;
        wedge.Mesh.AddTriangle({-end - 3, markWidth + 5}, {end + 9, 0}, {-end - 3, -markWidth - 5}, outline);
        wedge.Mesh.AddTriangle({-end, 0}, {-end, markWidth}, {end, 0}, upperHalf);
        wedge.Mesh.AddTriangle({-end, 0}, {end, 0}, {-end, -markWidth}, lowerHalf);
        wedge.BlocksTouch = false;
        wedge.GetNode().SetAngle(90.f * static_cast<float>(i));
    }
    marks->SetActive(true);
    marked.push_back({spot, radius, &root});
    PlaceMarks();
}

void LessonPointer::HideMarks() {
    for (const Marked& one : marked) one.Root->Destroy();
    marked.clear();
}

void LessonPointer::LightOnly(LessonSpot spot, float half, bool blocks) {
    lit = spot;
    blocksRest = blocks;
    blocksEverything = false;
    reach = half;
    PlaceShade();
}

void LessonPointer::BlockEverything() {
    lit.reset();
    blocksEverything = true;
    PlaceShade();
}

void LessonPointer::Free() {
    lit.reset();
    blocksEverything = false;
    GetOccluder().StopOccluding();
}

void LessonPointer::Clear() {
    HideFinger();
    HideMarks();
    Free();
}

Node* LessonPointer::GetAskedWidget() const {
    const bool isPressed = finger->GetNode().IsActive() && gesture != "Point";
    return isPressed && shown && shown->IsWidget ? shown->Widget.Get() : nullptr;
}

std::optional<PixelPoint> LessonPointer::FindMark() const {
    if (marked.empty()) return {};
    return marked.front().Root->GetPixelPosition();
}

Vec2 LessonPointer::Find(const LessonSpot& spot) const {
    const Node& canvas = GetNode();
    const Camera& camera = *GetScene().GetMainCamera();
    const Vec2 corner = canvas.GetRect().Min;
    if (!spot.IsWidget) return canvas.FromPixels(camera.ToPixels(ToWorld(spot.Place))) - corner;
    return spot.Widget ? FindArea(*spot.Widget).Centre() : Vec2{};
}

Rect LessonPointer::FindArea(const Node& widget) const {
    const Rect pixels = GetScreenArea(widget);
    const Vec2 corner = GetNode().GetRect().Min;
    return {GetNode().FromPixels({pixels.Min.X, pixels.Min.Y}) - corner,
            GetNode().FromPixels({pixels.Max.X, pixels.Max.Y}) - corner};
}

bool LessonPointer::IsInSight(const LessonSpot& spot) const {
    return Rect{{}, GetNode().GetRect().Size()}.Contains(Find(spot));
}

void LessonPointer::LateUpdate() {
    if (finger->GetNode().IsActive() && shown) PlaceFinger();
    for (Node* sign : {&finger->GetNode(), &*marks}) sign->SetOpacity(words == Words::Coming ? 0.f : 1.f);
    turned += turnSpeed * GetClock().RealDelta;
    highlighted += GetClock().RealDelta;
    PlaceMarks();
    PlaceShade();
    AnswerTouches();
    GreyTools();
    open = StopsTouches() ? std::optional(GetOccluder().GetHole()) : std::nullopt;
}

// Raises `Refused` when the player clicks the darkened area. Ignores clicks where the screen was clickable until a
// moment ago, since they may have been meant for the previous step.
void LessonPointer::AnswerTouches() {
    if (!StopsTouches() || !open) return;
    for (const Touch& touch : GetApp().Input.GetTouches()) {
        if (touch.Phase != TouchPhase::Began || open->Contains(shade->GetNode().FromPixels(touch.Position))) continue;
        const std::vector<Node*> hit = GetApp().Pointers.GetNodesUnder(touch.Position);
        if (!hit.empty() && hit.front() == &shade->GetNode()) Refused.Raise(*this, touch.Position);
    }
}

// Makes buttons that can't be clicked look disabled.
void LessonPointer::GreyTools() {
    if (lit || !StopsTouches()) {
        tools = {};
    } else if (!tools) {
        tools = LessonLocks::Of(GetScene()).Hold({.Tools = true});
    }
}

void LessonPointer::PlaceMarks() {
    const Camera& camera = *GetScene().GetMainCamera();
    for (const Marked& one : marked) {
        const Vec2 middle = Find(one.Spot);
        float radius = one.Radius;
        if (!one.Spot.IsWidget) {
            const Vec2 side = ToWorld(one.Spot.Place) + Vec2{ToWorld(Fix32(1)) * one.Radius, 0};
            radius = GetNode().FromPixels(camera.ToPixels(side)).X - GetNode().GetRect().Min.X - middle.X;
        }
        const UpgradeButtonUI& offers = UpgradeButtonUI::Of(GetScene());
        const Rect reached = Rect::Around(middle, Vec2{2, 2} * (radius * (1 + pulseSize) + markLength));
        const bool isOverOffer = offers.IsShown() && FindArea(offers.floating->GetNode()).Overlaps(reached);
        one.Root->SetOpacity(isOverOffer ? 0.f : 1.f);  // hides the mark where it would cover an upgrade offer
        radius *= 1 + pulseSize * static_cast<float>(std::cos(GetClock().RealTime * pulseSpeed));
        one.Root->SetPosition(middle);
        one.Root->SetAngle(turned);
        for (size_t i = 0; i < one.Root->ChildCount(); ++i) {
            one.Root->GetChild(i).SetPosition(Vec2{-radius, 0}.Rotated(90.f * static_cast<float>(i)));
        }
    }
}

// Updates the darkened area. The clickable area changes at once, while the visible one moves gradually.
void LessonPointer::PlaceShade() {
    InputOccluder& occluder = GetOccluder();
    occluder.LetTouchesPass(AllowsEverything());
    if (words != Words::Open || (!lit && !blocksEverything)) {
        occluder.StopOccluding();
    } else if (!lit) {
        occluder.OccludeAll();
    } else if (lit->IsWidget) {
        occluder.HUDOccludeAllBut(Find(*lit), reach);
    } else {
        occluder.LevelOccludeAllBut(lit->Place, reach);
    }
    constexpr float Quickness = 9;
    const float step = std::min(1.f, Quickness * GetClock().RealDelta);
    const bool isDim = lit && words == Words::Open;
    const float wantedDim = !isDim ? 0 : blocksRest ? darkness : darkness / 2;
    dim += (wantedDim - dim) * step;
    if (isDim) {
        constexpr float Margin = 1.3f;  // makes the lit circle contain most of the clickable square
        const Rect now = occluder.GetHole();
        Vec2 size = now.Size();
        // Makes the lit area at least as wide as the widget.
        if (lit->Widget) size.X = std::max(size.X, FindArea(*lit->Widget).Width());
        const Rect wanted = Rect::Around(now.Centre(), size * Margin);
        const bool isNew = hole.IsEmpty() || dim < 0.02f;
        hole = isNew ? wanted : Rect{Lerp(hole.Min, wanted.Min, step), Lerp(hole.Max, wanted.Max, step)};
    }
    shade->GetNode().SetOpacity(dim < 0.005f ? 0 : dim);
    shade->Effect = Effect::RoundHole(hole);
}

}  // namespace Gushmere::Client
