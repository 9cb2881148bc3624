/*
 * Turns JSON values into the fields of a component or record. Fill visits the fields one by one:
 * Find looks up the matching key, a ReadValue checks the type and converts, and Finish reports the
 * keys that nothing took. Mistakes go into the shared LayoutProblems instead of ending the load,
 * so one pass can collect several. References to nodes are only queued in Context::Binds, because
 * their targets may not be built yet.
 */
#include "engine/scene/Fields.hpp"

#include <cctype>
#include <nlohmann/json.hpp>

#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/resources/Resources.hpp"

namespace Engine {
namespace {

// Only the first letter may differ in case: "fontSize" matches "FontSize", but "fontsize" doesn't.
// The test for empty names must come before a[0] is read. The casts are needed because
// std::tolower is undefined for negative chars.
bool SameName(std::string_view a, std::string_view b) {
    return a.size() == b.size() && !a.empty() &&
           std::tolower(static_cast<unsigned char>(a[0])) == std::tolower(static_cast<unsigned char>(b[0])) &&
           a.substr(1) == b.substr(1);
}

}  // namespace

void LayoutProblems::Add(std::string_view id, std::string_view what) {
    List.push_back(File + ": \"" + std::string(id) + "\": " + std::string(what));
}

FieldReader::FieldReader(const nlohmann::json& object, Context& context, Node& node)
    : object(object), context(context), node(node) {
    // This is reported once here; Find and Finish then skip the object. Child fields are still
    // bound by their own names.
    if (!object.is_object()) context.Problems.Add(node.GetId(), "fields must be an object, {\"name\": value}");
}

const nlohmann::json* FieldReader::Find(const char* name) {
    if (!object.is_object()) return nullptr;
    for (auto item = object.begin(); item != object.end(); ++item) {
        if (!SameName(item.key(), name)) continue;
        // Keeps a view of the key, not a copy, so the JSON object must outlive the reader.
        taken.push_back(item.key());
        return &item.value();
    }
    return nullptr;
}

void FieldReader::Finish() {
    if (!object.is_object()) return;
    for (auto item = object.begin(); item != object.end(); ++item) {
        // Compares the spelling used in the layout. If it has both "Size" and "size", Find takes
        // the first and the other is reported here.
        if (std::find(taken.begin(), taken.end(), item.key()) == taken.end()) {
            context.Problems.Add(node.GetId(), "no field is named \"" + item.key() + "\"");
        }
    }
}

void FieldReader::Problem(const char* name, std::string_view what) {
    context.Problems.Add(node.GetId(), "field \"" + std::string(name) + "\" " + std::string(what));
}

// Static, because the functions in Binds call it after the reader is gone.
void FieldReader::Missing(LayoutProblems& problems, const Node& node, const char* name, const std::string& target) {
    problems.Add(node.GetId(), "field \"" + std::string(name) + "\" finds no fitting node \"" + target + "\"");
}

void FieldReader::ReadValue(const nlohmann::json& value, const char* name, bool& field) {
    // As in the other simple readers, a value of the wrong type leaves the field as it was, so the
    // component's default survives.
    if (!value.is_boolean()) return Problem(name, "wants true or false");
    field = value.get<bool>();
}

void FieldReader::ReadValue(const nlohmann::json& value, const char* name, int& field) {
    // JSON tells 2 from 2.0, so 2.0 is refused here, while the float and double readers accept
    // both.
    if (!value.is_number_integer()) return Problem(name, "wants a whole number");
    field = value.get<int>();
}

void FieldReader::ReadValue(const nlohmann::json& value, const char* name, float& field) {
    if (!value.is_number()) return Problem(name, "wants a number");
    field = value.get<float>();
}

void FieldReader::ReadValue(const nlohmann::json& value, const char* name, double& field) {
    if (!value.is_number()) return Problem(name, "wants a number");
    field = value.get<double>();
}

void FieldReader::ReadValue(const nlohmann::json& value, const char* name, std::string& field) {
    if (!value.is_string()) return Problem(name, "wants a text");
    field = value.get<std::string>();
}

void FieldReader::ReadValue(const nlohmann::json& value, const char* name, Vec2& field) {
    if (!value.is_array() || value.size() != 2 || !value[0].is_number() || !value[1].is_number()) {
        return Problem(name, "expected two numbers, [x, y]");
    }
    field = {value[0].get<float>(), value[1].get<float>()};
}

void FieldReader::ReadValue(const nlohmann::json& value, const char* name, Rect& field) {
    // The size is tested first, so value[0] to value[3] exist below.
    const bool fits = value.is_array() && value.size() == 4 &&
                      std::all_of(value.begin(), value.end(), [](const auto& part) { return part.is_number(); });
    if (!fits) return Problem(name, "wants four numbers, [left, bottom, right, top]");
    field = {{value[0].get<float>(), value[1].get<float>()}, {value[2].get<float>(), value[3].get<float>()}};
}

void FieldReader::ReadValue(const nlohmann::json& value, const char* name, Color& field) {
    if (!value.is_string()) return Problem(name, "wants a colour, \"#rrggbb\" or a name of the palette");
    // GetColor throws for unknown names. Catching it here keeps the old colour and lets the
    // remaining fields be read.
    try {
        field = context.TheApp.Resources.GetColor(value.get_ref<const std::string&>());
    } catch (const std::exception& error) {
        Problem(name, error.what());
    }
}

void FieldReader::ReadValue(const nlohmann::json& value, const char* name, const Sprite*& field) {
    // null clears the field on purpose, unlike a wrong type, which leaves it unchanged.
    if (value.is_null()) {
        field = nullptr;
        return;
    }
    if (!value.is_string()) return Problem(name, "wants the path of a sprite");
    const auto& path = value.get_ref<const std::string&>();
    // HasSprite has to be asked, since GetSprite never returns null: a missing sprite is reported
    // and the field still gets the placeholder.
    if (!context.TheApp.Resources.HasSprite(path)) Problem(name, "names a missing sprite \"" + path + "\"");
    field = context.TheApp.Resources.GetSprite(path);
}

void FieldReader::ReadValue(const nlohmann::json& value, const char* name, const Sound*& field) {
    if (value.is_null()) {
        field = nullptr;
        return;
    }
    if (!value.is_string()) return Problem(name, "wants the path of a sound");
    const auto& path = value.get_ref<const std::string&>();
    // The field is set even after this problem, to whatever GetSound returns.
    if (!context.TheApp.Audio.HasSound(path)) Problem(name, "names a missing sound \"" + path + "\"");
    field = context.TheApp.Audio.GetSound(path);
}

// Returns the position in the list of names, which the caller casts to the enumeration. Its values
// must therefore count up from 0 in the order of NamesOf: with "left", "centre", "right", the text
// "centre" gives 1. For other input it returns `now`, the current value.
int FieldReader::ReadChoice(const nlohmann::json& value, const char* name, std::span<const std::string_view> names,
                            int now) {
    if (value.is_string()) {
        const auto found = std::find(names.begin(), names.end(), value.get_ref<const std::string&>());
        if (found != names.end()) return static_cast<int>(found - names.begin());
    }
    std::string all;
    for (const auto choice : names) all += (all.empty() ? "\"" : ", \"") + std::string(choice) + "\"";
    Problem(name, "wants one of " + all);
    return now;
}

size_t FieldReader::ListSize(const nlohmann::json& value, const char* name) {
    if (value.is_array()) return value.size();
    Problem(name, "wants a list, [...]");
    // The vector reader has already cleared the field, so a value that isn't a list leaves it
    // empty, not at its default.
    return 0;
}

// Defined here because the header sees only the forward declaration of json. The index must be
// below ListSize.
const nlohmann::json& FieldReader::ListItem(const nlohmann::json& value, size_t index) { return value[index]; }

// An empty result makes Bind clear the handle without a search. So a Child set to null stays
// empty, while one left out of the layout is looked up by its field name.
std::string FieldReader::IdOf(const nlohmann::json& value, const char* name) {
    if (value.is_string()) return value.get<std::string>();
    if (!value.is_null()) Problem(name, "wants the id of a node, or null");
    return {};
}

}  // namespace Engine
