#pragma once
#include <concepts>
#include <type_traits>
#include <utility>

namespace Gushmere {

// What a message says beyond its protocol. Empty, it isn't written: then the text is as peers have always known it.
template <class T>
struct Addition {
    T Value{};

    Addition() = default;
    template <std::convertible_to<T> From>
    requires(!std::same_as<std::decay_t<From>, Addition>) Addition(From&& value) : Value(std::forward<From>(value)) {}
    operator const T&() const { return Value; }
};

}  // namespace Gushmere
