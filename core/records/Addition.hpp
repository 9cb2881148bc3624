#pragma once
#include <concepts>
#include <type_traits>
#include <utility>

namespace Gushmere {

// An optional field that extends a message's original format. It isn't written while it has its default value, so that
// other programs still get the original format.
template <class T>
struct Addition {
    T Value{};

    Addition() = default;
    template <std::convertible_to<T> From>
    requires(!std::same_as<std::decay_t<From>, Addition>) Addition(From&& value) : Value(std::forward<From>(value)) {}
    operator const T&() const { return Value; }
};

}  // namespace Gushmere
