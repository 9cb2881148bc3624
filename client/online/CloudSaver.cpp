#include "client/online/CloudSaver.hpp"

#include <algorithm>
#include <sstream>

#include "base/Log.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {
namespace {

constexpr Base::Log SaverLog("CloudSaver");
const RequestHelper CloudRequest{.ShowSpinner = false};
constexpr size_t MostTries = 20;  // to remember: after more the player is asked, which does no harm

Base::Bytes Pack(const CloudSaveData& saves) {
    Base::BinaryWriter writer;
    Write(writer, saves);
    if (writer.Data().size() > Base::MaxUnpackedBytes) throw std::length_error("The saves are too large for a copy.");
    return Base::GzipCompress(writer.Data());
}

CloudSaveData ReadWhole(std::span<const uint8_t> bytes) {
    Base::BinaryReader reader(bytes);
    CloudSaveData saves = ReadCloudSaveData(reader);
    if (!reader.AtEnd()) throw Base::BinaryError("Did not reach end of stream after reading cloudsave.");
    return saves;
}

CloudSaveData Unpack(const Base::Bytes& packed) {
    const bool isPacked = packed.size() > 2 && packed[0] == 0x1F && packed[1] == 0x8B;
    return isPacked ? ReadWhole(Base::GzipDecompress(packed)) : ReadWhole(packed);
}

}  // namespace

CloudSaver::CloudSaver() {
    SavefileHelper::Instance()->WriteCloud = [this] { return WriteCloud(); };
}

CloudSaver::~CloudSaver() {
    if (packing.joinable()) packing.join();
}

bool CloudSaver::HasCloud() const {
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    return server.LoggedIn() && server.BaseURL != ServerInside;
}

std::string CloudSaver::GetPlace() const {
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    return std::to_string(server.Session.UserID) + " " + server.BaseURL;
}

std::vector<int64_t> CloudSaver::GetOwnTimes(const std::string& place) const {
    std::istringstream text(GetRunningApp().Preferences.GetString("last_cloud_save " + place));
    std::vector<int64_t> times;
    for (int64_t time; text >> time;) times.push_back(time);
    return times;
}

void CloudSaver::SetOwnTimes(const std::string& place, const std::vector<int64_t>& times) const {
    std::string text;
    for (const int64_t time : times) text += std::to_string(time) + " ";
    GetRunningApp().Preferences.SetString("last_cloud_save " + place, text);
}

// ---- Writing

Engine::Promise<> CloudSaver::WriteCloud() {
    if (!HasCloud()) return Engine::Promise<>::Resolved();
    if (waiting) return *waiting;
    if (writing.IsSettled()) return Write();
    // Whatever becomes of the one before.
    waiting = writing.Catch(Engine::NoOwner, [](const std::exception&) {}).Then(Engine::NoOwner, [this] {
        waiting.reset();
        return HasCloud() ? Write() : Engine::Promise<>::Resolved();
    });
    return *waiting;
}

Engine::Promise<> CloudSaver::Write() {
    writing = known == GetPlace() ? Post() : MakeSureItIsOwn().Then(Engine::NoOwner, [this] { return Post(); });
    writing.Catch(Engine::NoOwner, [](const std::exception& error) {
        SaverLog.Info("The saves aren't copied to the server: {}", error.what());
    });
    return writing;
}

// In the middle of a game nothing can be taken over from the server, only left as it is.
Engine::Promise<> CloudSaver::MakeSureItIsOwn() {
    return Fetch().Then(Engine::NoOwner, [this, place = GetPlace()](const std::optional<Base::Bytes>& packed) {
        const std::vector<int64_t> own = GetOwnTimes(place);
        if (packed && std::ranges::find(own, Unpack(*packed).LastKnownSave.Ticks) == own.end()) {
            throw std::runtime_error("those of another device are there, and the player is asked at the next start");
        }
        known = place;
    });
}

Engine::Promise<> CloudSaver::Post() {
    const std::string place = GetPlace();
    const DateTime now = SavefileHelper::Instance()->NextStamp();
    Engine::Promise<Base::Bytes> ready;
    try {
        ready = PackMeanwhile(SavefileHelper::Instance()->GetCloudSaveData(now));
    } catch (...) {
        return Engine::Promise<>::Rejected(std::current_exception());
    }
    return ready
        .Then(Engine::NoOwner,
              [this, place, now](const Base::Bytes& packed) {
                  if (place != GetPlace()) throw std::runtime_error("Somebody else plays now.");
                  // Noted before: the answer may get lost, or the game end, and the copy is this device's nevertheless.
                  std::vector<int64_t> times = GetOwnTimes(place);
                  if (times.size() > MostTries) times.erase(times.begin() + 1);
                  times.push_back(now.Ticks);
                  SetOwnTimes(place, times);
                  return MultiplayerManager::Instance()->Ask(Endpoints::PostCloudSave, {{"overwrite", "true"}},
                                                             {std::string(packed.begin(), packed.end())}, CloudRequest);
              })
        .Then(Engine::NoOwner, [this, place, now] {
            SetOwnTimes(place, {now.Ticks});
            known = place;
            if (place != GetPlace()) return;
            SavefileHelper::Instance()->Progress().LastCloudSave = now;
            SavefileHelper::Instance()->SaveProgress(SaveTime::Soon);
        });
}

