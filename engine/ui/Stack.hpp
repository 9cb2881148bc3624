#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

class Label;

// Arranges the children of its node in a column, row or grid in each frame. Hidden children leave no gap. Children that
// are stretched between two anchors, such as a background, aren't moved. While the stack is disabled, children stay
// where they are. To arrange children at once, call Node::ArrangeNow.
class Stack : public Component {
public:
    enum class Way { Down, Right, Up, Left };
    friend EnumNames NamesOf(Way) { return {"down", "right", "up", "left"}; }
    enum class Side { Start, Middle, End, Stretch };
    friend EnumNames NamesOf(Side) { return {"start", "middle", "end", "stretch"}; }

    GUSHMERE_MEMBERS((Way, Direction, Way::Down), (float, Gap), (Rect, Padding),  // Padding: left, bottom, right, top
                     (Side, Across, Side::Middle),  // alignment of each child at right angles to Direction
                     (Side, Along, Side::Start),    // alignment of all children together along Direction
                     (int, PerLine),                // number of cells in each line of a grid; 0 for no grid
                     (bool, FitsLength),            // resizes the node to fit its content along Direction
                     (bool, FitsWidth))             // resizes the node to fit its content at right angles to Direction

    void Layout() override;

private:
    std::vector<Node*> placed;  // only used by Layout; a member to reuse its memory
};

// Resizes its node to the text of a Label, by default the Label on the same node.
class FitText : public Component {
public:
    GUSHMERE_MEMBERS((Handle<Label>, Text), (Vec2, Margin),  // Margin is added to the text's width and height
                     (bool, Width, true), (bool, Height, true), (float, MinWidth),
                     (float, MaxWidth))  // the text wraps at this width; 0 for no limit

    void Layout() override;
};

}  // namespace Engine
