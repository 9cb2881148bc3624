#pragma once
#include <nlohmann/json_fwd.hpp>

#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/render/Texture.hpp"

namespace Engine {

// A part of a figure, such as a person's head. Its position `At` is relative to the parent part or the figure's foot,
// in picture pixels.
struct FigurePart {
    std::string Id, Parent;
    const Sprite* Picture = nullptr;
    Vec2 At;
    bool IsHidden = false;  // hidden until code shows it
};
using FigureParts = std::vector<FigurePart>;  // the parts in drawing order, from back to front

// Loads the game's data by its path without file extension: GetSprite("hud/rig"), GetText("Configs/level/classic").
// Returned pointers and references stay valid until the app ends. A missing or damaged picture is logged once and
// replaced by a placeholder. Missing texts and layouts throw.
class Resources {
public:
    // Opens the game's data. `built` is the folder with the atlases that the build creates; it may be missing.
    Resources(std::filesystem::path data, std::filesystem::path built);
    ~Resources();

    // Returns a sprite of an atlas, or data/art/<path>.png. Never null.
    const Sprite* GetSprite(std::string_view path);
    bool HasSprite(std::string_view path);
    // Returns the textures that contain the sprites of a folder, or a single sprite.
    std::set<const Texture*> GetPages(std::string_view folder) const;

    // Returns the parts of a figure, or null if there is no figure of this name. The component Figure shows them.
    const FigureParts* GetFigure(std::string_view name) const;

    // Returns the contents of data/<path>.json, data/<path>.txt or data/<path>.
    std::string GetText(std::string_view path) const;
    bool HasText(std::string_view path) const;
    // Returns the layout in data/layouts/<path>.json. Each file is read once.
    const nlohmann::json& GetLayout(std::string_view path);
    std::vector<std::string> GetLayoutPaths() const;

    // Returns a colour given as "#rrggbb", "#rrggbbaa" or a name of data/layouts/palette.json. Throws for other texts.
    Color GetColor(std::string_view name);

    const std::filesystem::path& GetDataFolder() const { return data; }
    const std::filesystem::path& GetBuiltFolder() const { return built; }

private:
    const Sprite* LoadPicture(std::string_view path);
    void LoadAtlases();

    std::filesystem::path data, built;
    struct Caches;
    std::unique_ptr<Caches> caches;
};

}  // namespace Engine
