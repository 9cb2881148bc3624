#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/text/Words.hpp"

namespace Engine {

class Texture;

// A glyph is the unit that a font draws: "fi" can be one glyph, "é" two. Distances are in ems.
struct ShapedGlyph {
    uint32_t Letter = 0;  // index of the first letter that the glyph represents
    uint32_t Id = 0;      // number of the glyph in its font face
    int Face = 0;
    float Advance = 0;
    Vec2 Offset;
};

// The position of a drawn glyph in the atlas, in whole pixels.
struct GlyphPicture {
    const Texture* Page = nullptr;  // null for spaces
    Rect Area;                      // position on the page, from the top left
    Vec2 Offset, Size;              // Offset: from the start of the glyph on the baseline to its lower left corner
};

// Shapes and draws text in all styles. Each style has a font file for every script, and all styles share one atlas. The
// styles are described in data/fonts/README.md, and labels refer to them by name.
class Fonts {
public:
    // The upper and lower edge of a line, in ems from the baseline. With these values, capitals and Chinese characters
    // are centred between the edges.
    static constexpr float Ascent = 0.975f, Descent = 0.275f, LineHeight = Ascent + Descent;

    Engine::Words Words;

    explicit Fonts(const std::filesystem::path& folder);  // the folder with the fonts that the build creates
    ~Fonts();

    // Appends the glyphs for the letters in the range [first, end), from left to right.
    void Shape(std::string_view style, std::u32string_view letters, size_t first, size_t end,
               std::vector<ShapedGlyph>& glyphs);
    bool HasLetter(std::string_view style, char32_t letter) const;

    struct Drawing {
        int Face = 0;
        uint32_t Id = 0;
        int Size = 0;     // font size in quarters of a pixel
        int Shift = 0;    // horizontal subpixel position in quarters of a pixel, 0 to 3
        int Outline = 0;  // width of the outline in quarters of a pixel; 0 draws the glyph itself
    };
    // Returns a glyph's picture, which is drawn on first use. The picture stays valid until the generation changes.
    const GlyphPicture& GetPicture(const Drawing& drawing);
    const GlyphPicture& GetWhite();  // a white area, for drawing lines

    // Returns a number that changes whenever the atlas was full and had to discard all its pictures.
    uint32_t GetGeneration() const { return generation; }
    void BeginFrame();  // called by the app once a frame

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
    uint32_t generation = 1;
};

}  // namespace Engine
