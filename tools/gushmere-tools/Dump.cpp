/*
 * Plays the recordings in a file that match the optional player and occasion filters, and hands
 * them to ReplayDumper, which stores states of the levels in the given folder.
 */
#include <filesystem>
#include <stdexcept>

#include "core/level/LevelDump.hpp"
#include "core/records/Json.hpp"
#include "tools/gushmere-tools/Tool.hpp"

namespace Gushmere::Tools {

int Dump(Words words) {
    const Arguments arguments(words, {"--step-start", "--step-end", "--step-size", "--player", "--occasion"});
    if (arguments.Count() != 2) throw UsageError("A recording and a folder for the dumps are needed");
    auto recordings = FromJson<std::vector<TestData>>(ReadFile(arguments[0]));
    const auto player = arguments.Number("--player");
    const auto occasion = arguments.Number("--occasion");
    // An option that wasn't given matches everything; with both given, a recording must match both
    // to stay.
    std::erase_if(recordings, [&](const TestData& entry) {
        return (player && entry.PlayerID != *player) || (occasion && entry.Occasion != *occasion);
    });
    if (recordings.empty()) throw std::runtime_error(arguments[0] + " has no such recording");
    const ReplayDumper::Steps steps{arguments.Number("--step-start").value_or(-1),
                                    arguments.Number("--step-end").value_or(-1),
                                    arguments.Number("--step-size").value_or(1000)};
    // Folder and last extension are dropped, so "games/run7.json" gives "run7".
    const std::string source = std::filesystem::path(arguments[0]).stem().string();
    ReplayDumper::RunAndStore(recordings, source, arguments[1], "dump", steps);
    return 0;
}

}  // namespace Gushmere::Tools
