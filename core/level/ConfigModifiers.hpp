#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"
#include "core/records/FieldRef.hpp"

// Edits of single fields in rule records, identified by name. Upgrades, offers and the years of a campaign use them to
// change the next level's rules. The order of a list of edits matters.
namespace Gushmere {

// Refers to any record that has a field list and a RecordName.
class EditableRecord {
public:
    template <class Record>
    requires Base::HasFields<Record> EditableRecord(Record& record)  // implicit, so that records can be passed directly
        : name(Record::RecordName), record(&record), find([](void* where, std::string_view fieldName) {
              return FindField(*static_cast<Record*>(where), fieldName);
          }) {}

    std::string_view Name() const { return name; }
    FieldRef Find(std::string_view fieldName) const { return find(record, fieldName); }

private:
    std::string_view name;
    void* record;
    FieldRef (*find)(void*, std::string_view);
};

class IConfigModifier {
public:
    virtual ~IConfigModifier() = default;
    // Applies the edit to the rules. An edit that can't be applied is logged and changes nothing.
    virtual void Apply(EditableRecord config) const = 0;
    virtual std::string ToString() const = 0;
};

// An edit of the field with the given name. `Value` is the new value or the operand.
struct ConfigEdit : IConfigModifier {
    std::string Name;
    Fix32 Value;

    ConfigEdit() = default;
    ConfigEdit(std::string name, Fix32 value) : Name(std::move(name)), Value(value) {}
};

struct ConfigReplacer : ConfigEdit {
    using ConfigEdit::ConfigEdit;
    void Apply(EditableRecord config) const override;
    std::string ToString() const override;
};

struct ConfigAdder : ConfigEdit {
    using ConfigEdit::ConfigEdit;
    void Apply(EditableRecord config) const override;
    std::string ToString() const override;
};

struct ConfigMultiplier : ConfigEdit {
    using ConfigEdit::ConfigEdit;
    void Apply(EditableRecord config) const override;
    std::string ToString() const override;
};

// Sets one tier of an array and extends the array if necessary, which makes additional tiers available.
struct ConfigTierSetter : ConfigEdit {
    int32_t Tier = 0;

    ConfigTierSetter() = default;
    ConfigTierSetter(std::string name, Fix32 value, int32_t tier) : ConfigEdit(std::move(name), value), Tier(tier) {}
    void Apply(EditableRecord config) const override;
    std::string ToString() const override;
};

// An edit in the form that rule texts use. Type is "settier", "multiplier", "replacement" or "additive".
struct SerializableModifier {
    GUSHMERE_MEMBERS((std::string, Type), (std::string, Name), (Fix32, Value), (int32_t, Tier))

    std::unique_ptr<IConfigModifier> Deserialize() const;  // throws if Type is unknown
};

}  // namespace Gushmere
