#include "client/level/hints/HintBalloon.hpp"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/WellsInSight.hpp"
#include "client/level/ground/OpeningSign.hpp"
#include "core/maths/TMath.hpp"
#include "engine/input/Input.hpp"
#include "engine/motion/Entrance.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Control.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(HintBalloon);

constexpr float Surface = 10;  // the depth above which a text would cover rigs and buyers
constexpr float Edge = 16;     // the minimum distance from the edge of the window
constexpr float Arrow = 30;    // the length of the arrow
constexpr float PipeWidth = 1;
constexpr float FingerWay = 260, FingerWidth = 60;  // the path of the finger that demonstrates dragging
// The costs of covering different things with a hint. A well or an ordinary pipe costs 1. Meant is for the well and Own
// for the pipes that the hint is about, Much for the speech and for the object at which the hint points.
constexpr int Joint = 3, Meant = 8, Button = 10, Own = 20, Much = 100;
constexpr int Askew = 15;   // the cost if the arrow can't point exactly at the object
constexpr float Near = 12;  // a hint's position costs 1 more for every 12 units from its subject

static float GetDistance(const Rect& area, Vec2 point) {
    const Vec2 nearest{std::clamp(point.X, area.Min.X, area.Max.X), std::clamp(point.Y, area.Min.Y, area.Max.Y)};
    return Distance(nearest, point);
}

void HintBalloon::SayAt(std::string_view key, Vec2 at, float extent) {
    const std::string price = FormatPrice(GetLevel().Config().ElbowWrapPrice.Double());
    ShowTextAt(Localization::GetStringWithOptionalValues(key, {"price", price}), at, extent);
}

void HintBalloon::ShowTextAt(std::string text, Vec2 at, float extent) {
    subject = Subject::Place;
    place = at;
    reach = extent;
    way = {};
    Say(std::move(text), patience);
}

void HintBalloon::Refuse(std::string_view key, Vec2 at, float extent) {
    SayAt(key, at, extent);
    isAnswer = true;
}

void HintBalloon::ShowHintBelow(std::string_view key, Node& of) {
    subject = Subject::Button;
    button = &of;
    Say(Localization::GetString(key), patience / 2);  // shown for a shorter time, because it may cover buyers' prices
}

void HintBalloon::ShowPermanentHint(std::string_view key) {
    subject = Subject::Level;
    Say(Localization::GetString(key), std::numeric_limits<float>::infinity());
}

void HintBalloon::Announce(std::string text, bool stays) {
    subject = Subject::News;
    Say(std::move(text), stays ? std::numeric_limits<float>::infinity() : patience);
}

void HintBalloon::ShowDrag(Vec2 joint, std::string_view key, Vec2 towards) {
    subject = Subject::Joint;
    way = towards;
    place = joint;
    reach = JointReach;
    Say(Localization::GetString(key), patience);
}

void HintBalloon::Say(std::string text, float seconds) {
    const auto repeat = std::exchange(onMissed, nullptr);
    if (repeat && IsShown() && secondsShown < patience) repeat();
    spot.reset();
    isAnswer = subject == Subject::Joint || subject == Subject::Button;
    isSolved = nullptr;
    rewrite = nullptr;
    secondsLeft = seconds;
    secondsShown = 0;
    const bool isNew = words->Text != text;
    words->Text = std::move(text);
    balloon->SetActive(true);
    balloon->ArrangeNow();
    if (isNew) balloon->Require<Entrance>().Play();  // showing the balloon again does this by itself
    finger->GetNode().SetActive(subject == Subject::Joint);
    LateUpdate();
}

void HintBalloon::KeepPathFree(Vec2 goal) {
    way = goal - place;
    spot.reset();
}

void HintBalloon::EndWhen(std::function<bool()> solved, float longest) {
    isSolved = std::move(solved);
    secondsLeft = std::max(secondsLeft, longest);
    if (longest > 0) isAnswer = false;
}

void HintBalloon::Hide() {
    balloon->SetActive(false);
    finger->GetNode().SetActive(false);
}

bool HintBalloon::IsPlayerReading() const {
    const Node* offer = GetScene().Find("upgrades/floating");
    return FindSpeechWindow(GetScene()) || (offer && offer->IsActiveInScene()) || ButtonTipBox::IsOpen(GetApp());
}

