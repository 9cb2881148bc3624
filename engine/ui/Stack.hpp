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

#define STACK_FIELDS(F)                                                                         \
    F(Way, Direction, Way::Down)                                                                \
    F(float, Gap, 0)                                                                            \
    F(Rect, Padding, {})          /* left, bottom, right, top */                                \
    F(Side, Across, Side::Middle) /* where children lie, or whether they fill the width */      \
    F(Side, Along, Side::Start)   /* where all of them lie when there is room left */           \
    F(int, PerLine, 0)            /* for a grid: so many side by side across, in equal cells */ \
    F(bool, FitsLength, false)    /* the node becomes as long as its content */                 \
    F(bool, FitsWidth, false)     /* the same across */
    GUSHMERE_FIELDS(STACK_FIELDS)
#undef STACK_FIELDS

    void Layout() override;

private:
    std::vector<Node*> placed;
};

// Makes its node as large as its Label's text, or as that of the Label named.
class FitText : public Component {
public:
#define FIT_TEXT_FIELDS(F)                                           \
    F(Handle<Label>, Text, {})                                       \
    F(Vec2, Margin, {}) /* in all, to the text's width and height */ \
    F(bool, Width, true)                                             \
    F(bool, Height, true)                                            \
    F(float, MinWidth, 0)                                            \
    F(float, MaxWidth, 0) /* of the text, which wraps there; 0 is any */
    GUSHMERE_FIELDS(FIT_TEXT_FIELDS)
#undef FIT_TEXT_FIELDS

    void Layout() override;
};

}  // namespace Engine
