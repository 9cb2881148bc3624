#pragma once
#include <cstdint>
#include <vector>

namespace Gushmere::Client {

// A run of the game, from start to end, that has written a save.
struct SavedRun {
    uint64_t Run = 0;  // identifies the run; random, so that it is unique even after a backup is restored
    int32_t Saves = 0;
    bool IsRejected = false;  // true if the player has discarded this run's progress
    friend bool operator==(const SavedRun&, const SavedRun&) = default;
};

// A version vector: the runs of the game whose progress a save contains, and the run that wrote it last. Saves are
// compared by this alone, regardless of clocks and of where they are stored.
struct SaveHistory {
    std::vector<SavedRun> All;  // in chronological order

    bool Has(const SavedRun& saved) const;
    bool HasRejected(const SaveHistory& other) const;
    // Adds the history of a save that is replaced by this one.
    void TakeOver(const SaveHistory& replaced, bool isRejected = false);
    // Records that a run of the game has written the save. `saves` is the number of saves that this run has written, so
    // it differs in each call.
    void Add(uint64_t run, int32_t saves);
    friend bool operator==(const SaveHistory&, const SaveHistory&) = default;
};

enum class Lead {
    Same,
    Ahead,   // the first save is a continuation of the second one
    Behind,  // the second save is a continuation of the first one
    Both     // each save has progress that the other lacks, or one has no history
};
Lead Compare(const SaveHistory& one, const SaveHistory& other);

}  // namespace Gushmere::Client
