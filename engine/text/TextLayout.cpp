#include "engine/text/TextLayout.hpp"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/text/Letters.hpp"

namespace Engine {

void TextLayout::Shape(Fonts& fonts, std::string_view style, const RichText& rich, float outline) {
    text = &rich;
    glyphs.clear();
    paragraphs.clear();
    const std::u32string& letters = rich.Letters;
    starts = fonts.Words.GetLineStartCosts(letters);
    uint32_t run = 0;
    const auto runEnd = [&] { return run + 1 < rich.Runs.size() ? rich.Runs[run + 1].First : letters.size(); };
    for (size_t start = 0; start <= letters.size();) {
        const size_t end = std::min(letters.find(U'\n', start), letters.size());
        while (run + 1 < rich.Runs.size() && rich.Runs[run + 1].First <= start) ++run;
        Paragraph paragraph{glyphs.size(), 0, run, run, false};
        for (size_t at = start; at < end;) {
            while (runEnd() <= at) ++run;
            // Shapes neighbouring runs of equal size together, so that kerning also works where only the colour
            // changes.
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
                if (glyph.Advance > 0 && IsBlank(letters[glyph.Letter])) glyphs.back().Shape.Advance += outline;
                // Full-width punctuation moves closer to the sign before it, as in “）：”.
                const size_t next = glyph.Letter + 1;
                if (next < letters.size() && Engine::GetEmptyWidth(letters[next]) > 0)
                    glyphs.back().Shape.Advance -= Engine::GetEmptyWidth(letters[glyph.Letter]);
            }
            at = stop;
        }
        while (run + 1 < rich.Runs.size() && rich.Runs[run + 1].First <= end) ++run;
        paragraph.End = glyphs.size();
        paragraph.LastRun = run;
        paragraph.IsChinese = std::any_of(letters.begin() + static_cast<std::ptrdiff_t>(start),
                                          letters.begin() + static_cast<std::ptrdiff_t>(end), IsChinese);
        paragraphs.push_back(paragraph);
        start = end + 1;
    }
}

void TextLayout::Flow(const Box& box) {
    if (box.Height > 0 && std::ranges::any_of(paragraphs, &Paragraph::IsChinese)) {
        BreakLines(box, true);
        if (size.Y <= box.Height) return;
    }
    BreakLines(box, false);
}

void TextLayout::BreakLines(const Box& box, bool mayAddLines) {
    lines.clear();
    size = {};
    lineHeight = -1;
    hasSplitWords = false;
    for (const Paragraph& paragraph : paragraphs) BreakLines(paragraph, box, mayAddLines);
    if (lines.empty()) return;
    float bottom = 0;
    for (const Line& line : lines) {
        size.X = std::max(size.X, line.Width);
        bottom = std::min(bottom, line.Bottom);
    }
    size.Y = -bottom;
}

// Returns how much of this glyph's width isn't counted at the end of a line: the empty half of full-width punctuation.
float TextLayout::GetEmptyWidth(const Glyph& last) const {
    return Engine::GetEmptyWidth(text->Letters[last.Shape.Letter]) * last.Size;
}

// Returns the end of a line that begins with the glyph `first` and is at most `width` wide.
size_t TextLayout::FindLineEnd(size_t first, size_t end, float width) {
    constexpr float Tolerance = 0.01f;  // allows for rounding errors: a text must fit into its own measured width
    const auto letterOf = [&](size_t i) { return text->Letters[glyphs[i].Shape.Letter]; };
    size_t mayBreak = first;
    float pen = 0;
    for (size_t i = first; i < end; ++i) {
        const Glyph& glyph = glyphs[i];
        pen += glyph.Shape.Advance * glyph.Size;
        if (i == first) continue;
        const bool isNext = glyph.Shape.Letter > glyphs[i - 1].Shape.Letter;
        if (isNext && starts[glyph.Shape.Letter] < Words::Never) mayBreak = i;
        if (pen - GetEmptyWidth(glyph) <= width + Tolerance || IsBlank(letterOf(i))) continue;
        if (mayBreak > first) return mayBreak;
        hasSplitWords = true;  // the line is too narrow for the word, so the word must be broken
        for (mayBreak = i; mayBreak > first && !MayStartLine(letterOf(mayBreak));) --mayBreak;
        if (mayBreak > first) return mayBreak;
        // Characters that can't begin a line stay on this one, even if they extend beyond the margin.
        while (i < end && !MayStartLine(letterOf(i))) ++i;
        return i;
    }
    return end;
}

// Prevents a last line that consists of a single short word. Moves whole words into it until it has at least `Fewest`
// letters, and returns the new end of the line before.
size_t TextLayout::KeepShortWordsTogether(size_t first, size_t next, size_t end, float width) const {
    constexpr size_t Fewest = 9;
    if (next == end || end - next >= Fewest) return next;
    float wide = 0;
    for (size_t i = next; i < end; ++i) wide += glyphs[i].Shape.Advance * glyphs[i].Size;
    for (size_t i = next - 1; i > first; --i) {
        const Glyph& glyph = glyphs[i];
        wide += glyph.Shape.Advance * glyph.Size;
        if (wide > width) break;
        const bool isNext = glyph.Shape.Letter > glyphs[i - 1].Shape.Letter;
        if (!isNext || starts[glyph.Shape.Letter] >= Words::Never) continue;
        if (end - i >= Fewest) return i;
    }
    return next;
}

