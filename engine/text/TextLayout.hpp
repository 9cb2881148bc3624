#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/text/Fonts.hpp"
#include "engine/text/RichText.hpp"

namespace Engine {

// A text broken into lines: first Shape it, then Flow it, as often as widths change.
class TextLayout {
public:
    struct Glyph {
        ShapedGlyph Shape;
        uint32_t Run = 0;  // of the text
        float Size = 0;    // units an em, after Flow
        Vec2 Pen;          // after Flow
    };
    struct Line {
        size_t First = 0, End = 0;  // glyphs
        float Left = 0, Base = 0, Width = 0;
        float Top = 0, Bottom = 0;
    };

    // Words move apart by the outline, so many ems, that takes from the room between them.
    void Shape(Fonts& fonts, std::string_view style, const RichText& text, float outline = 0);

    struct Box {
        float Width = 0;  // 0 is any
        bool Wraps = true;
        float FontSize = 32;
        float LineSpacing = 1;
        TextSide Align = TextSide::Left;
    };
    // Places the glyphs: x from the box's left edge, or from the middle or right end of a box without width; y down
    // from 0, the top of the first line.
    void Flow(const Box& box);

    Vec2 GetSize() const { return size; }  // after Flow
    bool HasBrokenWords() const { return brokenWords; }
    const std::vector<Glyph>& GetGlyphs() const { return glyphs; }
    const std::vector<Line>& GetLines() const { return lines; }

private:
    struct Paragraph {
        size_t First, End;  // glyphs
        uint32_t Run;       // in force at its start
        uint32_t LastRun;   // and at its end
        bool IsChinese;     // in part, at least
    };
    struct Place {  // where a line may end
        size_t Glyph = 0;
        double Pen = 0, End = 0;  // of the next line and of this one, if all were one line
        float Cost = 0;           // of the best lines up to here
        size_t Before = 0;        // the place where the last of them begins
    };
    void Break(const Paragraph& paragraph, const Box& box);
    int CountLines(const Paragraph& paragraph, float width);
    float Balance(const Paragraph& paragraph, float width);
    bool ChooseEnds(const Paragraph& paragraph, const Box& box);
    size_t FindLineEnd(size_t first, size_t end, float width);
    size_t KeepCompany(size_t first, size_t next, size_t end, float width) const;
    void AddLine(const Paragraph& paragraph, size_t first, size_t end, const Box& box);

    const RichText* text = nullptr;
    std::vector<float> starts;  // by letter: how badly a line begins with it
    std::vector<Place> places;
    std::vector<size_t> ends;  // of the lines, the last one first
    std::vector<ShapedGlyph> shaped;
    std::vector<Glyph> glyphs;
    std::vector<Paragraph> paragraphs;
    std::vector<Line> lines;
    Vec2 size;
    float lineHeight = -1;  // from the last line to the next; negative is the usual one
    bool brokenWords = false;
};

}  // namespace Engine
