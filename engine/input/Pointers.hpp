#pragma once
#include <optional>
#include <vector>

#include "engine/input/Touchable.hpp"
#include "engine/scene/Handle.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

class App;

// Turns the frame's touches into events of the Touchables under them, and answers what lies where.
class Pointers {
public:
    explicit Pointers(App& app) : app(app) {}
    void Step();

    static constexpr float DragThreshold = 10;     // pixels at 96 dots an inch
    bool IsDrag(const PointerEvent& event) const;  // and no click any more, as far as it is from where it began

    // The topmost Touchable that takes touches there; null if something else lies in front or nothing is there.
    Touchable* FindAt(PixelPoint point);
    // The first component of this type among all that lies under the point, topmost first.
    template <class T>
    T* FindUnder(PixelPoint point) {
        for (Node* node : GetNodesUnder(point)) {
            if (T* found = node->Get<T>()) return found;
        }
        return nullptr;
    }
    // Everything that can be hit there, topmost first.
    std::vector<Node*> GetNodesUnder(PixelPoint point);
    // Whether some widget is there, on the screen or on a canvas in the world.
    bool IsOverInterface(PixelPoint point);
    // The middle of what the node covers; none for things in a world without a camera.
    std::optional<PixelPoint> WhereIs(const Node& node) const;
    // Whether a finger could press this node: it is visible, and at its middle nothing lies over it.
    bool CanReach(const Node& node);

    // What the pointer is over in this frame, also when it can't be pressed.
    Touchable* GetPointed() const { return pointed.Get(); }
    // As if the pointer were there, until it moves: for keys that lead to a widget.
    void PointAt(Touchable& target);
    // What was pressed last and not yet deselected.
    Touchable* GetSelected() const { return selected.Get(); }
    void Select(Touchable* next, const PointerEvent& event = {});
    bool IsTyping() const { return selected && selected->IsActive() && selected->TakesKeys(); }

private:
    struct Press {
        int Touch;
        PixelPoint At;
        Handle<Touchable> Pressed, Clickable, Dragged;
        uint64_t Meaning = 0;  // of what can be clicked
        bool Dragging = false;
    };
    void Began(const Touch& touch, const PointerEvent& event);
    void Moved(Press& press, PointerEvent event);
    void Ended(Press& press, PointerEvent event, bool canceled);
    void Hover(Touchable* over);
    void Pinch();

    App& app;
    std::vector<Press> presses;
    Handle<Touchable> pointed, hovered, selected, pinched, led;
    PixelPoint ledFrom;
    bool isPinching = false;
};

}  // namespace Engine
