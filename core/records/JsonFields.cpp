#include "core/records/JsonFields.hpp"

#include <algorithm>

namespace Gushmere::JsonFields {

using nlohmann::json;

void PutText(OrderedJson& place, const std::string& text) { place = text; }
void PutInteger(OrderedJson& place, int64_t number) { place = number; }
void PutUnsigned(OrderedJson& place, uint64_t number) { place = number; }
void PutNumber(OrderedJson& place, double number) { place = number; }

OrderedJson& AddItem(OrderedJson& list) { return list.emplace_back(nullptr); }

// Appends a member without searching for its name first, since names are unique within a field list.
OrderedJson& AddMember(OrderedJson& object, const char* name) {
    return object.get_ref<OrderedJson::object_t&>().emplace_back(name, nullptr).second;
}

void DropLastIfEmpty(OrderedJson& object) {
    auto& members = object.get_ref<OrderedJson::object_t&>();
    const OrderedJson& written = members.back().second;
    const bool empty = written.is_number()    ? written == 0
                       : written.is_boolean() ? !written.get<bool>()
                                              : !written.is_array() && (written.empty() || written == "");
    if (empty) members.pop_back();
}

std::string ToText(const OrderedJson& json, int indent) {
    return json.dump(indent, ' ', false, OrderedJson::error_handler_t::replace);
}

namespace {

// Returns whether the text exceeds the maximum nesting depth. The JSON library needs minutes for deeply nested lists,
// which only an attacker would send.
bool IsTooDeep(std::string_view text) {
    constexpr int Deepest = 500;
    int depth = 0;
    bool isText = false;
    for (size_t i = 0; i < text.size() && depth <= Deepest; ++i) {
        const char letter = text[i];
        if (!isText && letter == '/') {  // skips a comment, which may contain quotation marks
            const std::string_view end = text.substr(i).starts_with("//") ? "\n" : "*/";
            const size_t found = text.find(end, i + 2);
            if (found == std::string_view::npos) break;
            i = found + end.size() - 1;
            continue;
        }
        if (letter == '"') isText = !isText;
        if (isText) {
            i += letter == '\\';
        } else {
            depth += letter == '[' || letter == '{' ? 1 : letter == ']' || letter == '}' ? -1 : 0;
        }
    }
    return depth > Deepest;
}

}  // namespace

json ParseText(std::string_view text) {
    if (IsTooDeep(text)) throw JsonError("lists and objects lie too deep in each other");
    try {
        return json::parse(text, nullptr, true, true);
    } catch (const json::exception& error) {
        throw JsonError(error.what());
    }
}

bool Reader::ReadBool(const json& json) const {
    if (!json.is_boolean()) Fail("true or false", json);
    return json.get<bool>();
}

int64_t Reader::ReadInteger(const json& json, int64_t least, int64_t most) const {
    const bool fits = json.is_number_unsigned()
                          ? json.get<uint64_t>() <= static_cast<uint64_t>(most)
                          : json.is_number_integer() && json.get<int64_t>() >= least && json.get<int64_t>() <= most;
    if (!fits) Fail("a whole number in range", json);
    return json.get<int64_t>();
}

uint64_t Reader::ReadUnsigned(const json& json, uint64_t most) const {
    const bool fits =
        json.is_number_unsigned() ? json.get<uint64_t>() <= most : json.is_number_integer() && json.get<int64_t>() >= 0;
    if (!fits) Fail("a whole number in range", json);
    return json.get<uint64_t>();
}

double Reader::ReadNumber(const json& json) const {
    if (!json.is_number()) Fail("a number", json);
    return json.get<double>();
}

void Reader::ReadText(const json& json, std::string& text) const {
    if (json.is_null()) {
        text.clear();
    } else if (json.is_string()) {
        text = json.get_ref<const std::string&>();
    } else {
        Fail("a text", json);
    }
}

const json* Reader::Enter(const json& json, const char* name, Known& known) {
    const auto found = json.find(name);
    if (found == json.end()) {
        if (strict) problems += "\n  missing: " + path + name;
        return nullptr;
    }
    if (strict) known.push_back(name);
    path += name;
    path += '.';
    return &*found;
}

void Reader::ReportUnknown(const json& json, const Known& known) {
    for (const auto& item : json.items()) {
        if (std::ranges::find(known, item.key()) == known.end()) problems += "\n  unknown: " + path + item.key();
    }
}

std::string Reader::Place() const { return path.empty() ? "The text" : path.substr(0, path.size() - 1); }

void Reader::Fail(const char* expected, const json& json) const {
    throw JsonError(Place() + " should be " + expected + " but is " + json.type_name() + ".");
}

}  // namespace Gushmere::JsonFields
