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

// Records that authors write, in data/content: any record with a field list, filled as a layout's components are, with
// sprites, sounds and colours by their names. Read once; they stay until the app ends.
//
//   const TenantMapping& tenants = GetContent<TenantMapping>("tenants");
//
// Throws if the file is missing or no JSON. Smaller faults are logged, naming the file, and the field keeps its
// default.
template <class Record>
const Record& GetContent(std::string_view path);

// Null if no record of the list has this name in the given field: FindIn(mapping.guyMaps, &GuyMap::guyID, "mayor")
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