void TextLayout::BreakLines(const Paragraph& paragraph, const Box& box, bool mayAddLines) {
    const size_t end = paragraph.End;
    for (size_t i = paragraph.First; i < end; ++i) glyphs[i].Size = text->Runs[glyphs[i].Run].Size * box.FontSize;
    if (!box.Wraps || box.Width <= 0 || paragraph.First == end) return AddLine(paragraph, paragraph.First, end, box);
    if (paragraph.IsChinese && ChooseLineEnds(paragraph, box, mayAddLines)) return;
    float width = box.Width;
    if (text->Runs[paragraph.Run].Align.value_or(box.Align) == TextSide::Centre) width = Balance(paragraph, width);
    for (size_t first = paragraph.First; first < end;) {
        const size_t next = KeepShortWordsTogether(first, FindLineEnd(first, end, width), end, width);
        AddLine(paragraph, first, next, box);
        first = next;
    }
}

int TextLayout::CountLines(const Paragraph& paragraph, float width) {
    int count = 0;
    for (size_t first = paragraph.First; first < paragraph.End; ++count) {
        first = FindLineEnd(first, paragraph.End, width);
    }
    return count;
}

// Chooses all line breaks of a Chinese paragraph together, since lines could end after nearly every word. The result
// has no more lines than necessary, unless `mayAddLines` is true and another line avoids a bad break. Lines end at
// punctuation if possible, otherwise between words. Centred lines become about equally long, others well filled.
// Returns false if a word is longer than the line.
bool TextLayout::ChooseLineEnds(const Paragraph& paragraph, const Box& box, bool mayAddLines) {
    constexpr float LeastLast = 0.4f;
    constexpr double Tolerance = 0.01;
    const bool wasBroken = std::exchange(hasSplitWords, false);
    const int fewest = CountLines(paragraph, box.Width);
    if (std::exchange(hasSplitWords, wasBroken)) return false;
    places.assign(1, {paragraph.First});
    double pen = 0, end = 0;
    for (size_t i = paragraph.First; i < paragraph.End; ++i) {
        const size_t letter = glyphs[i].Shape.Letter;
        if (i > paragraph.First && letter > glyphs[i - 1].Shape.Letter && starts[letter] < Words::Never) {
            places.push_back({i, pen, end, starts[letter]});
        }
        pen += glyphs[i].Shape.Advance * glyphs[i].Size;
        if (!IsBlank(text->Letters[letter])) end = pen - GetEmptyWidth(glyphs[i]);
    }
    places.push_back({paragraph.End, pen, end});
    const bool isCentred = text->Runs[paragraph.Run].Align.value_or(box.Align) == TextSide::Centre;
    // Costs of another line, and of lines of different lengths.
    const float anotherLine = mayAddLines ? 3 : 1000, uneven = isCentred ? 10 : 5;
    const float wanted = isCentred ? static_cast<float>(end) / static_cast<float>(fewest) : box.Width;
    for (size_t i = 1; i < places.size(); ++i) {
        Place& place = places[i];
        const bool isLast = i + 1 == places.size();
        float best = std::numeric_limits<float>::max();
        for (size_t from = i; from-- > 0;) {
            const double width = place.End - places[from].Pen;
            if (width > box.Width + Tolerance && from + 1 < i) break;
            float off = (wanted - static_cast<float>(width)) / box.Width;
            if (isLast && !isCentred)
                // The last line may be short, but not just one or two words.
                off = 2 * std::max(off + LeastLast - 1, 0.0f);
            const float cost = places[from].Cost + anotherLine + uneven * off * off;
            if (cost >= best) continue;
            best = cost;
            place.Before = from;
        }
        place.Cost += best;
    }
    ends.clear();
    for (size_t i = places.size() - 1; i > 0; i = places[i].Before) ends.push_back(places[i].Glyph);
    size_t first = paragraph.First;
    for (size_t i = ends.size(); i-- > 0; first = ends[i]) AddLine(paragraph, first, ends[i], box);
    return true;
}

// Returns the smallest width at which the paragraph has no additional lines. With this width, centred lines are about
// equally long.
float TextLayout::Balance(const Paragraph& paragraph, float width) {
    const int fewest = CountLines(paragraph, width);
    const bool wasBroken = hasSplitWords;
    float narrow = fewest > 1 && !wasBroken ? width / 2 : width;
    for (int i = 0; i < 6 && narrow < width; ++i) {
        const float middle = (narrow + width) / 2;
        (CountLines(paragraph, middle) == fewest && !hasSplitWords ? width : narrow) = middle;
        hasSplitWords = wasBroken;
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
    if (shown > first) line.Width -= GetEmptyWidth(glyphs[shown - 1]);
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
