#pragma once
#include <cstdint>
#include <vector>

namespace Gushmere::Client {

// A run of the game, from start to end, that has written a save.
struct SavedRun {
    uint64_t Run = 0;  // a random number that identifies one run of the program
    int32_t Saves = 0;
    bool IsRejected = false;  // true if the player has discarded the progress from this run of the game
    friend bool operator==(const SavedRun&, const SavedRun&) = default;
};

// A version vector: the runs of the game whose progress a save contains; the last one wrote the save. Saves are
// compared by this alone, regardless of clocks and of where they are stored.
struct SaveHistory {
    std::vector<SavedRun> All;  // in chronological order

    bool Has(const SavedRun& saved) const;
    bool HasRejected(const SaveHistory& other) const;
    // Adds the history of a save that is replaced by this one.
    void TakeOver(const SaveHistory& replaced, bool isRejected = false);
    // Records that a run of the game has written the save for the `saves`-th time.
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
