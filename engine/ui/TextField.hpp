#pragma once
#include <string>

#include "engine/ui/Control.hpp"

namespace Engine {

class Label;

// A line that the player types. Write Text to change it without telling anybody. It takes keys from the moment it is
// touched (or selected through App::Pointers) until Return, Escape or a touch elsewhere.
class TextField : public Control {
public:
    GUSHMERE_DERIVED_MEMBERS(Control, (std::string, Text),
                             (int, MostUnits),                    // in UTF-16 units, as servers count; 0: any length
                             (bool, DigitsOnly), (bool, Secret),  // shows dots
                             (Child<Label>, label),               // in a node that clips, from its left end on
                             (Handle<Node>, Placeholder),         // seen while it is empty
                             (Handle<Node>, FocusPart),           // seen while the player types
                             (Color, CaretColor, {0.18f, 0.1f, 0.07f, 1}),
                             (Color, SelectionColor, {0.86f, 0.64f, 0.25f, 0.5f}))

    using TextSignal = Base::Event<TextField, std::string>;
    TextSignal Changed;          // by each key
    TextSignal Ended;            // the player is done with it
    void Set(std::string text);  // as the player does, telling the listeners
    void Begin();                // as if the player had touched it
    bool IsEditing() const { return isEditing; }

    void Created() override;
    void Update() override;
    void LateUpdate() override;
    void Disabled() override;
    // Also for the rest of the frame, so that the key that ends it does nothing else.
    bool TakesKeys() const override { return isEditing || hasJustEnded; }

private:
    void End();
    void ReadText();
    void ReadKeys();
    void Insert(std::u32string_view typed);
    void Erase(size_t from, size_t to);
    void MoveCaret(size_t to, bool selects);
    void Edited();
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
    std::u32string letters;  // of Text
    std::string lettersOf, before, composition, shown;
    size_t caret = 0, anchor = 0;  // the selection lies between them
    float blink = 0, scrolled = 0;
    bool isEditing = false, hasJustEnded = false, wasSelected = false;
    Handle<Node> bar, marked;
    Handle<Label> ruler;
};

}  // namespace Engine
