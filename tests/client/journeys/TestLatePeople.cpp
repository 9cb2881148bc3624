#include "tests/ReadNumber.hpp"
#include "tests/client/journeys/LateMiner.hpp"

// Settings come from environment variables: LIVES is the number of simulated players, LIFE the first random seed, and
// PACE=slow selects the players with a slow machine.
TEST_CASE("A player with delayed reactions is never stuck, and hardly any click is lost") {
    const unsigned first = ReadNumber("LIFE", 1), count = ReadNumber("LIVES", 1);
    const int years = static_cast<int>(ReadNumber("YEARS", 4));
    const auto isLeftOut = [](const char* choice, std::string_view one) {
        const char* only = std::getenv(choice);
        return only && only != one;
    };
    struct Case {
        const char *Campaign, *Pace;
    };
    for (const auto& [campaign, pace] :
         {Case{"gushmere", "usual"}, Case{"vantrel", "usual"}, Case{"underground", "usual"}, Case{"gushmere", "slow"},
          Case{"vantrel", "slow"}}) {
        if (isLeftOut("CAMPAIGN", campaign) || isLeftOut("PACE", pace)) continue;
        int pressed = 0, lost = 0;
        std::string story;
        for (unsigned seed = first; seed < first + count; ++seed) {
            LateMiner miner(seed, campaign, std::string_view(pace) == "slow");
            const bool hasLived = miner.Live(years);
            pressed += miner.Pressed;
            lost += static_cast<int>(miner.Lost.size());
            for (const std::string& one : miner.Lost) story += "life " + std::to_string(seed) + ", " + one + "\n";
            INFO(std::string(campaign) << ", life " << seed << ", year " << miner.GetYear()
                                       << ", last read: " << miner.Read);
            INFO(miner.GetLines());
            CHECK(hasLived);
        }
        MESSAGE(std::string(campaign) << ", " << std::string(pace) << ": " << lost << " of " << pressed
                                      << " presses lost");
        INFO(story);
        constexpr int Luck = 4;  // the number of lost clicks that are tolerated as bad luck
        CHECK(lost <= pressed / 100 + Luck);
    }
}
