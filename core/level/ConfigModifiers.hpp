#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"
#include "core/records/FieldRef.hpp"

// Named edits of rule records: what an upgrade, an offer or an occasion changes in the next level's rules. Edits don't
// commute; a list of them is applied front to back.
namespace Gushmere {

// Any record that has a field list and says its full name in RecordName.
class EditableRecord {
public:
    template <class Record>
    requires Base::HasFields<Record> EditableRecord(
        Record& record)  // implicit: an edit is applied to the record itself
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
    // Never throws: an edit that can't be applied is logged and leaves the field as it was.
    virtual void Apply(EditableRecord config) const = 0;
    virtual std::string ToString() const = 0;
};

struct ConfigReplacer : IConfigModifier {
    std::string Name;
    Fix32 Value;

    ConfigReplacer() = default;
    ConfigReplacer(std::string name, Fix32 value) : Name(std::move(name)), Value(value) {}
    void Apply(EditableRecord config) const override;
    std::string ToString() const override;
};

struct ConfigAdder : IConfigModifier {
    std::string Name;
    Fix32 Value;

    ConfigAdder() = default;
    ConfigAdder(std::string name, Fix32 value) : Name(std::move(name)), Value(value) {}
    void Apply(EditableRecord config) const override;
    std::string ToString() const override;
};

struct ConfigMultiplier : IConfigModifier {
    std::string Name;
    Fix32 Value;

    ConfigMultiplier() = default;
    ConfigMultiplier(std::string name, Fix32 value) : Name(std::move(name)), Value(value) {}
    void Apply(EditableRecord config) const override;
    std::string ToString() const override;
};

// Writes one tier of an array, which grows as needed: more tiers than before are then offered.
struct ConfigTierSetter : IConfigModifier {
    std::string Name;
    Fix32 Value;
    int32_t Tier = 0;

    ConfigTierSetter() = default;
    ConfigTierSetter(std::string name, Fix32 value, int32_t tier) : Name(std::move(name)), Value(value), Tier(tier) {}
    void Apply(EditableRecord config) const override;
    std::string ToString() const override;
};

// An edit as rule texts hold it. Type is "settier", "multiplier", "replacement" or "additive".
struct SerializableModifier {
    std::string Type;
    std::string Name;
    Fix32 Value;
    int32_t Tier = 0;

    std::unique_ptr<IConfigModifier> Deserialize() const;  // throws on another type
    GUSHMERE_SHOW(Type, Name, Value, Tier)
};

}  // namespace Gushmere
