#include "engine/ui/TextField.hpp"

#include "base/Utf8.hpp"
#include "engine/app/App.hpp"
#include "engine/app/Clipboard.hpp"
#include "engine/app/Window.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Engine {

ENGINE_COMPONENT(TextField);

namespace {

constexpr float BlinkSeconds = 0.53f, CaretWidth = 3;

int CountUtf16Units(std::u32string_view letters) {
    int units = 0;
    for (const char32_t letter : letters) units += letter > 0xffff ? 2 : 1;
    return units;
}

}  // namespace

void TextField::Created() {
    Control::Created();
    Node& ground = *label->GetNode().GetParent();
    const auto addMark = [&](const Color& color) {
        Node& node = ground.AddChild();
        node.SetPivot({0, 0.5f});
        node.SetAnchors({0, 0.5f}, {0, 0.5f});
        Image& image = node.Add<Image>();
        image.Tint = color;
        image.BlocksTouch = false;
        node.SetActive(false);
        return &node;
    };
    marked = addMark(SelectionColor);
    marked->SetIndex(0);
    bar = addMark(CaretColor);
    Node& measure = ground.AddChild();
    measure.SetActive(false);
    ruler = &measure.Add<Label>();
    ruler->Rich = ruler->Wraps = label->Rich = label->Wraps = false;
    label->Align = TextSide::Left;

    Listen(Pressed, [this](Touchable&, const PointerEvent& event) {
        const bool wasEditing = isEditing;
        Begin();
        MoveCaret(LetterAt(event), false);
        // Requires that the first click was in the field, too.
        if (wasEditing && event.TapCount > 1) anchor = 0, caret = letters.size();
    });
    Listen(Dragged, [this](Touchable&, const PointerEvent& event) { MoveCaret(LetterAt(event), true); });
}

void TextField::Set(std::string text) {
    if (text == Text) return;
    Text = std::move(text);
    Changed.Raise(*this, Text);
}

void TextField::Begin() {
    if (isEditing) return;
    GetApp().Pointers.Select(this);
    ReadText();
    isEditing = true;
    before = Text;
    caret = anchor = letters.size();
    if (GetApp().Window) GetApp().Window->StartTyping();
}

void TextField::End() {
    if (!isEditing) return;
    isEditing = false;
    composition.clear();
    if (GetApp().Window) GetApp().Window->StopTyping();
    Ended.Raise(*this, Text);
}

void TextField::Disabled() {
    End();
    wasSelected = hasJustEnded = false;
    Control::Disabled();
}

void TextField::ReadText() {
    if (lettersSource == Text) return;
    lettersSource = Text;
    letters = Base::ToLetters(Text);
    caret = std::min(caret, letters.size());
    anchor = std::min(anchor, letters.size());
}

void TextField::ApplyEdit() {
    placedFor = {};
    lettersSource = Base::ToUtf8(letters);
    blink = 0;
    Set(lettersSource);
}

void TextField::Erase(size_t from, size_t to) {
    if (from >= to) return;
    letters.erase(from, to - from);
    caret = anchor = from;
    ApplyEdit();
}

void TextField::Insert(std::u32string_view typed) {
    std::u32string next = letters;
    next.erase(SelectionStart(), SelectionEnd() - SelectionStart());
    size_t at = SelectionStart();
    int units = CountUtf16Units(next);
    for (char32_t letter : typed) {
        if (letter >= U'０' && letter <= U'９' && DigitsOnly) letter -= U'０' - U'0';
        const bool isDigit = letter >= U'0' && letter <= U'9';
        if (letter < U' ' || letter == 0x7f || (DigitsOnly && !isDigit)) continue;
        units += letter > 0xffff ? 2 : 1;
        if (MostUnits > 0 && units > MostUnits) break;
        next.insert(at++, 1, letter);
    }
    if (next == letters) return;
    letters = next;
    caret = anchor = at;
    ApplyEdit();
}

void TextField::MoveCaret(size_t to, bool selects) {
    caret = std::min(to, letters.size());
    if (!selects) anchor = caret;
    blink = 0;
}

void TextField::ReadKeys() {
    const Input& input = GetApp().Input;
    const auto either = [&](Key left, Key right) { return input.IsDown(left) || input.IsDown(right); };
    const bool selects = either(Key::LeftShift, Key::RightShift);
    const bool commands = either(Key::LeftCtrl, Key::RightCtrl) || either(Key::LeftSystem, Key::RightSystem);
    const bool hasSelection = caret != anchor;
    if (input.IsTyped(Key::Left)) MoveCaret(hasSelection && !selects ? SelectionStart() : caret - (caret > 0), selects);
    if (input.IsTyped(Key::Right)) MoveCaret(hasSelection && !selects ? SelectionEnd() : caret + 1, selects);
    if (input.IsTyped(Key::Home) || input.IsTyped(Key::Up)) MoveCaret(0, selects);
    if (input.IsTyped(Key::End) || input.IsTyped(Key::Down)) MoveCaret(letters.size(), selects);
    if (input.IsTyped(Key::Backspace)) Erase(hasSelection ? SelectionStart() : caret - (caret > 0), SelectionEnd());
    if (input.IsTyped(Key::Delete)) {
        Erase(SelectionStart(), hasSelection ? SelectionEnd() : std::min(caret + 1, letters.size()));
    }
    if (commands) {
        const auto selection = [&] { return letters.substr(SelectionStart(), SelectionEnd() - SelectionStart()); };
        if (input.WentDown(Key::A)) anchor = 0, caret = letters.size();
        const bool cuts = input.WentDown(Key::X);
        if ((cuts || input.WentDown(Key::C)) && caret != anchor && !Secret) {
            SetClipboard(Base::ToUtf8(selection()));
            if (cuts) Erase(SelectionStart(), SelectionEnd());
        }
        if (input.IsTyped(Key::V)) Insert(Base::ToLetters(GetClipboard()));
    }
    if (input.WentDown(Key::Escape)) {
        Set(before);
        End();
        hasJustEnded = true;
    } else if (input.IsEntered()) {
        End();
        hasJustEnded = true;
    }
}

