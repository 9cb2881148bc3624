#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

class Label;

// Places the children of its node in a column, a row or a grid, each frame. Hidden ones leave no gap; those that are
// stretched between two anchors (a background) are left alone. Disable it to let the children stay where they are;
// Node::ArrangeNow places them at once.
class Stack : public Component {
public:
    enum class Way { Down, Right, Up, Left };
    friend EnumNames NamesOf(Way) { return {"down", "right", "up", "left"}; }
    enum class Side { Start, Middle, End, Stretch };
    friend EnumNames NamesOf(Side) { return {"start", "middle", "end", "stretch"}; }

    GUSHMERE_MEMBERS((Way, Direction, Way::Down), (float, Gap), (Rect, Padding),  // left, bottom, right, top
                     (Side, Across, Side::Middle),  // where children lie, or whether they fill the width
                     (Side, Along, Side::Start),    // where all of them lie when there is room left
                     (int, PerLine),                // for a grid: so many side by side across, in equal cells
                     (bool, FitsLength),            // the node becomes as long as its content
                     (bool, FitsWidth))             // the same across

    void Layout() override;

private:
    std::vector<Node*> placed;
};

// Makes its node as large as its Label's text, or as that of the Label named.
class FitText : public Component {
public:
    GUSHMERE_MEMBERS((Handle<Label>, Text), (Vec2, Margin),  // in all, to the text's width and height
                     (bool, Width, true), (bool, Height, true), (float, MinWidth),
                     (float, MaxWidth))  // of the text, which wraps there; 0 is any

    void Layout() override;
};

}  // namespace Engine
