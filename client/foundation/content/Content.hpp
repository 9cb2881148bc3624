#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Loads content files from data/content. Any record with a field list can be loaded; like in layouts, sprites, sounds
// and colours are referred to by name. A file is read only once and stays in memory.
//
//   const TenantMapping& tenants = GetContent<TenantMapping>("tenants");
//
// Throws if the file is missing or isn't valid JSON. Smaller errors are logged, and the field keeps its default value.
template <class Record>
const Record& GetContent(std::string_view path);

// Returns the record whose field `name` has the wanted value, or null: FindIn(mapping.guyMaps, &GuyMap::guyID, "mayor")
template <class Record>
const Record* FindIn(const std::vector<Record>& list, std::string Record::*name, std::string_view wanted) {
    for (const Record& record : list) {
        if (record.*name == wanted) return &record;
    }
    return nullptr;
}

class Contents : public Singleton<Contents> {
public:
    using Filler = std::function<void(const nlohmann::json&, Engine::FieldReader::Context&, Engine::Node&)>;
    static void Read(std::string_view path, const Filler& fill);
    struct Kept {
        std::type_index Type;
        std::shared_ptr<const void> Record;
    };
    std::map<std::string, Kept, std::less<>> Records;
};

template <class Record>
const Record& GetContent(std::string_view path) {
    Contents* contents = Contents::Instance();
    if (!contents) throw std::logic_error("no content while the game ends");
    auto kept = contents->Records.find(path);
    if (kept == contents->Records.end()) {
        auto made = std::make_shared<Record>();
        Contents::Read(path, [&](const auto& json, auto& context, auto& node) {
            Engine::FieldReader::Fill(json, context, node, *made);
        });
        kept = contents->Records.emplace(path, Contents::Kept{typeid(Record), std::move(made)}).first;
    }
    if (kept->second.Type != typeid(Record)) throw std::logic_error("two kinds of record in content " + kept->first);
    return *static_cast<const Record*>(kept->second.Record.get());
}

}  // namespace Gushmere::Client
