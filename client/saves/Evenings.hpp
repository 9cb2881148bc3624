#pragma once
#include <cstdint>
#include <vector>

namespace Gushmere::Client {

// One run of the game that has written a save.
struct Evening {
    uint64_t Run = 0;  // a random number, so that it can't be repeated after restoring a folder from a backup
    int32_t Saves = 0;
    bool IsSetAside = false;  // the player has rejected the progress of that run
    friend bool operator==(const Evening&, const Evening&) = default;
};

// A version vector: all runs whose progress a save contains, and the run that wrote it last. Saves are compared by this
// alone, regardless of their location and of clocks.
struct Evenings {
    std::vector<Evening> All;  // in chronological order

    bool Has(const Evening& evening) const;
    bool HasSetAside(const Evenings& other) const;
    // Adds the runs of a save that this one replaces.
    void TakeOver(const Evenings& replaced, bool isSetAside = false);
    // Records that this run has written the save. `saves` must be different for each call within a run.
    void Add(uint64_t run, int32_t saves);
    friend bool operator==(const Evenings&, const Evenings&) = default;
};

enum class Lead {
    Same,
    Ahead,   // the first save is a continuation of the second one
    Behind,  // the second save is a continuation of the first one
    Both     // each contains progress that the other one lacks, or one of them has no runs
};
Lead Compare(const Evenings& one, const Evenings& other);

}  // namespace Gushmere::Client