void TextField::Update() {
    hasJustEnded = false;
    const bool isSelected = GetApp().Pointers.GetSelected() == this;
    if (isSelected && !wasSelected && Interactable) Begin();
    wasSelected = isSelected;
    if (!isSelected || !Interactable) End();
    if (!isEditing) return;
    ReadText();
    const Input& input = GetApp().Input;
    if (!input.GetText().empty()) Insert(Base::ToLetters(input.GetText()));
    const bool wasComposing = !composition.empty();
    if (composition != input.GetComposition()) composition = input.GetComposition();
    if (!wasComposing && composition.empty()) ReadKeys();  // during a composition, only the input method gets the keys
}

float TextField::GetWidth(size_t letterCount) {
    ruler->Font = label->Font;
    ruler->FontSize = label->FontSize;
    // Measures the text with a bar at its end, because trailing spaces only count if another character follows them.
    ruler->Text = Base::ToUtf8(Base::ToLetters(shown).substr(0, letterCount)) + "|";
    const float width = ruler->GetPreferredSize(0).X;
    ruler->Text = "|";
    return width - ruler->GetPreferredSize(0).X;
}

size_t TextField::LetterAt(const PointerEvent& event) {
    const Node& node = label->GetNode();
    const float along = node.FromPixels(event.Position).X - node.GetRect().Min.X;
    size_t nearest = 0;
    float distance = std::abs(along);
    for (size_t i = 1; i <= letters.size(); ++i) {
        const float away = std::abs(GetWidth(i) - along);
        if (away > distance) break;
        distance = away;
        nearest = i;
    }
    return nearest;
}

void TextField::ShowText() {
    std::string next;
    if (Secret) {
        for (size_t i = 0; i < letters.size(); ++i) Base::AppendUtf8(next, U'•');
    } else if (composition.empty()) {
        next = Text;
    } else {
        next = Base::ToUtf8(letters.substr(0, caret)) + composition + Base::ToUtf8(letters.substr(caret));
    }
    if (next == shown) return;
    shown = std::move(next);
    label->Text = shown;
}

void TextField::LateUpdate() {
    ReadText();
    const bool isShown = Secret ? shown.size() == letters.size() * 3 : shown == Text;
    if (!isShown || !composition.empty()) ShowText();
    if (Placeholder) Placeholder->SetActive(shown.empty());
    if (FocusPart) FocusPart->SetActive(isEditing);
    if (isEditing) {
        blink += GetClock().RealDelta;
        bar->SetOpacity(std::fmod(blink, 2 * BlinkSeconds) < BlinkSeconds ? 1 : 0);
        const CaretKey now{caret, anchor, shown.size(), composition.size(), bar->GetParent()->GetTransform()};
        if (now != placedFor) PlaceCaret();
        placedFor = now;
        return;
    }
    placedFor = {};
    bar->SetActive(false);
    marked->SetActive(false);
    if (scrolled != 0) {
        label->GetNode().SetPosition(label->GetNode().GetPosition() + Vec2{scrolled, 0});
        scrolled = 0;
    }
}

void TextField::PlaceCaret() {
    // Text that an input method is still composing is highlighted like a selection.
    const size_t composed = Secret ? 0 : Base::ToLetters(composition).size();
    const size_t end = composed > 0 ? caret + composed : SelectionEnd();
    const size_t start = composed > 0 ? caret : SelectionStart();
    const float x = GetWidth(caret + composed), room = bar->GetParent()->GetRect().Width() - CaretWidth;
    const float next = std::clamp(scrolled, std::max(0.f, x - room), std::max(0.f, x));
    Node& text = label->GetNode();
    text.SetPosition(text.GetPosition() + Vec2{scrolled - next, 0});
    scrolled = next;
    const float height = label->FontSize * 1.15f;
    bar->SetActive(true);
    bar->SetSize({CaretWidth, height});
    bar->SetPosition({x - scrolled, 0});
    marked->SetActive(end > start);
    if (end > start) {
        const float from = GetWidth(start);
        marked->SetSize({GetWidth(end) - from, height});
        marked->SetPosition({from - scrolled, 0});
    }
    if (GetApp().Window) {
        GetApp().Window->SetTypingPlace(bar->GetTransform().Around(bar->GetRect()), GetApp().Screen);
    }
}

}  // namespace Engine
