#pragma once
#include <chrono>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

// Keeps secrets such as session tokens in the system's key store. If there is no key store, or it can't be opened,
// secrets are kept in memory until the program ends. They are never written to a file.
//
// The game never waits until the player unlocks the store: a locked store counts as empty. If it already contains a
// secret of the game, new ones are then only kept in memory, because writing them would ask the player to unlock the
// store at every start.
class Secrets {
public:
    static inline std::chrono::milliseconds Patience{400};  // the longest time that Get waits
    // `owner` is the program's name in the key store. If it is empty, secrets are only kept in memory, as in tests.
    explicit Secrets(std::string owner);
    ~Secrets();  // waits briefly for values that are still being written

    std::string Get(std::string_view name);  // returns an empty text if there is no such secret
    void Set(std::string_view name, const std::string& value);
    void Remove(std::string_view name) { Set(name, {}); }

private:
    class Store;
    std::shared_ptr<Store> store;  // null if the system's key store isn't used
    std::map<std::string, std::string, std::less<>> values;
};

}  // namespace Engine
