#include "engine/scene/Template.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>

#include "base/Log.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

using Json = nlohmann::json;

class TemplateLoader {
public:
    TemplateLoader(App& app, LayoutProblems& problems) : app(app), problems(problems) {}

    // Builds the root of a layout file, or a node that uses that file as its "template".
    void BuildFile(Node& node, std::string_view path) {
        if (std::find(open.begin(), open.end(), path) != open.end()) {
            throw std::runtime_error("layout \"" + std::string(path) + "\" contains itself");
        }
        open.emplace_back(path);
        const std::string outerFile = std::exchange(problems.File, std::string(path));
        FieldReader::Context context{app, problems, {}};
        const Json& file = app.Resources.GetLayout(path);
        Apply(node, file, context);
        node.ownsIds = true;
        CheckIds(node);
        for (const auto& bind : context.Binds) bind(node);
        problems.File = outerFile;
        open.pop_back();
    }

private:
    static bool IsNumberPair(const Json& value) {
        return value.is_array() && value.size() == 2 && value[0].is_number() && value[1].is_number();
    }

    void Apply(Node& node, const Json& json, FieldReader::Context& context) {
        if (!json.is_object()) return problems.Add(node.id, "a node must be an object, {...}");
        if (const auto id = json.find("id"); id != json.end() && node.id.empty() && id->is_string()) node.id = *id;
        if (const auto from = json.find("template"); from != json.end()) BuildFile(node, from->get<std::string>());
        for (auto item = json.begin(); item != json.end(); ++item) ApplyProperty(node, item.key(), item.value());
        if (const auto list = json.find("components"); list != json.end()) ApplyComponents(node, *list, context);
        if (const auto parts = json.find("parts"); parts != json.end()) {
            for (auto part = parts->begin(); part != parts->end(); ++part) {
                if (Node* target = node.Find(part.key())) {
                    Apply(*target, part.value(), context);
                } else {
                    problems.Add(node.id, "has no part \"" + part.key() + "\"");
                }
            }
        }
        if (const auto list = json.find("children"); list != json.end()) {
            for (const Json& child : *list) Apply(node.AddChild(), child, context);
        }
    }

    void ApplyComponents(Node& node, const Json& list, FieldReader::Context& context) {
        for (auto item = list.begin(); item != list.end(); ++item) {
            if (!ComponentTypes::Apply(item.key(), node, item.value(), context)) {
                problems.Add(node.id, "there is no component type \"" + item.key() + "\"");
            }
        }
    }

    void ApplyProperty(Node& node, const std::string& name, const Json& value) {
        static const std::set<std::string_view> elsewhere{"id",       "template", "components",
                                                          "children", "parts",    "comment"};
        if (elsewhere.contains(name)) return;
        const auto vec = [&](Vec2& field) {
            if (!IsNumberPair(value)) throw std::runtime_error("expected two numbers, [x, y]");
            field = {value[0].get<float>(), value[1].get<float>()};
        };
        try {
            if (name == "anchorMin")
                vec(node.anchorMin);
            else if (name == "anchorMax")
                vec(node.anchorMax);
            else if (name == "anchor")
                vec(node.anchorMin), node.anchorMax = node.anchorMin;
            else if (name == "pivot")
                vec(node.pivot);
            else if (name == "position")
                vec(node.position);
            else if (name == "size")
                vec(node.size);
            else if (name == "angle")
                node.angle = value.get<float>();
            else if (name == "scale" && value.is_number())
                node.scale = {value.get<float>(), value.get<float>()};
            else if (name == "scale")
                vec(node.scale);
            else if (name == "z")
                node.z = value.get<float>();
            else if (name == "layer")
                node.SetLayer(value.get<std::string>());
            else if (name == "order")
                node.order = value.get<int>();
            else if (name == "opacity")
                node.opacity = value.get<float>();
            else if (name == "renderLayer")
                node.renderLayer = value.get<int>();
            else if (name == "clips")
                node.clips = value.get<bool>();
            else if (name == "touchable")
                node.touchable = value.get<bool>();
            else if (name == "active")
                node.active = value.get<bool>();
            else
                problems.Add(node.id, "a node has no \"" + name + "\"");
        } catch (const std::exception& error) {
            problems.Add(node.id, "\"" + name + "\": " + error.what());
        }
    }

    void CheckIds(const Node& root) {
        std::set<std::string_view> seen;
        const auto visit = [&](const auto& self, const Node& node) -> void {
            for (const auto& child : node.children) {
                if (!child->id.empty() && !seen.insert(child->id).second)
                    problems.Add(child->id, "the id is used twice");
                if (!child->ownsIds) self(self, *child);
            }
        };
        visit(visit, root);
    }

    App& app;
    LayoutProblems& problems;
    std::vector<std::string> open;
};

void BuildTemplate(Node& node, std::string_view path, LayoutProblems& problems) {
    TemplateLoader(node.GetScene().GetApp(), problems).BuildFile(node, path);
}

void BuildTemplate(Node& node, std::string_view path) {
    constexpr Base::Log log("Layout");
    LayoutProblems problems{std::string(path)};
    BuildTemplate(node, path, problems);
    for (const auto& problem : problems.List) log.Error("{}", problem);
}

}  // namespace Engine
