#pragma once
#include <nlohmann/json_fwd.hpp>

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/Fields.hpp"
#include "engine/maths/Geometry.hpp"
#include "engine/scene/Handle.hpp"
#include "engine/scene/Node.hpp"

// Fills the fields of a component from a layout. A field can be a number, bool, std::string, Vec2, Rect, Color
// ("#ffe9b0" or a name of the palette), const Sprite*, const Sound*, an enumeration with a function NamesOf, a record
// with a field list, a vector of any of these, a Handle (given as the id of a node, also for its components) or a
// Child. A Child is a Handle that must be found; by default its id is the field's name.
namespace Engine {

class App;
struct Sprite;
struct Sound;

// The names of an enumeration's values, for fields of that type. Define them next to the enumeration:
//   enum class Align { Left, Centre, Right };
//   inline auto NamesOf(Align) { return EnumNames{"left", "centre", "right"}; }
using EnumNames = std::vector<std::string_view>;

// Collects the mistakes found in a layout, each with file and node id. The game logs them, a test fails on them.
class LayoutProblems {
public:
    explicit LayoutProblems(std::string file) : File(std::move(file)) {}
    void Add(std::string_view id, std::string_view what);
    std::string File;
    std::vector<std::string> List;
};

class FieldReader {
public:
    struct Context {
        App& TheApp;
        LayoutProblems& Problems;
        // Functions that find nodes by their ids. They are called once the whole file is built.
        std::vector<std::function<void(Node& fileRoot)>> Binds;
    };

    // Reads the fields of a node's object in a layout. The case of a field's first letter doesn't matter: "fontSize"
    // fills FontSize.
    FieldReader(const nlohmann::json& object, Context& context, Node& node);

    template <class T>
    void operator()(const char* name, T& field) {
        if (const nlohmann::json* value = Find(name)) {
            ReadValue(*value, name, field);
        } else if constexpr (IsChild<T>::value) {
            Bind(std::string(name), field, name);
        }
    }
    // Reports all names in the layout that don't match a field.
    void Finish();

    template <class Record>
    static void Fill(const nlohmann::json& object, Context& context, Node& node, Record& record) {
        FieldReader reader(object, context, node);
        Base::VisitFields(record, reader);
        reader.Finish();
    }

private:
    template <class T>
    struct IsChild : std::false_type {};
    template <class T>
    struct IsChild<Child<T>> : std::true_type {};

    const nlohmann::json* Find(const char* name);
    void Problem(const char* name, std::string_view what);

    void ReadValue(const nlohmann::json& value, const char* name, bool& field);
    void ReadValue(const nlohmann::json& value, const char* name, int& field);
    void ReadValue(const nlohmann::json& value, const char* name, float& field);
    void ReadValue(const nlohmann::json& value, const char* name, double& field);
    void ReadValue(const nlohmann::json& value, const char* name, std::string& field);
    void ReadValue(const nlohmann::json& value, const char* name, Vec2& field);
    void ReadValue(const nlohmann::json& value, const char* name, Rect& field);
    void ReadValue(const nlohmann::json& value, const char* name, Color& field);
    void ReadValue(const nlohmann::json& value, const char* name, const Sprite*& field);
    void ReadValue(const nlohmann::json& value, const char* name, const Sound*& field);
    int ReadChoice(const nlohmann::json& value, const char* name, std::span<const std::string_view> names, int now);
    size_t ListSize(const nlohmann::json& value, const char* name);
    const nlohmann::json& ListItem(const nlohmann::json& value, size_t index);
    std::string IdOf(const nlohmann::json& value, const char* name);

    template <class E>
    requires std::is_enum_v<E>
    void ReadValue(const nlohmann::json& value, const char* name, E& field) {
        field = static_cast<E>(ReadChoice(value, name, NamesOf(E{}), static_cast<int>(field)));
    }
    template <class T>
    void ReadValue(const nlohmann::json& value, const char* name, std::vector<T>& field) {
        field.clear();
        field.resize(ListSize(value, name));
        for (size_t i = 0; i < field.size(); ++i) {
            if constexpr (std::is_same_v<T, bool>) {
                bool item = false;
                ReadValue(ListItem(value, i), name, item);
                field[i] = item;
            } else {
                ReadValue(ListItem(value, i), name, field[i]);
            }
        }
    }
    template <class T>
    requires Base::HasFields<T>
    void ReadValue(const nlohmann::json& value, const char*, T& field) { Fill(value, context, node, field); }
    template <class T>
    void ReadValue(const nlohmann::json& value, const char* name, Handle<T>& field) {
        Bind(IdOf(value, name), field, name);
    }
    template <class T>
    void ReadValue(const nlohmann::json& value, const char* name, Child<T>& field) {
        Bind(IdOf(value, name), field, name);
    }

    template <class Field>
    void Bind(std::string target, Field& field, const char* name);
    static void Missing(LayoutProblems& problems, const Node& node, const char* name, const std::string& target);

    const nlohmann::json& object;
    Context& context;
    Node& node;
    std::vector<std::string_view> taken;
};

}  // namespace Engine

template <class Field>
void Engine::FieldReader::Bind(std::string target, Field& field, const char* name) {
    if (target.empty()) {  // null or "" in the layout stands for no node
        field = {};
        return;
    }
    context.Binds.push_back([&field, &problems = context.Problems, &from = node, name, target](Node& fileRoot) {
        using T = std::remove_reference_t<decltype(*field)>;
        Node* found = from.FindInFile(target, fileRoot);
        if constexpr (std::is_same_v<T, Node>) {
            field = found;
        } else {
            field = found ? found->template Get<T>() : nullptr;
        }
        if (!field) Missing(problems, from, name, target);
    });
}
