#include "client/online/CloudSaver.hpp"

#include <algorithm>
#include <chrono>
#include <memory>
#include <utility>

#include "base/Keys.hpp"
#include "base/Log.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/saves/CopyPacking.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {
namespace {

constexpr Base::Log SaverLog("CloudSaver");
const RequestHelper CloudRequest{.ShowSpinner = false};
constexpr const char* NoCopy = "none";
constexpr int Replaced = 409;  // the HTTP status if another device has replaced the copy

bool IsReplaced(const std::exception& error) {
    const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
    return refusal && refusal->Response.Status == Replaced;
}

// Returns whether a save was archived without the player being told. This may have happened in an earlier run of the
// game.
bool HasUnannouncedArchive() { return GetRunningApp().Preferences.Has(SavefileHelper::UnannouncedArchive); }

std::string SumOf(const std::string& copy) { return copy.empty() ? "" : Base::Sha256(copy); }

}  // namespace

CloudSaver::CloudSaver() {
    SavefileHelper::Instance()->WriteCloud = [this] { return WriteCloud(); };
}

CloudSaver::~CloudSaver() {
    if (packing.joinable()) packing.join();
}

bool CloudSaver::HasCloud() const {
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    return server.LoggedIn() && server.BaseURL != InternalServerAddress;
}

std::string CloudSaver::GetPlace() const { return MultiplayerManager::Instance()->GetPlayer(); }

bool CloudSaver::HasUncopiedChanges() const {
    return HasCloud() && (known != GetPlace() || SavefileHelper::Instance()->CountSaves() > copied);
}

// ---- Writing

void CloudSaver::CopyChanges() {
    if (HasUncopiedChanges()) WriteCloud();
}

Engine::Promise<> CloudSaver::WriteCloud() {
    if (!HasCloud()) return Engine::Promise<>::Resolved();
    if (waiting) return *waiting;
    if (writing.IsSettled()) return Write();
    // If a copy of the saves is already being sent, the next one is sent afterwards, even if sending the first one
    // failed.
    waiting = writing.Catch(Engine::NoOwner, [](const std::exception&) {}).Then(Engine::NoOwner, [this] {
        waiting.reset();
        return HasCloud() ? Write() : Engine::Promise<>::Resolved();
    });
    return *waiting;
}

Engine::Promise<> CloudSaver::Write() {
    if (Found.NeedsChoice()) {
        writing = Engine::Promise<>::Rejected(std::runtime_error("the player is being asked"));
    } else if (protectedCopy == GetPlace()) {
        writing = Engine::Promise<>::Rejected(std::runtime_error("a damaged copy is to stay"));
    } else if (known == GetPlace()) {
        auto isRefused = std::make_shared<bool>(false);
        writing = Post()
                      .Catch(Engine::NoOwner,
                             [isRefused](const std::exception& error) {
                                 if (!IsReplaced(error)) throw;
                                 *isRefused = true;
                             })
                      .Then(Engine::NoOwner,
                            [this, isRefused] { return *isRefused ? ReadAndPost() : Engine::Promise<>::Resolved(); });
    } else {
        writing = ReadAndPost();
    }
    writing.Catch(Engine::NoOwner, [](const std::exception& error) {
        SaverLog.Info("The saves aren't copied to the server: {}", error.what());
    });
    return writing;
}

Engine::Promise<> CloudSaver::ReadAndPost() {
    return Read().Then(Engine::NoOwner, [this] {
        if (Found.NeedsChoice()) throw std::runtime_error("another device was there, and the player is asked");
        return Post();
    });
}

Engine::Promise<> CloudSaver::Post() {
    const std::string place = GetPlace();
    SavefileHelper& saves = *SavefileHelper::Instance();
    const DateTime now = saves.Clock();
    SaveHistories played;
    Engine::Promise<Base::Bytes> ready;
    try {
        CloudSaveData copy = saves.GetCloudSaveData(now);
        played = GetSaveHistories(copy);
        // Normally the server's copy can be replaced. If a local save was damaged since the last copy, the server's
        // copy is read first, because it may contain lost progress.
        if (!HasAllProgress(played, std::exchange(sent, {}))) return ReadAndPost();
        ready = PackInBackground(std::move(copy));
    } catch (...) {
        return Engine::Promise<>::Rejected(std::current_exception());
    }
    copied = saves.CountSaves();
    auto newSum = std::make_shared<std::string>();
    auto posted = ready
                      .Then(Engine::NoOwner,
                            [this, place, newSum](const Base::Bytes& packed) {
                                if (place != GetPlace()) throw std::runtime_error("Another player has logged in.");
                                *newSum = Base::Sha256(Base::ToBase64(packed));
                                return MultiplayerManager::Instance()->Ask(
                                    Endpoints::PostCloudSave, {{"overwrite", sum.empty() ? NoCopy : sum}},
                                    {std::string(packed.begin(), packed.end())}, CloudRequest);
                            })
                      .Then(Engine::NoOwner, [this, place, played, newSum, now] {
                          if (place != GetPlace()) return;
                          known = place;
                          sum = *newSum;
                          sent = played;
                          SavefileHelper::Instance()->Progress().LastCloudSave = now;
                          SavefileHelper::Instance()->SaveProgress(SaveTime::Soon);
                      });
    posted.Catch(Engine::NoOwner, [this](const std::exception&) { copied = -1; });
    return posted;
}

