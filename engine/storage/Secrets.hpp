#pragma once
#include <chrono>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

// What nobody else may read, as a session's token: kept in the system's key store. Where there is none, or it doesn't
// open, secrets last as long as the program and are never written to a file.
//
// Nobody waits for the player to unlock his store: a locked one counts as empty, and what is set is written meanwhile.
class Secrets {
public:
    static inline std::chrono::milliseconds Patience{400};  // no frame waits longer for an answer
    // `owner` names the program in the key store. Empty: in memory only, as tests want it.
    explicit Secrets(std::string owner);
    ~Secrets();  // gives what is still to be written a moment

    std::string Get(std::string_view name);  // empty if there is none
    void Set(std::string_view name, const std::string& value);
    void Remove(std::string_view name) { Set(name, {}); }

private:
    class Store;
    std::shared_ptr<Store> store;  // null: not used
    std::map<std::string, std::string, std::less<>> values;
};

}  // namespace Engine
