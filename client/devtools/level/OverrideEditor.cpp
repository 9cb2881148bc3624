#include "client/devtools/level/OverrideEditor.hpp"

#include <fmt/format.h>

#include <optional>
#include <set>
#include <stdexcept>

#include "base/Log.hpp"
#include "client/devtools/FieldTexts.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Client {

// Calls the function with one of the records from which the level was created, or with null if the level has no record
// of this kind.
template <class Call>
static decltype(auto) WithSource(size_t kind, const Level& level, Call&& call) {
    const auto given = [](const auto& source) { return source ? &*source : nullptr; };
    const LevelData& data = level.Data();
    switch (kind) {
        case 0:
            return call(&level.Config());
        case 1:
            return call(given(data.SourceLevelGenConfig));
        case 2:
            return call(given(data.SourceLevelGenInput));
        case 3:
            return call(given(data.SourceDeepModeLevelGenConfig));
        case 4:
            return call(given(data.SourceDeepModeLevelGenInput));
    }
    throw std::logic_error("Unhandled config override type " + std::to_string(kind) + " when finding src config!");
}

template <class T>
static std::optional<ConfigOverrideEntry> ToEntry(const Tiers<T>& field) {
    if constexpr (requires { ConfigOverrideEntry(field.Values()); }) return ConfigOverrideEntry(field.Values());
    return std::nullopt;
}
template <class T>
static std::optional<ConfigOverrideEntry> ToEntry(const T& field) {
    if constexpr (std::is_same_v<T, Fix32> || std::is_same_v<T, Fix64> || std::is_same_v<T, bool> ||
                  std::is_same_v<T, int32_t> || std::is_same_v<T, uint64_t>) {
        return ConfigOverrideEntry(std::in_place_type<T>, field);
    }
    return std::nullopt;
}

// Logs each field once, although the editor asks for the offers in every frame.
static void LogUnsupported(const std::string& type, const char* field) {
    static std::set<std::string> logged;
    if (logged.insert(field).second)
        Base::Log("OverrideEditor").Info("unsupported type: \"{}\" for field: {}", type, field);
}

static std::string ToOfferText(const ConfigOverrideEntry& entry) {
    return std::visit(
        []<class T>(const T& value) {
            if constexpr (std::is_same_v<T, Fix32> || std::is_same_v<T, Fix64>) {
                std::string text = fmt::format("{:.3f}", value.Double());
                text.erase(text.find_last_not_of('0') + 1);
                if (text.ends_with('.')) text.pop_back();
                return text == "-0" ? "0" : text;
            } else {
                return ToFieldText(value);
            }
        },
        entry);
}

ConfigOverrides::Overrides& OverrideEditor::GetRows(size_t kind) {
    return WithSource(kind, level, [this]<class Config>(const Config*) -> ConfigOverrides::Overrides& {
        return overrides.GetOverrides<Config>();
    });
}

void OverrideEditor::AddUsualRows() {
    auto& rows = overrides.GetOverrides<LevelConfig>();
    if (!rows.empty()) return;
    rows["LevelHeight"] = level.Config().LevelHeight;
    rows["GroundVisibilityStartFactor"] = level.Config().GroundVisibilityStartFactor;
}

std::vector<OverrideEditor::Offer> OverrideEditor::GetOffers(size_t kind, std::string_view search) {
    std::vector<Offer> offers;
    const auto& rows = GetRows(kind);
    WithSource(kind, level, [&]<class Config>(const Config* source) {
        const Config none{};
        Base::VisitFields(source ? *source : none, [&](const char* name, const auto& field) {
            if (!IsFound(name, search) || rows.contains(name)) return;
            auto value = ToEntry(field);
            if (!value) return LogUnsupported(FullName(typeid(field)), name);
            if (!source) std::visit([](auto& zero) { zero = {}; }, *value);
            offers.push_back({name, source ? fmt::format("{}: {}", name, ToOfferText(*value)) : name, *value});
        });
    });
    return offers;
}

}  // namespace Gushmere::Client
