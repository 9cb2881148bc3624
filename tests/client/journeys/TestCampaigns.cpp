#include "tests/client/journeys/Purse.hpp"
#include "tests/client/journeys/Tourist.hpp"

namespace {

void PlayWholeCampaign(const char* campaign, int leastLevels) {
    Tourist tourist(campaign, std::getenv("LOOK") != nullptr);
    tourist.RunsErrands = true;
    Purse purse(tourist.App);
    tourist.PlayToTheEnd();
    CHECK(tourist.Bought > 20);
    CHECK(tourist.Games > 10);
    CHECK(tourist.Levels > leastLevels);
    CHECK(tourist.Borrowed > 0);
    CHECK(tourist.Repaid > 0);
    MESSAGE(tourist.Levels << " levels, " << tourist.Bought << " bought, " << tourist.Games << " moves in games, "
                           << (tourist.Data().PlayerWon() ? "won" : "lost"));
}

}  // namespace

// ctest runs each of these cases as a separate test: see tests/CMakeLists.txt.
TEST_CASE("campaign gushmere") { PlayWholeCampaign("gushmere", 25); }
TEST_CASE("campaign vantrel") { PlayWholeCampaign("vantrel", 20); }
TEST_CASE("campaign underground") { PlayWholeCampaign("underground", 10); }
TEST_CASE("campaign gushmere_expert") { PlayWholeCampaign("gushmere_expert", 25); }
TEST_CASE("campaign vantrel_expert") { PlayWholeCampaign("vantrel_expert", 20); }
TEST_CASE("campaign underground_expert") { PlayWholeCampaign("underground_expert", 10); }
