#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"
#include "core/records/Tiers.hpp"

namespace Gushmere {

// A pointer to a field of a rule record, found by name; monostate if the record has no such field or its type isn't
// supported.
using FieldRef = std::variant<std::monostate, Fix32*, Fix64*, int32_t*, uint64_t*, bool*, std::string*, Tiers<Fix32>*,
                              Tiers<int32_t>*>;

// Finds a field by its exact, case-sensitive name.
template <class Record>
FieldRef FindField(Record& record, std::string_view name) {
    FieldRef found;
    Base::VisitFields(record, [&](const char* fieldName, auto& field) {
        if constexpr (std::is_constructible_v<FieldRef, decltype(&field)>) {
            if (name == fieldName) found = &field;
        }
    });
    return found;
}

}  // namespace Gushmere
