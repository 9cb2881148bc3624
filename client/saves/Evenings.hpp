#pragma once
#include <cstdint>
#include <vector>

namespace Gushmere::Client {

// One run of the game that has written a save.
struct Evening {
    uint64_t Run = 0;  // drawn anew for each run: a folder that comes back from a backup can't repeat it
    int32_t Saves = 0;
    bool IsSetAside = false;  // the player chose another save instead of what was played there
    friend bool operator==(const Evening&, const Evening&) = default;
};

// A version vector: all runs that a save goes on from, and the one that wrote it last. Two saves are compared by it
// alone, wherever they lie and whatever the clocks say.
struct Evenings {
    std::vector<Evening> All;  // the latest last

    bool Has(const Evening& evening) const;
    bool HasSetAside(const Evenings& other) const;
    // Adds those of a save that this one replaces.
    void TakeOver(const Evenings& replaced, bool isSetAside = false);
    // Notes that this run has written the save. `saves` never repeats within a run.
    void Add(uint64_t run, int32_t saves);
    friend bool operator==(const Evenings&, const Evenings&) = default;
};

enum class Lead {
    Same,
    Ahead,   // the first save goes on from the second one
    Behind,  // the other way round
    Both     // each was played without the other, or one of them doesn't say where it was played
};
Lead Compare(const Evenings& one, const Evenings& other);

}  // namespace Gushmere::Client
