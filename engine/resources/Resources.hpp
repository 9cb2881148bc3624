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

// A part of a person or machine of the art; its place is in picture pixels from the figure's foot or from the parent.
struct FigurePart {
    std::string Id, Parent;
    const Sprite* Picture = nullptr;
    Vec2 At;
    bool IsHidden = false;  // until code shows it
};
using FigureParts = std::vector<FigurePart>;  // back to front

// The game's data, asked for by path below its folder, without ending: GetSprite("hud/rig"),
// GetText("Configs/level/classic"). What was asked for stays valid until the app ends. A missing or broken picture is
// logged once and shown as a stand-in; a missing text or layout throws.
class Resources {
public:
    // `built` holds what the build made of the sources (atlases); it may be missing.
    Resources(std::filesystem::path data, std::filesystem::path built);
    ~Resources();

    // data/art/<path>.png, or of an atlas. Never null.
    const Sprite* GetSprite(std::string_view path);
    bool HasSprite(std::string_view path);
    // Where all sprites of a folder lie, or the one of this path.
    std::set<const Texture*> GetPages(std::string_view folder) const;

    // Of an atlas; null if there is none. To show one: motion/Figure.hpp.
    const FigureParts* GetFigure(std::string_view name) const;

    // data/<path>.json, .txt or as it stands.
    std::string GetText(std::string_view path) const;
    bool HasText(std::string_view path) const;
    // data/layouts/<path>.json, read once.
    const nlohmann::json& GetLayout(std::string_view path);
    std::vector<std::string> GetLayoutPaths() const;

    // "#rrggbb[aa]", or a name of data/layouts/palette.json; throws for others.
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
