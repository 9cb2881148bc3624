#pragma once
#include <optional>
#include <vector>

#include "engine/input/Touchable.hpp"
#include "engine/scene/Handle.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

class App;

// Sends the touches of each frame to the Touchables under them, and finds nodes by their position on the screen.
class Pointers {
public:
    explicit Pointers(App& app) : app(app) {}
    void Step();

    // Distance at which a touch becomes a drag, in pixels at 96 dots per inch.
    static constexpr float DragThreshold = 10;
    bool IsDrag(const PointerEvent& event) const;  // true once the touch has moved too far to be a click

    // Returns the Touchable that a touch at this point would reach. Null if there is none or something covers it.
    Touchable* FindAt(PixelPoint point);
    // Returns the frontmost component of this type under the point. Nodes without such a component may cover it.
    template <class T>
    T* FindUnder(PixelPoint point) {
        for (Node* node : GetNodesUnder(point)) {
            if (T* found = node->Get<T>()) return found;
        }
        return nullptr;
    }
    // Returns false if the press that began this touch was meant for a widget that has closed or changed since.
    bool WasMeant(const Touch& touch) const;
    // Returns all nodes under the point that can be hit, topmost first.
    std::vector<Node*> GetNodesUnder(PixelPoint point);
    // Returns true if there is a widget under the point, on the screen or on a canvas in the world.
    bool IsOverInterface(PixelPoint point);
    // Returns the middle of the node's area on the screen. Empty if its scene has no camera.
    std::optional<PixelPoint> FindVisibleCentre(const Node& node) const;
    // Returns true if a finger could press the node: it is visible, and nothing covers its middle.
    bool CanReach(const Node& node);

    // Returns the Touchable under the pointer in this frame, even if it isn't interactable.
    Touchable* GetPointed() const { return pointed.Get(); }
    // Treats the pointer as if it were over the target until it moves or something covers the target, for navigation by
    // keys.
    void PointAt(Touchable& target);
    // Returns the Touchable that was pressed last, until it is deselected.
    Touchable* GetSelected() const { return selected.Get(); }
    void Select(Touchable* next, const PointerEvent& event = {});
    bool IsTyping() const { return selected && selected->IsActive() && selected->TakesKeys(); }

private:
    struct Press {
        int Touch;
        PixelPoint At;
        Handle<Touchable> Pressed, Clickable, Dragged;
        uint64_t Meaning = 0;  // what a click on Clickable meant when it was pressed (see ClickGuard::GetMeaning)
        bool Dragging = false, IsIntended = true;
    };
    void Began(const Touch& touch, const PointerEvent& event);
    void Moved(Press& press, PointerEvent event);
    bool IsClick(const Press& press, const PointerEvent& event);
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
