#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/text/Fonts.hpp"
#include "engine/text/RichText.hpp"

namespace Engine {

// Breaks a text into lines. Call Shape once for a text, and Flow whenever the box changes.
class TextLayout {
public:
    struct Glyph {
        ShapedGlyph Shape;
        uint32_t Run = 0;  // index of the glyph's run in the text
        float Size = 0;    // units per em; set by Flow
        Vec2 Pen;          // the glyph's position; set by Flow
    };
    struct Line {
        size_t First = 0, End = 0;  // range of the line's glyphs
        float Left = 0, Base = 0, Width = 0;
        float Top = 0, Bottom = 0;
    };

    // Chooses the glyphs for a text. `outline` is the outline's width in ems. The spaces between words are widened by
    // it, since an outline makes them look narrower.
    void Shape(Fonts& fonts, std::string_view style, const RichText& text, float outline = 0);

    struct Box {
        float Width = 0;   // maximum width of a line; 0 for no limit
        float Height = 0;  // Chinese text may have more lines than necessary if they fit into this height
        bool Wraps = true;
        float FontSize = 32;
        float LineSpacing = 1;
        TextSide Align = TextSide::Left;
    };
    // Places the glyphs. x counts from the left edge of the box. If the box has no width, x is 0 at the left end, the
    // middle or the right end of each line, depending on Align. y is 0 at the top of the first line and negative below.
    void Flow(const Box& box);

    Vec2 GetSize() const { return size; }  // the size of the text; valid after Flow
    bool HasSplitWords() const { return hasSplitWords; }
    const std::vector<Glyph>& GetGlyphs() const { return glyphs; }
    const std::vector<Line>& GetLines() const { return lines; }

private:
    struct Paragraph {
        size_t First, End;  // range of the paragraph's glyphs
        uint32_t Run;       // index of the run at the paragraph's start
        uint32_t LastRun;   // index of the run at the paragraph's end
        bool IsChinese;     // true if the paragraph has at least one Chinese character
    };
    struct Place {  // a possible line break
        size_t Glyph = 0;
        double Pen = 0, End = 0;  // the line before the break ends at End, the next one starts at Pen
        float Cost = 0;           // cost of the best line breaks up to here
        size_t Before = 0;        // index of the line break before this one in the best solution
    };
    void BreakLines(const Box& box, bool mayAddLines);
    void BreakLines(const Paragraph& paragraph, const Box& box, bool mayAddLines);
    int CountLines(const Paragraph& paragraph, float width);
    float Balance(const Paragraph& paragraph, float width);
    bool ChooseLineEnds(const Paragraph& paragraph, const Box& box, bool mayAddLines);
    float GetEmptyWidth(const Glyph& last) const;
    size_t FindLineEnd(size_t first, size_t end, float width);
    size_t KeepShortWordsTogether(size_t first, size_t next, size_t end, float width) const;
    void AddLine(const Paragraph& paragraph, size_t first, size_t end, const Box& box);

    const RichText* text = nullptr;
    std::vector<float> starts;  // for each letter, the cost of beginning a line with it
    std::vector<Place> places;
    std::vector<size_t> ends;  // ends of the lines in reverse order
    std::vector<ShapedGlyph> shaped;
    std::vector<Glyph> glyphs;
    std::vector<Paragraph> paragraphs;
    std::vector<Line> lines;
    Vec2 size;
    float lineHeight = -1;  // distance between consecutive lines; if negative, the default is used
    bool hasSplitWords = false;
};

}  // namespace Engine
