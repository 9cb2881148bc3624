#include "engine/resources/Resources.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "base/Files.hpp"
#include "base/Log.hpp"

namespace Engine {

using Json = nlohmann::json;
namespace Files = std::filesystem;

struct Resources::Caches {
    std::vector<std::unique_ptr<Texture>> Pages;
    std::map<std::string, std::unique_ptr<Sprite>, std::less<>> Sprites;
    std::map<std::string, Json, std::less<>> Layouts;
    std::map<std::string, FigureParts, std::less<>> Figures;
    std::map<std::string, Color, std::less<>> Palette;
    bool PaletteRead = false;
};

namespace {

// Throws if the path leads out of the data folder. Some paths come from a server, which can't be trusted.
void Check(std::string_view path) {
    const Files::path given(path);
    const bool leaves = given.is_absolute() || std::find(given.begin(), given.end(), "..") != given.end();
    if (path.empty() || leaves) throw std::runtime_error("invalid resource path: \"" + std::string(path) + "\"");
}

Json ReadJson(const Files::path& file) {
    try {
        return Json::parse(Base::ReadText(file), nullptr, true, true);
    } catch (const Json::exception& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
}

Files::path TextFile(const Files::path& data, std::string_view path) {
    Check(path);
    for (const char* ending : {".json", ".txt", ""}) {
        Files::path file = data / (std::string(path) + ending);
        if (Files::is_regular_file(file)) return file;
    }
    return {};
}

Vec2 ToVec2(const Json& json) { return {json.at(0).get<float>(), json.at(1).get<float>()}; }

Sprite ReadSprite(const Json& json, const std::vector<const Texture*>& pages) {
    Sprite sprite;
    sprite.Size = ToVec2(json.at("size"));
    if (json.contains("pivot")) sprite.Pivot = ToVec2(json["pivot"]);
    if (json.contains("border")) {
        const Json& border = json["border"];
        sprite.BorderLeft = border.at(0);
        sprite.BorderTop = border.at(1);
        sprite.BorderRight = border.at(2);
        sprite.BorderBottom = border.at(3);
    }
    if (json.contains("points")) {
        for (auto point = json["points"].begin(); point != json["points"].end(); ++point) {
            sprite.Points[point.key()] = ToVec2(point.value());
        }
    }
    for (const Json& part : json.at("parts")) {
        const Texture& page = *pages.at(part.at("page"));
        const Vec2 whole{static_cast<float>(page.Width), static_cast<float>(page.Height)};
        const auto area = [&](const char* name, Vec2 of) {
            const Json& four = part.at(name);
            const Rect rect = Rect::At({four.at(0), four.at(1)}, {four.at(2), four.at(3)});
            return Rect{{rect.Min.X / of.X, rect.Min.Y / of.Y}, {rect.Max.X / of.X, rect.Max.Y / of.Y}};
        };
        const Rect covers = area("at", sprite.Size);  // converts the part's position, since y points down in the file
        sprite.Parts.push_back(
            {&page, area("rect", whole), {{covers.Min.X, 1 - covers.Max.Y}, {covers.Max.X, 1 - covers.Min.Y}}});
    }
    return sprite;
}

}  // namespace

Resources::Resources(Files::path data, Files::path built)
    : data(std::move(data)), built(std::move(built)), caches(std::make_unique<Caches>()) {
    LoadAtlases();
}

Resources::~Resources() = default;

const Sprite* Resources::LoadPicture(std::string_view path) {
    Check(path);
    const Files::path file = data / "art" / (std::string(path) + ".png");
    if (!Files::is_regular_file(file)) return nullptr;
    const Picture picture = Picture::Load(file);
    auto& page = caches->Pages.emplace_back(std::make_unique<Texture>(
        picture.Width, picture.Height, [file] { return std::make_shared<Picture>(Picture::Load(file)); }));
    page->IsFile = true;
    auto sprite = std::make_unique<Sprite>();
    sprite->Parts.push_back({page.get(), {{0, 0}, {1, 1}}, {{0, 0}, {1, 1}}});
    sprite->Size = {static_cast<float>(picture.Width), static_cast<float>(picture.Height)};
    return caches->Sprites.emplace(path, std::move(sprite)).first->second.get();
}

bool Resources::HasSprite(std::string_view path) {
    if (caches->Sprites.contains(path)) return true;
    try {
        return LoadPicture(path) != nullptr;
    } catch (const std::exception&) {
        return false;
    }
}

const Sprite* Resources::GetSprite(std::string_view path) {
    if (const auto found = caches->Sprites.find(path); found != caches->Sprites.end()) return found->second.get();
    try {
        if (const Sprite* loaded = LoadPicture(path)) return loaded;
        Base::Log("Resources").Error("There is no sprite \"{}\"", path);
    } catch (const std::exception& error) {
        Base::Log("Resources").Error("Sprite \"{}\": {}", path, error.what());
    }
    auto placeholder = std::make_unique<Sprite>();
    placeholder->Size = {64, 64};
    return caches->Sprites.emplace(path, std::move(placeholder)).first->second.get();
}

std::set<const Texture*> Resources::GetPages(std::string_view path) const {
    const std::string folder = std::string(path) + "/";
    std::set<const Texture*> pages;
    for (auto at = caches->Sprites.lower_bound(path); at != caches->Sprites.end() && at->first.starts_with(path);
         ++at) {
        if (at->first != path && !at->first.starts_with(folder)) continue;
        for (const Sprite::Part& part : at->second->Parts) pages.insert(part.Page);
    }
    return pages;
}

const FigureParts* Resources::GetFigure(std::string_view name) const {
    const auto found = caches->Figures.find(name);
    return found == caches->Figures.end() ? nullptr : &found->second;
}

std::string Resources::GetText(std::string_view path) const {
    const Files::path file = TextFile(data, path);
    if (file.empty()) throw std::runtime_error("there is no resource \"" + std::string(path) + "\"");
    return Base::ReadText(file);
}

bool Resources::HasText(std::string_view path) const { return !TextFile(data, path).empty(); }

const Json& Resources::GetLayout(std::string_view path) {
    if (const auto found = caches->Layouts.find(path); found != caches->Layouts.end()) return found->second;
    Check(path);
    Json layout = ReadJson(data / "layouts" / (std::string(path) + ".json"));
    return caches->Layouts.emplace(path, std::move(layout)).first->second;
}

std::vector<std::string> Resources::GetLayoutPaths() const {
    std::vector<std::string> paths;
    const Files::path folder = data / "layouts";
    if (!Files::is_directory(folder)) return paths;
    for (const auto& entry : Files::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".json" || entry.path() == folder / "palette.json") continue;
        paths.push_back(entry.path().lexically_relative(folder).replace_extension().generic_string());
    }
    std::sort(paths.begin(), paths.end());
    return paths;
}

Color Resources::GetColor(std::string_view name) {
    if (!name.empty() && name[0] == '#') return Color::FromHex(name);
    if (!caches->PaletteRead) {
        caches->PaletteRead = true;
        if (Files::exists(data / "layouts" / "palette.json")) {
            const Json palette = ReadJson(data / "layouts" / "palette.json");
            for (auto item = palette.begin(); item != palette.end(); ++item) {
                caches->Palette[item.key()] = Color::FromHex(item.value().get<std::string>());
            }
        }
    }
    const auto found = caches->Palette.find(name);
    if (found == caches->Palette.end())
        throw std::runtime_error("the palette has no colour \"" + std::string(name) + "\"");
    return found->second;
}

// The format of atlas files is described in data/art/README.md.
void Resources::LoadAtlases() {
    const Files::path file = built / "atlas.json";
    if (built.empty() || !Files::exists(file)) return;
    try {
        const Json atlas = ReadJson(file);
        std::vector<const Texture*> pages;
        for (const Json& page : atlas.at("pages")) {
            const Files::path picture = built / page.at("file").get<std::string>();
            auto& texture = caches->Pages.emplace_back(
                std::make_unique<Texture>(page.at("size").at(0), page.at("size").at(1),
                                          [picture] { return std::make_shared<Picture>(Picture::Load(picture)); }));
            texture->IsFile = true;
            texture->Premultiplied = atlas.value("premultiplied", false);
            texture->Repeats = page.value("repeat", false);
            texture->MipLevels = 2;  // more levels would mix neighbouring sprites, which are close together
            pages.push_back(texture.get());
        }
        const Json& sprites = atlas.at("sprites");
        for (auto item = sprites.begin(); item != sprites.end(); ++item) {
            caches->Sprites[item.key()] = std::make_unique<Sprite>(ReadSprite(item.value(), pages));
        }
        for (auto item = sprites.begin(); item != sprites.end(); ++item) {
            const auto twin = caches->Sprites.find(item.value().value("twin", ""));
            if (twin != caches->Sprites.end()) caches->Sprites[item.key()]->Mirrored = twin->second.get();
        }
        const Json figures = atlas.value("figures", Json::object());
        for (auto figure = figures.begin(); figure != figures.end(); ++figure) {
            FigureParts& parts = caches->Figures[figure.key()];
            for (const Json& part : figure.value()) {
                parts.push_back({part.at("id"), part.value("parent", ""),
                                 GetSprite(part.at("sprite").get<std::string>()), ToVec2(part.at("at")),
                                 part.value("hidden", false) || part.value("upgrade", false)});
            }
        }
    } catch (const std::exception& error) {
        Base::Log("Resources").Error("The atlases are damaged, build them anew: {}", error.what());
    }
}

}  // namespace Engine
