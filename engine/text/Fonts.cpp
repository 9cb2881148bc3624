#include "engine/text/Fonts.hpp"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <unordered_map>

#include "base/Log.hpp"
#include "engine/text/Atlas.hpp"
#include "engine/text/Letters.hpp"

namespace Engine {
namespace {

constexpr size_t MostPages = 6;  // maximum number of atlas pages, of 16 MB each

struct Face {
    std::string File;
    FT_Face Drawn = nullptr;
    hb_font_t* Shaped = nullptr;
    float UnitsPerEm = 1000;
    float Weight = 0;  // makes strokes thicker by this many ems, to match the fonts of other scripts
};

struct Style {
    std::vector<int> Faces;  // font files by index; each letter uses the first one that contains it
    std::vector<hb_feature_t> Features;
    float Spacing = 0, WordSpacing = 0;  // additional space in ems after each letter, and after each word
};

uint64_t KeyOf(const Fonts::Drawing& drawing) {
    return static_cast<uint64_t>(drawing.Id) << 40 | static_cast<uint64_t>(drawing.Face) << 32 |
           static_cast<uint64_t>(drawing.Outline) << 16 | static_cast<uint64_t>(drawing.Size) << 2 |
           static_cast<uint64_t>(drawing.Shift);
}

}  // namespace

struct Fonts::Parts {
    FT_Library Library = nullptr;
    FT_Stroker Stroker = nullptr;
    hb_buffer_t* Buffer = hb_buffer_create();
    std::vector<Face> Faces;
    std::map<std::string, Style, std::less<>> Styles;
    Engine::Atlas Atlas;
    std::unordered_map<uint64_t, GlyphPicture> Pictures;
    GlyphPicture White;

    int Open(const std::filesystem::path& file, float weight);
    const Style& GetStyle(std::string_view name);
    int ChooseFace(const Style& style, std::u32string_view letters, size_t at, int before) const;
    GlyphPicture Draw(const Drawing& drawing);
};

int Fonts::Parts::Open(const std::filesystem::path& file, float weight) {
    const auto known = std::find_if(Faces.begin(), Faces.end(), [&](const Face& face) { return face.File == file; });
    if (known != Faces.end()) return static_cast<int>(known - Faces.begin());
    Face face;
    face.File = file;
    face.Weight = weight;
    if (FT_New_Face(Library, file.c_str(), 0, &face.Drawn) != 0) {
        Base::Log("Fonts").Error("{} is missing or damaged", file.string());
        return -1;
    }
    hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
    hb_face_t* shaped = hb_face_create(blob, 0);
    face.Shaped = hb_font_create(shaped);
    face.UnitsPerEm = static_cast<float>(std::max(1u, hb_face_get_upem(shaped)));
    hb_face_destroy(shaped);
    hb_blob_destroy(blob);
    Faces.push_back(face);
    return static_cast<int>(Faces.size()) - 1;
}

Fonts::Fonts(const std::filesystem::path& folder) : parts(std::make_unique<Parts>()) {
    FT_Init_FreeType(&parts->Library);
    FT_Stroker_New(parts->Library, &parts->Stroker);
    try {
        std::ifstream stream(folder / "fonts.json");
        if (!stream) throw std::runtime_error("there is no fonts.json; tools/fonts/build makes it");
        const auto all = nlohmann::json::parse(stream);
        const auto &faces = all.at("faces"), &styles = all.at("styles");
        for (auto item = styles.begin(); item != styles.end(); ++item) {
            Style style;
            for (const auto& name : item.value().at("faces")) {
                const std::string& known = name.get_ref<const std::string&>();
                const int face = parts->Open(folder / (known + ".otf"), faces.at(known).at("weight"));
                if (face >= 0) style.Faces.push_back(face);
            }
            for (const auto& feature : item.value().at("features")) {
                const std::string& tag = feature.get_ref<const std::string&>();
                style.Features.push_back({hb_tag_from_string(tag.c_str(), -1), 1, 0, HB_FEATURE_GLOBAL_END});
            }
            style.Spacing = item.value().value("spacing", 0.f);
            style.WordSpacing = item.value().value("wordSpacing", 0.f);
            parts->Styles[item.key()] = std::move(style);
        }
    } catch (const std::exception& error) {
        Base::Log("Fonts").Error("Texts stay invisible: {}: {}", folder.string(), error.what());
    }
}

Fonts::~Fonts() {
    for (const Face& face : parts->Faces) hb_font_destroy(face.Shaped);
    hb_buffer_destroy(parts->Buffer);
    FT_Stroker_Done(parts->Stroker);
    FT_Done_FreeType(parts->Library);
}

const Style& Fonts::Parts::GetStyle(std::string_view name) {
    if (const auto found = Styles.find(name); found != Styles.end()) return found->second;
    if (!Styles.empty()) Base::Log("Fonts").Error("There is no text style \"{}\"", name);
    const auto usual = Styles.find("regular");
    const Style placeholder = usual == Styles.end() ? Style{} : usual->second;
    return Styles.emplace(name, placeholder).first->second;
}

int Fonts::Parts::ChooseFace(const Style& style, std::u32string_view letters, size_t at, int before) const {
    const char32_t letter = letters[at];
    const auto has = [&](int face, char32_t wanted) {
        return FT_Get_Char_Index(Faces[static_cast<size_t>(face)].Drawn, wanted) != 0;
    };
    if (before >= 0 && JoinsLetterBefore(letter)) return before;
    if (IsSharedPunctuation(letter)) {  // quotes and dashes use the same font file as the characters around them
        const bool chinese = (at > 0 && IsChinese(letters[at - 1])) ||
                             (at + 1 < letters.size() && IsChinese(letters[at + 1])) ||
                             (at > 0 && IsSharedPunctuation(letters[at - 1]) && before != style.Faces.front());
        for (const int face : style.Faces) {
            if (chinese && has(face, U'\u4e00') && has(face, letter)) return face;
        }
    }
    for (const int face : style.Faces) {
        if (has(face, letter)) return face;
    }
    return style.Faces.front();
}

bool Fonts::HasLetter(std::string_view style, char32_t letter) const {
    const std::vector<int>& faces = parts->GetStyle(style).Faces;
    return std::any_of(faces.begin(), faces.end(), [&](int face) {
        return FT_Get_Char_Index(parts->Faces[static_cast<size_t>(face)].Drawn, letter) != 0;
    });
}

void Fonts::Shape(std::string_view styleName, std::u32string_view letters, size_t first, size_t end,
                  std::vector<ShapedGlyph>& glyphs) {
    const Style& style = parts->GetStyle(styleName);
    if (style.Faces.empty()) return;
    static const hb_language_t chinese = hb_language_from_string("zh-hans", -1);
    int face = -1;
    for (size_t start = first; start < end;) {
        face = parts->ChooseFace(style, letters, start, face);
        size_t stop = start + 1;
        while (stop < end && parts->ChooseFace(style, letters, stop, face) == face) ++stop;
        hb_buffer_t* buffer = parts->Buffer;
        hb_buffer_clear_contents(buffer);
        hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(letters.data()), static_cast<int>(letters.size()),
                            static_cast<unsigned>(start), static_cast<int>(stop - start));
        hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
        hb_buffer_set_language(buffer, chinese);  // without a language, HarfBuzz would use the system's locale
        hb_buffer_guess_segment_properties(buffer);
        const Face& shaped = parts->Faces[static_cast<size_t>(face)];
        hb_shape(shaped.Shaped, buffer, style.Features.data(), static_cast<unsigned>(style.Features.size()));
        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
        const float unit = 1 / shaped.UnitsPerEm;
        for (unsigned i = 0; i < count; ++i) {
            float advance = static_cast<float>(places[i].x_advance) * unit;
            Vec2 offset = Vec2{static_cast<float>(places[i].x_offset), static_cast<float>(places[i].y_offset)} * unit;
            const size_t at = infos[i].cluster;
            // Chinese fonts have narrow western quotes, or wide ones that would add to the space of other punctuation.
            if (IsQuote(letters[at]) && FT_Get_Char_Index(shaped.Drawn, U'\u4e00') != 0) {
                const float width = GetQuoteWidth(letters, at);
                if (IsOpeningQuote(letters[at])) offset.X += width - advance;
                advance = width;
            }
            if (advance > 0) advance += style.Spacing + (IsBlank(letters[at]) ? style.WordSpacing : 0);
            glyphs.push_back({infos[i].cluster, infos[i].codepoint, face, advance, offset});
        }
        start = stop;
    }
}

