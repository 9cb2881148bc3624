#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.hpp"
#include "client/devtools/FieldTexts.hpp"
#include "core/maths/Fix.hpp"
#include "core/records/Tiers.hpp"

// Rows that edit any record with a field list, inside a panel's Draw:
//
//   SearchField("search", search);
//   if (EditRecord(config, packaged, search)) isChanged = true;
//
// Fields whose kind has no editor have no row.
namespace Gushmere::Client {

// A widget for one value; its label is only its identity. True when the developer gave it another one: what is no such
// number changes nothing, and the old value comes back.
bool EditValue(const char* label, Fix32& value);
bool EditValue(const char* label, Fix64& value);
bool EditValue(const char* label, int32_t& value);
bool EditValue(const char* label, uint64_t& value);
bool EditValue(const char* label, bool& value);
bool EditValue(const char* label, std::string& value);
bool EditValue(const char* label, std::vector<Fix32>& value);  // a widget an entry, and buttons for more and fewer
bool EditValue(const char* label, std::vector<int32_t>& value);

template <class T>
bool EditValue(const char* label, Tiers<T>& value) {
    std::vector<T> list = value.Values();
    if (!EditValue(label, list)) return false;
    value = Tiers<T>(std::move(list));
    return true;
}

bool SearchField(const char* hint, std::string& search);  // as wide as there is room

// A table of name, value, and the packaged value, which a press brings back. Each row between the two calls below.
bool BeginFieldTable(const char* label);                      // false if nothing of it is seen: then no rows and no end
void BeginFieldRow(const char* name);                         // then comes the value's widget
bool EndFieldRow(bool differs, const std::string& packaged);  // true if the packaged value is wanted
void EndFieldTable();

template <class Record>
bool EditRecord(Record& record, const Record& packaged, std::string_view search = {}) {
    if (!BeginFieldTable("fields")) return false;
    bool isChanged = false;
    Base::VisitFields(record, [&]<class Field>(const char* name, Field& field) {
        if constexpr (requires { EditValue(name, field); }) {
            if (!IsFound(name, search)) return;
            const Field* old = nullptr;
            Base::VisitFields(packaged, [&](const char* other, const auto& value) {
                if constexpr (std::is_same_v<std::decay_t<decltype(value)>, Field>) {
                    if (std::string_view(other) == name) old = &value;
                }
            });
            BeginFieldRow(name);
            isChanged |= EditValue("value", field);
            std::string text;
            if constexpr (requires { ToFieldText(*old); }) {
                text = ToFieldText(*old);
            } else if constexpr (requires { ToFieldText(old->Values()); }) {
                text = ToFieldText(old->Values());
            } else {
                text = *old;
            }
            if (!EndFieldRow(!(field == *old), text)) return;
            field = *old;
            isChanged = true;
        }
    });
    EndFieldTable();
    return isChanged;
}

}  // namespace Gushmere::Client
