#pragma once
#include <array>
#include <bitset>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"

namespace Engine {

// Keys by their position on the keyboard, and the mouse buttons.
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
    Back = 270,       // the back button of a phone; Input reports it as Escape
    MouseLeft = 500,  // also pressed while a finger touches the screen
    MouseRight,
    Count = 512,
};

// Returns a name such as "D", "3" or "Escape". Empty for a key without a name.
std::string_view NameOf(Key key);
Key FindKey(std::string_view name);  // returns Key::None for an unknown name

inline constexpr int MouseTouch = 0;  // the id of the touch that represents the pressed left mouse button
// The ids of two simulated touches. When the player turns the mouse wheel while holding Ctrl, they act as a pinch
// around the pointer. They never press anything.
inline constexpr int PinchTouches[] = {-1, -2};

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
    int Id = 0;
    TouchPhase Phase = TouchPhase::Began;
    PixelPoint Position, Change;  // Change is the movement since the last frame, in pixels
    int TapCount = 1;             // 2 for a double tap
    bool HasWaited = false;       // true if the press occurred before an earlier frame, which was busy with another one
};

// An input event from the system or from a test.
struct InputEvent {
    enum class Kind { Press, Move, Release, Cancel, Wheel, KeyDown, KeyRepeat, KeyUp, Text, Composing };
    Kind What = Kind::Move;
    int Touch = MouseTouch;
    PixelPoint Position{};
    Vec2 Wheel{};
    Key Pressed = Key::None;
    std::string Typed{};
    double Time = -1;        // when a press occurred, in seconds; negative if unknown
    bool HasWaited = false;  // set by Input if an earlier frame couldn't take the event
};

// The state of touches, mouse and keys in this frame. The state is only changed by events, which can also come from a
// test. A pressed mouse button counts as a touch.
class Input {
public:
    void Push(InputEvent event) { queue.push_back(std::move(event)); }

    // Returns the touches of this frame, including those that ended in this frame.
    const std::vector<Touch>& GetTouches() const { return touches; }
    // Returns the last known position of the mouse or finger.
    PixelPoint GetPointer() const { return pointer; }
    // Returns true if GetPointer is valid now: always for a mouse, during a touch for a finger.
    bool HasPointer() const { return isMouse || !touches.empty(); }
    // Returns true if the player uses a mouse. Unlike a mouse, a finger covers what it points at, and can't point
    // without pressing.
    bool IsMouse() const { return isMouse; }
    Vec2 GetWheel() const { return wheel; }

    bool IsDown(Key key) const { return down[Index(key)]; }
    bool WentDown(Key key) const { return wentDown[Index(key)]; }
    bool WentUp(Key key) const { return wentUp[Index(key)]; }
    // Returns true if the key was pressed in this frame, or is held and repeats itself.
    bool IsTyped(Key key) const { return typed[Index(key)]; }
    // Returns true if Return or the Enter key of the keypad went down in this frame.
    bool IsEntered() const { return WentDown(Key::Return) || WentDown(Key::KeypadEnter); }
    const std::string& GetText() const { return text; }              // text typed in this frame
    const std::string& GetComposition() const { return composing; }  // unfinished text of an input method

    // Processes the queued events at the start of a frame. If a key or touch is pressed and released within one frame,
    // the release waits for the next one.
    void BeginFrame(double realTime);

private:
    static size_t Index(Key key) { return static_cast<size_t>(key) % static_cast<size_t>(Key::Count); }
    bool Take(const InputEvent& event, double realTime);  // returns false if the event has to wait for the next frame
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
