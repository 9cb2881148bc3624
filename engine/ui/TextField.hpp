#pragma once
#include <string>

#include "engine/ui/Control.hpp"

namespace Engine {

class Label;

// A line of text that the player can edit. Code may write Text without raising Changed. Once touched, or selected
// through App::Pointers, the field receives all keys until Return, Escape or a touch elsewhere.
class TextField : public Control {
public:
    GUSHMERE_DERIVED_MEMBERS(Control, (std::string, Text),
                             (int, MostUnits),  // maximum length of the text in UTF-16 units; 0 for no limit
                             (bool, DigitsOnly), (bool, Secret),  // Secret shows dots instead of the text
                             (Child<Label>, label),               // shows the text; left-aligned, in a node that clips
                             (Handle<Node>, Placeholder),         // shown instead of the text while it is empty
                             (Handle<Node>, FocusPart),           // visible while the player types
                             (Color, CaretColor, {0.18f, 0.1f, 0.07f, 1}),
                             (Color, SelectionColor, {0.86f, 0.64f, 0.25f, 0.5f}))

    using TextSignal = Base::Event<TextField, std::string>;
    TextSignal Changed;          // raised after each change by the player
    TextSignal Ended;            // raised when the player has finished typing
    void Set(std::string text);  // changes the text and raises Changed, as typing does
    void Begin();                // starts editing, as a touch does
    bool IsEditing() const { return isEditing; }

    void Created() override;
    void Update() override;
    void LateUpdate() override;
    void Disabled() override;
    // Returns true until the end of the frame in which editing ends, so that the key that ended it has no other effect.
    bool TakesKeys() const override { return isEditing || hasJustEnded; }

private:
    void End();
    void ReadText();
    void ReadKeys();
    void Insert(std::u32string_view typed);
    void Erase(size_t from, size_t to);
    void MoveCaret(size_t to, bool selects);
    void ApplyEdit();
    void ShowText();
    void PlaceCaret();
    float GetWidth(size_t letterCount);
    size_t LetterAt(const PointerEvent& event);
    size_t SelectionStart() const { return std::min(caret, anchor); }
    size_t SelectionEnd() const { return std::max(caret, anchor); }

    struct CaretKey {
        size_t Caret = 0, Anchor = 0, Shown = SIZE_MAX, Composed = 0;
        Transform Place;
        bool operator==(const CaretKey&) const = default;
    };
    CaretKey placedFor;
    std::u32string letters;  // the code points of Text
    std::string lettersSource, before, composition, shown;
    size_t caret = 0, anchor = 0;  // the selection is the text between caret and anchor
    float blink = 0, scrolled = 0;
    bool isEditing = false, hasJustEnded = false, wasSelected = false;
    Handle<Node> bar, marked;
    Handle<Label> ruler;
};

}  // namespace Engine
