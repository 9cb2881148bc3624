#include "engine/text/TextLayout.hpp"

#include <algorithm>

#include "engine/text/Letters.hpp"

namespace Engine {

void TextLayout::Shape(Fonts& fonts, std::string_view style, const RichText& rich) {
    text = &rich;
    glyphs.clear();
    paragraphs.clear();
    const std::u32string& letters = rich.Letters;
    uint32_t run = 0;
    const auto runEnd = [&] { return run + 1 < rich.Runs.size() ? rich.Runs[run + 1].First : letters.size(); };
    for (size_t start = 0; start <= letters.size();) {
        const size_t end = std::min(letters.find(U'\n', start), letters.size());
        while (run + 1 < rich.Runs.size() && rich.Runs[run + 1].First <= start) ++run;
        Paragraph paragraph{glyphs.size(), 0, run, run};
        for (size_t at = start; at < end;) {
            while (runEnd() <= at) ++run;
            // Only another size needs other pens; kerning goes on through colours.
            const float ems = rich.Runs[run].Size;
            size_t stop = std::min(end, runEnd());
            for (uint32_t next = run + 1; stop < end && rich.Runs[next].Size == ems; ++next) {
                stop = std::min(end, next + 1 < rich.Runs.size() ? rich.Runs[next + 1].First : letters.size());
            }
            shaped.clear();
            fonts.Shape(style, letters, at, stop, shaped);
            for (const ShapedGlyph& glyph : shaped) {
                while (runEnd() <= glyph.Letter) ++run;
                glyphs.push_back({glyph, run, 0, {}});
            }
            at = stop;
        }
        while (run + 1 < rich.Runs.size() && rich.Runs[run + 1].First <= end) ++run;
        paragraph.End = glyphs.size();
        paragraph.LastRun = run;
        paragraphs.push_back(paragraph);
        start = end + 1;
    }
}

void TextLayout::Flow(const Box& box) {
    lines.clear();
    size = {};
    lineHeight = -1;
    brokenWords = false;
    for (const Paragraph& paragraph : paragraphs) Break(paragraph, box);
    if (lines.empty()) return;
    float bottom = 0;
    for (const Line& line : lines) {
        size.X = std::max(size.X, line.Width);
        bottom = std::min(bottom, line.Bottom);
    }
    size.Y = -bottom;
}

void TextLayout::Break(const Paragraph& paragraph, const Box& box) {
    constexpr float Tolerance = 0.01f;  // so that a text fits the very width that it asked for
    size_t first = paragraph.First, mayBreak = first;
    float width = 0;
    for (size_t i = first; i < paragraph.End; ++i) {
        Glyph& glyph = glyphs[i];
        glyph.Size = text->Runs[glyph.Run].Size * box.FontSize;
        const float advance = glyph.Shape.Advance * glyph.Size;
        const char32_t letter = text->Letters[glyph.Shape.Letter];
        if (i > first && glyph.Shape.Letter > glyphs[i - 1].Shape.Letter &&
            MayBreakBetween(text->Letters[glyph.Shape.Letter - 1], letter)) {
            mayBreak = i;
        }
        if (box.Wraps && box.Width > 0 && width + advance > box.Width + Tolerance && i > first && !IsBlank(letter)) {
            if (mayBreak == first) {  // a word longer than the line
                brokenWords = true;
                const auto starts = [&](size_t k) { return MayStartLine(text->Letters[glyphs[k].Shape.Letter]); };
                for (mayBreak = i; mayBreak > first && !starts(mayBreak);) --mayBreak;
                if (mayBreak == first) {  // then punctuation hangs out at the end
                    for (mayBreak = i; mayBreak < paragraph.End && !starts(mayBreak);) ++mayBreak;
                }
            }
            AddLine(paragraph, first, mayBreak, box);
            if (mayBreak == paragraph.End) return;
            first = mayBreak;
            i = first - 1;
            width = 0;
            continue;
        }
        width += advance;
    }
    AddLine(paragraph, first, paragraph.End, box);
}

void TextLayout::AddLine(const Paragraph& paragraph, size_t first, size_t end, const Box& box) {
    const std::vector<TextRun>& runs = text->Runs;
    Line line{first, end};
    size_t shown = end;
    while (shown > first && IsBlank(text->Letters[glyphs[shown - 1].Shape.Letter])) --shown;
    float largest = first == end ? runs[paragraph.LastRun].Size * box.FontSize : 0;
    for (size_t i = first; i < end; ++i) {
        largest = std::max(largest, glyphs[i].Size);
        if (i < shown) line.Width += glyphs[i].Shape.Advance * glyphs[i].Size;
    }
    const float spaced = largest * box.LineSpacing;
    if (lines.empty()) {
        line.Base = -Fonts::Ascent * largest;
    } else if (lineHeight >= 0) {
        line.Base = lines.back().Base - lineHeight;
    } else {
        const float below = lines.back().Base - lines.back().Bottom;
        line.Base = lines.back().Base - below * box.LineSpacing - Fonts::Ascent * spaced;
    }
    line.Top = line.Base + Fonts::Ascent * largest;
    line.Bottom = line.Base - Fonts::Descent * largest;
    const uint32_t run = first < end ? glyphs[first].Run : paragraph.Run;
    const TextSide side = runs[run].Align.value_or(box.Align);
    const float free = box.Width - line.Width;
    line.Left = side == TextSide::Left ? 0 : side == TextSide::Right ? free : free / 2;
    Vec2 pen{line.Left, line.Base};
    for (size_t i = first; i < end; ++i) {
        glyphs[i].Pen = pen + glyphs[i].Shape.Offset * glyphs[i].Size;
        pen.X += glyphs[i].Shape.Advance * glyphs[i].Size;
    }
    lines.push_back(line);
    const uint32_t last = end == paragraph.End ? paragraph.LastRun : glyphs[end - 1].Run;
    lineHeight = runs[last].LineHeight.value_or(-1) * box.FontSize;
}

}  // namespace Engine
