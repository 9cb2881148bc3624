#pragma once
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Gushmere::Client {

// A map from names to values that keeps the order of its entries, as in the content file. Names are unique.
template <class Value>
class SerializableDictionary {
public:
    using Pair = std::pair<std::string, Value>;

    void Add(std::string key, Value value) {
        if (!places.emplace(key, pairs.size()).second)
            throw std::invalid_argument("An item with the same key has already been added. Key: " + key);
        pairs.emplace_back(std::move(key), std::move(value));
    }
    // Adds an entry or replaces its value.
    void Set(std::string key, Value value) {
        if (Value* there = Find(key)) {
            *there = std::move(value);
        } else {
            Add(std::move(key), std::move(value));
        }
    }
    const Value* Find(std::string_view key) const {
        const auto found = places.find(key);
        return found == places.end() ? nullptr : &pairs[found->second].second;
    }
    Value* Find(std::string_view key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
    bool Contains(std::string_view key) const { return places.contains(key); }
    // Returns the value for a key. Throws an exception with the key if there is no such entry.
    const Value& At(std::string_view key) const {
        if (const Value* found = Find(key)) return *found;
        throw std::out_of_range("The given key was not present in the dictionary: " + std::string(key));
    }

    size_t Count() const { return pairs.size(); }
    void Clear() {
        pairs.clear();
        places.clear();
    }
    auto begin() const { return pairs.begin(); }
    auto end() const { return pairs.end(); }

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::vector<Pair> pairs;
    std::unordered_map<std::string, size_t, Hash, std::equal_to<>> places;
};

}  // namespace Gushmere::Client
