#include "client/foundation/looks/Palettes.hpp"

#include <fstream>
#include <nlohmann/json.hpp>

#include "base/Log.hpp"
#include "engine/resources/Resources.hpp"

namespace Gushmere::Client {

Palettes::Palettes() {
    std::ifstream file(GetRunningApp().Resources.GetBuiltFolder() / "atlas.json");
    const auto atlas = nlohmann::json::parse(file, nullptr, false);
    if (!atlas.is_object() || !atlas.contains("palettes")) return;
    for (const auto& [palette, entries] : atlas["palettes"].items()) {
        for (const auto& [name, value] : entries.items()) {
            List& list = colors[palette + "/" + name];
            if (value.is_string()) list.push_back(Engine::Color::FromHex(value.get<std::string>()));
            if (!value.is_array()) continue;
            for (const auto& one : value) list.push_back(Engine::Color::FromHex(one.get<std::string>()));
        }
    }
}

const Palettes::List& Palettes::GetAll(std::string_view palette, std::string_view name) const {
    static const List unknown{Engine::Colors::White};
    const auto found = colors.find(std::string(palette) + "/" + std::string(name));
    if (found != colors.end() && !found->second.empty()) return found->second;
    constexpr Base::Log log("Palettes");
    log.Error("There is no colour \"{}/{}\"", palette, name);
    return unknown;
}

}  // namespace Gushmere::Client
