#include "client/level/hints/HintBalloon.hpp"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/RequireInScene.hpp"
#include "client/level/WellsInSight.hpp"
#include "client/level/ground/ClosedGround.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Control.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(HintBalloon);

namespace {
constexpr float Surface = 10;  // words over what lies less deep would hide rigs and buyers
constexpr float Price = 172;   // how wide a buyer's sign is, under the bar's ends
constexpr float Wheel = 280;   // with that of his wagons
constexpr float Edge = 16;     // of the window: so far it keeps off
constexpr int Much = 100;      // to hide this is worse than any number of buttons
}  // namespace

HintBalloon& HintBalloon::Of(Scene& scene) { return RequireInScene<HintBalloon>(scene, "hints"); }

void HintBalloon::SayAt(std::string_view key, Vec2 at, float extent) {
    subject = Subject::Place;
    side.reset();
    place = at;
    reach = extent;
    const Fix32 depth = GushmereHelper::Of(GetScene()).ToGamePosition(at).J;
    Say(Localization::GetStringWithAnyOf(key, {"date", FormatOpeningDay(GetLevel(), depth)}), patience);
}

void HintBalloon::TellAt(std::string text, Vec2 at, float extent) {
    subject = Subject::Place;
    side.reset();
    place = at;
    reach = extent;
    Say(std::move(text), patience);
}

void HintBalloon::Refuse(std::string_view key, Vec2 at, float extent) {
    SayAt(key, at, extent);
    isAnswer = true;
}

void HintBalloon::SayUnder(std::string_view key, Node& of) {
    subject = Subject::Button;
    button = &of;
    Say(Localization::GetString(key), patience / 2);  // buyers' prices may lie there
}

void HintBalloon::SayInSky(std::string_view key) {
    subject = Subject::Level;
    Say(Localization::GetString(key), std::numeric_limits<float>::infinity());
}

void HintBalloon::Announce(std::string text, bool stays) {
    subject = Subject::News;
    Say(std::move(text), stays ? std::numeric_limits<float>::infinity() : patience);
}

void HintBalloon::ShowDrag(Vec2 joint) {
    subject = Subject::Joint;
    place = joint;
    Say(Localization::GetString("hint_drag_pipe"), patience);
}

void HintBalloon::Say(std::string text, float seconds) {
    isAnswer = subject == Subject::Joint || subject == Subject::Button;
    isSolved = nullptr;
    secondsLeft = seconds;
    words->Text = std::move(text);
    balloon->SetActive(true);
    balloon->ArrangeNow();
    finger->GetNode().SetActive(subject == Subject::Joint);
    LateUpdate();
}

void HintBalloon::EndWhen(std::function<bool()> solved) { isSolved = std::move(solved); }

void HintBalloon::Hide() {
    balloon->SetActive(false);
    finger->GetNode().SetActive(false);
}

bool HintBalloon::IsPlayerReading() const {
    const auto isOpen = [&](const char* panel) {
        const Node* node = GetScene().Find(panel);
        return node && node->IsActiveInScene();
    };
    return isOpen("speech/guyPanel") || isOpen("upgrades/floating") || ButtonTipBox::IsOpen(GetApp());
}

void HintBalloon::LateUpdate() {
    if (!IsShown()) return;
    const bool isWaiting = !isAnswer && IsPlayerReading();
    GetNode().SetOpacity(isWaiting ? 0.f : 1.f);
    if (isWaiting) return;
    constexpr int Usual = -1, OverShade = 41;  // a lesson dims all but what it points at
    GetNode().SetOrder(LessonLocks::Of(GetScene()).Any(&LessonLock::Hints) ? OverShade : Usual);
    if (isAnswer || !GetScene().IsPaused()) secondsLeft -= GetClock().RealDelta;
    const auto& touches = GetApp().Input.GetTouches();
    const bool isTouched =
        std::ranges::any_of(touches, [](const Touch& touch) { return touch.Phase == TouchPhase::Began; });
    const bool isDone = (isAnswer && isTouched) || (subject == Subject::Button && !button) || (isSolved && isSolved());
    if (isDone || secondsLeft <= 0) return Hide();
    const float sky = GetWindow().Max.Y - barHeight;
    switch (subject) {
        case Subject::Place:
            return PlaceNear(ToCanvas(place), (ToCanvas({0, reach}) - ToCanvas({})).Y);
        case Subject::Button:
            return PlaceOver(ToCanvas(button->GetWorldPosition()), button->GetSize().Y * 0.6f, true);
        case Subject::Level:
        case Subject::News:
            return PlaceOver({0, sky}, -24, true);  // no arrow leads up from it
        case Subject::Joint:
            return PlaceFinger(ToCanvas(place));
    }
}

Rect HintBalloon::GetWindow() const { return Rect::Around({}, GetNode().GetRect().Size()); }

Vec2 HintBalloon::ToCanvas(Vec2 world) const {
    return GetNode().FromPixels(GetScene().GetMainCamera()->ToPixels(world)) - GetNode().GetRect().Centre();
}

float HintBalloon::KeepInWindow(float x, float margin) const {
    const float half = balloon->GetSize().X / 2 + margin;
    return std::clamp(x, GetWindow().Min.X + half, GetWindow().Max.X - half);
}

void HintBalloon::Put(Vec2 middle) {
    const float half = balloon->GetSize().Y / 2;
    const Rect window = GetWindow();
    // What it speaks of may lie above a close view.
    const bool isInWorld = subject == Subject::Place || subject == Subject::Joint;
    const float highest = window.Max.Y - (isInWorld ? barHeight : 0) - half;
    balloon->SetPosition({middle.X, std::max(std::min(middle.Y, highest), window.Min.Y + half + Edge)});
}

