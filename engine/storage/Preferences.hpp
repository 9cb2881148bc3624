#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace Engine {

// Writes a whole file or none of it: through a temporary one beside it, synced and renamed. Throws if the disk is full.
// What the file held before is kept under the other name, if one is given; at every moment one of the two is whole.
void WriteFileSafely(const std::filesystem::path& file, std::string_view bytes,
                     const std::filesystem::path& previous = {});

// The player's settings, kept from run to run. Each change is written at once; a failed write is logged and the value
// still holds for this run.
class Preferences {
public:
    explicit Preferences(std::filesystem::path file);

    // The default also when a value of another kind is stored.
    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetString(std::string_view key, std::string_view otherwise = {}) const;
    bool Has(std::string_view key) const { return values.contains(key); }

    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    void SetString(std::string_view key, std::string_view value);
    void Remove(std::string_view key);

private:
    using Value = std::variant<int, float, std::string>;
    void Set(std::string_view key, Value value);
    void Save() const;

    std::filesystem::path file;
    std::map<std::string, Value, std::less<>> values;
};

}  // namespace Engine
