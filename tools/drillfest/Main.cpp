/*
 * Plays the chosen levels with each scripted play style and prints a table row of the earnings,
 * followed by medal values derived from them. Run picks the levels and seeds, Measure plays them
 * and Print writes the row. Header and rows both follow the order of PlayStyles(), which keeps the
 * columns matched. A std::exception thrown on the way reaches main, which prints its message and
 * returns 1.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "client/app/Game.hpp"
#include "client/app/drillfest/DrillfestChallengeDefinition.hpp"
#include "client/foundation/start/Start.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "engine/app/App.hpp"

// Prints what each play style earns in the levels of the Drillfest. Other seeds can be tried as well, to find better
// levels.
using namespace Gushmere;

namespace {

using Earnings = std::map<std::string_view, int>;

std::string GetShortName(const Client::DrillfestSeedChallenge& challenge) {
    // Without an underscore, find returns npos, and npos + 1 wraps to 0, so the whole name is
    // kept. With several, only the first part goes: "a_b_c" becomes "b_c".
    return challenge.challengeName.substr(challenge.challengeName.find('_') + 1);
}

Earnings Measure(const Client::DrillfestSeedChallenge& challenge, uint64_t seed) {
    LevelGenInput input = challenge.GetInput();
    input.Seed = seed;
    Earnings earnings;
    for (const PlayStyle& style : PlayStyles()) {
        // Each style gets a newly created level from the same input, so none plays on land that
        // another has changed.
        const auto level = Level::Create(challenge.GetRules(), LevelGenConfig::Classic(), input, TenantLevelInput{},
                                         false, true, false, Level::LATEST_REPLAY_VERSION);
        earnings[style.Name] = PlayLevel(*level, style);
    }
    return earnings;
}

void Print(const std::string& name, const Earnings& earnings) {
    std::printf("%-22s", name.c_str());
    for (const PlayStyle& style : PlayStyles()) std::printf("%11d", earnings.at(style.Name));
    // Gold is the highest result of all styles; on a tie the name that sorts first is shown, as
    // the map is ordered by name. Bronze and silver need styles called "careless" and "sound", or
    // `at` throws.
    const auto best = std::ranges::max_element(earnings, {}, &Earnings::value_type::second);
    std::printf("   bronze %d, silver %d, gold %d (%s)\n", earnings.at("careless"), earnings.at("sound"), best->second,
                std::string(best->first).c_str());
    std::fflush(stdout);
}

int Run(const std::vector<std::string>& words) {
    Engine::AppOptions options = Client::GameOptions();
    options.HasWindow = false;
    options.UserFolder = std::filesystem::temp_directory_path() / "gushmere-drillfest";
    Engine::App app(options);
    Client::Begin(app, {});
    const auto& levels = Client::DrillfestChallenges::Get().levels;
    if (!words.empty() && std::ranges::find(levels, words[0], GetShortName) == levels.end())
        throw std::runtime_error("There is no level " + words[0]);
    std::printf("%-22s", "level");
    for (const PlayStyle& style : PlayStyles()) std::printf("%11s", std::string(style.Name).c_str());
    std::printf("\n");
    for (const Client::DrillfestSeedChallenge& challenge : levels) {
        const std::string name = GetShortName(challenge);
        if (!words.empty() && name != words[0]) continue;
        if (words.size() < 2) {
            Print(name, Measure(challenge, challenge.GetSeed()));
            continue;
        }
        // The level's own seed comes first: with seed 500 and SEEDS 3, the rows are 500, 501 and
        // 502. Text that isn't a number counts as 0 and gives no rows.
        for (int i = 0; i < std::atoi(words[1].c_str()); ++i) {
            const uint64_t seed = challenge.GetSeed() + static_cast<uint64_t>(i);
            Print(std::to_string(seed), Measure(challenge, seed));
        }
    }
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    if (!words.empty() && words[0] == "--help") {
        std::printf(
            "drillfest [LEVEL [SEEDS]]\n"
            "Prints the scores of all play styles in every Drillfest level. With LEVEL, only in that one; with SEEDS,\n"
            "on that many consecutive seeds, starting with the level's own.\n");
        return 2;
    }
    try {
        return Run(words);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
