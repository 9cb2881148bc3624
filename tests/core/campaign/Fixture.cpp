/*
 * Loads definitions, rules and JSON data from the tests folder and builds campaigns from them. All
 * reading goes through ReadBytes, which puts the folder before a relative path. A campaign that is
 * requested by name takes the same way as one whose definition a test has edited: the definition
 * is loaded, then a new campaign is generated from it and a seed.
 */
#include "tests/core/campaign/Fixture.hpp"

#include <stdexcept>

#include "base/Files.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/records/Json.hpp"
#include "tests/folders/Folders.hpp"

namespace Gushmere::Testing {
namespace {

Base::Bytes ReadBytes(const std::string& path) { return Base::ReadBytes(SourceFolder + "/tests/" + path); }

}  // namespace

std::string ReadRuleText(const std::string& path) {
    const Base::Bytes bytes = ReadBytes("core/campaign/rules/" + path + ".json");
    return {bytes.begin(), bytes.end()};
}

nlohmann::json ReadCampaignData(const std::string& name) {
    const Base::Bytes bytes = ReadBytes("core/campaign/" + name);
    return nlohmann::json::parse(name.ends_with(".gz") ? Base::GzipDecompress(bytes) : bytes);
}

Campaign::Campaign TestCampaign(const std::string& name) {
    // The loader asks for paths that begin with "Configs/", which is cut off here, so "Configs/x"
    // is read from core/campaign/rules/x.json.
    return Campaign::LoadCampaign(
        name, [](const std::string& path) { return ReadRuleText(path.substr(std::string_view("Configs/").size())); });
}

LevelConfig RecordedRules(const std::string& name) {
    const Base::Bytes bytes = Base::GzipDecompress(ReadBytes("replays/" + name + ".json.gz"));
    // Only the first record counts, and the file must have one, because front() needs a vector
    // that isn't empty.
    return FromJson<std::vector<TestData>>({reinterpret_cast<const char*>(bytes.data()), bytes.size()})
        .front()
        .ReplayData.Configuration;
}

Campaign::CampaignData NewCampaign(const Campaign::Campaign& definition, uint64_t seed) {
    return Campaign::CampaignData::GenerateCampaignData(std::make_shared<const Campaign::Campaign>(definition), seed,
                                                        [](int) { return 0; });
}

Campaign::CampaignData NewCampaign(const std::string& name, uint64_t seed) {
    return NewCampaign(TestCampaign(name), seed);
}

Campaign::CampaignData SaveAndLoad(const Campaign::CampaignData& data) {
    Base::BinaryWriter writer;
    Campaign::Write(writer, data);
    Base::BinaryReader reader(writer.Data());
    Campaign::CampaignData loaded = Campaign::ReadCampaignData(reader);
    // Bytes that remain mean that Write stores something that ReadCampaignData doesn't read.
    if (!reader.AtEnd()) throw std::runtime_error("A campaign's record is longer than what is read.");
    Campaign::BindDefinition(loaded, data.Campaign);
    return loaded;
}

}  // namespace Gushmere::Testing
