/*
 * Finds fields that the byte layout of a stored record omits. Each record type is filled with
 * values that aren't defaults, written, read back and compared as JSON. An omitted field returns
 * with its default and appears as a difference.
 */
#include "core/campaign/CampaignRecords.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/multiplayer/OccasionRecap.hpp"
#include "core/records/JsonFields.hpp"
#include "tests/Test.hpp"

using namespace Gushmere;

namespace {

// Gives a value, or all fields of a record, a content that differs from the default.
template <class T>
void Fill(T& value) {
    // The order of the cases matters: strings and maps are ranges too, so they have to be handled
    // before the general range case.
    if constexpr (std::is_same_v<T, std::string>) {
        value = "text";
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
        value = static_cast<T>(1);
    } else if constexpr (JsonFields::IsOptional<T>) {
        Fill(value.emplace());
    } else if constexpr (JsonFields::IsAddition<T>) {
        Fill(value.Value);
    } else if constexpr (JsonFields::IsMap<T>) {
        Fill(value["key"]);
    } else if constexpr (JsonFields::IsRange<T>) {
        typename T::value_type item{};
        Fill(item);
        value.push_back(std::move(item));
    } else {
        Base::VisitFields(value, [](const char*, auto& field) { Fill(field); });
    }
}

// clearUnstored resets the fields that the layout leaves out on purpose. It runs before writing,
// so that both sides of the comparison contain the default there.
template <class Record>
void CheckStored(void (*clearUnstored)(Record&) = [](Record&) {}) {
    Record record;
    Fill(record);
    clearUnstored(record);
    Base::BinaryWriter writer;
    Write(writer, record);
    Base::BinaryReader reader(writer.Data());
    const auto read = Stored::Read<Record>(reader);
    CHECK(reader.AtEnd());
    // The difference is a JSON patch. It is an empty array if the records are equal, and otherwise
    // a failure shows the paths of the differing fields.
    CHECK(nlohmann::ordered_json::diff(JsonFields::Write(record), JsonFields::Write(read)).dump() == "[]");
}

}  // namespace

TEST_CASE("every field of a stored record is in its layout") {
    using namespace Campaign;
    CheckStored<LevelStats>([](auto& stats) { stats.Screenshot.clear(); });
    CheckStored<LevelGenInput>([](auto& input) { input.Artifact.clear(); });
    CheckStored<DeepModeLevelGenInput>();
    CheckStored<TenantLevelInput>();
    CheckStored<LevelCommand>();
    CheckStored<CampaignData>([](auto& data) { data.TotalCampaignStats->Screenshot.clear(); });
    CheckStored<SaloonModifier>();
    CheckStored<SaloonOfferDefinition>([](auto& definition) { definition.StartingOccasion = {}; });
    CheckStored<Multiplayer::Models::OccasionRecap>();
}
