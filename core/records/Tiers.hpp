#pragma once
#include <initializer_list>
#include <stdexcept>
#include <utility>
#include <vector>

namespace Gushmere {

// An array of a rule record: one entry a tier, buyer, month ... It may be absent, which isn't the same as empty in a
// rule text but counts as empty in the rules. Reading past the end throws: rule texts come from files.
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
    // The entry of a tier, the last one for tiers beyond the end.
    const T& UpTo(int tier) const { return (*this)[tier < Count() ? tier : Count() - 1]; }
    const std::vector<T>& Values() const { return values; }
    auto begin() const { return values.begin(); }
    auto end() const { return values.end(); }
    friend bool operator==(const Tiers&, const Tiers&) = default;

private:
    bool present = false;
    std::vector<T> values;
};

}  // namespace Gushmere
