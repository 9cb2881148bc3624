#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenConfig.hpp"
#include "core/level/LevelGenInput.hpp"

namespace Gushmere::Client {

// The types of values, in the order of the variant below.
enum class OverrideType : uint8_t { FIX32, FIX64, BOOL, INT, FIX32_ARRAY, INT_ARRAY, ULONG };

using ConfigOverrideEntry =
    std::variant<Fix32, Fix64, bool, int32_t, std::vector<Fix32>, std::vector<int32_t>, uint64_t>;
inline OverrideType TypeOf(const ConfigOverrideEntry& entry) { return static_cast<OverrideType>(entry.index()); }
// For other editions.
inline bool IsArray(const ConfigOverrideEntry& entry) {
    return TypeOf(entry) == OverrideType::FIX32_ARRAY || TypeOf(entry) == OverrideType::INT_ARRAY;
}

// A developer's changes to rule records, by field name. They are stored in a file of the working folder.
//
//   overrides.GetOverrides<LevelConfig>()["RigPrice"] = Fix32(50);
//   overrides.ApplyConfigOverrides(config);
//
// Supports LevelConfig, LevelGenConfig, LevelGenInput, DeepModeLevelGenConfig and DeepModeLevelGenInput.
class ConfigOverrides {
public:
    using Overrides = std::map<std::string, ConfigOverrideEntry, std::less<>>;

    template <class Config>
    Overrides& GetOverrides() {
        return OverridesMapping[GetConfigIndex<Config>()];
    }
    // Applies the changes to a record. Fields that don't exist or have another type are logged and ignored.
    template <class Config>
    void ApplyConfigOverrides(Config& config) const;
    template <class Config>
    static void SetValue(std::string_view field, Config& config, const ConfigOverrideEntry& entry);

    void Save() const;
    // Reads the developer's changes to the rules from their file. Throws if the file is missing or damaged.
    static ConfigOverrides Load();
    static std::filesystem::path GetSaveFilePath() { return std::filesystem::current_path() / FILENAME; }

    static constexpr const char* FILENAME = "ConfigOverrides.json";
    static constexpr std::string_view TypeNames[] = {"LevelConfig", "LevelGenConfig", "LevelGenInput",
                                                     "DeepModeLevelGenConfig", "DeepModeLevelGenInput"};

private:
    template <class Config>
    static constexpr size_t GetConfigIndex() {
        if constexpr (std::is_same_v<Config, LevelConfig>) return 0;
        if constexpr (std::is_same_v<Config, LevelGenConfig>) return 1;
        if constexpr (std::is_same_v<Config, LevelGenInput>) return 2;
        if constexpr (std::is_same_v<Config, DeepModeLevelGenConfig>) return 3;
        if constexpr (std::is_same_v<Config, DeepModeLevelGenInput>) return 4;
        throw "no such type";
    }
    Overrides OverridesMapping[std::size(TypeNames)];
};

}  // namespace Gushmere::Client
