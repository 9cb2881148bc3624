/*
 * Flattens a level's state into a sequence of 64-bit numbers, each with its field path and list
 * indices, and hashes the sequence or compares two of them. Walker recurses through the state and
 * calls a sink for each number; the public functions differ in what they do with these numbers.
 * The order of the visit matters: reordering fields can change HashLevel's result for the same
 * state.
 */
#include "core/level/LevelHash.hpp"

#include <map>
#include <type_traits>

namespace Gushmere {
namespace {

// The result depends on the order of the values. For a given hash, different values always give
// different results, because the odd factor and the shifted XOR can both be undone. The shift
// brings high bits down, which the multiplication can't do.
uint64_t Mix(uint64_t hash, uint64_t value) {
    hash = (hash ^ value) * 0x9E3779B97F4A7C15u;
    return hash ^ (hash >> 32);
}

// Visits every number of a state and passes it to the sink with its location: the field names and, in `indices`, the
// objects' indices.
template <class Sink>
class Walker {
public:
    explicit Walker(Sink& sink) : sink(sink) {}

    // The first matching branch wins. The string test must come before the one for begin(), which
    // a string would pass too.
    template <class T>
    void Walk(const T& value) {
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
            sink(path, indices, static_cast<uint64_t>(value));
        } else if constexpr (std::is_same_v<T, std::string>) {
            uint64_t hash = value.size();
            // The cast makes bytes above 127 hash alike whether char is signed or not.
            for (const char letter : value) hash = Mix(hash, static_cast<unsigned char>(letter));
            Walk(hash);
        } else if constexpr (std::is_same_v<T, Ground>) {
            Walk(value.Cells());
        } else if constexpr (requires { T::Fields(value, *this); }) {
            const auto step = [&](const char* name, const auto& field) { Step(name, field); };
            T::Fields(value, step);
            if constexpr (requires { T::Answers(value, step); }) T::Answers(value, step);
            if constexpr (requires { T::Hidden(value, step); }) T::Hidden(value, step);
        } else if constexpr (requires { value.begin(); }) {
            uint64_t count = 0;
            for (const auto& item : value) {
                indices.push_back(count++);
                if constexpr (std::is_same_v<T, std::vector<bool>>) {
                    Walk(static_cast<bool>(item));
                } else {
                    Walk(item);
                }
                indices.pop_back();
            }
            // An empty list still yields its count, so it leaves a trace in the hash.
            Step("Count", count);
        } else {  // the value is an optional or a pointer
            Step("Present", static_cast<bool>(value));
            if (value) Walk(*value);
        }
    }

private:
    template <class T>
    void Step(const char* name, const T& field) {
        const size_t length = path.size();
        if (!path.empty()) path += '.';
        path += name;
        Walk(field);
        // Cuts the path back to the parent's, so that "Wells.Supply" becomes "Wells" again before
        // the next field is added.
        path.resize(length);
    }

    Sink& sink;
    std::string path;
    std::vector<uint64_t> indices;
};

template <class Sink>
void WalkLevel(const LevelData& data, Sink sink) {
    Walker<Sink>(sink).Walk(data);
}

struct Leaf {
    std::string Path;
    std::vector<uint64_t> Indices;
    uint64_t Value;
    std::string ToString() const {
        std::string text = Path;
        for (const uint64_t index : Indices) text.append("[").append(std::to_string(index)).append("]");
        return text;
    }
};

std::vector<Leaf> LeavesOf(const LevelData& data) {
    std::vector<Leaf> leaves;
    WalkLevel(data, [&](const std::string& path, const std::vector<uint64_t>& indices, uint64_t value) {
        leaves.push_back({path, indices, value});
    });
    return leaves;
}

}  // namespace

uint64_t HashLevel(const LevelData& data) {
    uint64_t hash = 0;
    WalkLevel(data, [&](const std::string&, const std::vector<uint64_t>&, uint64_t value) { hash = Mix(hash, value); });
    return hash;
}

FieldHashes HashLevelFields(const LevelData& data) {
    FieldHashes hashes;
    std::map<std::string, size_t, std::less<>> places;
    WalkLevel(data, [&](const std::string& path, const std::vector<uint64_t>&, uint64_t value) {
        // Indices are ignored, so all objects share the entry of their path. The map keeps
        // positions instead of pointers, because emplace_back can move the entries. Fields of
        // objects in an empty list get no entry.
        const auto [place, isNew] = places.try_emplace(path, hashes.size());
        if (isNew) hashes.emplace_back(path, 0);
        uint64_t& hash = hashes[place->second].second;
        hash = Mix(hash, value);
    });
    return hashes;
}

std::string FirstDifference(const LevelData& one, const LevelData& other) {
    const std::vector<Leaf> a = LeavesOf(one);
    const std::vector<Leaf> b = LeavesOf(other);
    for (size_t i = 0; i < a.size() && i < b.size(); ++i) {
        // If one list has 2 items and the other 3, the first walk goes on to Count while the
        // second visits item [2], so the locations differ here.
        if (a[i].Path != b[i].Path || a[i].Indices != b[i].Indices) {
            return a[i].ToString() + " / " + b[i].ToString() + ": lists of different length";
        }
        if (a[i].Value != b[i].Value) {
            // The signed cast prints a negative number as such, not as a huge unsigned one.
            return a[i].ToString() + ": " + std::to_string(static_cast<int64_t>(a[i].Value)) + " / " +
                   std::to_string(static_cast<int64_t>(b[i].Value));
        }
    }
    return a.size() == b.size() ? "" : "lists of different length";
}

}  // namespace Gushmere
