/*
 * Unpacks recorded levels and sets up a bare level for tests to build on. The rule getters take
 * the configuration of a set's first recording, which Recordings has parsed and kept. BareLevel
 * fills in the level data first and then hands it over to the new level.
 */
#include "tests/core/level/Fixture.hpp"

#include <map>
#include <stdexcept>

#include "base/Binary.hpp"
#include "base/Files.hpp"
#include "core/records/Json.hpp"
#include "tests/folders/Folders.hpp"

namespace Gushmere::Testing {

std::string ReadPacked(const std::string& name) {
    const Base::Bytes bytes = Base::GzipDecompress(Base::ReadBytes(SourceFolder + "/tests/replays/" + name + ".gz"));
    return {bytes.begin(), bytes.end()};
}

// The entry is created before parsing, and isNew limits the parsing to a name's first use.
// Returned references stay valid, because a std::map does not move its entries.
const std::vector<TestData>& Recordings(std::string_view name) {
    static std::map<std::string, std::vector<TestData>> read;
    const auto [place, isNew] = read.try_emplace(std::string(name));
    if (isNew) place->second = FromJson<std::vector<TestData>>(ReadPacked(place->first + ".json"));
    return place->second;
}

// Returned by value, so a test can change its rules without touching the kept recording.
LevelConfig ClassicRules() { return Recordings("classic").front().ReplayData.Configuration; }
LevelConfig DeepRules() { return Recordings("deep").front().ReplayData.Configuration; }

std::unique_ptr<Level> BareLevel(const LevelConfig& rules, bool record) {
    auto data = std::make_unique<LevelData>(rules, LCPrng::GushmereClassic(7), std::nullopt);
    for (const int side : {-1, 1}) {
        Company& company = data->Companies.Add(0);
        company.Position = rules.LevelHalfWidth * side;
        company.OilEquilibrium = Fix32(2);
        company.PetrolEquilibrium = Fix32(3);
        company.WaterEquilibrium = Fix32(1);
        company.AllowProductSwitch = true;
    }
    data->Money = Fix64(100000);
    data->Initialized = true;
    return std::make_unique<Level>(std::move(data), rules, record, true, false);
}

}  // namespace Gushmere::Testing
