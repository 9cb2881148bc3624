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

// Decisions that are left to the player after reading the copy on the server. Nothing is written there until the player
// has answered. A player who leaves without an answer is asked again.
struct CloudConflict {
    std::vector<SavefileHelper::Contested> Campaigns{};
    bool IsDamaged = false;  // the player can allow replacing it
    bool SyncFailed = false;
    bool IsNewer = false;  // written by a newer version of the game
    bool HasKept = false;  // progress of this or another device was archived

    bool NeedsChoice() const { return IsDamaged || !Campaigns.empty(); }
    bool IsNews() const { return NeedsChoice() || SyncFailed || IsNewer || HasKept; }
};

// Synchronises a player's saves with the chosen server, so that they are available on all devices. The internal server
// isn't used, because it is on the same disk.
//
// A copy is only replaced if this run has read or written it. If another device has written it, it is read first.
// Progress of only one device is taken over, and the player chooses between conflicting campaigns.
// client/app/SaveQuestions.hpp asks.
class CloudSaver : public Singleton<CloudSaver> {
public:
    CloudSaver();  // saves trigger copies from now on
    ~CloudSaver();
    bool HasCloud() const;
    Engine::Promise<> WriteCloud();  // calls while a copy is waiting return the same promise
    Engine::Promise<> ReadCloud();   // also succeeds if the player must decide: see Found
    void CopyNews();                 // if anything was saved since the last copy
    // Copies the last saves after the window has closed, within a short time limit. If another device was faster, the
    // next start resolves it, because nobody would see a message now.
    void CopyBeforeEnd(double mostSeconds = 3);

    CloudConflict Found;
    // Applies the player's choice. The rejected save is archived on this device and listed in the settings.
    void Choose(std::string campaign, bool keepsLocalSave);
    void ReplaceDamaged(bool isWanted);
    bool TakeKept();  // returns true once if a save was archived that the player hasn't been told about

private:
    std::string GetPlace() const;  // identifies server and player
    bool HasNews() const;
    Engine::Promise<> Write();
    Engine::Promise<> ReadAndPost();
    Engine::Promise<> Read();
    Engine::Promise<> Post();
    Engine::Promise<Base::Bytes> PackInBackground(CloudSaveData saves);
    void Settle(const std::string& copy);  // `copy` is the server's current one

    std::string known;      // the place whose copy was read or written in this run
    std::string sum;        // the hash of that copy; empty if there was none
    PlayedSaves sent;       // the contents of the last copy that this run has sent
    std::string leftAlone;  // the place whose damaged copy must not be replaced
    std::string damaged;
    int copied = 0;  // the number of this run's saves that are included in a copy
    Engine::Promise<> writing = Engine::Promise<>::Resolved();
    std::optional<Engine::Promise<>> waiting;
    std::thread packing;
    bool isEnding = false;
};

}  // namespace Gushmere::Client
