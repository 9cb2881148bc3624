/*
 * Translates between keys and their readable names. Letters, digits and function keys are found by
 * their offset in the enumeration, the others in a table. The search by name runs the first
 * translation over the key numbers, so both directions agree.
 */
#include <algorithm>
#include <utility>

#include "engine/input/Input.hpp"

namespace Engine {
namespace {

constexpr std::pair<Key, std::string_view> Names[] = {
    {Key::Return, "Return"},
    {Key::Escape, "Escape"},
    {Key::Backspace, "Backspace"},
    {Key::Tab, "Tab"},
    {Key::Space, "Space"},
    {Key::Minus, "-"},
    {Key::Equals, "="},
    {Key::LeftBracket, "["},
    {Key::RightBracket, "]"},
    {Key::Backslash, "\\"},
    {Key::Semicolon, ";"},
    {Key::Apostrophe, "'"},
    {Key::Grave, "`"},
    {Key::Comma, ","},
    {Key::Period, "."},
    {Key::Slash, "/"},
    {Key::CapsLock, "CapsLock"},
    {Key::Insert, "Insert"},
    {Key::Home, "Home"},
    {Key::PageUp, "PageUp"},
    {Key::Delete, "Delete"},
    {Key::End, "End"},
    {Key::PageDown, "PageDown"},
    {Key::Right, "Right"},
    {Key::Left, "Left"},
    {Key::Down, "Down"},
    {Key::Up, "Up"},
    {Key::KeypadEnter, "Enter"},
    {Key::LeftCtrl, "Ctrl"},
    {Key::LeftShift, "Shift"},
    {Key::LeftAlt, "Alt"},
    {Key::RightCtrl, "RightCtrl"},
    {Key::RightShift, "RightShift"},
    {Key::RightAlt, "RightAlt"},
    {Key::Back, "Back"},
    {Key::MouseLeft, "MouseLeft"},
    {Key::MouseRight, "MouseRight"},
};
constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZ1234567890";  // same order as in the enumeration Key
constexpr std::string_view FunctionKeys[] = {"F1", "F2", "F3", "F4", "F5", "F6", "F7", "F8", "F9", "F10", "F11", "F12"};

}  // namespace

std::string_view NameOf(Key key) {
    const auto number = static_cast<size_t>(key);
    constexpr auto first = static_cast<size_t>(Key::A), firstFunction = static_cast<size_t>(Key::F1);
    // This needs the letters and digits to have consecutive numbers. Key::A is 4, so Key::D is 7
    // and gives offset 3, "D"; Key::Digit1 is 30 and gives offset 26, "1".
    if (number >= first && number < first + Letters.size()) return Letters.substr(number - first, 1);
    if (number >= firstFunction && number < firstFunction + std::size(FunctionKeys)) {
        return FunctionKeys[number - firstFunction];
    }
    const auto found =
        std::find_if(std::begin(Names), std::end(Names), [&](const auto& one) { return one.first == key; });
    // An empty result is the only sign that a key has no name.
    return found == std::end(Names) ? std::string_view{} : found->second;
}

Key FindKey(std::string_view name) {
    for (uint16_t number = 1; number < static_cast<uint16_t>(Key::Count); ++number) {
        const Key key = static_cast<Key>(number);
        // Numbers without a key also have an empty name, so an empty search would match the first
        // of them instead of giving Key::None. The comparison is exact, including upper and lower
        // case.
        if (!name.empty() && NameOf(key) == name) return key;
    }
    return Key::None;
}

}  // namespace Engine
