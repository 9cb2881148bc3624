#include <doctest/doctest.h>

#include <cstdlib>
#include <nlohmann/json.hpp>

#include "tests/client/journeys/Person.hpp"

namespace {

unsigned ReadNumber(const char* name, unsigned otherwise) {
    const char* wanted = std::getenv(name);
    return wanted ? static_cast<unsigned>(std::atoi(wanted)) : otherwise;
}

// He has played so far already, or begins.
void Prepare(Life& life, const std::string& kind) {
    using namespace Gushmere;
    if (kind == "online") return life.MeetFriend();
    if (life.Once(3)) return;
    Person person(life, kind);
    const std::string name = kind + (life.Once(4) ? "_expert" : "");
    Campaign::ScriptedCampaignOptions options;
    options.Seed = life.Any(1000);
    options.Bids = life.Once(2);
    options.Profits = {life.Once(3) ? -4000 : 9000, 3000 + life.Any(12000)};
    options.Depths = {3000};
    options.FindsTreasures = true;
    std::vector<Base::Bytes> moments;
    options.BetweenSteps = [&](const Campaign::CampaignData& data) {
        Base::BinaryWriter bytes;
        Write(bytes, data);
        moments.push_back(bytes.Take());
    };
    const auto definition = person.Campaigns.FindCampaign(name);
    Campaign::PlayScripted(*Client::CampaignManager::CreateCampaign(definition, 1, "").Campaign, options);
    Client::CampaignSave save;
    Base::BinaryReader reader(moments[static_cast<size_t>(life.Any(static_cast<int>(moments.size())))]);
    save.CampaignData = Campaign::ReadCampaignData(reader);
    Campaign::BindDefinition(*save.CampaignData, definition);
    REQUIRE(Client::SavefileHelper::Instance()->SaveCampaign(save, kind));
    life.Note("begins in year " + std::to_string(save.CampaignData->Occasion) + " of " + name);
}

}  // namespace

// PEOPLE=1000 takes so many, PERSON=7 the seventh first.
TEST_CASE("people") {
    const unsigned first = ReadNumber("PERSON", 1), end = first + ReadNumber("PEOPLE", 6);
    std::map<std::string, std::string> faults;
    for (unsigned seed = first; seed < end; ++seed) {
        Life life(seed);
        const std::string kind = std::array{"gushmere", "gushmere", "vantrel", "underground", "online"}[
            seed % 5];
        try {
            Prepare(life, kind);
            for (bool goesOn = true; goesOn && life.Deeds < 1500;) goesOn = Person(life, kind).Spend(50 + life.Any(400));
        } catch (const Person::Stuck&) {
        }
        MESSAGE("person " << seed << ", " << kind << ": " << life.Levels << " levels, " << life.Evenings
                          << " evenings, " << life.Deeds << " deeds");
        for (const auto& [what, story] : life.Faults) {
            faults.try_emplace(what, "person " + std::to_string(seed) + "\n" + story);
        }
    }
    for (const auto& [what, story] : faults) FAIL_CHECK(what << "\n" << story);
}
