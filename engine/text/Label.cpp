#include "engine/text/Label.hpp"

#include <array>
#include <utility>

#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Fonts.hpp"
#include "engine/text/TextStyleOverride.hpp"

namespace Engine {

ENGINE_COMPONENT(Label);

namespace {

std::optional<Color> NamedColor(Resources& resources, std::string_view name) {
    constexpr std::array<std::pair<std::string_view, std::string_view>, 10> Plain{{{"black", "#000000"},
                                                                                   {"white", "#ffffff"},
                                                                                   {"red", "#ff0000"},
                                                                                   {"green", "#008000"},
                                                                                   {"blue", "#0000ff"},
                                                                                   {"yellow", "#ffff00"},
                                                                                   {"orange", "#ff8000"},
                                                                                   {"purple", "#a020f0"},
                                                                                   {"grey", "#808080"},
                                                                                   {"gray", "#808080"}}};
    try {
        return resources.GetColor(name);
    } catch (const std::exception&) {
        for (const auto& [word, value] : Plain) {
            if (word == name) return Color::FromHex(value);
        }
    }
    return {};
}

}  // namespace

bool Label::Shape() {
    const float design = DesignSize();
    App& app = GetApp();
    const TextStyleOverride* every = app.Members.Get<TextStyleOverride>();
    const std::string& font = every && !every->Style.empty() ? every->Style : Font;
    const float outline = design > 0 ? Outline / design : 0;
    if (shownText == Text && shownFont == font && shownRich == Rich && shownDesign == design && shownOutline == outline)
        return !Text.empty();
    shownText = Text;
    shownFont = font;
    shownRich = Rich;
    shownDesign = design;
    shownOutline = outline;
    text.Read(Text, Rich, design, [&](std::string_view name) { return NamedColor(app.Resources, name); });
    layout.Shape(app.Fonts, font, text, outline);
    isFlowed = false;
    measuredWidth = -1;
    return !Text.empty();
}

bool Label::FitsWithFontSize(float fontSize) {
    const Vec2 room = GetNode().GetRect().Size();
    // Text at the top gets no additional lines, since there may be buttons in the lower part of its rectangle.
    const float height = VerticalAlign == VerticalAlignment::Top ? 0 : room.Y;
    layout.Flow({room.X, height, Wraps, fontSize, LineSpacing, Align});
    constexpr float Tolerance = 0.5f;
    const Vec2 size = layout.GetSize();
    return (room.X <= 0 || (size.X <= room.X + Tolerance && !layout.HasSplitWords())) &&
           (room.Y <= 0 || size.Y <= room.Y + Tolerance);
}

void Label::Flow() {
    const FlowKey wanted{GetNode().GetRect().Size(), Align, Wraps, AutoSize, LineSpacing, MinFontSize};
    if (isFlowed && flowed == wanted) return;
    flowed = wanted;
    isFlowed = true;
    picture.Forget();
    shownSize = shownDesign;
    fits = FitsWithFontSize(shownSize);
    if (fits || !AutoSize || MinFontSize >= shownSize) return;
    float small = MinFontSize, large = shownSize;
    for (int i = 0; i < 8; ++i) {
        const float middle = (small + large) / 2;
        (FitsWithFontSize(middle) ? small : large) = middle;
    }
    shownSize = small;
    fits = FitsWithFontSize(shownSize);
}

Vec2 Label::GetOrigin() const {
    const Rect& rect = GetNode().GetRect();
    const float height = layout.GetSize().Y;
    return {rect.Min.X, VerticalAlign == VerticalAlignment::Top      ? rect.Max.Y
                        : VerticalAlign == VerticalAlignment::Bottom ? rect.Min.Y + height
                                                                     : rect.Centre().Y + height / 2};
}

void Label::Draw(Painter& painter) {
    if (!Shape()) return;
    Flow();
    const Rect& rect = GetNode().GetRect();
    if (drawnIn != rect || drawnVerticalAlign != VerticalAlign) {
        drawnIn = rect;
        drawnVerticalAlign = VerticalAlign;
        picture.Forget();
    }
    picture.Draw(painter, GetApp().Fonts, text, layout, GetOrigin(),
                 {Tint, Gradient, Outline, OutlineColor, Shadow, ShadowColor});
}

Vec2 Label::GetPreferredSize(float width) {
    if (!Shape()) return {};
    if (measuredWidth == width && measuredSize == FontSize && measuredSpacing == LineSpacing) return measured;
    layout.Flow({width, 0, true, FontSize, LineSpacing, Align});
    isFlowed = false;
    measuredWidth = width;
    measuredSize = FontSize;
    measuredSpacing = LineSpacing;
    return measured = layout.GetSize();
}

bool Label::Fits() {
    if (!Shape()) return true;
    Flow();
    return fits;
}

float Label::GetShownSize() {
    if (!Shape()) return FontSize;
    Flow();
    return shownSize;
}

std::vector<Label::Link> Label::GetLinks() {
    std::vector<Link> links;
    if (!Shape()) return links;
    Flow();
    const Vec2 origin = GetOrigin();
    for (const TextLayout::Line& line : layout.GetLines()) {
        int before = -1;
        for (size_t i = line.First; i < line.End; ++i) {
            const TextLayout::Glyph& glyph = layout.GetGlyphs()[i];
            const int link = std::exchange(before, text.Runs[glyph.Run].Link);
            if (before < 0) continue;
            const Vec2 start = origin + Vec2{glyph.Pen.X, line.Bottom};
            if (link != before) links.push_back({text.Links[static_cast<size_t>(before)], {start, start}});
            links.back().Area.Max = origin + Vec2{glyph.Pen.X + glyph.Shape.Advance * glyph.Size, line.Top};
        }
    }
    return links;
}

}  // namespace Engine