// It takes longer than a frame.
Engine::Promise<Base::Bytes> CloudSaver::PackMeanwhile(CloudSaveData saves) {
    Engine::Promise<Base::Bytes> result;
    if (packing.joinable()) packing.join();  // it is done: there is one copy at a time
    packing = std::thread([&queue = GetRunningApp().MainThread, result, saves = std::move(saves)]() mutable {
        Base::Bytes packed;
        std::exception_ptr failure;
        try {
            packed = Pack(saves);
        } catch (...) {
            failure = std::current_exception();
        }
        queue.Post([result = std::move(result), packed = std::move(packed), failure]() mutable {
            failure ? result.Reject(failure) : result.Resolve(std::move(packed));
        });
    });
    return result;
}

// ---- Reading

Engine::Promise<std::optional<Base::Bytes>> CloudSaver::Fetch() {
    return MultiplayerManager::Instance()
        ->Ask(Endpoints::GetCloudSave, {}, {}, CloudRequest)
        .Then(Engine::NoOwner, [this, place = GetPlace()](const std::optional<Models::GetCloudSave>& answer) {
            if (place != GetPlace()) throw std::runtime_error("Somebody else plays now.");
            if (!answer || answer->SaveDataBase64.empty()) return std::optional<Base::Bytes>();
            return std::optional(Base::FromBase64(answer->SaveDataBase64));
        });
}

Engine::Promise<CloudConflict> CloudSaver::ReadCloud() {
    if (!HasCloud()) return Engine::Promise<CloudConflict>::Resolved(CloudConflict{});
    Engine::Promise<CloudConflict> result;
    Fetch()
        .Then(Engine::NoOwner,
              [this](const std::optional<Base::Bytes>& packed) {
                  if (packed) return Store(*packed);
                  known = GetPlace();
                  WriteCloud();
                  return CloudConflict{};
              })
        .Then(Engine::NoOwner, [result](const CloudConflict& found) mutable { result.Resolve(found); })
        .Catch(Engine::NoOwner, [result](const std::exception& error) mutable {
            SaverLog.Info("The cloud save can't be read: {}", error.what());
            result.Resolve(CloudConflict{.SyncFailed = true});
        });
    return result;
}

CloudConflict CloudSaver::Store(const Base::Bytes& packed) {
    SavefileHelper& saves = *SavefileHelper::Instance();
    const std::string place = GetPlace();
    CloudSaveData copy;
    try {
        copy = Unpack(packed);
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const Base::BinaryError& error) {
        SaverLog.Info("The cloud save is damaged: {}", error.what());
        contested = packed;
        return {.IsDamaged = true};
    }
    const std::vector<int64_t> own = GetOwnTimes(place);
    const bool isOwn = std::ranges::find(own, copy.LastKnownSave.Ticks) != own.end();
    // Between equal saves there is nothing to choose.
    const DateTime other = isOwn ? DateTime{} : saves.FindOtherThan(copy);
    if (other != DateTime{}) {
        contested = packed;
        const DateTime here = own.empty() ? other : DateTime{own.front()};
        return {.Conflicting = true, .RemoteTime = copy.LastKnownSave, .LocalTime = here};
    }
    // Levels that were finished here since, while the server wasn't reached, don't come back.
    if (isOwn) std::erase_if(copy.SingleGameSaves, [&](auto& one) { return !saves.SingleGameSaveExists(one.Type); });
    saves.StoreCloudSaveData(copy, false);
    SetOwnTimes(place, {copy.LastKnownSave.Ticks});
    known = place;
    WriteCloud();
    return {};
}

// ---- The player's choice

Engine::Promise<> CloudSaver::KeepThisDevices() {
    try {
        SavefileHelper::Instance()->KeepUnwanted(contested);
    } catch (...) {
        return Engine::Promise<>::Rejected(std::current_exception());
    }
    return writing = Post();
}

Engine::Promise<> CloudSaver::TakeServers() {
    return Fetch().Then(Engine::NoOwner, [this](const std::optional<Base::Bytes>& packed) {
        if (!packed) throw std::runtime_error("The cloud save is gone.");
        const CloudSaveData copy = Unpack(*packed);
        SavefileHelper& saves = *SavefileHelper::Instance();
        saves.KeepUnwanted(Pack(saves.GetCloudSaveData(saves.NextStamp())));
        saves.StoreCloudSaveData(copy, true);
        known = GetPlace();
        SetOwnTimes(known, {copy.LastKnownSave.Ticks});
        WriteCloud();
    });
}

}  // namespace Gushmere::Client
