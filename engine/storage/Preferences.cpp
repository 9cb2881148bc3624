#include "engine/storage/Preferences.hpp"

#include <sys/stat.h>

#include <nlohmann/json.hpp>
#include <utility>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "engine/storage/FileWriter.hpp"
#include "engine/storage/SealedJson.hpp"

namespace Engine {

// Returns the path of the backup, which contains the state before the last change. It is read if the file itself is
// damaged.
static std::filesystem::path GetBackup(const std::filesystem::path& file) {
    return file.parent_path() / (file.stem().string() + "_backup.json");
}

static void Replace(const std::filesystem::path& file, std::string_view contents) {
    const bool isCopy = !ReadSealed(file).is_null();  // a damaged file must not become the backup
    Base::WriteFileSafely(file, contents, isCopy ? GetBackup(file) : std::filesystem::path());
}

static void ReplaceIfPossible(const std::filesystem::path& file, std::string_view contents) {
    try {
        Replace(file, contents);
    } catch (const std::exception& error) {
        Base::Log("Preferences").Info("{} isn't saved: {}", file.string(), error.what());
    }
}

// Returns a number that identifies the file's folder on all disks, or 0 if there is no such folder.
static uint64_t IdentifyFolder(const std::filesystem::path& file) {
    struct stat found {};
    return ::stat(file.parent_path().c_str(), &found) == 0 ? found.st_ino ^ static_cast<uint64_t>(found.st_dev) << 40
                                                           : 0;
}

Preferences::Preferences(std::filesystem::path path, bool isRequired) : file(std::move(path)), isRequired(isRequired) {
    if (FileWriter* writer = FileWriter::GetCurrent()) writer->Flush();
    std::error_code ignored;
    std::filesystem::create_directories(file.parent_path(), ignored);
    Read();
}

bool Preferences::ReadReplacement() {
    if (*folder == IdentifyFolder(file)) return false;
    if (std::filesystem::exists(file)) {
        const auto before = saved, current = std::exchange(values, {});
        Read();
        if (values == before) {
            values = current;
            Save();
        }
        return true;
    }
    *folder = IdentifyFolder(file);
    Save();
    return false;
}

void Preferences::Read() {
    *folder = IdentifyFolder(file);
    nlohmann::json json = ReadSealed(file);
    if (json.is_null()) {
        if (std::filesystem::exists(file)) {
            Base::Log("Preferences").Error("{} is damaged and will be renamed", file.string());
            try {
                Base::SetAside(file);
            } catch (const std::exception& error) {
                Base::Log("Preferences").Error("The damaged file can't be renamed: {}", error.what());
            }
        }
        json = ReadSealed(GetBackup(file));
    }
    for (auto item = json.begin(); item != json.end(); ++item) {
        if (item->is_number_integer())
            values[item.key()] = item->get<int>();
        else if (item->is_number())
            values[item.key()] = item->get<float>();
        else if (item->is_string())
            values[item.key()] = item->get<std::string>();
    }
    saved = values;
}

int Preferences::GetInt(std::string_view key, int otherwise) const {
    const auto found = values.find(key);
    const int* value = found == values.end() ? nullptr : std::get_if<int>(&found->second);
    return value ? *value : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) const {
    const auto found = values.find(key);
    const float* value = found == values.end() ? nullptr : std::get_if<float>(&found->second);
    return value ? *value : otherwise;
}

std::string Preferences::GetString(std::string_view key, std::string_view otherwise) const {
    const auto found = values.find(key);
    const std::string* value = found == values.end() ? nullptr : std::get_if<std::string>(&found->second);
    return value ? *value : std::string(otherwise);
}

std::vector<std::string> Preferences::ListStrings(std::string_view prefix) const {
    std::vector<std::string> found;
    for (auto next = values.lower_bound(prefix); next != values.end() && next->first.starts_with(prefix); ++next) {
        if (const auto* value = std::get_if<std::string>(&next->second)) found.push_back(*value);
    }
    return found;
}

void Preferences::SetInt(std::string_view key, int value) { Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { Set(key, value); }
void Preferences::SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

void Preferences::Remove(std::string_view key) {
    if (const auto found = values.find(key); found != values.end()) {
        values.erase(found);
        Save();
    }
}

void Preferences::Set(std::string_view key, Value value) {
    const auto found = values.find(key);
    if (found != values.end() && found->second == value) return;
    values.insert_or_assign(std::string(key), std::move(value));
    Save();
}

void Preferences::Save() {
    if (*folder == 0 || *folder != IdentifyFolder(file)) return;
    saved = values;
    nlohmann::json json = nlohmann::json::object();
    for (const auto& [key, value] : values) {
        std::visit([&, name = &key](const auto& held) { json[*name] = held; }, value);
    }
    try {
        const std::string text = Seal(std::move(json));
        FileWriter* writer = FileWriter::GetCurrent();
        if (!writer) return Replace(file, text);
        // Checks the folder again, because a failed write may be repeated after the folder was replaced.
        writer->Write(file, text,
                      [folder = folder, isRequired = isRequired](const auto& path, std::string_view contents) {
                          if (*folder == IdentifyFolder(path))
                              (isRequired ? Replace : ReplaceIfPossible)(path, contents);
                      });
    } catch (const std::exception& error) {
        Base::Log("Preferences").Error("Settings aren't saved: {}", error.what());
    }
}

}  // namespace Engine
