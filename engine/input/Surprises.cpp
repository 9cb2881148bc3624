/*
 * Refuses presses and clicks on a button that has just come under the pointer by itself or changed
 * its words. Watch compares the button at the pointer with that of its previous call and notes the
 * time of a change, which MayPress and MayClick then check.
 */
#include "engine/input/Surprises.hpp"

#include <algorithm>
#include <cctype>
#include <iterator>
#include <utility>

#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Engine {

ENGINE_COMPONENT(RunningText);

namespace {

// Empty until it has a text at all; numbers are all the same.
std::string GetWords(const Button& button) {
    std::string words;
    for (const Label* label : button.GetNode().GetAllBelow<Label>()) {
        if (label->GetNode().Get<RunningText>()) continue;
        // The mark makes a first text count even if it has no letters: "10" and "12" both give
        // "#", and "Buy 5" gives "#Buy".
        if (!label->Text.empty()) words += '#';
        std::ranges::copy_if(label->Text, std::back_inserter(words),
                             [](unsigned char letter) { return letter >= 0x80 || std::isalpha(letter) != 0; });
    }
    return words;
}

}  // namespace

Surprises& Surprises::Of(App& app) { return app.Members.GetOrAdd<Surprises>(app); }

double Surprises::GetTime() const { return app.GetLookedSeconds(); }

Button* Surprises::FindButton(PixelPoint point) const {
    const Touchable* under = app.Pointers.FindAt(point);
    return under ? under->GetNode().GetInParents<Button>() : nullptr;
}

void Surprises::Watch() {
    const PixelPoint now = app.Input.GetPointer();
    Button* button = FindButton(now);
    std::string shown = button ? GetWords(*button) : "";
    // Another one because the pointer has moved is no surprise.
    const bool isAnother = !(watched == button);
    // The button came to the pointer if the pointer stood still, or if the button now also lies at
    // the previous place.
    const bool hasCome = isAnother && (now == place || FindButton(place) == button);
    // Empty earlier words mean that the label had no text yet, so filling it in is no change.
    if (button && (hasCome || (!isAnother && !words.empty() && shown != words))) {
        changed = button;
        changedAt = GetTime();
    }
    place = now;
    watched = button;
    words = std::move(shown);
}

bool Surprises::IsAt(PixelPoint point) {
    Watch();
    return changed && GetTime() - changedAt < Moment && changed == FindButton(point);
}

bool Surprises::MayPress(int touch, PixelPoint point) {
    pressedAt[static_cast<size_t>(touch) % pressedAt.size()] = GetTime();
    return !IsAt(point);
}

bool Surprises::MayClick(int touch, PixelPoint point) {
    const double since = pressedAt[static_cast<size_t>(touch) % pressedAt.size()];
    // IsAt comes first because it calls Watch, which updates the change. A button that changed
    // after the finger went down refuses the click however long ago that was.
    return !IsAt(point) && !(changed && changedAt > since && changed == FindButton(point));
}

}  // namespace Engine
