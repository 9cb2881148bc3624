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

// Glyphs are letters as a font draws them: "fi" may be one, "é" two. Distances are in ems, the font size being one.
struct ShapedGlyph {
    uint32_t Letter = 0;  // the first one it stands for
    uint32_t Id = 0;      // of its face
    int Face = 0;
    float Advance = 0;
    Vec2 Offset;
};

// A glyph in the atlas, in whole pixels.
struct GlyphPicture {
    const Texture* Page = nullptr;  // null for blanks
    Rect Area;                      // of the page, from the top left
    Vec2 Offset, Size;              // its lower left corner, from the pen on the base line
};

// Every style of text, each with a face for every script, and one atlas for all. Styles are described in
// data/fonts/README.md; labels name them.
class Fonts {
public:
    // Where a line's edges lie, from its base line. The middle between them is the middle of capitals and of Chinese
    // characters alike.
    static constexpr float Ascent = 0.975f, Descent = 0.275f, LineHeight = Ascent + Descent;

    Engine::Words Words;

    explicit Fonts(const std::filesystem::path& folder);  // of the built fonts
    ~Fonts();

    // Appends the glyphs of letters[first] up to letters[end], from left to right.
    void Shape(std::string_view style, std::u32string_view letters, size_t first, size_t end,
               std::vector<ShapedGlyph>& glyphs);
    bool HasLetter(std::string_view style, char32_t letter) const;

    struct Drawing {
        int Face = 0;
        uint32_t Id = 0;
        int Size = 0;     // quarters of a pixel
        int Shift = 0;    // to the right, quarters of a pixel, 0 to 3
        int Outline = 0;  // how much fatter, quarters of a pixel; 0 is the glyph itself
    };
    // Stays valid until the generation changes.
    const GlyphPicture& GetPicture(const Drawing& drawing);
    const GlyphPicture& GetWhite();  // for lines

    // Another number once all pictures were thrown away, because they had become too many.
    uint32_t GetGeneration() const { return generation; }
    void BeginFrame();  // the app's side

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
    uint32_t generation = 1;
};

}  // namespace Engine
