#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.hpp"
#include "client/devtools/FieldTexts.hpp"
#include "core/maths/Fix.hpp"
#include "core/records/Tiers.hpp"

// Rows for editing the fields of any record, for use in a panel's Draw:
//
//   SearchField("search", search);
//   if (EditRecord(config, packaged, search)) isChanged = true;
//
// Fields of unsupported types are left out.
namespace Gushmere::Client {

// Shows a widget for editing a value. The label isn't shown, but identifies the widget. Returns true if the value was
// changed. Invalid input is discarded.
bool EditValue(const char* label, Fix32& value);
bool EditValue(const char* label, Fix64& value);
bool EditValue(const char* label, int32_t& value);
bool EditValue(const char* label, uint64_t& value);
bool EditValue(const char* label, bool& value);
bool EditValue(const char* label, std::string& value);
// Shows one widget per entry, and buttons to add and remove entries. Returns whether the player has changed anything.
bool EditValue(const char* label, std::vector<Fix32>& value);
bool EditValue(const char* label, std::vector<int32_t>& value);

template <class T>
bool EditValue(const char* label, Tiers<T>& value) {
    std::vector<T> list = value.Values();
    if (!EditValue(label, list)) return false;
    value = Tiers<T>(std::move(list));
    return true;
}

bool SearchField(const char* hint, std::string& search);  // shows a search field that uses the available width

// Begins a table with the name, the current value and the original value of each field. Clicking the original value
// restores it. Each row is enclosed by BeginFieldRow and EndFieldRow.
bool BeginFieldTable(const char* label);  // returns false if the table isn't visible; then add no rows and don't end it
void BeginFieldRow(const char* name);     // begins a row; must be followed by the value's widget
bool EndFieldRow(bool differs, const std::string& packaged);  // returns true if the original value was clicked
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
