/*
 * Edits one field of a rule record, found by its name at run time. Each Apply looks the field up,
 * gets a typed pointer into the record and writes the new value through it. The helpers throw
 * before anything is written, and ApplyLogged turns the exception into a log entry. Deserialize
 * creates these edits from rule texts and, unlike Apply, lets its exception reach the caller.
 */
#include "core/level/ConfigModifiers.hpp"

#include <stdexcept>
#include <vector>

#include "base/Log.hpp"
#include "core/records/JsonFields.hpp"

GUSHMERE_JSON_RECORD(Gushmere::SerializableModifier)
GUSHMERE_JSON_RECORD(std::vector<Gushmere::SerializableModifier>)

namespace Gushmere {
namespace {

constexpr int32_t MaxTiers = 4096;  // limits the memory that a faulty rule text can claim

FieldRef Find(EditableRecord config, const std::string& name) {
    const FieldRef field = config.Find(name);
    if (std::holds_alternative<std::monostate>(field)) {
        throw std::invalid_argument(std::string(config.Name()) + " does not contain the field " + name);
    }
    return field;
}

// Returns a reference into the record itself, so assigning to the result changes the rules. The
// type must match exactly: an int32_t field isn't converted for a Fix32 request.
template <class Wanted>
Wanted& As(const FieldRef& field, const char* reason) {
    Wanted* const* pointer = std::get_if<Wanted*>(&field);
    if (!pointer) throw std::invalid_argument(reason);
    return **pointer;
}

// Changes a number in a rule record. Integers are converted to fixed-point numbers, edited and rounded down.
template <class Operation>
void Change(EditableRecord config, const std::string& name, Operation operation) {
    const FieldRef field = Find(config, name);
    // Rounding follows every single edit, so multiplying 5 by 1.5 twice gives 7 and then 10, while
    // one edit by 2.25 gives 11.
    if (int32_t* const* number = std::get_if<int32_t*>(&field)) {
        **number = Fix32::FloorToInt(operation(Fix32(**number)));
    } else {
        Fix32& value = As<Fix32>(field, "Only numbers can be added to or multiplied.");
        value = operation(value);
    }
}

template <class Edit>
void ApplyLogged(const char* logger, const std::string& name, Edit edit) {
    try {
        edit();
    } catch (const std::exception& error) {
        Base::Log(logger).Error("Could not apply modifier {} {}", name, error.what());
    }
}

}  // namespace

void ConfigReplacer::Apply(EditableRecord config) const {
    ApplyLogged("ConfigReplacer", Name,
                [&] { As<Fix32>(Find(config, Name), "Only fixed-point numbers can be replaced.") = Value; });
}

void ConfigAdder::Apply(EditableRecord config) const {
    ApplyLogged("ConfigAdder", Name, [&] { Change(config, Name, [&](Fix32 old) { return Value + old; }); });
}

void ConfigMultiplier::Apply(EditableRecord config) const {
    ApplyLogged("ConfigMultiplier", Name, [&] { Change(config, Name, [&](Fix32 old) { return Value * old; }); });
}

void ConfigTierSetter::Apply(EditableRecord config) const {
    ApplyLogged("ConfigTierSetter", Name, [&] {
        auto& tiers = As<Tiers<Fix32>>(Find(config, Name), "Only arrays of fixed-point numbers have tiers.");
        if (!tiers.Present()) throw std::invalid_argument("The array is absent.");
        // Tested before the cast below, which would turn a negative tier into a huge index. The
        // highest tier accepted is 4095.
        if (Tier < 0 || Tier >= MaxTiers) throw std::out_of_range("No such tier.");
        // Works on a copy, so that a failure while extending it leaves the record's array as it
        // was.
        std::vector<Fix32> values = tiers.Values();
        const auto index = static_cast<size_t>(Tier);
        // Setting tier 4 of an array with two tiers extends it to five entries; 2 and 3 then hold
        // default values.
        if (values.size() <= index) values.resize(index + 1);
        values[index] = Value;
        tiers = Tiers<Fix32>(std::move(values));
    });
}

std::string ConfigReplacer::ToString() const { return Name + " = " + Value.ToString(); }
std::string ConfigAdder::ToString() const { return Name + " +" + Value.ToString(); }
std::string ConfigMultiplier::ToString() const { return Name + " x" + Value.ToString(); }
std::string ConfigTierSetter::ToString() const { return Name + " listadd " + Value.ToString(); }

// Type is compared exactly, including case. Tier is used only by "settier".
std::unique_ptr<IConfigModifier> SerializableModifier::Deserialize() const {
    if (Type == "settier") return std::make_unique<ConfigTierSetter>(Name, Value, Tier);
    if (Type == "multiplier") return std::make_unique<ConfigMultiplier>(Name, Value);
    if (Type == "replacement") return std::make_unique<ConfigReplacer>(Name, Value);
    if (Type == "additive") return std::make_unique<ConfigAdder>(Name, Value);
    throw std::logic_error("Modifier.Type(" + Type + ") did not match anything. Modifier name: '" + Name + "'");
}

}  // namespace Gushmere
