#include "engine/text/Fonts.hpp"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <filesystem>
#include <map>
#include <tuple>

#include "base/Log.hpp"
#include "engine/resources/Resources.hpp"

namespace Engine {
namespace {

constexpr int PageSide = 1024;

struct Page {
    std::shared_ptr<Picture> Pixels = std::make_shared<Picture>(PageSide, PageSide);
    Texture Shown{PageSide, PageSide, [pixels = Pixels] { return pixels; }};
    Page() { Shown.Premultiplied = true; }
    int X = 1, Y = 1, RowHeight = 0;
};

}  // namespace

struct Fonts::Parts {
    FT_Library Library = nullptr;
    std::vector<FT_Face> Faces;  // the first that has a letter draws it
    std::vector<std::unique_ptr<Page>> Pages;
    std::map<std::tuple<int, char32_t>, Glyph> Glyphs;
};

Fonts::Fonts(const Resources& resources) : parts(std::make_unique<Parts>()) {
    FT_Init_FreeType(&parts->Library);
    const std::filesystem::path own = resources.GetBuiltFolder() / "fonts" / "regular.ttf";
    for (const auto& file : {own, std::filesystem::path("/usr/share/fonts/truetype/noto/NotoSans-Regular.ttf"),
                             std::filesystem::path("/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc")}) {
        FT_Face face = nullptr;
        if (std::filesystem::exists(file) && FT_New_Face(parts->Library, file.c_str(), 0, &face) == 0) {
            parts->Faces.push_back(face);
        }
    }
    if (parts->Faces.empty()) Base::GetLog("Fonts")->error("There is no font: texts stay invisible");
}

Fonts::~Fonts() { FT_Done_FreeType(parts->Library); }

const Glyph& Fonts::GetGlyph(std::string_view, int pixelSize, char32_t letter) {
    const auto [place, isNew] = parts->Glyphs.try_emplace({pixelSize, letter});
    Glyph& glyph = place->second;
    if (!isNew || parts->Faces.empty()) return glyph;
    FT_Face face = parts->Faces.front();
    for (FT_Face one : parts->Faces) {
        if (FT_Get_Char_Index(one, letter) == 0) continue;
        face = one;
        break;
    }
    FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(pixelSize));
    if (FT_Load_Char(face, letter, FT_LOAD_RENDER | FT_LOAD_NO_HINTING) != 0) return glyph;
    const FT_GlyphSlot slot = face->glyph;
    const int width = static_cast<int>(slot->bitmap.width), height = static_cast<int>(slot->bitmap.rows);
    glyph.Advance = static_cast<float>(slot->advance.x) / 64;
    glyph.Size = {static_cast<float>(width), static_cast<float>(height)};
    glyph.Offset = {static_cast<float>(slot->bitmap_left), static_cast<float>(slot->bitmap_top - height)};
    if (width == 0 || height == 0 || width > PageSide - 2 || height > PageSide - 2) return glyph;
    if (parts->Pages.empty()) parts->Pages.push_back(std::make_unique<Page>());
    Page* page = parts->Pages.back().get();
    if (page->X + width + 1 > PageSide) {
        page->X = 1;
        page->Y += page->RowHeight + 1;
        page->RowHeight = 0;
    }
    if (page->Y + height + 1 > PageSide) page = parts->Pages.emplace_back(std::make_unique<Page>()).get();
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            uint8_t* pixel = page->Pixels->At(page->X + x, page->Y + y);
            std::fill_n(pixel, 4, slot->bitmap.buffer[y * slot->bitmap.pitch + x]);
        }
    }
    page->Shown.Changed(page->X, page->Y, width, height);
    glyph.Page = &page->Shown;
    const Vec2 corner{static_cast<float>(page->X), static_cast<float>(page->Y)};
    glyph.Area = {corner / PageSide, (corner + glyph.Size) / PageSide};
    page->X += width + 1;
    page->RowHeight = std::max(page->RowHeight, height);
    return glyph;
}

std::u32string ToLetters(std::string_view text) {
    std::u32string letters;
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i++]);
        const int more = first < 0x80 ? 0 : first >> 5 == 6 ? 1 : first >> 4 == 14 ? 2 : first >> 3 == 30 ? 3 : -1;
        char32_t letter = more <= 0 ? first : first & (0x3f >> more);
        bool fine = more >= 0;
        for (int k = 0; fine && k < more; ++k) {
            fine = i < text.size() && (static_cast<unsigned char>(text[i]) & 0xc0) == 0x80;
            if (fine) letter = letter << 6 | (static_cast<unsigned char>(text[i++]) & 0x3f);
        }
        letters.push_back(fine ? letter : U'\uFFFD');
    }
    return letters;
}

}  // namespace Engine
