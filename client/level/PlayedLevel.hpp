#pragma once
#include "client/app/GameKind.hpp"
#include "client/campaign/KeptCampaign.hpp"
#include "client/saves/SaveFile.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Client {

// What kind of level is played, as it was when the level opened: SceneSwitcher soon prepares the next. Each kind keeps
// its progress, and books its result, in a place of its own. Online results are sent to their server, whose answer may
// come when the level is long gone.
class PlayedLevel {
public:
    explicit PlayedLevel(const GameKind& kind);

    const bool IsInitialTutorial;  // the guided first land, which counts for nothing

    // So that the level can be gone on with. False if it isn't on the disk.
    bool SaveProgress(Level& level, SaveTime time = SaveTime::Now) const;
    // What can't be gone on with. It is kept for whoever wants to look into it.
    void SetProgressAside() const;
    void MakeRoom() const;  // a new level begins in place of one that was left
    // The progress goes only once the result is saved, or accepted by its server.
    void BookResult(Level& level) const;
    // It is taken a little after the booking.
    void KeepPicture(const LevelStats& stats) const;

private:
    LevelProgressData MakeProgress(Level& level) const;
    void BookCampaign(Level& level) const;
    void BookOnlineCampaign(Level& level) const;
    void BookChallenge(Level& level) const;
    void BookDrillfest(Level& level) const;
    void BookOnlineGame(Level& level) const;

    GameKind kind;
    std::unique_ptr<const KeptCampaign> campaign;  // null outside campaigns,
    SingleGameSaveType saveType;                   // which have this
    int userID;
    mutable Base::Bytes origin;  // of the level, packed at the first save
};

}  // namespace Gushmere::Client
