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
        uint32_t Run = 0;  // index of its run in the text
        float Size = 0;    // units an em; set by Flow
        Vec2 Pen;          // position; set by Flow
    };
    struct Line {
        size_t First = 0, End = 0;  // range of its glyphs
        float Left = 0, Base = 0, Width = 0;
        float Top = 0, Bottom = 0;
    };

    // An outline makes the spaces between words look narrower; they are widened by its width, in ems.
    void Shape(Fonts& fonts, std::string_view style, const RichText& text, float outline = 0);

    struct Box {
        float Width = 0;  // 0 for no limit
        bool Wraps = true;
        float FontSize = 32;
        float LineSpacing = 1;
        TextSide Align = TextSide::Left;
    };
    // Places the glyphs. x counts from the box's left edge, or from the middle or right end if the box has no width; y
    // is 0 at the top of the first line and negative below.
    void Flow(const Box& box);

    Vec2 GetSize() const { return size; }  // set by Flow
    bool HasSplitWords() const { return brokenWords; }
    const std::vector<Glyph>& GetGlyphs() const { return glyphs; }
    const std::vector<Line>& GetLines() const { return lines; }

private:
    struct Paragraph {
        size_t First, End;  // range of its glyphs
        uint32_t Run;       // the run at its start
        uint32_t LastRun;   // the run at its end
        bool IsChinese;     // has at least one Chinese character
    };
    struct Place {  // a possible end of a line
        size_t Glyph = 0;
        double Pen = 0, End = 0;  // start of the next line and end of this one, measured in a single long line
        float Cost = 0;           // cost of the best line breaks up to here
        size_t Before = 0;        // index of the previous place in those
    };
    void Break(const Paragraph& paragraph, const Box& box);
    int CountLines(const Paragraph& paragraph, float width);
    float Balance(const Paragraph& paragraph, float width);
    bool ChooseEnds(const Paragraph& paragraph, const Box& box);
    size_t FindLineEnd(size_t first, size_t end, float width);
    size_t KeepShortWordsTogether(size_t first, size_t next, size_t end, float width) const;
    void AddLine(const Paragraph& paragraph, size_t first, size_t end, const Box& box);

    const RichText* text = nullptr;
    std::vector<float> starts;  // cost of beginning a line with each letter
    std::vector<Place> places;
    std::vector<size_t> ends;  // ends of the lines in reverse order
    std::vector<ShapedGlyph> shaped;
    std::vector<Glyph> glyphs;
    std::vector<Paragraph> paragraphs;
    std::vector<Line> lines;
    Vec2 size;
    float lineHeight = -1;  // distance from the last line to the next; negative for the default
    bool brokenWords = false;
};

}  // namespace Engine
