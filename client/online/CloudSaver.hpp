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

// What reading the copy of a player's saves has left to them. Until they have answered, nothing is written there; who
// leaves without an answer is asked again.
struct CloudConflict {
    std::vector<SavefileHelper::Contested> Campaigns{};
    bool IsDamaged = false;  // he may have it replaced
    bool SyncFailed = false;
    bool IsNewer = false;  // a newer version of the game wrote it
    bool HasKept = false;  // something that was played here or there doesn't go on, and is kept

    bool NeedsChoice() const { return IsDamaged || !Campaigns.empty(); }
    bool IsNews() const { return NeedsChoice() || SyncFailed || IsNewer || HasKept; }
};

// The copy of a player's saves on the server that he has chosen. It follows him from device to device. The server
// inside the game gets none: it lies on the same disk.
//
// A copy replaces only the one that this run has read or written. If another was there, it is read first: what only one
// device went on with is taken, campaigns that both went on with are the player's choice. client/app/SaveQuestions.hpp
// asks him.
class CloudSaver : public Singleton<CloudSaver> {
public:
    CloudSaver();  // from now on, saves ask for copies
    ~CloudSaver();
    bool HasCloud() const;
    Engine::Promise<> WriteCloud();  // one after the other; who asks while one waits to begin shares that one
    Engine::Promise<> ReadCloud();   // holds either way: see Found
    void CopyNews();                 // if anything was saved since the last copy
    // The window is closed already: other devices should find what was played, but nobody waits long for that. Where
    // one of them was faster, the next start settles it: now nobody would hear of what is set aside.
    void CopyBeforeEnd(double mostSeconds = 3);

    CloudConflict Found;
    // The player's answers. What he decides against is kept on this device, and listed in the settings.
    void Choose(std::string campaign, bool keepsThisDevices);
    void ReplaceDamaged(bool isWanted);
    bool TakeKept();  // whether something was kept of which he hasn't heard; now he does

private:
    std::string GetPlace() const;  // server and player
    bool HasNews() const;
    Engine::Promise<> Write();
    Engine::Promise<> ReadAndPost();
    Engine::Promise<> Read();
    Engine::Promise<> Post();
    Engine::Promise<Base::Bytes> PackMeanwhile(CloudSaveData saves);
    void Settle(const std::string& copy);  // as the server has it

    std::string known;      // the place whose copy was read or written in this run
    std::string sum;        // of that copy; empty: there was none
    PlayedSaves sent;       // in the last copy that this run wrote there
    std::string leftAlone;  // the place whose damaged copy is to stay
    std::string damaged;
    int copied = 0;  // so many saves of this run are there, or on their way
    Engine::Promise<> writing = Engine::Promise<>::Resolved();
    std::optional<Engine::Promise<>> waiting;
    std::thread packing;
    bool isEnding = false;
};

}  // namespace Gushmere::Client
