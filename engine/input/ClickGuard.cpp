#include "engine/input/ClickGuard.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <utility>

#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Engine {

ENGINE_COMPONENT(RunningText);
ENGINE_COMPONENT(Interruption);

namespace {

constexpr double RecordingInterval = 0.05;  // seconds between two recorded states
constexpr float FingerWidth = 30;           // a finger's width in pixels at 96 dots an inch

uint64_t Mix(uint64_t all, unsigned char letter) { return (all + letter) * 0x100000001b3; }

// Adds a label's letters to the hash. Digits and tags are left out, because a price may change its number and its
// colour.
uint64_t HashWords(uint64_t all, const Label& label) {
    bool isTag = false;
    for (const unsigned char letter : label.Text) {
        isTag = letter == '<' || (isTag && letter != '>');
        if (!isTag && (letter >= 0x80 || std::isalpha(letter) != 0)) all = Mix(all, letter);
    }
    return all;
}

uint64_t HashWords(uint64_t all, const Node& node) {
    if (!node.IsActiveInScene()) return all;
    const Label* label = node.Get<Label>();
    if (label && !node.Get<RunningText>()) all = HashWords(all, *label);
    for (size_t i = 0; i < node.ChildCount(); ++i) all = HashWords(all, node.GetChild(i));
    return all;
}

// Returns the Touchable that receives a press on this node, even if it isn't interactable now.
Touchable* FindTaker(Node* at) {
    for (; at; at = at->GetParent()) {
        Touchable* one = at->Get<Touchable>();
        if (one && one->IsActive() && (one->Clicked || one->Pressed || one->Released)) return one;
    }
    return nullptr;
}

}  // namespace

void Interruption::Begin() { since = ClickGuard::Of(GetApp()).interruptedAt = GetApp().GetVisibleSeconds(); }

bool Interruption::IsNoticed() const {
    return ClickGuard::Of(GetApp()).seenSeconds - since >= ClickGuard::GraceSeconds;
}

ClickGuard& ClickGuard::Of(App& app) { return app.Members.GetOrAdd<ClickGuard>(app); }

uint64_t ClickGuard::GetMeaning(const Touchable& one) {
    const auto* button = dynamic_cast<const Button*>(&one);
    if (!button) return 0;
    uint64_t meaning = HashWords(1 + static_cast<uint64_t>(button->Turn), button->GetNode());
    return button->Question ? HashWords(meaning, *button->Question) : meaning;
}

const ClickGuard::Area* ClickGuard::Look::FindAt(Vec2 pixel) const {
    const auto found = std::ranges::find_if(Areas, [&](const Area& area) {
        return area.Pixels.Contains(pixel) && (area.Hole.IsEmpty() || !area.Hole.Contains(pixel));
    });
    return found == Areas.end() ? nullptr : &*found;
}

bool ClickGuard::Look::Has(const Area& one) const {
    return std::ranges::any_of(
        Areas, [&](const Area& area) { return area.Taker == one.Taker && area.Meaning == one.Meaning; });
}

bool ClickGuard::Look::Covers(const Area& one, Vec2 pixel) const {
    return std::ranges::any_of(
        Areas, [&](const Area& area) { return area.Taker == one.Taker && area.Pixels.Contains(pixel); });
}

const ClickGuard::Area* ClickGuard::Look::Find(const Area& one) const {
    const auto found = std::ranges::find(Areas, one.Thing, &Area::Thing);
    return found == Areas.end() ? nullptr : &*found;
}

void ClickGuard::Record() {
    const double now = app.GetVisibleSeconds();
    if (looks.empty() || (now > looks.back().Time && now - looks.front().Time <= GraceSeconds)) {
        looks.emplace_back();
    } else if (now > looks.back().Time) {
        std::rotate(looks.begin(), looks.begin() + 1, looks.end());  // reuses the memory of the oldest state
    }
    Look& look = looks.back();
    look.Time = now;
    look.Pointer = {app.Input.GetPointer().X, app.Input.GetPointer().Y};
    look.IsMoving = std::exchange(isMoving, false);
    look.Areas.clear();
    look.Unnoticed.clear();
    app.Renderer.ForEachWidget([&](const Hit& hit, const Rect& pixels) {
        Touchable* taker = FindTaker(hit.At);
        if (IsPassable(*hit.At)) {
            if (taker) look.Unnoticed.push_back(taker->Life());
            return;
        }
        const bool isOnlyMask = hit.Touched && !hit.Drawn && !taker;
        if (isOnlyMask || pixels.IsEmpty()) return;
        const Rect hole = hit.Touched ? hit.Touched->GetHole() : Rect{};
        look.Areas.push_back({hit.At->Life(), taker ? taker->Life() : nullptr, taker ? GetMeaning(*taker) : 0, pixels,
                              hole.IsEmpty() ? hole : hit.At->GetTransform().Around(hole)});
    });
}

void ClickGuard::Watch() {
    const double now = app.GetVisibleSeconds();
    pressedAt = (frameSeconds + now) / 2;
    for (const Touch& touch : app.Input.GetTouches()) {
        if (touch.Phase == TouchPhase::Began && touch.HasWaited) pressedAt = shownSeconds;
    }
    const double seen = std::exchange(shownSeconds, std::exchange(frameSeconds, now));
    const auto hasBegun = [](const Touch& touch) { return touch.Phase == TouchPhase::Began; };
    if (std::ranges::all_of(app.Input.GetTouches(), hasBegun)) seenSeconds = seen;
    const bool isLong = now - shownSeconds > RecordingInterval / 2;
    if (!looks.empty() && !isLong && now - looks.back().Time < RecordingInterval) return;
    Record();
}

