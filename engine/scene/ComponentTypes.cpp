/*
 * Maps type names to functions that add a component to a node or refill an existing one.
 * ENGINE_COMPONENT fills the map during static initialisation, and Apply looks names up in it.
 */
#include "engine/scene/ComponentTypes.hpp"

#include <map>
#include <stdexcept>

namespace Engine {
namespace {

std::map<std::string, ComponentTypes::Maker, std::less<>>& All() {
    static std::map<std::string, ComponentTypes::Maker, std::less<>> types;
    return types;
}

}  // namespace

bool ComponentTypes::Register(const char* name, Maker maker) {
    if (!All().emplace(name, std::move(maker)).second) {
        throw std::logic_error(std::string("two component types are named ") + name);
    }
    return true;
}

bool ComponentTypes::Apply(std::string_view name, Node& node, const nlohmann::json& fields,
                           FieldReader::Context& context) {
    const auto found = All().find(name);
    if (found == All().end()) return false;
    found->second(node, fields, context);
    return true;
}

std::vector<std::string> ComponentTypes::Names() {
    std::vector<std::string> names;
    for (const auto& [name, maker] : All()) names.push_back(name);
    return names;
}

}  // namespace Engine
