#pragma once
#include <functional>

#include "client/app/GameKind.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Client {

// Determines where a running level saves its progress and records its result. This is decided when the level opens,
// because SceneSwitcher soon contains the data of the next scene.
class PlayedLevel {
public:
    explicit PlayedLevel(const GameKind& kind);

    const bool IsInitialTutorial;  // the guided first land, whose result doesn't count

    // Saves the level, so that it can be continued. Returns false if it can't be saved. `saveToCloud` also copies its
    // campaign to the server.
    bool SaveProgress(Level& level, bool saveToCloud = false) const;
    // Archives progress that can't be continued, so that the file can be inspected.
    void ArchiveProgress() const;
    void MakeRoom() const;  // allows a new level to replace an unfinished one
    // Records the level's result. Deletes the saved progress only after the result has been saved, or accepted by the
    // server.
    void SaveResult(Level& level) const;
    // Updates the saved statistics of the last level once its screenshot is ready.
    void UpdateSavedStats(const LevelStats& stats) const;

private:
    LevelProgressData MakeProgress(Level& level) const;
    void SaveCampaignResult(Level& level) const;
    void SendCampaignLevel(Level& level) const;
    void SaveChallengeResult(Level& level) const;
    void SaveDrillfestResult(Level& level) const;
    void SendMatchLevel(Level& level) const;

    GameKind kind;
    std::function<bool()> isCampaignOpen;  // whether the level's campaign is still open; null outside campaigns
    SingleGameSaveType saveType;           // determines where a level outside campaigns is saved
    mutable Base::Bytes origin;            // the level's compressed input, created when it is first saved
};

}  // namespace Gushmere::Client
