#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Graphic.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/text/RichText.hpp"
#include "engine/text/TextLayout.hpp"
#include "engine/text/TextPicture.hpp"

namespace Engine {

inline EnumNames NamesOf(TextSide) { return {"left", "centre", "right"}; }
enum class TextHeight { Top, Middle, Bottom };
inline EnumNames NamesOf(TextHeight) { return {"top", "middle", "bottom"}; }

// Text in its node's rectangle. Set any field at any time; what stays equal costs nothing. RichText.hpp lists the tags,
// and how to show what players wrote.
class Label : public Graphic {
public:
    GUSHMERE_DERIVED_MEMBERS(
        Graphic, (std::string, Text), (std::string, Font, "regular"),  // a style of data/fonts
        (float, FontSize, 32),                                         // units; lines are 1.25 times as far apart
        (TextSide, Align, TextSide::Centre), (TextHeight, VerticalAlign, TextHeight::Middle),
        (bool, Wraps, true),                             // at the rectangle's width
        (bool, Rich, true),                              // obeys tags; off for what players wrote
        (float, LineSpacing, 1), (bool, AutoSize),       // as large as fits the rectangle, sizes in tags as well
        (float, MinFontSize, 14), (float, MaxFontSize),  // none: FontSize
        (float, Outline),                                // its width in units
        (Color, OutlineColor, {0.18f, 0.1f, 0.07f, 1}), (Vec2, Shadow),  // how far it falls, in units
        (Color, ShadowColor, {0.18f, 0.1f, 0.07f, 0.5f}),
        // Two colours, from top to bottom, or four: the upper left and right corner, the lower ones; times Tint.
        (std::vector<Color>, Gradient))

    Label() { BlocksTouch = false; }
    void Draw(Painter& painter) override;

    // What the text needs when it may be this wide; 0 is any width. Its automatic size is left aside.
    Vec2 GetPreferredSize(float width = 0);
    // Whether all of it can be read inside the rectangle, in its smallest automatic size if need be.
    bool Fits();
    // The size it is drawn in; with AutoSize another one than FontSize.
    float GetShownSize();
    // The link under a point of the node's own space; empty if there is none.
    std::string_view GetLink(Vec2 point);

private:
    struct FlowKey {
        Vec2 Size;
        TextSide Align;
        bool Wraps, AutoSize;
        float Spacing, Smallest;
        bool operator==(const FlowKey&) const = default;
    };
    float DesignSize() const { return AutoSize && MaxFontSize > 0 ? MaxFontSize : FontSize; }
    bool Shape();
    void Flow();
    bool FlowsInto(float fontSize);
    Vec2 GetOrigin() const;  // of the layout, in the node's own space

    RichText text;
    TextLayout layout;
    TextPicture picture;
    // What they were made from.
    std::string shownText, shownFont;
    bool shownRich = false, isFlowed = false, fits = true;
    float shownDesign = 0, shownOutline = 0, shownSize = 0;
    FlowKey flowed{};
    Rect drawnIn;
    TextHeight drawnHeight{};
    float measuredWidth = -1, measuredSize = 0;
    Vec2 measured;
};

}  // namespace Engine
