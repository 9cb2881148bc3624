#include "engine/text/Label.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

ENGINE_COMPONENT(Label);

namespace {

float WidthOf(Fonts& fonts, const std::string& font, const std::u32string& letters, int pixels) {
    float width = 0;
    for (const char32_t letter : letters) width += fonts.GetGlyph(font, pixels, letter).Advance;
    return width;
}

}  // namespace

Vec2 Label::GetPreferredSize(float) const {
    const int pixels = static_cast<int>(FontSize);
    return {WidthOf(GetApp().Fonts, Font, ToLetters(Text), pixels), FontSize * 1.3f};
}

void Label::Draw(Painter& painter) {
    if (Text.empty()) return;
    const float scale = painter.GetPlace().Y.Length();
    const int pixels = static_cast<int>(std::lround(FontSize * scale));
    if (pixels < 1 || pixels > 500) return;
    Fonts& fonts = GetApp().Fonts;
    if (lettersOf != Text) {
        lettersOf = Text;
        letters = ToLetters(Text);
    }
    const float width = WidthOf(fonts, Font, letters, pixels) / scale;
    const Rect& rect = GetNode().GetRect();
    float pen = Align == TextSide::Left    ? rect.Min.X
                : Align == TextSide::Right ? rect.Max.X - width
                                           : rect.Centre().X - width / 2;
    const float base = VerticalAlign == TextHeight::Top      ? rect.Max.Y - FontSize
                       : VerticalAlign == TextHeight::Bottom ? rect.Min.Y + FontSize * 0.3f
                                                             : rect.Centre().Y - FontSize * 0.35f;
    for (const char32_t letter : letters) {
        const Glyph& glyph = fonts.GetGlyph(Font, pixels, letter);
        if (glyph.Page) {
            const Vec2 corner = Vec2{pen, base} + glyph.Offset / scale;
            painter.DrawPage(*glyph.Page, glyph.Area, Rect::At(corner, glyph.Size / scale), Tint);
        }
        pen += glyph.Advance / scale;
    }
}

}  // namespace Engine
