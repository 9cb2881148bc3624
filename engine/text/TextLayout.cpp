#include "engine/text/TextLayout.hpp"

#include <algorithm>

#include "engine/text/Letters.hpp"

namespace Engine {

void TextLayout::Shape(Fonts& fonts, std::string_view style, const RichText& rich) {
    text = &rich;
    glyphs.clear();
    paragraphs.clear();
    const std::u32string& letters = rich.Letters;
    starts = fonts.Words.FindStarts(letters);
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

// Where the line that begins with this glyph ends, when it may be so wide.
size_t TextLayout::FindLineEnd(size_t first, size_t end, float width) {
    constexpr float Tolerance = 0.01f;  // so that a text fits the very width that it asked for
    const auto letterOf = [&](size_t i) { return text->Letters[glyphs[i].Shape.Letter]; };
    size_t mayBreak = first;
    float pen = 0;
    for (size_t i = first; i < end; ++i) {
        const Glyph& glyph = glyphs[i];
        pen += glyph.Shape.Advance * glyph.Size;
        if (i == first) continue;
        const bool isNext = glyph.Shape.Letter > glyphs[i - 1].Shape.Letter;
        if (isNext && starts[glyph.Shape.Letter]) mayBreak = i;
        if (pen <= width + Tolerance || IsBlank(letterOf(i))) continue;
        if (mayBreak > first) return mayBreak;
        brokenWords = true;  // the word is longer than the line
        for (mayBreak = i; mayBreak > first && !MayStartLine(letterOf(mayBreak));) --mayBreak;
        if (mayBreak > first) return mayBreak;
        while (i < end && !MayStartLine(letterOf(i))) ++i;  // then punctuation hangs out at the end
        return i;
    }
    return end;
}

// A last line of a letter or two looks lost: it gets a word more from the line before.
size_t TextLayout::KeepCompany(size_t first, size_t next, size_t end, float width) const {
    constexpr size_t Fewest = 3;
    if (next == end || end - next >= Fewest) return next;
    float wide = 0;
    for (size_t i = next; i < end; ++i) wide += glyphs[i].Shape.Advance * glyphs[i].Size;
    for (size_t i = next - 1; i > first; --i) {
        const Glyph& glyph = glyphs[i];
        wide += glyph.Shape.Advance * glyph.Size;
        if (wide > width) break;
        const bool isNext = glyph.Shape.Letter > glyphs[i - 1].Shape.Letter;
        if (!isNext || !starts[glyph.Shape.Letter]) continue;
        if (end - i >= Fewest) return i;
    }
    return next;
}

void TextLayout::Break(const Paragraph& paragraph, const Box& box) {
    const size_t end = paragraph.End;
    for (size_t i = paragraph.First; i < end; ++i) glyphs[i].Size = text->Runs[glyphs[i].Run].Size * box.FontSize;
    if (!box.Wraps || box.Width <= 0 || paragraph.First == end) return AddLine(paragraph, paragraph.First, end, box);
    float width = box.Width;
    if (text->Runs[paragraph.Run].Align.value_or(box.Align) == TextSide::Centre) width = Balance(paragraph, width);
    for (size_t first = paragraph.First; first < end;) {
        const size_t next = KeepCompany(first, FindLineEnd(first, end, width), end, width);
        AddLine(paragraph, first, next, box);
        first = next;
    }
}

// Centred lines look best about equally long: the least width that needs no more lines.
float TextLayout::Balance(const Paragraph& paragraph, float width) {
    const auto countLines = [&](float narrower) {
        int lines = 0;
        for (size_t first = paragraph.First; first < paragraph.End; ++lines) {
            first = FindLineEnd(first, paragraph.End, narrower);
        }
        return lines;
    };
    const int fewest = countLines(width);
    const bool wasBroken = brokenWords;
    float narrow = fewest > 1 && !wasBroken ? width / 2 : width;
    for (int i = 0; i < 6 && narrow < width; ++i) {
        const float middle = (narrow + width) / 2;
        (countLines(middle) == fewest && !brokenWords ? width : narrow) = middle;
        brokenWords = wasBroken;
    }
    return width;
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