void HintBalloon::LateUpdate() {
    if (!IsShown()) return;
    const bool isWaiting = !isAnswer && IsPlayerReading();
    GetNode().SetOpacity(isWaiting ? 0.f : 1.f);
    if (isWaiting) return;
    if (rewrite) {
        words->Text = rewrite();
        balloon->ArrangeNow();
    }
    // Render layers. A hint must be visible above the shade of a lesson. If it explains why a click had no effect, it
    // must also be visible above a speaker.
    constexpr int Usual = -1, OverShade = 41, OverSpeech = 51;
    const bool isTaught = LessonLocks::Of(GetScene()).Any(&LessonLock::Hints);
    GetNode().SetOrder(isAnswer && IsPlayerReading() ? OverSpeech : isTaught ? OverShade : Usual);
    if (isAnswer || !GetScene().IsPaused()) {
        secondsLeft -= GetClock().RealDelta;
        secondsShown += GetClock().RealDelta;
    }
    const auto& touches = GetApp().Input.GetTouches();
    const bool isTouched =
        std::ranges::any_of(touches, [](const Touch& touch) { return touch.Phase == TouchPhase::Began; });
    const bool isDone = (isAnswer && isTouched) || (subject == Subject::Button && !button) || (isSolved && isSolved());
    if (isDone || secondsLeft <= 0) return Hide();
    switch (subject) {
        case Subject::Place: {
            // Rigs and buyers above the view are represented by signs below the toolbar.
            const Vec2 point = ToCanvas(place);
            const float highest = GetWindow().Max.Y - barHeight;
            return PlaceNear({point.X, std::min(point.Y, highest)}, (ToCanvas({0, reach}) - ToCanvas({})).Y);
        }
        case Subject::Button:
            return PlaceNear(FindMiddle(*button), button->GetSize().Y * 0.6f);
        case Subject::Level:
        case Subject::News:  // below the toolbar
            return PlaceNear({0, GetWindow().Max.Y - barHeight + Arrow}, 0);
        case Subject::Joint:
            PlaceFinger(ToCanvas(place));
            return PlaceNear(ToCanvas(place), FingerWidth);
    }
}

Rect HintBalloon::GetWindow() const { return Rect::Around({}, GetNode().GetRect().Size()); }

Vec2 HintBalloon::ToCanvas(Vec2 world) const {
    return GetNode().FromPixels(GetScene().GetMainCamera()->ToPixels(world)) - GetNode().GetRect().Centre();
}

Vec2 HintBalloon::FindMiddle(const Node& of) const {
    const Vec2 middle = GetScreenArea(of).Centre();
    return GetNode().FromPixels({middle.X, middle.Y}) - GetNode().GetRect().Centre();
}

float HintBalloon::KeepInWindow(float x, float margin) const {
    const float half = balloon->GetSize().X / 2 + margin;
    return std::clamp(x, GetWindow().Min.X + half, GetWindow().Max.X - half);
}

void HintBalloon::Put(Vec2 middle) {
    const float half = balloon->GetSize().Y / 2;
    const Rect window = GetWindow();
    // A balloon about an object in the level always stays below the toolbar, even if the object is outside the zoomed
    // view.
    const float highest = window.Max.Y - (IsInWorld() ? barHeight : 0) - half;
    balloon->SetPosition({middle.X, std::max(std::min(middle.Y, highest), window.Min.Y + half + Edge)});
}

bool HintBalloon::IsSearchDue() {
    constexpr float Interval = 0.2f;
    secondsToSearch -= GetClock().RealDelta;
    if (spot && secondsToSearch > 0) return false;
    secondsToSearch = Interval;
    return true;
}

// Places the text near its subject. The text never covers the subject, and covers as little else as possible.
void HintBalloon::PlaceNear(Vec2 point, float gap) {
    if (!IsSearchDue()) return PlaceAt(*spot, point, gap);
    TextObstacles textObstacles;  // everything that the text could cover
    AddInterface(textObstacles);
    AddLand(textObstacles);
    const auto count = [&](const Spot& one) {
        PlaceAt(one, point, gap);
        return GetPlacementCost(point, gap, textObstacles);
    };
    if (spot && count(*spot) <= hidden) return;  // the text stays in place if it covers no more than before
    const bool fitsBelow = point.Y - gap - balloon->GetSize().Y > GetWindow().Min.Y + 40;
    // At the surface, texts appear below their object, so that they don't cover it or its neighbours. A dragging finger
    // needs that space, so its text is beside it.
    const bool isOnTop = !IsInWorld() || (subject == Subject::Place && place.Y + reach > 0);
    const bool isUnder = isOnTop || place.Y + reach > -Surface;
    spot = {.Up = isUnder || (isAnswer && fitsBelow) ? -1 : 1};
    hidden = count(*spot);
    const auto tryOut = [&](const Spot& one) {
        if (hidden == 0 || (isUnder && one.Up > 0)) return;
        const int here = count(one);
        if (here < hidden) spot = one, hidden = here;
    };
    for (const float away : {0.f, 60.f, 120.f}) {
        // Keeps the text close to its subject if it isn't in the world or hides nothing important.
        if (away > 0 && (hidden < Meant || !IsInWorld())) break;
        for (const float slide : {0.f, -0.5f, 0.5f, -1.f, 1.f, -2.f, 2.f}) {
            // The arrow of a text about an object in the world can't point so far to the side.
            if (std::abs(slide) > 1 && subject == Subject::Place) continue;
            for (const int up : {1, -1}) tryOut({.Up = up, .Slide = slide, .Away = away});
            if (isOnTop) continue;
            for (const int right : {1, -1}) tryOut({.Right = right, .Slide = slide, .Away = away});
        }
    }
    PlaceAt(*spot, point, gap);
}