// Or under it, where there is no room; never out of the window.
void HintBalloon::PlaceOver(Vec2 point, float gap, bool isBelow) {
    constexpr float Arrow = 30;
    const Vec2 size = balloon->GetSize();
    const Rect window = GetWindow();
    isBelow = isBelow || point.Y + gap + Arrow + size.Y > window.Max.Y - barHeight;
    const float way = isBelow ? -1.f : 1.f;
    float x = KeepInWindow(point.X, subject == Subject::Button ? Price : Edge);
    Put({x, point.Y + way * (gap + Arrow + size.Y / 2)});
    if (subject == Subject::Button && CoversButton()) {
        x = KeepInWindow(point.X, Wheel);
        Put({x, balloon->GetPosition().Y});
    }
    const bool isPointing = std::abs(point.X - x) < size.X / 2;
    arrowDown->SetActive(!isBelow && isPointing);
    arrowUp->SetActive(isBelow && isPointing && subject != Subject::Level && subject != Subject::News);
    const float reachOfArrow = size.X / 2 - 40;
    for (Node* arrow : {arrowDown.Get(), arrowUp.Get()})
        arrow->SetPosition({std::clamp(point.X - x, -reachOfArrow, reachOfArrow), arrow->GetPosition().Y});
}

// Over or under what it speaks of, or beside it: where it hides nothing of it, and the fewest wells and buttons.
void HintBalloon::PlaceNear(Vec2 point, float gap) {
    const bool fitsBelow = point.Y - gap - balloon->GetSize().Y > GetWindow().Min.Y + 40;
    const bool isShallow = place.Y + reach > -Surface;
    // What is placed stands over a finger.
    const Side usual = isShallow || (isAnswer && fitsBelow) ? Side::Under : Side::Over;
    const Side first = side.value_or(usual);  // it doesn't jump without need
    const std::vector<Neighbour> neighbours = FindNeighbours();
    int least = std::numeric_limits<int>::max();
    for (const Side one : {first, usual, Side::Over, Side::Under, Side::Right, Side::Left}) {
        if (one == Side::Over && isShallow) continue;
        PlaceBeside(one, point, gap);
        const int hidden = CountHidden(point, gap, neighbours);
        if (hidden >= least) continue;
        side = one;
        least = hidden;
        if (hidden == 0) return;
    }
    PlaceBeside(*side, point, gap);
}

void HintBalloon::PlaceBeside(Side where, Vec2 point, float gap) {
    if (where == Side::Over || where == Side::Under) return PlaceOver(point, gap, where == Side::Under);
    const Vec2 size = balloon->GetSize();
    const float way = where == Side::Right ? 1.f : -1.f, ground = ToCanvas({}).Y;
    Put({point.X + way * (gap + 24 + size.X / 2), std::min(point.Y, ground - size.Y / 2 - 24)});
    arrowDown->SetActive(false);
    arrowUp->SetActive(false);
}

// Buttons, and whoever is speaking.
std::vector<HintBalloon::Neighbour> HintBalloon::FindNeighbours() const {
    std::vector<Neighbour> found;
    const auto add = [&](const Node& node, int weight) {
        if (node.IsActiveInScene()) found.push_back({GetScreenArea(node), weight});
    };
    for (const Control* button : GetScene().GetRoot().GetAllBelow<Control>()) add(button->GetNode(), 1);
    if (const Node* speech = GetScene().Find("speech/guyPanel")) add(*speech, Much);
    return found;
}

bool HintBalloon::CoversButton() const {
    const Rect here = GetScreenArea(*balloon);
    return std::ranges::any_of(FindNeighbours(), [&](const Neighbour& one) { return one.Area.Overlaps(here); });
}

// What it speaks of counts for more than all else, and so does the window's edge.
int HintBalloon::CountHidden(Vec2 point, float gap, std::span<const Neighbour> neighbours) const {
    const Rect here = Rect::Around(balloon->GetPosition(), balloon->GetSize()), window = GetWindow();
    int hidden = static_cast<int>(CountWellsUnder(*balloon));
    if (here.Overlaps(Rect::Around(point, Vec2{gap, gap} * 2))) hidden += Much;
    if (here.Min.X < window.Min.X || here.Max.X > window.Max.X) hidden += Much;
    const Rect seen = GetScreenArea(*balloon);
    for (const Neighbour& one : neighbours) hidden += one.Area.Overlaps(seen) ? one.Weight : 0;
    return hidden;
}

// Down into the ground, or up from a joint near its end; the words stand beside the finger's way.
void HintBalloon::PlaceFinger(Vec2 joint) {
    constexpr float Way = 260, Beside = 110;
    const Rect window = GetWindow();
    const bool isDown = joint.Y - Way > window.Min.Y;
    finger->GetNode().SetPosition(joint);
    finger->Play(isDown ? "TapDragDownRelease" : "TapDragUpRelease");
    arrowDown->SetActive(false);
    arrowUp->SetActive(false);
    const float half = balloon->GetSize().X / 2;
    const float side = joint.X + Beside + 2 * half < window.Max.X ? 1.f : -1.f;
    // In a close view the joint may lie outside.
    Put({KeepInWindow(joint.X + side * (Beside + half), Edge), joint.Y + (isDown ? -100.f : 100.f)});
}

}  // namespace Gushmere::Client
