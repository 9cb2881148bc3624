#include "tests/client/journeys/Purse.hpp"
#include "tests/client/journeys/Tourist.hpp"

// Each is a test of its own for ctest: see tests/CMakeLists.txt.
TEST_CASE("campaign gushmere") {
    Tourist tourist("gushmere", std::getenv("LOOK") != nullptr);
    tourist.RunsErrands = true;
    Purse purse(tourist.App);
    tourist.PlayToTheEnd();
    CHECK(tourist.Bought > 20);
    CHECK(tourist.Games > 10);
    CHECK(tourist.Levels > 30);
}

TEST_CASE("campaign vantrel") {
    Tourist tourist("vantrel", std::getenv("LOOK") != nullptr);
    tourist.RunsErrands = true;
    Purse purse(tourist.App);
    tourist.PlayToTheEnd();
    CHECK(tourist.Bought > 20);
    CHECK(tourist.Games > 10);
    CHECK(tourist.Levels > 20);
}

TEST_CASE("campaign underground") {
    Tourist tourist("underground", std::getenv("LOOK") != nullptr);
    tourist.RunsErrands = true;
    Purse purse(tourist.App);
    tourist.PlayToTheEnd();
    CHECK(tourist.Bought > 20);
    CHECK(tourist.Games > 10);
    CHECK(tourist.Levels > 10);
}