void HintBalloon::PlaceAt(const Spot& where, Vec2 point, float gap) {
    constexpr float Corner = 50;  // the arrow keeps at least this distance from the balloon's corners
    constexpr float Free = 100;   // how far a text without an arrow can be moved up or down
    const Vec2 half = balloon->GetSize() / 2;
    const Vec2 room{std::max(0.f, half.X - Corner), HasArrow() ? std::max(0.f, half.Y - Corner) : Free};
    const float away = gap + Arrow + where.Away;
    const auto right = static_cast<float>(where.Right), up = static_cast<float>(where.Up);
    Vec2 middle = where.Up != 0 ? point + Vec2{where.Slide * room.X, up * (away + half.Y)}
                                : point + Vec2{right * (away + half.X), where.Slide * room.Y};
    if (IsInWorld() && where.Up <= 0) middle.Y = std::min(middle.Y, ToCanvas({}).Y - half.Y - 24);
    Put({KeepInWindow(middle.X, Edge), middle.Y});
    if (!HasArrow()) return Point(nullptr);
    const Vec2 there = point - balloon->GetPosition();
    const bool isAbove = subject == Subject::Button || std::abs(there.X) - half.X < std::abs(there.Y) - half.Y;
    if (isAbove) return Point((there.Y < 0 ? arrowDown : arrowUp).Get(), there.X);
    Point((there.X < 0 ? arrowLeft : arrowRight).Get(), there.Y);
}

// Shows one of the balloon's arrows, `along` units from the middle of its edge, and hides the others. Null hides
// all of them.
void HintBalloon::Point(Node* arrow, float along) {
    constexpr float Corner = 40;
    const bool isAtSide = arrow == arrowLeft.Get() || arrow == arrowRight.Get();
    const Vec2 size = balloon->GetSize();
    const float most = std::max(0.f, (isAtSide ? size.Y : size.X) / 2 - Corner);
    if (subject == Subject::Button && std::abs(along) > most) arrow = arrowAside.Get();
    for (Node* one : {arrowDown.Get(), arrowUp.Get(), arrowLeft.Get(), arrowRight.Get(), arrowAside.Get()})
        one->SetActive(one == arrow);
    if (!arrow) return;
    const Vec2 at = arrow->GetPosition();
    const float there = arrow == arrowAside.Get() ? along : std::clamp(along, -most, most);
    arrow->SetPosition(isAtSide ? Vec2{at.X, there} : Vec2{there, at.Y});
}

void HintBalloon::TextObstacles::AddInWorld(const Camera& camera, const Rect& area, int weight) {
    const PixelPoint low = camera.ToPixels(area.Min), high = camera.ToPixels(area.Max);
    ObstacleAreas.push_back({{{low.X, low.Y}, {high.X, high.Y}}, weight});
}

// Adds buttons, nearby texts and speakers.
void HintBalloon::AddInterface(TextObstacles& seen) const {
    const auto add = [&](const Node& node, int weight) {
        if (node.IsActiveInScene()) seen.ObstacleAreas.push_back({GetScreenArea(node), weight});
    };
    const Node& all = GetScene().GetRoot();
    for (const Control* button : all.GetAllBelow<Control>()) add(button->GetNode(), Button);
    for (const Label* text : all.GetAllBelow<Label>()) {
        const Node& node = text->GetNode();
        // Whether the hint must avoid this text. Texts in the world, such as the buyers' signs, only matter to hints
        // near the toolbar.
        const bool isNear = node.GetSpace() == Space::Screen || !IsInWorld();
        // Floating texts are handled below.
        const bool isTemporary = node.GetInParents<FloatingText>() != nullptr;
        if (text != words.Get() && isNear && !isTemporary && !text->Text.empty()) add(node, Button);
    }
    const Camera& camera = *GetScene().GetMainCamera();
    for (const FloatingText* text : all.GetAllBelow<FloatingText>()) {
        const Node& node = text->GetNode();
        const Vec2 size = node.Find<Label>("text")->GetPreferredSize(node.GetSize().X);
        if (node.IsActiveInScene() && text->IsAdvice())
            seen.AddInWorld(camera, node.GetTransform().Around(Rect::Around({}, size)), Button);
    }
    for (const OpeningSign* sign : all.GetAllBelow<OpeningSign>()) {
        if (sign->GetNode().IsActiveInScene()) seen.AddInWorld(camera, sign->GetRect(), Button);
    }
    if (const Node* speech = FindSpeechWindow(GetScene())) add(*speech, Much);
    if (const Node* magnifier = GetScene().Find("hud/inset/scope")) add(*magnifier, Much);
    if (const Node* warnings = GetScene().Find("balloons")) {
        for (size_t i = 0; i < warnings->ChildCount(); ++i) add(warnings->GetChild(i), Own);
    }
}