GlyphPicture Fonts::Parts::Draw(const Drawing& drawing) {
    const Face& own = Faces[static_cast<size_t>(drawing.Face)];
    FT_Face face = own.Drawn;
    FT_Set_Char_Size(face, 0, drawing.Size * 16, 72, 72);
    if (FT_Load_Glyph(face, drawing.Id, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    const auto thicker = static_cast<FT_Pos>(std::lround(own.Weight * static_cast<float>(drawing.Size) * 16));
    if (thicker > 0 && face->glyph->format == FT_GLYPH_FORMAT_OUTLINE) {
        FT_Outline_Embolden(&face->glyph->outline, thicker);
        FT_Outline_Translate(&face->glyph->outline, -thicker / 2, -thicker / 2);
    }
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph) != 0) return {};
    if (drawing.Outline > 0) {
        FT_Stroker_Set(Stroker, drawing.Outline * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, Stroker, false, true);
    }
    FT_Vector shift{drawing.Shift * 16, 0};
    GlyphPicture picture;
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &shift, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const int width = static_cast<int>(drawn->bitmap.width), height = static_cast<int>(drawn->bitmap.rows);
        const Atlas::Place place = Atlas.Add(width, height, drawn->bitmap.buffer, drawn->bitmap.pitch);
        picture = {place.Page,
                   place.Area,
                   {static_cast<float>(drawn->left), static_cast<float>(drawn->top - height)},
                   {static_cast<float>(width), static_cast<float>(height)}};
    }
    FT_Done_Glyph(glyph);
    return picture;
}

const GlyphPicture& Fonts::GetPicture(const Drawing& drawing) {
    const auto [place, isNew] = parts->Pictures.try_emplace(KeyOf(drawing));
    if (isNew) place->second = parts->Draw(drawing);
    return place->second;
}

const GlyphPicture& Fonts::GetWhite() {
    if (parts->White.Page) return parts->White;
    std::array<uint8_t, 16> white;
    white.fill(255);
    const Atlas::Place place = parts->Atlas.Add(4, 4, white.data(), 4);
    parts->White.Page = place.Page;  // uses only the middle of the area, so that filtering adds no other pixels
    parts->White.Area = Rect::Around(place.Area.Centre(), place.Area.Size() / 4);
    return parts->White;
}

void Fonts::BeginFrame() {
    if (parts->Atlas.PageCount() <= MostPages) return;
    parts->Atlas.Clear();
    parts->Pictures.clear();
    parts->White = {};
    ++generation;
}

}  // namespace Engine