// Returns true if the node still exists with the same size and has moved smoothly since the recorded state `since`.
bool ClickGuard::HasMovedSmoothly(const Area& one, size_t since, size_t until) const {
    const Area* last = &one;
    for (size_t i = since; i <= until; ++i) {
        const Area* next = looks[i].Find(one);
        // During a long frame, a widget can move by more than its own size.
        const bool isLong = i > 0 && looks[i].Time - looks[i - 1].Time > 1.2 * RecordingInterval;
        if (!next || !(isLong || next->Pixels.Contains(last->Pixels.Centre()))) return false;
        last = next;
    }
    const Vec2 change = last->Pixels.Size() - one.Pixels.Size();
    return std::abs(change.X) + std::abs(change.Y) < 2;
}

// Returns true if a press at this pixel has the same effect in two recorded states of the screen.
bool ClickGuard::IsSame(size_t before, size_t after, Vec2 pixel, bool isByPlayer) const {
    const Look &look = looks[before], &now = looks[after];
    const Area *then = look.FindAt(pixel), *is = now.FindAt(pixel);
    const bool goesToWidget = is && is->Taker;
    if (then && is && then->Taker == is->Taker) return then->Meaning == is->Meaning;
    if (is && !is->Taker) return true;  // no Touchable receives a press here, so there is nothing to check
    // The press counts if this interruption was already visible when the player aimed, even though it still let touches
    // through.
    if (goesToWidget && std::ranges::find(look.Unnoticed, is->Taker) != look.Unnoticed.end()) return true;
    if (goesToWidget && !look.Has(*is)) return false;
    if (isByPlayer || (!then && !is)) return true;
    // If another node covered this one when the player aimed, the press only counts if that node has since moved away
    // smoothly. It doesn't count if that node was closed or has shrunk.
    if (!goesToWidget || look.Covers(*is, pixel)) return !then || HasMovedSmoothly(*then, before, after);
    // The node has moved since the player aimed at it. The press counts if the node moved smoothly and didn't replace
    // another button.
    const Area* was = look.Find(*is);
    const Area* under = then ? now.Find(*then) : nullptr;
    const bool isBackground = !then || !then->Taker || (under && under->Pixels == then->Pixels && then->Meaning == 0);
    return isBackground && was && HasMovedSmoothly(*was, before, after);
}

bool ClickGuard::IsIntended(PixelPoint point) {
    Record();
    return IsIntended(point, looks.size() - 1);
}

// Returns whether the player may have meant the widget that was at this point in the recorded state.
bool ClickGuard::IsIntended(PixelPoint point, size_t state) const {
    const Vec2 pixel{point.X, point.Y};
    const auto isNear = [&](Vec2 other) { return Distance(other, pixel) < FingerWidth * app.Screen.Dpi / 96; };
    const bool isRepeated = pressedAt - refusedAt < RepeatSeconds && isNear(refused);
    bool isByPlayer = looks[state].IsMoving;
    for (size_t i = state; i-- > 0;) {
        const double age = pressedAt - looks[i + 1].Time;  // the time since the player could last see this state
        if (age >= RepeatSeconds) break;
        const bool isQuick = isRepeated || age < ReactionSeconds || isNear(looks[i].Pointer);
        if (isQuick && !IsSame(i, state, pixel, isByPlayer)) return false;
        isByPlayer |= looks[i].IsMoving;
    }
    return true;
}

// Returns the widget that the player last saw at this point, if it has moved since then.
Touchable* ClickGuard::FindMoved(PixelPoint point) const {
    const Vec2 pixel{point.X, point.Y};
    const Look& now = looks.back();
    if (looks.size() < 2 || now.IsMoving) return nullptr;
    const size_t last = looks.size() - 2;
    const Area* then = looks[last].FindAt(pixel);
    const Area* moved = then && then->Taker ? now.Find(*then) : nullptr;
    if (!moved || moved->Pixels == then->Pixels || moved->Meaning != then->Meaning) return nullptr;
    // The recorded areas are rectangles, but widgets can be round. Therefore this looks for the widget itself.
    const Vec2 change = moved->Pixels.Centre() - then->Pixels.Centre();
    Touchable* hit = app.Pointers.FindAt(point + PixelPoint{change.X, change.Y});
    return hit && hit->Life() == then->Taker && IsIntended(point, last) ? hit : nullptr;
}

bool ClickGuard::IsPassable(const Node& node) const {
    if (!transparent && seenSeconds - interruptedAt >= GraceSeconds) return false;
    for (const Node* at = &node; at; at = at->GetParent()) {
        if (at->Get<Control>()) return false;
        if (const auto* interruption = at->Get<Interruption>())
            return transparent == interruption || !interruption->IsNoticed();
    }
    return false;
}

bool ClickGuard::IsOverKnown(PixelPoint point) const {
    return std::ranges::any_of(app.Renderer.HitTest(point), [this](const Hit& hit) {
        const bool isSeenThrough = transparent && hit.At->GetInParents<Interruption>() == transparent.Get();
        return !isSeenThrough && std::ranges::find(known, hit.At->Life()) != known.end();
    });
}

bool ClickGuard::AcceptPress(PixelPoint point) {
    const bool isMeant = IsIntended(point);
    known.clear();
    for (const Area& area : looks.front().Areas) known.push_back(area.Thing);
    if (isMeant) return true;
    refused = {point.X, point.Y};
    refusedAt = pressedAt;
    return false;
}

}  // namespace Engine
