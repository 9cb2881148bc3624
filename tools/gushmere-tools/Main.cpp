/*
 * Entry point that picks a subcommand by the first word of the command line and runs it with the
 * remaining words. A constant table joins each name to its help text and function, so selection
 * and help use the same rows. The function's return value becomes the exit status. Exceptions end
 * here too: wrong arguments give status 2 and the subcommand's usage, other standard exceptions
 * give status 1 and just their message.
 */
#include <array>
#include <cstring>
#include <iostream>

#include "tools/gushmere-tools/Tool.hpp"

namespace {

using Gushmere::Tools::Words;

struct Subcommand {
    const char* Name;
    const char* Arguments;
    const char* Purpose;
    int (*Run)(Words words);
};

// The array's length is deduced from its rows, so a new row needs no other change here. Help is
// printed in this order.
constexpr std::array Subcommands{
    Subcommand{"balance", "RULES-FOLDER [--seeds N] [--land NAME] [--months M]",
               "plays levels with each rule file, in every play style, on every kind of land",
               Gushmere::Tools::Balance},
    Subcommand{"campaign",
               "DEFINITION.json [--seed N] [--occasions N] [--human-profits P,...] [--human-depths D,...] "
               "[--human-finds] [--human NAME] [--policy pass|bid] [--stock-auction clock|sealed|vantrel] "
               "[--trim I,...]",
               "plays a campaign with a scripted human and prints what happened", Gushmere::Tools::Campaign},
    Subcommand{"dump", "INPUT.json OUTDIR [--step-start S] [--step-end E] [--step-size N] [--player P] [--occasion O]",
               "plays recordings and writes the level's states", Gushmere::Tools::Dump},
    Subcommand{"online-stats", "SERVER.db|postgresql://...|FOLDER TABLE.csv [--replays yes|no] [--server URL]",
               "writes a table of the online campaigns in a server's database or backup, or in a folder; --server then "
               "provides their definitions",
               Gushmere::Tools::OnlineStats},
    Subcommand{"play", "INPUT.json [--player P] [--occasion O]", "plays one recording and prints its report",
               Gushmere::Tools::Play},
    Subcommand{"seasons",
               "DEFINITION.json [--seeds N] [--threads N] [--skill PERCENT] [--worth LEVELS] [--gains FILE] "
               "[--no-loans YEARS] [--sale-years YEARS] [--character NAME] [--friends N] [--on-credit YEARS]",
               "plays whole campaigns with a scripted human and prints who wins, and how", Gushmere::Tools::Seasons},
    Subcommand{"trace", "RECORDINGS.json[.gz]",
               "updates the expected results of the regression test for these recordings", Gushmere::Tools::Trace},
};

void ShowUsage(const Subcommand& subcommand) {
    std::cerr << "  gushmere-tools " << subcommand.Name << ' ' << subcommand.Arguments << "\n      "
              << subcommand.Purpose << '\n';
}

}  // namespace

int main(int argc, char** argv) {
    for (const Subcommand& subcommand : Subcommands) {
        // Checking argc first keeps argv[1] from being compared when no subcommand was given; then
        // every row is skipped and the general help below is printed.
        if (argc < 2 || std::strcmp(argv[1], subcommand.Name) != 0) continue;
        // UsageError derives from std::runtime_error, so its handler must stay before the one for
        // std::exception, which would otherwise catch it and leave out the usage.
        try {
            // For "gushmere-tools dump a.json out", argc is 4 and the subcommand gets the two
            // words after "dump".
            return subcommand.Run(Words(argv + 2, static_cast<size_t>(argc - 2)));
        } catch (const Gushmere::Tools::UsageError& error) {
            std::cerr << error.what() << '\n';
            ShowUsage(subcommand);
            return 2;
        } catch (const std::exception& error) {
            std::cerr << error.what() << '\n';
            return 1;
        }
    }
    std::cerr << "Tools for developers of Gushmere:\n";
    for (const Subcommand& subcommand : Subcommands) ShowUsage(subcommand);
    return 2;
}
