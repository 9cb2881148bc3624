#pragma once
#include <array>
#include <bitset>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"

namespace Engine {

// Keys by their place on the keyboard, and the mouse's buttons.
enum class Key : uint16_t {
    None = 0,
    A = 4,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    Digit0,
    Return,
    Escape,
    Backspace,
    Tab,
    Space,
    Minus,
    Equals,
    LeftBracket,
    RightBracket,
    Backslash,
    Semicolon = 51,
    Apostrophe,
    Grave,
    Comma,
    Period,
    Slash,
    CapsLock,
    F1,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    Insert = 73,
    Home,
    PageUp,
    Delete,
    End,
    PageDown,
    Right,
    Left,
    Down,
    Up,
    KeypadDivide = 84,
    KeypadMultiply,
    KeypadMinus,
    KeypadPlus,
    KeypadEnter,
    Keypad1,
    Keypad2,
    Keypad3,
    Keypad4,
    Keypad5,
    Keypad6,
    Keypad7,
    Keypad8,
    Keypad9,
    Keypad0,
    KeypadPeriod,
    LeftCtrl = 224,
    LeftShift,
    LeftAlt,
    LeftSystem,
    RightCtrl,
    RightShift,
    RightAlt,
    RightSystem,
    Back = 270,       // of a phone; counts as Escape
    MouseLeft = 500,  // or any finger: goes up in the very frame in which the touch ends
    MouseRight,
    Count = 512,
};

// "D", "3", "Escape"; empty for a key without a name.
std::string_view NameOf(Key key);
Key FindKey(std::string_view name);  // None if there is no such key

inline constexpr int MouseTouch = 0;  // the id of the touch that the mouse makes while its left button is down
// Ctrl and the wheel make two fingers that pinch, on both sides of the pointer. They press nothing.
inline constexpr int PinchTouches[] = {-1, -2};

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
    int Id = 0;
    TouchPhase Phase = TouchPhase::Began;
    PixelPoint Position, Change;  // the change since the last frame
    int TapCount = 1;             // 2 when the press came within 0.35 s of the last one
};

// What came in, from the system or from a test.
struct InputEvent {
    enum class Kind { Press, Move, Release, Cancel, Wheel, KeyDown, KeyRepeat, KeyUp, Text, Composing };
    Kind What = Kind::Move;
    int Touch = MouseTouch;
    PixelPoint Position{};
    Vec2 Wheel{};
    Key Pressed = Key::None;
    std::string Typed{};
    double Time = -1;  // of a press, in seconds from any moment on; less than 0: when the game hears of it
};

// The state of fingers, mouse and keys in this frame. It comes from events alone, so a test's hand is as good as a
// player's. The mouse is a finger.
class Input {
public:
    void Push(InputEvent event) { queue.push_back(std::move(event)); }

    // Touches of this frame; an ended one is in the list for exactly the frame in which it ends.
    const std::vector<Touch>& GetTouches() const { return touches; }
    // Where the mouse or the last finger is, or was when it left.
    PixelPoint GetPointer() const { return pointer; }
    // Whether something is there: the mouse always, a finger while it touches.
    bool HasPointer() const { return isMouse || !touches.empty(); }
    // Whether the player works with a mouse: a finger covers what it points at, and rests on nothing without pressing
    // it.
    bool IsMouse() const { return isMouse; }
    Vec2 GetWheel() const { return wheel; }

    bool IsDown(Key key) const { return down[Index(key)]; }
    bool WentDown(Key key) const { return wentDown[Index(key)]; }
    bool WentUp(Key key) const { return wentUp[Index(key)]; }
    // The same, and again while it is held.
    bool IsTyped(Key key) const { return typed[Index(key)]; }
    const std::string& GetText() const { return text; }              // typed in this frame
    const std::string& GetComposition() const { return composing; }  // not yet final, of an input method

    // Takes the waiting events, at the start of a frame. A press and its release never share a frame: the second waits.
    void BeginFrame(double realTime);
    bool HasWaiting() const { return !queue.empty(); }

private:
    static size_t Index(Key key) { return static_cast<size_t>(key) % static_cast<size_t>(Key::Count); }
    bool Take(const InputEvent& event, double realTime);  // false if it must wait for the next frame
    bool Pinch(float wheel, double realTime);
    void EndPinch(double realTime);

    std::vector<InputEvent> queue;
    std::vector<Touch> touches;
    PixelPoint pointer;
    Vec2 wheel;
    std::string text, composing;
    double lastPress = -1, lastPinch = 0;
    float pinchSpread = 0;
    bool isMouse = true;
    std::bitset<static_cast<size_t>(Key::Count)> down, wentDown, wentUp, typed;
};

}  // namespace Engine