// Packs the saves on another thread, because this takes longer than a frame.
Engine::Promise<Base::Bytes> CloudSaver::PackInBackground(CloudSaveData saves) {
    Engine::Promise<Base::Bytes> result;
    if (packing.joinable()) packing.join();  // copies are packed one at a time, so the previous thread has finished
    packing = std::thread([&queue = GetRunningApp().MainThread, result, saves = std::move(saves),
                           key = InstallationAccount::GetSealKey()]() mutable {
        Base::Bytes packed;
        std::exception_ptr failure;
        try {
            packed = PackCopy(saves, key);
        } catch (...) {
            failure = std::current_exception();
        }
        queue.Post([result = std::move(result), packed = std::move(packed), failure]() mutable {
            failure ? result.Reject(failure) : result.Resolve(std::move(packed));
        });
    });
    return result;
}

void CloudSaver::CopyBeforeEnd(double mostSeconds) {
    using Clock = std::chrono::steady_clock;
    if (!HasUncopiedChanges() && !waiting && writing.IsSettled()) return;
    isEnding = true;
    Engine::App& app = GetRunningApp();
    const Engine::Promise<> copying = HasUncopiedChanges() ? WriteCloud() : waiting.value_or(writing);
    copying.Watch();
    auto last = Clock::now();
    for (const auto begun = last; !copying.IsSettled();) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        const auto now = Clock::now();
        // Stops waiting after the time limit. The copy is then sent at the next start of the game.
        if (std::chrono::duration<double>(now - begun).count() > mostSeconds) return;
        app.MainThread.Drain();
        app.Http.Step(std::chrono::duration<float>(now - last).count());
        last = now;
    }
}

// ---- Reading

Engine::Promise<> CloudSaver::ReadCloud() {
    Found = {.HasArchivedSave = HasUnannouncedArchive()};
    protectedCopy.clear();
    if (!HasCloud()) return Engine::Promise<>::Resolved();
    return Read()
        .Then(Engine::NoOwner,
              [this] {
                  if (!Found.NeedsChoice()) WriteCloud();
              })
        .Catch(Engine::NoOwner, [this](const std::exception& error) {
            SaverLog.Info("The cloud save can't be read: {}", error.what());
            Found.IsNewer = dynamic_cast<const Base::NewerVersionError*>(&error);
            Found.SyncFailed = !Found.IsNewer;
        });
}

Engine::Promise<> CloudSaver::Read() {
    Found = {.HasArchivedSave = HasUnannouncedArchive()};
    return MultiplayerManager::Instance()
        ->Ask(Endpoints::GetCloudSave, {}, {}, CloudRequest)
        .Then(Engine::NoOwner, [this, place = GetPlace()](const std::optional<Models::GetCloudSave>& answer) {
            if (place != GetPlace()) throw std::runtime_error("Another player has logged in.");
            known.clear();
            sent.clear();
            const std::string copy = answer ? answer->SaveDataBase64 : "";
            sum = SumOf(copy);
            if (!copy.empty()) MergeCopy(copy);
            if (!Found.NeedsChoice()) known = place;
        });
}

void CloudSaver::MergeCopy(const std::string& copy) {
    SavefileHelper& saves = *SavefileHelper::Instance();
    UnpackedCopy there;
    try {
        there = UnpackCopy(Base::FromBase64(copy), InstallationAccount::GetSealKey());
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const Base::BinaryError& error) {
        SaverLog.Info("The cloud save is damaged: {}", error.what());
        damaged = copy;
        Found.IsDamaged = true;
        return;
    }
    if (isEnding && !HasAllProgress(GetSaveHistories(saves.GetCloudSaveData({})), GetSaveHistories(there.Saves)))
        throw std::runtime_error("The game is closing.");
    Found.Campaigns = saves.StoreCloudSaveData(std::move(there.Saves), there.IsAuthentic);
    Found.HasArchivedSave = HasUnannouncedArchive();
}

// ---- The player's choice

void CloudSaver::Choose(std::string campaign, bool keepsLocalSave) {
    const auto found = std::ranges::find(Found.Campaigns, campaign, &SavefileHelper::CampaignConflict::Name);
    if (found == Found.Campaigns.end()) return;
    SavefileHelper& saves = *SavefileHelper::Instance();
    // Reads the local save again, because the player may have continued the campaign since the conflict was found.
    if (auto now = saves.PeekCampaign(campaign)) found->Here = std::move(*now);
    const auto& [name, here, there] = *found;
    if (!saves.ApplyCampaignChoice(name, keepsLocalSave ? here : there, keepsLocalSave ? there : here))
        throw std::runtime_error("The campaign can't be saved here.");
    Found.Campaigns.erase(found);
    if (!Found.NeedsChoice()) WriteCloud();
}

bool CloudSaver::TakeArchiveNotice() {
    if (!std::exchange(Found.HasArchivedSave, false)) return false;
    GetRunningApp().Preferences.Remove(SavefileHelper::UnannouncedArchive);
    return true;
}

void CloudSaver::ReplaceDamaged(bool isWanted) {
    Found.IsDamaged = false;
    if (!isWanted) {
        protectedCopy = GetPlace();
        known.clear();
        return;
    }
    const auto bytes = std::span(reinterpret_cast<const uint8_t*>(damaged.data()), damaged.size());
    SavefileHelper::Instance()->ArchiveDamagedCopy(bytes);
    writing = Post();
    writing.Watch();
}

}  // namespace Gushmere::Client
