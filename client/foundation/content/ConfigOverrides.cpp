#include "client/foundation/content/ConfigOverrides.hpp"

#include <algorithm>
#include <iterator>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "core/records/JsonFields.hpp"

namespace Gushmere::Client {
namespace {

constexpr std::string_view KindNames[] = {"FIX32", "FIX64", "BOOL", "INT", "FIX32_ARRAY", "INT_ARRAY", "ULONG"};

template <class T>
inline constexpr bool IsList = false;
template <class T>
inline constexpr bool IsList<std::vector<T>> = true;

template <class Field>
bool Assign(Field& field, const ConfigOverrideEntry& entry) {
    return std::visit(
        [&]<class Value>(const Value& value) {
            if constexpr (IsList<Value>) {
                if constexpr (std::is_same_v<Field, Tiers<typename Value::value_type>>) {
                    field = Field(value);
                    return true;
                }
            } else if constexpr (std::is_same_v<Field, Value>) {
                field = value;
                return true;
            }
            return false;
        },
        entry);
}

// Creates an empty entry of the type that has this index in the variant.
template <size_t Kind = 0>
ConfigOverrideEntry Make(size_t kind) {
    if constexpr (Kind + 1 < std::variant_size_v<ConfigOverrideEntry>) {
        if (kind != Kind) return Make<Kind + 1>(kind);
    }
    return ConfigOverrideEntry(std::in_place_index<Kind>);
}

}  // namespace

template <class Config>
void ConfigOverrides::SetValue(std::string_view field, Config& config, const ConfigOverrideEntry& entry) {
    const std::string_view type = TypeNames[GetConfigIndex<Config>()];
    bool isThere = false, isSet = false;
    Base::VisitFields(config, [&](const char* name, auto& member) {
        if (field != name) return;
        isThere = true;
        isSet = Assign(member, entry);
    });
    if (!isThere) {
        // The misspelling is required.
        Base::Log("ConfigOverrides")
            .Error("Could not find property with name: {} while appling overrides for {}", field, type);
    } else if (!isSet) {
        Base::Log("ConfigOverrides").Error("{} of {} is no {}", field, type, KindNames[entry.index()]);
    }
}

template <class Config>
void ConfigOverrides::ApplyConfigOverrides(Config& config) const {
    for (const auto& [name, entry] : OverridesMapping[GetConfigIndex<Config>()]) SetValue(name, config, entry);
}

#define GUSHMERE_OVERRIDABLE(Config)                                                                \
    template void ConfigOverrides::SetValue(std::string_view, Config&, const ConfigOverrideEntry&); \
    template void ConfigOverrides::ApplyConfigOverrides(Config&) const;
GUSHMERE_OVERRIDABLE(LevelConfig)
GUSHMERE_OVERRIDABLE(LevelGenConfig)
GUSHMERE_OVERRIDABLE(LevelGenInput)
GUSHMERE_OVERRIDABLE(DeepModeLevelGenConfig)
GUSHMERE_OVERRIDABLE(DeepModeLevelGenInput)

void ConfigOverrides::Save() const {
    Base::Log("ConfigOverrides").Info("Saving to the folder {}", std::filesystem::current_path().string());
    nlohmann::ordered_json all;
    for (size_t i = 0; i < std::size(TypeNames); ++i) {
        auto& fields = all[std::string(TypeNames[i])] = nlohmann::ordered_json::object();
        for (const auto& [name, entry] : OverridesMapping[i]) {
            fields[name] = {{"type", KindNames[entry.index()]},
                            {"value", std::visit([](const auto& value) { return JsonFields::Write(value); }, entry)}};
        }
    }
    Base::WriteFileSafely(GetSaveFilePath(), all.dump(2));
}

ConfigOverrides ConfigOverrides::Load() {
    const auto all = nlohmann::json::parse(Base::ReadText(GetSaveFilePath()));
    ConfigOverrides loaded;
    for (size_t i = 0; i < std::size(TypeNames); ++i) {
        const auto fields = all.find(std::string(TypeNames[i]));
        if (fields == all.end()) continue;
        for (const auto& [name, stored] : fields->items()) {
            const auto type = stored.at("type").get<std::string>();
            const auto kind = std::find(std::begin(KindNames), std::end(KindNames), type);
            if (kind == std::end(KindNames)) {
                // The misspelling is required.
                Base::Log("ConfigOverrides").Error("Unkown value type: {}", type);
                continue;
            }
            ConfigOverrideEntry entry = Make(static_cast<size_t>(kind - std::begin(KindNames)));
            const auto& written = stored.at("value");
            std::visit([&](auto& value) { JsonFields::Reader(false).Read(written, value); }, entry);
            loaded.OverridesMapping[i].emplace(name, std::move(entry));
        }
    }
    return loaded;
}

}  // namespace Gushmere::Client
