#include "client/saves/SaveHistory.hpp"

#include <algorithm>

namespace Gushmere::Client {

// The maximum number of game runs in a save's history. Older runs can be dropped, because devices compare saves by
// their latest runs. If a device wasn't used for more runs than this, the player may be asked which save to keep,
// although there is no conflict.
constexpr size_t MostKept = 300;

static auto FindRun(auto& runs, uint64_t run) { return std::ranges::find(runs, run, &SavedRun::Run); }

bool SaveHistory::Has(const SavedRun& saved) const {
    const auto own = FindRun(All, saved.Run);
    return own != All.end() && own->Saves >= saved.Saves;
}

bool SaveHistory::HasRejected(const SaveHistory& other) const {
    return !other.All.empty() && Has(other.All.back()) && FindRun(All, other.All.back().Run)->IsRejected;
}

void SaveHistory::TakeOver(const SaveHistory& replaced, bool isRejected) {
    std::vector<SavedRun> older;
    for (SavedRun saved : replaced.All) {
        if (Has(saved)) continue;
        saved.IsRejected |= isRejected;
        if (const auto own = FindRun(All, saved.Run); own != All.end()) {
            *own = saved;
        } else {
            older.push_back(saved);
        }
    }
    // Inserts the older runs before the latest one, because runs at the beginning of the list are dropped first.
    All.insert(All.empty() ? All.end() : All.end() - 1, older.begin(), older.end());
}

void SaveHistory::Add(uint64_t run, int32_t saves) {
    std::erase_if(All, [run](const SavedRun& saved) { return saved.Run == run; });
    All.push_back({run, saves});
    if (All.size() > MostKept) All.erase(All.begin(), All.end() - MostKept);
}

Lead Compare(const SaveHistory& one, const SaveHistory& other) {
    if (one.All.empty() || other.All.empty()) return one == other ? Lead::Same : Lead::Both;
    const bool hasOther = one.Has(other.All.back()), isKnown = other.Has(one.All.back());
    // Each save contains the latest progress of the other. They are equal, unless the player has resolved a conflict
    // differently on two devices.
    if (hasOther && isKnown) return one.All.back().Run == other.All.back().Run ? Lead::Same : Lead::Both;
    return hasOther ? Lead::Ahead : isKnown ? Lead::Behind : Lead::Both;
}

}  // namespace Gushmere::Client
