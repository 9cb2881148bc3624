/*
 * Draws a laid-out text from quads that are kept between frames, each a rectangle in pixels with
 * its part of a font page. Draw measures the painter's scale, calls Build if the stored quads no
 * longer suit it, and then paints shadow, outlines and letters in this order, so that later layers
 * cover earlier ones. Build fills the quads through AddGlyph and AddStrokes, both of which depend
 * on the scale and sharpness that Draw has set before. For painting, the pixels are divided by the
 * same scale again.
 */
#include "engine/text/TextPicture.hpp"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/text/Letters.hpp"

namespace Engine {
namespace {

constexpr float SmallestPixels = 2, LargestPixels = 320;  // limits for drawn glyphs; other sizes are stretched
constexpr float LargestSubpixelSize = 48;                 // up to this size, glyphs are placed in steps of 1/4 pixel
constexpr float WidestOutline = 0.08f;  // in ems; a wider outline would fill the openings of small letters

// The tolerance is a fraction of b, so a negative b never matches.
bool IsSame(float a, float b) { return std::abs(a - b) <= 1e-4f * b; }

// Rounds up to the next of a few fixed sizes, each larger than the last by a factor of the square root of 2.
float NextStep(float pixels) { return std::exp2(std::ceil(std::log2(pixels) * 2 - 0.01f) / 2); }

}  // namespace

void TextPicture::Draw(Painter& painter, Fonts& fonts, const RichText& text, const TextLayout& layout, Vec2 origin,
                       const TextLook& look) {
    const Transform& place = painter.GetPlace();
    const float now = place.Y.Length();
    // The negated comparisons also reject NaN.
    if (!(now > 0) || !(now < 1e5f)) return;
    // The scale rests if it equals one of the last two; 0 means that none was recorded. With the
    // scales 1, 1.1, 1.2, 1.2, the second and third draws use stepped sizes, and the fourth is
    // sharp again. This must be decided before the new scale is recorded.
    const bool rests = recentScales[0] == 0 || IsSame(recentScales[0], now) || IsSame(recentScales[1], now);
    recentScales[1] = recentScales[0];
    recentScales[0] = now;
    // Compares with the scale of the last Build, not of the last frame, so that slow changes add
    // up until they cause a rebuild. The quads refer to pages of the fonts, hence the check of the
    // generation.
    if (!IsSame(scale, now) || isSharp != rests || outlineDrawn != look.Outline ||
        generation != fonts.GetGeneration()) {
        scale = now;
        isSharp = rests;
        generation = fonts.GetGeneration();
        Build(fonts, text, layout, origin, look.Outline);
    }
    // Quads can match the pixel grid only without rotation, skewing, mirroring or uneven scaling.
    const bool upright = place.X.Y == 0 && place.Y.X == 0 && IsSame(place.X.X, place.Y.Y);
    const auto toWhole = [&](Vec2 pixels) {
        return upright ? Vec2{std::round(pixels.X), std::round(pixels.Y)} : pixels;
    };
    // Moves the origin to a whole pixel: at 10.3 the shift is -0.3, so quads built at whole pixels
    // land on whole pixels.
    const Vec2 shift = upright ? (toWhole(place.Origin) - place.Origin) : Vec2{};
    if (look.Shadow != Vec2{} && look.ShadowColor.A > 0) {
        const Color shadow = look.ShadowColor.WithAlpha(look.ShadowColor.A * look.Tint.A);
        DrawQuads(painter, outlines.empty() ? letters : outlines, shift + toWhole(look.Shadow * scale), shadow);
    }
    DrawQuads(painter, outlines, shift, look.OutlineColor.WithAlpha(look.OutlineColor.A * look.Tint.A));
    DrawLetters(painter, text, shift, look);
}

void TextPicture::Build(Fonts& fonts, const RichText& text, const TextLayout& layout, Vec2 origin, float outline) {
    outlines.clear();
    letters.clear();
    bands.clear();
    outlineDrawn = outline;
    uint32_t number = 0;
    for (const TextLayout::Line& line : layout.GetLines()) {
        const float size = (line.Top - line.Bottom) / Fonts::LineHeight;
        constexpr float Highest = 0.76f, Lowest = -0.2f;  // the usual upper and lower edge of letters, in ems
        // A band is the area over which the gradient of a line extends. Each line adds one, even
        // if it is empty, so that `number` is also the index of its band. The minimum width
        // prevents a division by zero in DrawLetters.
        bands.push_back({(origin.X + line.Left) * scale, std::max(1.f, line.Width * scale),
                         (origin.Y + line.Base + Lowest * size) * scale, (Highest - Lowest) * size * scale});
        for (size_t i = line.First; i < line.End; ++i) {
            const TextLayout::Glyph& glyph = layout.GetGlyphs()[i];
            const char32_t letter = text.Letters[glyph.Shape.Letter];
            const Vec2 pen = (origin + glyph.Pen) * scale;
            const float width = std::min(outline, glyph.Size * WidestOutline) * scale;
            // Counts in quarter pixels. An outline of 2 at size 16 and scale 1 is limited to 16 *
            // 0.08 = 1.28 pixels, which gives 5. Any positive outline gets at least 1, so that it
            // doesn't vanish at small scales.
            const int border = std::clamp(static_cast<int>(std::lround(width * 4)), outline > 0 ? 1 : 0, 400);
            if (border > 0) AddGlyph(fonts, glyph, letter, pen, number, border);
            AddGlyph(fonts, glyph, letter, pen, number, 0);
        }
        ++number;
    }
    AddStrokes(fonts, text, layout, origin);
}

void TextPicture::AddGlyph(Fonts& fonts, const TextLayout::Glyph& glyph, char32_t letter, Vec2 pen, uint32_t line,
                           int outline) {
    const float wanted = glyph.Size * scale;
    if (wanted < SmallestPixels / 2) return;
    Fonts::Drawing drawing{glyph.Shape.Face, glyph.Shape.Id};
    // While the scale changes, sizes are rounded up to a step, so that many scales share one
    // drawing: 20 pixels become about 22.6.
    const float drawn = std::clamp(isSharp ? wanted : NextStep(wanted), SmallestPixels, LargestPixels);
    drawing.Size = static_cast<int>(std::lround(drawn * 4));
    // A sharp glyph within the limits isn't stretched, even though its size was rounded to a
    // quarter pixel. At 640 pixels, the glyph is drawn at 320 and stretched by 2.
    const float stretch = isSharp && drawn == wanted ? 1 : wanted * 4 / static_cast<float>(drawing.Size);
    // The outline is stretched along with the picture, so it is divided by the factor here. It
    // mustn't become 0, which stands for a glyph without an outline.
    drawing.Outline =
        outline == 0 ? 0 : std::max(1, static_cast<int>(std::lround(static_cast<float>(outline) / stretch)));
    pen.Y = std::round(pen.Y);
    if (isSharp && wanted <= LargestSubpixelSize && !IsChinese(letter)) {
        // 10.3 becomes 41 quarters, which is pixel 10 and shift 1. It also works left of the
        // origin: -10.3 becomes -41, which is pixel -11 and shift 3.
        const auto quarters = static_cast<int>(std::lround(pen.X * 4));
        drawing.Shift = quarters & 3;
        pen.X = static_cast<float>((quarters - drawing.Shift) / 4);
    } else {
        pen.X = std::round(pen.X);
    }
    const GlyphPicture& picture = fonts.GetPicture(drawing);
    if (!picture.Page) return;
    (outline > 0 ? outlines : letters)
        .push_back({picture.Page, picture.Area, Rect::At(pen + picture.Offset * stretch, picture.Size * stretch),
                    glyph.Run, line});
}

void TextPicture::AddStrokes(Fonts& fonts, const RichText& text, const TextLayout& layout, Vec2 origin) {
    uint32_t number = 0;
    for (const TextLayout::Line& line : layout.GetLines()) {
        for (size_t i = line.First; i < line.End;) {
            const TextLayout::Glyph& first = layout.GetGlyphs()[i];
            float end = first.Pen.X;
            // Advances `i` past the neighbouring glyphs of one run, at least by one, so the
            // `continue` below can't loop forever. A run that spans several lines gets a stroke on
            // each.
            for (; i < line.End && layout.GetGlyphs()[i].Run == first.Run; ++i)
                end = layout.GetGlyphs()[i].Pen.X + layout.GetGlyphs()[i].Shape.Advance * layout.GetGlyphs()[i].Size;
            if (!text.Runs[first.Run].Struck) continue;
            const float thickness = std::max(1.f, std::round(first.Size * scale * 0.07f));
            const float bottom = std::round((origin.Y + line.Base + first.Size * 0.27f) * scale - thickness / 2);
            const float left = std::round((origin.X + first.Pen.X) * scale),
                        right = std::round((origin.X + end) * scale);
            // The stroke is a stretched piece of white among the letters, so it gets their colours
            // and gradient.
            const GlyphPicture& white = fonts.GetWhite();
            letters.push_back(
                {white.Page, white.Area, {{left, bottom}, {right, bottom + thickness}}, first.Run, number});
        }
        ++number;
    }
}

void TextPicture::DrawQuads(Painter& painter, const std::vector<Quad>& quads, Vec2 shift, const Color& color) const {
    for (const Quad& quad : quads) {
        const Rect rect{(quad.Pixels.Min + shift) / scale, (quad.Pixels.Max + shift) / scale};
        painter.DrawPage(*quad.Page, quad.Area, rect, color);
    }
}

void TextPicture::DrawLetters(Painter& painter, const RichText& text, Vec2 shift, const TextLook& look) const {
    const std::span<const Color> colors = look.Gradient;
    for (const Quad& quad : letters) {
        const Rect rect{(quad.Pixels.Min + shift) / scale, (quad.Pixels.Max + shift) / scale};
        const auto& own = text.Runs[quad.Run].Color;
        // A colour from a tag replaces the gradient and takes only the opacity of the tint. A
        // gradient needs at least two colours.
        if (own || colors.size() < 2) {
            painter.DrawPage(*quad.Page, quad.Area, rect, own ? own->WithAlpha(own->A * look.Tint.A) : look.Tint);
            continue;
        }
        const Band& band = bands[quad.Line];
        // Two or three colours run from top to bottom; four are top left, top right, bottom left
        // and bottom right. Parts of glyphs beyond the band keep the colour of its edge. Bands are
        // stored without the shift, so `pixel` must not include it either.
        const auto colorAt = [&](Vec2 pixel) {
            const float x = (pixel.X - band.Left) / band.Width, y = (pixel.Y - band.Bottom) / band.Height;
            const bool corners = colors.size() >= 4;
            const Color top = corners ? Lerp(colors[0], colors[1], std::clamp(x, 0.f, 1.f)) : colors[0];
            const Color bottom = corners ? Lerp(colors[2], colors[3], std::clamp(x, 0.f, 1.f)) : colors[1];
            return Lerp(bottom, top, std::clamp(y, 0.f, 1.f)) * look.Tint;
        };
        const Rect &at = quad.Pixels, &uv = quad.Area;
        // The corners run from the lower left through the lower right. The vertical picture
        // coordinates are swapped, since they grow downwards while y grows upwards.
        const std::array<MeshPoint, 4> points{{{rect.Min, colorAt(at.Min), {uv.Min.X, uv.Max.Y}},
                                               {{rect.Max.X, rect.Min.Y}, colorAt({at.Max.X, at.Min.Y}), uv.Max},
                                               {rect.Max, colorAt(at.Max), {uv.Max.X, uv.Min.Y}},
                                               {{rect.Min.X, rect.Max.Y}, colorAt({at.Min.X, at.Max.Y}), uv.Min}}};
        constexpr std::array<uint32_t, 6> order{0, 1, 2, 0, 2, 3};
        painter.DrawTriangles(points, order, quad.Page);
    }
}

}  // namespace Engine
