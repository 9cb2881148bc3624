#pragma once
#include <optional>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "base/Binary.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// What the player must be told or asked after reading the server's copy of the saves. This copy isn't replaced until
// all questions about it are answered, even if the game is restarted in between.
struct CloudConflict {
    std::vector<SavefileHelper::CampaignConflict> Campaigns{};
    std::optional<CloudSaveData> ContinuedGame{};  // the copy in which another device has continued the open game
    bool IsAccountExchanged = false;               // the account folder was exchanged while the game is open
    bool SyncFailed = false;
    bool IsNewer = false;  // the server's copy was written by a newer version of the game

    bool NeedsChoice() const { return !Campaigns.empty(); }
    bool HasMessage() const { return NeedsChoice() || ContinuedGame || IsAccountExchanged || SyncFailed || IsNewer; }
};

// Synchronises a player's saves with the chosen server, so that they are available on all devices. The internal server
// isn't used, because it is on the same disk.
//
// Each synchronisation first asks whether another device has replaced the server's copy. Progress that only one device
// has is merged. If both devices have continued the same campaign, the player chooses one of the saves: see
// client/app/SaveQuestions.hpp. The local saves are then sent if the copy lacks some of their progress.
class CloudSaver : public Singleton<CloudSaver> {
public:
    CloudSaver();  // registers WriteCloud, so that saves/ and campaign/ can request a copy
    ~CloudSaver();
    bool HasCloud() const;
    // Synchronises the saves with the server. If a synchronisation is already running, another one follows. Fails if
    // some local progress can't be copied yet, for example because the player must first choose between two saves.
    Engine::Promise<> WriteCloud();
    // Synchronises the saves before play goes on. Resolved after `mostSeconds` at the latest, and also if this fails.
    Engine::Promise<> Refresh(float mostSeconds = 5);
    Engine::Promise<> ReadCloud();  // reads the saves from the server; `Found` then contains any conflicts
    // Sends a copy of the last saves after the window has closed, within a short time limit. If another device has
    // changed the server's copy, the conflict is resolved at the next start, because nobody would see a message now.
    void CopyBeforeEnd(double mostSeconds = 3);

    CloudConflict Found;
    // Applies the player's choice. The rejected save is archived on this device and listed in the settings.
    void Choose(std::string campaign, bool keepsLocalSave);

private:
    std::string GetPlace() const;  // returns a text that identifies server and player
    bool HasUncopiedProgress() const;
    Engine::Promise<> Write();
    Engine::Promise<> PostProgress();
    Engine::Promise<> Read();
    Engine::Promise<> Post(CloudSaveData saves);
    Engine::Promise<Base::Bytes> PackInBackground(CloudSaveData saves);
    void Merge(const CloudSaveData& there);
    void MergeCopy(const std::string& copy);  // reads the server's copy and merges its saves with the local ones

    // The server's copy of the saves, as the game last read or wrote it.
    struct ServerCopy {
        std::string Place;    // the server and player to which the copy belongs; empty until all its saves are merged
        std::string Sum;      // the hash of the server's copy; empty if the server has none
        CloudSaveData Saves;  // empty if another device may have changed the server's copy
    };
    ServerCopy known;
    std::set<std::string> told;  // the problems with copies on each server that the player already knows about
    Engine::Promise<> writing = Engine::Promise<>::Resolved();
    std::optional<Engine::Promise<>> waiting;
    std::thread packing;
    bool isEnding = false;
};

}  // namespace Gushmere::Client
