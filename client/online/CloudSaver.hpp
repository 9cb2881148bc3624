#pragma once
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "base/Binary.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/level/DateTime.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

struct CloudSaveData;

// What became of reading the copy of a player's saves.
struct CloudConflict {
    bool Conflicting = false;  // another device wrote it: the player chooses, and until then nothing changes anywhere
    bool SyncFailed = false;
    bool IsDamaged = false;  // the player may have it replaced
    DateTime RemoteTime{}, LocalTime{};
};

// The copy of a player's saves on the server that he has chosen. It follows him from device to device. The server
// inside the game gets none: it lies on the same disk.
//
// Nothing is written there until this device knows what is there already.
class CloudSaver : public Singleton<CloudSaver> {
public:
    CloudSaver();  // from now on, saves ask for copies
    ~CloudSaver();
    bool HasCloud() const;
    Engine::Promise<> WriteCloud();  // one after the other; who asks while one waits to begin shares that one
    Engine::Promise<CloudConflict> ReadCloud();

    // The answers to a conflict. What the player decides against is kept on this device, as a file.
    Engine::Promise<> KeepThisDevices();
    Engine::Promise<> TakeServers();

private:
    std::string GetPlace() const;  // server and player
    // The times of copies that may be the one at this place: the last that surely arrived, and later tries.
    std::vector<int64_t> GetOwnTimes(const std::string& place) const;
    void SetOwnTimes(const std::string& place, const std::vector<int64_t>& times) const;

    Engine::Promise<> Write();
    Engine::Promise<> MakeSureItIsOwn();
    Engine::Promise<> Post();
    Engine::Promise<Base::Bytes> PackMeanwhile(CloudSaveData saves);
    Engine::Promise<std::optional<Base::Bytes>> Fetch();
    CloudConflict Store(const Base::Bytes& packed);

    std::string known;      // the place whose copy is known
    Base::Bytes contested;  // the copy that the player is asked about
    Engine::Promise<> writing = Engine::Promise<>::Resolved();
    std::optional<Engine::Promise<>> waiting;
    std::thread packing;
};

}  // namespace Gushmere::Client
