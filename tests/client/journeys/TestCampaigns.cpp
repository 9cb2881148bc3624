#include "tests/client/journeys/Purse.hpp"
#include "tests/client/journeys/Tourist.hpp"

namespace {

void PlayWhole(const char* campaign, int leastLevels) {
    Tourist tourist(campaign, std::getenv("LOOK") != nullptr);
    tourist.RunsErrands = true;
    Purse purse(tourist.App);
    tourist.PlayToTheEnd();
    CHECK(tourist.Bought > 20);
    CHECK(tourist.Games > 10);
    CHECK(tourist.Levels > leastLevels);
}

}  // namespace

// Each is a test of its own for ctest: see tests/CMakeLists.txt.
TEST_CASE("campaign gushmere") { PlayWhole("gushmere", 30); }
TEST_CASE("campaign vantrel") { PlayWhole("vantrel", 20); }
TEST_CASE("campaign underground") { PlayWhole("underground", 10); }
