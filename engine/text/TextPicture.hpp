#pragma once
#include <span>
#include <vector>

#include "engine/render/Painter.hpp"
#include "engine/text/TextLayout.hpp"

namespace Engine {

struct TextLook {
    Color Tint;
    std::span<const Color> Gradient;  // top and bottom, or the corners: top left, top right, bottom left, bottom right
    float Outline = 0;                // units
    Color OutlineColor;
    Vec2 Shadow;  // units to the side and up
    Color ShadowColor;
};

// A laid out text as pictures of glyphs, kept from frame to frame. Upright text stands on whole pixels. While its scale
// changes it is drawn from glyphs of a few sizes, and sharply again once it rests.
class TextPicture {
public:
    void Forget() { scale = 0; }  // the layout changed
    // `origin` is where the layout's left top lies in the painter's space.
    void Draw(Painter& painter, Fonts& fonts, const RichText& text, const TextLayout& layout, Vec2 origin,
              const TextLook& look);

private:
    struct Quad {
        const Texture* Page;
        Rect Area, Pixels;  // from the node's own place
        uint32_t Run, Line;
    };
    struct Band {  // a line's colours run from its top to its bottom
        float Left, Width, Bottom, Height;
    };
    void Build(Fonts& fonts, const RichText& text, const TextLayout& layout, Vec2 origin, float outline);
    void AddGlyph(Fonts& fonts, const TextLayout::Glyph& glyph, char32_t letter, Vec2 pen, uint32_t line, int outline);
    void AddStrokes(Fonts& fonts, const RichText& text, const TextLayout& layout, Vec2 origin);
    void DrawQuads(Painter& painter, const std::vector<Quad>& quads, Vec2 shift, const Color& color) const;
    void DrawLetters(Painter& painter, const RichText& text, Vec2 shift, const TextLook& look) const;

    std::vector<Quad> outlines, letters;
    std::vector<Band> bands;
    float scale = 0, outlineDrawn = 0;
    bool isSharp = false;
    uint32_t generation = 0;
    float recentScales[2] = {};  // two, because an inset may show the same text in another size
};

}  // namespace Engine
