#pragma once
#include <initializer_list>
#include <stdexcept>
#include <utility>
#include <vector>

namespace Gushmere {

// An array in a rule record with one entry for each tier, buyer, month and so on. It may be absent (null in JSON),
// which the rules treat like an empty array. Reading past the end throws, since rule texts come from files.
template <class T>
class Tiers {
public:
    Tiers() = default;
    Tiers(std::initializer_list<T> values) : present(true), values(values) {}
    explicit Tiers(std::vector<T> list) : present(true), values(std::move(list)) {}

    bool Present() const { return present; }
    int Count() const { return static_cast<int>(values.size()); }
    bool Empty() const { return values.empty(); }
    const T& operator[](int index) const {
        if (static_cast<size_t>(index) >= values.size()) throw std::out_of_range("No such entry in a rule array");
        return values[static_cast<size_t>(index)];
    }
    // Returns the entry of a tier, or the last entry for higher tiers.
    const T& AtOrLast(int tier) const { return (*this)[tier < Count() ? tier : Count() - 1]; }
    const std::vector<T>& Values() const { return values; }
    auto begin() const { return values.begin(); }
    auto end() const { return values.end(); }
    friend bool operator==(const Tiers&, const Tiers&) = default;

private:
    bool present = false;
    std::vector<T> values;
};

}  // namespace Gushmere
