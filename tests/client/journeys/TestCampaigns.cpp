#include "tests/client/journeys/Purse.hpp"
#include "tests/client/journeys/Tourist.hpp"

namespace {

void PlayWhole(const char* campaign, int leastLevels) {
    Tourist tourist(campaign, std::getenv("LOOK") != nullptr);
    tourist.DoesOtherThings = true;
    Purse purse(tourist.App);
    tourist.PlayToTheEnd();
    CHECK(tourist.Bought > 20);
    CHECK(tourist.Games > 10);
    CHECK(tourist.Levels > leastLevels);
    CHECK(tourist.Borrowed > 0);
    CHECK(tourist.Repaid > 0);
    MESSAGE(tourist.Levels << " levels, " << tourist.Bought << " bought, " << tourist.Games << " moves in games, "
                           << std::string(tourist.Data().PlayerWon() ? "won" : "lost"));
}

}  // namespace

// ctest runs each of these cases as a separate test: see tests/CMakeLists.txt.
TEST_CASE("campaign gushmere") { PlayWhole("gushmere", 25); }
TEST_CASE("campaign vantrel") { PlayWhole("vantrel", 20); }
TEST_CASE("campaign underground") { PlayWhole("underground", 10); }
TEST_CASE("campaign gushmere_expert") { PlayWhole("gushmere_expert", 25); }
TEST_CASE("campaign vantrel_expert") { PlayWhole("vantrel_expert", 20); }
TEST_CASE("campaign underground_expert") { PlayWhole("underground_expert", 10); }
