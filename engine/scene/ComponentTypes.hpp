#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Fields.hpp"
#include "engine/scene/Scene.hpp"

namespace Engine {

// The registry of all component types that layouts can use. A type is registered by one line in its .cpp, at namespace
// scope:
//
//   ENGINE_COMPONENT(BuyRigButton);
//
// This header also contains what every component can reach: its node, its scene and the scene's clock.
class ComponentTypes {
public:
    using Maker = std::function<void(Node& node, const nlohmann::json& fields, FieldReader::Context&)>;
    // Adds a component with these fields to the node, or updates the fields of an existing component of this type.
    static bool Apply(std::string_view name, Node& node, const nlohmann::json& fields, FieldReader::Context& context);
    static std::vector<std::string> Names();

    template <class T>
    static bool Register(const char* name) {
        return Register(name, [](Node& node, const nlohmann::json& fields, FieldReader::Context& context) {
            const auto fill = [&](T& component) {
                if constexpr (Base::HasFields<T>) FieldReader::Fill(fields, context, node, component);
            };
            if (T* there = node.GetExactly<T>()) {
                fill(*there);
            } else {
                node.Add<T>(fill);
            }
        });
    }

private:
    static bool Register(const char* name, Maker maker);
};

}  // namespace Engine

#define ENGINE_COMPONENT(Type) \
    [[maybe_unused]] static const bool registered##Type = Engine::ComponentTypes::Register<Type>(#Type)
