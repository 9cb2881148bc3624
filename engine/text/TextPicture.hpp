#pragma once
#include <span>
#include <vector>

#include "engine/render/Painter.hpp"
#include "engine/text/TextLayout.hpp"

namespace Engine {

struct TextLook {
    Color Tint;
    std::span<const Color> Gradient;  // see Label::Gradient
    float Outline = 0;                // width of the outline in units
    Color OutlineColor;
    Vec2 Shadow;  // offset of the shadow in units
    Color ShadowColor;
};

// Draws a laid out text from glyph pictures and keeps their positions from frame to frame. Unrotated text is aligned to
// whole pixels. While the scale changes, glyphs of a few fixed sizes are stretched; once the scale is constant, the
// text becomes sharp.
class TextPicture {
public:
    void Forget() { scale = 0; }  // must be called when the layout has changed
    // Draws the text. `origin` is the position of the layout's upper left corner in the painter's space.
    void Draw(Painter& painter, Fonts& fonts, const RichText& text, const TextLayout& layout, Vec2 origin,
              const TextLook& look);

private:
    struct Quad {
        const Texture* Page;
        Rect Area, Pixels;  // Area: on the texture; Pixels: relative to the node's position
        uint32_t Run, Line;
    };
    struct Band {  // the area of a text line, for its colour gradient
        float Left, Width, Bottom, Height;
    };
    void Build(Fonts& fonts, const RichText& text, const TextLayout& layout, Vec2 origin, float outline);
    // `pen` is the glyph's position in pixels, and `outline` the width of its outline in quarters of a pixel.
    void AddGlyph(Fonts& fonts, const TextLayout::Glyph& glyph, char32_t letter, Vec2 pen, uint32_t line, int outline);
    void AddStrokes(Fonts& fonts, const RichText& text, const TextLayout& layout, Vec2 origin);
    void DrawQuads(Painter& painter, const std::vector<Quad>& quads, Vec2 shift, const Color& color) const;
    void DrawLetters(Painter& painter, const RichText& text, Vec2 shift, const TextLook& look) const;

    std::vector<Quad> outlines, letters;
    std::vector<Band> bands;
    float scale = 0, outlineDrawn = 0;
    bool isSharp = false;
    uint32_t generation = 0;
    float recentScales[2] = {};  // the last two scales, since two cameras can show the text in different sizes
};

}  // namespace Engine
