#pragma once
#include <string>

#include "engine/render/Graphic.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

enum class TextSide { Left, Centre, Right };
inline EnumNames NamesOf(TextSide) { return {"left", "centre", "right"}; }
enum class TextHeight { Top, Middle, Bottom };
inline EnumNames NamesOf(TextHeight) { return {"top", "middle", "bottom"}; }

// Text in its node's rectangle. Set Text at any time; equal text costs nothing.
class Label : public Graphic {
public:
#define LABEL_FIELDS(F)                                                            \
    F(std::string, Text, {})                                                       \
    F(std::string, Font, "regular") /* a style of data/fonts */                    \
    F(float, FontSize, 32)          /* interface units from line to line, about */ \
    F(TextSide, Align, TextSide::Centre)                                           \
    F(TextHeight, VerticalAlign, TextHeight::Middle)                               \
    F(bool, Wraps, true) /* at the rectangle's width */                            \
    F(bool, Rich, true)  /* tags in <...>; off for what players wrote */           \
    F(float, Outline, 0) /* its width in units */                                  \
    F(Color, OutlineColor, {0.18f, 0.1f, 0.07f, 1})
    GUSHMERE_DERIVED_FIELDS(Graphic, LABEL_FIELDS)
#undef LABEL_FIELDS

    Label() { BlocksTouch = false; }
    void Draw(Painter& painter) override;
    // What the text needs when it may be this wide; 0 is any width.
    Vec2 GetPreferredSize(float width = 0) const;

private:
    std::string lettersOf;  // the text that `letters` were made of
    std::u32string letters;
};

}  // namespace Engine
