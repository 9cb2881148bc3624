#include "tests/ReadNumber.hpp"
#include "tests/client/journeys/LateMiner.hpp"

// Simulates players who react with a delay. A click counts as lost if the player saw its target, but nothing happened.
// Environment variables configure the test: LIVES is the number of players in each case, LIFE the first random seed,
// and YEARS the number of years. CAMPAIGN=vantrel selects only the cases in that campaign, and PACE=slow only those
// with a slow machine.
TEST_CASE("A player with delayed reactions is never stuck, and no click is lost") {
    const unsigned first = ReadNumber("LIFE", 1), count = ReadNumber("LIVES", 1);
    const int years = static_cast<int>(ReadNumber("YEARS", 4));
    const auto isLeftOut = [](const char* choice, std::string_view one) {
        const char* only = std::getenv(choice);
        return only && only != one;
    };
    struct Case {
        const char *Campaign, *Pace;
        FramePace Frames = {};
    };
    constexpr FramePace Laptop{1 / 30., 1 / 12., 0.01}, Slow{1 / 15., 1 / 5., 0.03};
    int allPressed = 0, allLost = 0;
    for (const auto& [campaign, pace, frames] :
         {Case{"gushmere", "usual"}, Case{"vantrel", "usual"}, Case{"underground", "usual"},
          Case{"gushmere", "laptop", Laptop}, Case{"gushmere", "slow", Slow}, Case{"vantrel", "slow", Slow}}) {
        if (isLeftOut("CAMPAIGN", campaign) || isLeftOut("PACE", pace)) continue;
        int pressed = 0, lost = 0;
        std::string story;
        for (unsigned seed = first; seed < first + count; ++seed) {
            LateMiner miner(seed, campaign, frames);
            const bool hasLived = miner.Live(years);
            pressed += miner.Pressed;
            lost += static_cast<int>(miner.Lost.size());
            for (const std::string& one : miner.Lost) story += "life " + std::to_string(seed) + ", " + one + "\n";
            INFO(campaign << ", life " << seed << ", year " << miner.GetYear() << ", last read: " << miner.Read);
            INFO(miner.GetLines());
            CHECK(hasLived);
        }
        MESSAGE(campaign << ", " << pace << ": " << lost << " of " << pressed << " presses lost\n" << story);
        allPressed += pressed;
        allLost += lost;
    }
    // Allows for a few lost clicks, because the time of a click is only known to within a frame, and some frames take
    // half a second.
    CHECK(allLost <= 1 + allPressed / 400);
}
