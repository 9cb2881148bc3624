#include "core/level/LevelTrace.hpp"
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"

using namespace Gushmere;

// If the rules were changed on purpose, update the expected results with `gushmere-tools trace
// tests/replays/NAME.json.gz`.
TEST_CASE("recorded levels still play in the same way") {
    for (const char* name : {"classic", "deep"}) {
        const std::string expected = Testing::ReadPacked(std::string(name) + ".trace");
        CHECK(FirstTraceDifference(expected, TraceRecordings(Testing::Recordings(name))) == "");
    }
}

TEST_CASE("the first difference between two levels is reported with its place") {
    std::vector<TestData> recordings{Testing::Recordings("classic").front()};
    const std::string trace = TraceRecordings(recordings);
    ReplayData& data = recordings.front().ReplayData;
    data.Configuration.WellOilFactor += Fix32::FromRaw(1);
    const std::string inWells = FirstTraceDifference(trace, TraceRecordings(recordings));
    CHECK(inWells.find("tick 0, Wells.") != std::string::npos);
    data.Configuration.WellOilFactor -= Fix32::FromRaw(1);
    data.Commands.insert(data.Commands.begin(), {0, CommandIDs::CHEATMONEY, -1, {Fix32(1)}});
    const std::string inMoney = FirstTraceDifference(trace, TraceRecordings(recordings));
    CHECK(inMoney.find("tick 1000, /Money") != std::string::npos);
}

TEST_CASE("a new field of the state is reported, with the result for all other fields") {
    const std::string before =
        "recording 1\n"
        "tick 0 {\"Money\":5} Money=1,Wells.Oil=2, aa\n"
        "tick 1000 {\"Money\":6} Money=3,Wells.Oil=2, bb\n";
    const auto with = [](const char* money) {
        return std::string("recording 1\n") + "tick 0 {\"Money\":5} Money=1,Temper=7,Wells.Oil=2, cc\n" +
               "tick 1000 {\"Money\":6,\"Temper\":1} Money=" + money + ",Temper=8,Wells.Oil=2, dd\n";
    };
    CHECK(FirstTraceDifference(before, with("3")).starts_with("new: Temper; all other fields agree"));
    CHECK(FirstTraceDifference(before, with("4")) == "recording 1, tick 1000, Money");
    CHECK(FirstTraceDifference(with("3"), before).starts_with("gone: Temper; all other fields agree"));
}
