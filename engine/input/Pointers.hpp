#pragma once
#include <vector>

#include "engine/input/Touchable.hpp"
#include "engine/scene/Handle.hpp"

namespace Engine {

class App;

// Turns the frame's touches into events of the Touchables under them.
class Pointers {
public:
    explicit Pointers(App& app) : app(app) {}
    void Step();

    static constexpr float DragThreshold = 10;  // pixels at 96 dots an inch

    // The topmost Touchable that takes touches there; null if something else lies in front or nothing is there.
    Touchable* FindAt(PixelPoint point);
    // What was pressed last and not yet deselected.
    Touchable* GetSelected() const { return selected.Get(); }
    void Select(Touchable* next, const PointerEvent& event = {});

private:
    struct Press {
        int Touch;
        PixelPoint At;
        Handle<Touchable> Pressed, Clickable, Dragged;
        bool Dragging = false;
    };
    void Began(const Touch& touch, const PointerEvent& event);
    void Moved(Press& press, PointerEvent event);
    void Ended(Press& press, PointerEvent event, bool canceled);
    void Hover(PixelPoint point);

    App& app;
    std::vector<Press> presses;
    Handle<Touchable> hovered, selected;
};

}  // namespace Engine
