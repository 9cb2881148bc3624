#pragma once
#include <map>
#include <string>
#include <string_view>

namespace Engine {

// What nobody else may read, as a session's token: kept in the system's key store. Where there is none, or it doesn't
// open, secrets last as long as the program and are never written to a file.
class Secrets {
public:
    // `owner` names the program in the key store. Empty: in memory only, as tests want it.
    explicit Secrets(std::string owner) : owner(std::move(owner)) {}

    std::string Get(std::string_view name);  // empty if there is none
    void Set(std::string_view name, const std::string& value);
    void Remove(std::string_view name) { Set(name, {}); }

private:
    bool UsesStore();
    std::string owner;
    std::map<std::string, std::string, std::less<>> values;
    bool isStoreBroken = false;
};

}  // namespace Engine
