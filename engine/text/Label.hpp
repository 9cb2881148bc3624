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
enum class VerticalAlignment { Top, Middle, Bottom };
inline EnumNames NamesOf(VerticalAlignment) { return {"top", "middle", "bottom"}; }

// Shows text in its node's rectangle. All fields can be changed at any time; setting an equal value costs nothing.
// RichText.hpp lists the tags that a text can contain, and how to show texts written by players.
class Label : public Graphic {
public:
    GUSHMERE_DERIVED_MEMBERS(
        Graphic, (std::string, Text), (std::string, Font, "regular"),  // Font: name of a style in data/fonts
        (float, FontSize, 32),  // in the node's units; a line is 1.25 times as high as this
        (TextSide, Align, TextSide::Centre), (VerticalAlignment, VerticalAlign, VerticalAlignment::Middle),
        (bool, Wraps, true),                             // wraps lines at the rectangle's width
        (bool, Rich, true),                              // interprets tags; off for texts written by players
        (float, LineSpacing, 1), (bool, AutoSize),       // AutoSize: shrinks or enlarges the text to fit the rectangle
        (float, MinFontSize, 14), (float, MaxFontSize),  // limits for AutoSize; MaxFontSize 0 stands for FontSize
        (float, Outline),                                // width of the outline in the node's units; 0 for none
        (Color, OutlineColor, {0.18f, 0.1f, 0.07f, 1}), (Vec2, Shadow),  // Shadow: its offset in the node's units
        (Color, ShadowColor, {0.18f, 0.1f, 0.07f, 0.5f}),
        // Either two colours, from top to bottom, or four, for the upper left, upper right, lower left and lower right
        // corner.
        (std::vector<Color>, Gradient))

    Label() { BlocksTouch = false; }
    void Draw(Painter& painter) override;

    // Returns the size of the text at FontSize if lines wrap at this width. 0 means no limit.
    Vec2 GetPreferredSize(float width = 0);
    // Returns true if the whole text fits into the rectangle, with AutoSize at its smallest size.
    bool Fits();
    // Returns the font size in which the text is drawn, which differs from FontSize with AutoSize.
    float GetShownSize();

    struct Link {
        std::string Id;
        Rect Area;  // in the node's own space
        bool operator==(const Link&) const = default;
    };
    // Returns the links in the text. A link that continues on the next line is returned once for each line.
    std::vector<Link> GetLinks();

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
    bool FitsWithFontSize(float fontSize);
    Vec2 GetOrigin() const;  // upper left corner of the layout in the node's own space

    RichText text;
    TextLayout layout;
    TextPicture picture;
    // The values for which text, layout and picture were last computed.
    std::string shownText, shownFont;
    bool shownRich = false, isFlowed = false, fits = true;
    float shownDesign = 0, shownOutline = 0, shownSize = 0;
    FlowKey flowed{};
    Rect drawnIn;
    VerticalAlignment drawnVerticalAlign{};
    float measuredWidth = -1, measuredSize = 0, measuredSpacing = 0;
    Vec2 measured;
};

}  // namespace Engine
