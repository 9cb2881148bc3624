#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/render/Texture.hpp"

namespace Engine {

class Resources;

// A glyph in the atlas, in pixels of the size it was drawn at.
struct Glyph {
    const Texture* Page = nullptr;  // null for blanks
    Rect Area;                      // of the page, from the top left
    Vec2 Offset, Size;              // its lower left corner, from the pen on the base line
    float Advance = 0;
};

// All fonts of the game in one glyph atlas, which fills as texts are drawn.
class Fonts {
public:
    explicit Fonts(const Resources& resources);
    ~Fonts();

    const Glyph& GetGlyph(std::string_view font, int pixelSize, char32_t letter);

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

// The letters of a text in UTF-8; broken bytes become U+FFFD.
std::u32string ToLetters(std::string_view text);

}  // namespace Engine
