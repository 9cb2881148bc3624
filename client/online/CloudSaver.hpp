#pragma once
#include <functional>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "base/Binary.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// The conflicts that were found while reading the server's copy of the saves. This copy isn't replaced until the player
// has answered all questions about them, even if the game is restarted in between.
struct CloudConflict {
    std::vector<SavefileHelper::CampaignConflict> Campaigns{};
    bool IsDamaged = false;  // the server's copy is damaged; the player can allow replacing it
    bool SyncFailed = false;
    bool IsNewer = false;          // the server's copy was written by a newer version of the game
    bool HasArchivedSave = false;  // a conflicting save of this or another device was archived

    bool NeedsChoice() const { return IsDamaged || !Campaigns.empty(); }
    bool HasMessage() const { return NeedsChoice() || SyncFailed || IsNewer || HasArchivedSave; }
};

// Synchronises a player's saves with the chosen server, so that they are available on all devices. The internal server
// isn't used, because it is on the same disk.
// If another device has written the server's copy, the copy is read before it is replaced. Progress that only one
// device has is merged. If both devices have continued the same campaign, the player chooses one of the saves: see
// client/app/SaveQuestions.hpp.
class CloudSaver : public Singleton<CloudSaver> {
public:
    CloudSaver();  // registers WriteCloud, so that every save is also copied to the server
    ~CloudSaver();
    bool HasCloud() const;
    // Sends a copy of the saves to the server. If another copy is still being sent, the new one follows it.
    Engine::Promise<> WriteCloud();
    Engine::Promise<> ReadCloud();  // reads the server's copy; conflicts don't count as errors: see Found
    void CopyChanges();             // sends a copy if anything was saved since the last one
    // Sends a copy of the last saves after the window has closed, within a short time limit. If another device has
    // changed the server's copy, the conflict is resolved at the next start, because nobody would see a message now.
    void CopyBeforeEnd(double mostSeconds = 3);

    CloudConflict Found;
    // Applies the player's choice. The rejected save is archived on this device and listed in the settings.
    void Choose(std::string campaign, bool keepsLocalSave);
    void ReplaceDamaged(bool isWanted);
    bool TakeArchiveNotice();  // returns true once for archived saves that the player hasn't heard of

private:
    std::string GetPlace() const;  // returns a text that identifies server and player
    bool HasUncopiedChanges() const;
    Engine::Promise<> Write();
    Engine::Promise<> ReadAndPost();
    Engine::Promise<> Read();
    Engine::Promise<> Post();
    Engine::Promise<Base::Bytes> PackInBackground(CloudSaveData saves);
    void MergeCopy(const std::string& copy);  // reads the server's copy and merges its saves with the local ones

    std::string known;          // the server and player whose copy was read or written in this run
    std::string sum;            // the hash of the server's copy; empty if there was none
    SaveHistories sent;         // the contents of the last copy that this run of the game has sent
    std::string protectedCopy;  // the server and player whose copy of the saves is damaged and must not be replaced
    std::string damaged;
    int copied = 0;  // the value of CountSaves when the last copy was sent; -1 if this failed
    Engine::Promise<> writing = Engine::Promise<>::Resolved();
    std::optional<Engine::Promise<>> waiting;
    std::thread packing;
    bool isEnding = false;
};

}  // namespace Gushmere::Client