// Adds joints, pipes and other objects in the ground.
void HintBalloon::AddLand(TextObstacles& seen) const {
    const Camera& camera = *GetScene().GetMainCamera();
    if (subject == Subject::Place && way != Vec2{}) seen.Pipes.push_back({ToCanvas(place), ToCanvas(place + way), Own});
    LevelData& land = GetLevel().Data();
    const GushmereHelper& places = GushmereHelper::Of(GetScene());
    // The well that the hint is about should stay visible, even if the hint points at a joint inside it.
    if (const Well* well = IsInWorld() ? WellAt(land, places.ToGamePosition(place)) : nullptr) {
        const float inside = 1.6f * ToWorld(well->Radius);
        seen.AddInWorld(camera, Rect::Around(ToWorld(well->Position), {inside, inside}), Meant);
    }
    constexpr Vec2 Clock{-3.3f, 9.8f};  // the position of a full rig's clock
    for (const Rig& rig : land.Rigs) {
        if (rig.OverflowTimer > Fix32::Zero())
            seen.AddInWorld(camera, Rect::Around(Vec2{ToWorld(rig.Position), 0} + Clock, {4, 4}), Own);
    }
    if (subject == Subject::Joint) {  // the path of the finger, and of the hand on its right
        const Vec2 from = ToCanvas(place), to = from + way.Normalized() * FingerWay;
        for (const Vec2 hand : {Vec2{}, Vec2{90, -90}}) seen.Pipes.push_back({from + hand, to + hand, Much});
    }
    for (const Elbow& joint : land.Elbows) {
        const Vec2 at = ToCanvas(ToWorld(joint.Position));
        // Hints shouldn't cover joints, because the player may want to drag a pipe from one.
        if (!joint.Destroyed) seen.Pipes.push_back({at, at, Joint});
    }
    for (const Pipe& pipe : land.Pipes) {
        if (pipe.Destroyed) continue;
        const Vec2 from = ToWorld(pipe.StartElbow().Position), to = ToWorld(pipe.EndElbow().Position);
        const float away = TMath::PointSegmentNearestDistance(place.X, place.Y, from.X, from.Y, to.X, to.Y);
        const bool isMeant = away <= reach + PipeWidth;
        seen.Pipes.push_back({ToCanvas(from), ToCanvas(to), isMeant ? Own : 1});
    }
}

// Returns the cost of everything that the text would cover at this position. Covering the subject itself costs most.
int HintBalloon::GetPlacementCost(Vec2 point, float gap, const TextObstacles& textObstacles) const {
    const Rect here = Rect::Around(balloon->GetPosition(), balloon->GetSize());
    int count = static_cast<int>(CountWellsUnder(*balloon));
    if (here.Overlaps(Rect::Around(point, Vec2{gap, gap} * 2))) count += Much;
    const float edge = GetWindow().Max.X - Edge;  // how far from the middle the text can extend within the window
    const float x = std::clamp(point.X, -edge, edge);
    const bool isBeside = x < here.Min.X || x > here.Max.X;
    if (HasArrow() && isBeside && (point.Y < here.Min.Y || point.Y > here.Max.Y)) count += Askew;
    count += static_cast<int>(std::max(0.f, GetDistance(here, point) - gap - Arrow) / Near);
    const Rect seen = GetScreenArea(*balloon);
    for (const ObstacleArea& one : textObstacles.ObstacleAreas) count += one.Area.Overlaps(seen) ? one.Weight : 0;
    for (const Line& one : textObstacles.Pipes) count += Crosses(here.Grown(8), one.From, one.To) ? one.Weight : 0;
    return count;
}

// Shows a finger that drags a pipe into the ground, or upwards if there isn't enough room below the joint.
void HintBalloon::PlaceFinger(Vec2 joint) {
    const bool isDown = joint.Y - FingerWay > GetWindow().Min.Y;
    if (!isDown) way = {0, 1};
    finger->GetNode().SetPosition(joint);
    finger->Play(isDown ? "TapDragDownRelease" : "TapDragUpRelease");
    finger->GetNode().SetAngle(isDown ? way.Angle() + 90 : 0);
}

}  // namespace Gushmere::Client
