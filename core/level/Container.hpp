#pragma once
#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"

namespace Gushmere {

enum class ResourceType { Oil = 0, Gas = 1, Water = 2, Petrol = 3 };

// An amount of each fluid. It has no limits of its own; the rules that move fluids keep the amounts in range.
struct Container {
    Fix64 Oil;
    Fix64 Gas;
    Fix64 Water;
    Fix64 Petrol;

    static constexpr Container Empty() { return {}; }
    static constexpr Container OilSupply(Fix64 amount) { return {amount, {}, {}, {}}; }
    static constexpr Container GasSupply(Fix64 amount) { return {{}, amount, {}, {}}; }
    static constexpr Container WaterSupply(Fix64 amount) { return {{}, {}, amount, {}}; }
    static constexpr Container PetrolSupply(Fix64 amount) { return {{}, {}, {}, amount}; }

    friend constexpr bool operator==(const Container&, const Container&) = default;
    friend constexpr Container operator+(const Container& a, const Container& b) {
        return {a.Oil + b.Oil, a.Gas + b.Gas, a.Water + b.Water, a.Petrol + b.Petrol};
    }
    friend constexpr Container operator-(const Container& a, const Container& b) {
        return {a.Oil - b.Oil, a.Gas - b.Gas, a.Water - b.Water, a.Petrol - b.Petrol};
    }
    friend constexpr Container operator*(const Container& c, Fix64 f) {
        return {c.Oil * f, c.Gas * f, c.Water * f, c.Petrol * f};
    }
    friend constexpr Container operator*(Fix64 f, const Container& c) { return c * f; }
    friend constexpr Container operator/(const Container& c, Fix64 f) {
        return {c.Oil / f, c.Gas / f, c.Water / f, c.Petrol / f};
    }
    constexpr Container& operator+=(const Container& other) { return *this = *this + other; }
    constexpr Container& operator-=(const Container& other) { return *this = *this - other; }

    GUSHMERE_SHOW(Oil, Gas, Water, Petrol)
};

// Points to one of a container's fluids, for code that treats all fluids alike.
using Fluid = Fix64 Container::*;

}  // namespace Gushmere
