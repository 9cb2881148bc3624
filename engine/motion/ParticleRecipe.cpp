#include "engine/motion/ParticleRecipe.hpp"

#include <cctype>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>

#include "engine/resources/Resources.hpp"

namespace Engine {
namespace {

using Json = nlohmann::json;
using Range = ParticleRecipe::Range;

void Read(const Json& json, Range& range) {
    range = json.is_array() ? Range{json.at(0), json.at(1)} : Range{json, json};
}
void Read(const Json& json, Vec2& field) { field = {json.at(0).get<float>(), json.at(1).get<float>()}; }
void Read(const Json& json, float& field) { field = json; }
void Read(const Json& json, int& field) { field = json; }
void Read(const Json& json, bool& field) { field = json; }
void Read(const Json& json, Curve& curve) {
    std::vector<Vec2> points;
    for (const Json& point : json) points.push_back({point.at(0).get<float>(), point.at(1).get<float>()});
    curve = Curve::Through(points);
}

void ReadColors(const Json& json, ParticleRecipe& recipe, Resources& resources) {
    std::vector<Vec2> red, green, blue;
    for (const Json& key : json) {
        const float time = key.at(0);
        const Color color = resources.GetColor(key.at(1).get<std::string>());
        red.push_back({time, color.R});
        green.push_back({time, color.G});
        blue.push_back({time, color.B});
    }
    recipe.Red = Curve::Through(red);
    recipe.Green = Curve::Through(green);
    recipe.Blue = Curve::Through(blue);
}

}  // namespace

ParticleRecipe ParticleRecipe::Read(const Json& json, Resources& resources) {
    ParticleRecipe recipe;
    std::map<std::string, std::function<void(const Json&)>, std::less<>> fields;
    Fields(recipe, [&](std::string name, auto& target) {
        name.front() = static_cast<char>(std::tolower(name.front()));
        fields[name] = [&target](const Json& value) { Engine::Read(value, target); };
    });
    fields["comment"] = [](const Json&) {};
    fields["colorOverLife"] = [&](const Json& value) { ReadColors(value, recipe, resources); };
    fields["color"] = [&](const Json& value) {
        const Json two = value.is_array() ? value : Json{value, value};
        recipe.FromColor = resources.GetColor(two.at(0).get<std::string>());
        recipe.ToColor = resources.GetColor(two.at(1).get<std::string>());
    };
    fields["pictures"] = [&](const Json& value) {
        for (const std::string path : value) {
            if (!resources.HasSprite(path)) throw std::runtime_error("there is no sprite \"" + path + "\"");
            recipe.Pictures.push_back(resources.GetSprite(path));
        }
    };
    for (auto item = json.begin(); item != json.end(); ++item) {
        const auto found = fields.find(item.key());
        if (found == fields.end()) throw std::runtime_error("particles have no \"" + item.key() + "\"");
        try {
            found->second(item.value());
        } catch (const std::exception& error) {
            throw std::runtime_error("\"" + item.key() + "\": " + error.what());
        }
    }
    return recipe;
}

}  // namespace Engine
