#include "engine/input/ClickGuard.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <utility>

#include "engine/app/App.hpp"
#include "engine/input/Closing.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Engine {

ENGINE_COMPONENT(RunningText);

namespace {

constexpr double Pace = 0.05;      // seconds between two recorded states
constexpr float FingerWidth = 30;  // a finger's width in pixels at 96 dots an inch

uint64_t Mix(uint64_t all, unsigned char letter) { return (all + letter) * 0x100000001b3; }

uint64_t AddWords(uint64_t all, const Label& label) {
    for (const unsigned char letter : label.Text) {
        if (letter >= 0x80 || std::isalpha(letter) != 0) all = Mix(all, letter);
    }
    return all;
}

uint64_t AddWords(uint64_t all, const Node& node) {
    if (!node.IsActiveInScene()) return all;
    const Label* label = node.Get<Label>();
    if (label && !node.Get<RunningText>()) all = AddWords(all, *label);
    for (size_t i = 0; i < node.ChildCount(); ++i) all = AddWords(all, node.GetChild(i));
    return all;
}

// Returns the Touchable that receives a press on this node, even if it isn't interactable now.
const Touchable* FindTaker(const Node* at) {
    for (; at; at = at->GetParent()) {
        const Touchable* one = at->Get<Touchable>();
        if (one && one->IsActive() && (one->Clicked || one->Pressed || one->Released)) return one;
    }
    return nullptr;
}

}  // namespace

ClickGuard& ClickGuard::Of(App& app) { return app.Members.GetOrAdd<ClickGuard>(app); }

uint64_t ClickGuard::GetMeaning(const Touchable& one) {
    const auto* button = dynamic_cast<const Button*>(&one);
    if (!button) return 0;
    uint64_t meaning = AddWords(1 + static_cast<uint64_t>(button->Turn), button->GetNode());
    return button->Question ? AddWords(meaning, *button->Question) : meaning;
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

void ClickGuard::Take() {
    const double now = app.GetVisibleSeconds();
    if (looks.empty() || (now > looks.back().Time && now - looks.front().Time <= Closing::Late)) {
        looks.emplace_back();
    } else if (now > looks.back().Time) {
        std::rotate(looks.begin(), looks.begin() + 1, looks.end());  // reuses the memory of the oldest state
    }
    Look& look = looks.back();
    look.Time = now;
    look.Pointer = {app.Input.GetPointer().X, app.Input.GetPointer().Y};
    look.IsMoving = std::exchange(isMoving, false);
    look.Areas.clear();
    app.Renderer.ForEachWidget([&](const Hit& hit, const Rect& pixels) {
        const Touchable* taker = FindTaker(hit.At);
        const bool isOnlyMask = hit.Touched && !hit.Drawn && !taker;
        if (isOnlyMask || pixels.IsEmpty()) return;
        const Rect hole = hit.Touched ? hit.Touched->GetHole() : Rect{};
        look.Areas.push_back({hit.At->Life(), taker ? taker->Life() : nullptr, taker ? GetMeaning(*taker) : 0, pixels,
                              hole.IsEmpty() ? hole : hit.At->GetTransform().Around(hole)});
    });
}

void ClickGuard::Watch() {
    const double now = app.GetVisibleSeconds();
    seenSeconds = std::exchange(shownSeconds, std::exchange(frameSeconds, now));
    if (!looks.empty() && now - looks.back().Time < Pace) return;
    Take();
}

// Returns true if the node still exists with the same size and has moved smoothly since the recorded state `since`.
bool ClickGuard::HasFloated(const Area& one, size_t since) const {
    const Area* last = &one;
    for (size_t i = since; i < looks.size() && last; ++i) {
        const Area* next = looks[i].Find(one);
        if (!next || !next->Pixels.Contains(last->Pixels.Centre())) return false;
        last = next;
    }
    const Vec2 change = last->Pixels.Size() - one.Pixels.Size();
    return std::abs(change.X) + std::abs(change.Y) < 2;
}

// Returns true if a press at this pixel has the same effect now as in the recorded state.
bool ClickGuard::IsSame(size_t before, Vec2 pixel, bool isByPlayer) const {
    const Look &look = looks[before], &now = looks.back();
    const Area *then = look.FindAt(pixel), *is = now.FindAt(pixel);
    const bool goesToWidget = is && is->Taker;
    if (then && is && then->Taker == is->Taker) return then->Meaning == is->Meaning;
    if (is && !is->Taker) return true;  // no Touchable receives a press here, so there is nothing to check
    if (goesToWidget && !look.Has(*is)) return false;
    if (isByPlayer || (!then && !is)) return true;
    // If another node covered this one in the recorded state, the press only counts if that node has moved away
    // smoothly. It doesn't count if that node was closed or has shrunk.
    if (!goesToWidget || look.Covers(*is, pixel)) return !then || HasFloated(*then, before);
    // The node has moved since the player aimed at it. The press counts if the node moved smoothly and didn't replace
    // another button.
    const Area* was = look.Find(*is);
    const Area* under = then ? now.Find(*then) : nullptr;
    const bool isBackground = !then || !then->Taker || (under && under->Pixels == then->Pixels && then->Meaning == 0);
    return isBackground && was && HasFloated(*was, before);
}

bool ClickGuard::IsMeant(PixelPoint point) {
    Take();
    const double now = looks.back().Time;
    const Vec2 pixel{point.X, point.Y};
    const auto isNear = [&](Vec2 other) { return Distance(other, pixel) < FingerWidth * app.Screen.Dpi / 96; };
    const bool isRepeated = now - refusedAt < Habit && isNear(refused);
    bool isByPlayer = false;
    for (size_t i = looks.size(); i-- > 0 && now - looks[i].Time < Habit;) {
        const bool isQuick = isRepeated || now - looks[i].Time < Glance || isNear(looks[i].Pointer);
        if (isQuick && !IsSame(i, pixel, isByPlayer)) return false;
        isByPlayer |= looks[i].IsMoving;
    }
    return true;
}

std::vector<ClickGuard::Life> ClickGuard::ListKnown() const {
    std::vector<Life> known;
    if (looks.empty()) return known;
    for (const Area& area : looks.front().Areas) known.push_back(area.Thing);
    return known;
}

bool ClickGuard::MayPress(PixelPoint point) {
    if (IsMeant(point)) return true;
    refused = {point.X, point.Y};
    refusedAt = app.GetVisibleSeconds();
    return false;
}

}  // namespace Engine
