#pragma once
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Engine {

// The player's settings, which are kept from run to run. Changes are written in the background if there is a
// FileWriter, which also retries failed writes, and otherwise at once.
class Preferences {
public:
    // If `isRequired` is false, a failure to write the file is ignored, and neither delays other files nor is retried.
    explicit Preferences(std::filesystem::path file, bool isRequired = true);

    // These methods return `otherwise` if the value is missing or has another type.
    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetString(std::string_view key, std::string_view otherwise = {}) const;
    bool Has(std::string_view key) const { return values.contains(key); }
    std::vector<std::string> ListStrings(std::string_view prefix) const;  // the values of all keys with this prefix

    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    void SetString(std::string_view key, std::string_view value);
    void Remove(std::string_view key);

    // Reads the settings again if another folder has taken the place of theirs, for example because its drive was
    // connected after the start. Until then, they aren't written there. Returns whether there were any. If it is the
    // same drive, which was only connected again, its settings are replaced by the current ones.
    bool ReadReplacement();

private:
    using Value = std::variant<int, float, std::string>;
    void Set(std::string_view key, Value value);
    void Read();
    void Save();

    std::filesystem::path file;
    bool isRequired;
    // Identifies the folder whose settings were read. Shared with the FileWriter, which may exist longer.
    std::shared_ptr<std::atomic<uint64_t>> folder = std::make_shared<std::atomic<uint64_t>>(0);
    std::map<std::string, Value, std::less<>> values, saved;  // `saved`: as last read from the folder or written there
};

}  // namespace Engine
