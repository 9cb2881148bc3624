#include "client/online/CloudSaver.hpp"

#include <algorithm>
#include <chrono>
#include <memory>
#include <utility>

#include "base/Keys.hpp"
#include "base/Log.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/saves/CopyPacking.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

constexpr Base::Log SaverLog("CloudSaver");
constexpr const char* NoCopy = "none";

static std::string SumOf(const std::string& copy) { return copy.empty() ? "" : Base::Sha256(copy); }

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

bool CloudSaver::HasUncopiedProgress() const {
    if (!HasCloud()) return false;
    try {
        return known.Place != GetPlace() || !IsCopied(SavefileHelper::Instance()->GetCloudSaveData({}), known.Saves);
    } catch (const std::exception&) {  // a save can't be read at the moment, so no copy can be sent
        return false;
    }
}

// ---- Writing

Engine::Promise<> CloudSaver::WriteCloud() {
    if (!HasCloud()) return Engine::Promise<>::Resolved();
    if (waiting) return *waiting;
    if (writing.IsSettled()) return Write();
    // Waits for the current synchronisation to end, even if it fails, and then starts the next one.
    waiting = writing.Catch(Engine::NoOwner, [](const std::exception&) {}).Then(Engine::NoOwner, [this] {
        waiting.reset();
        return HasCloud() ? Write() : Engine::Promise<>::Resolved();
    });
    waiting->Watch();  // Write has already logged a failure
    return *waiting;
}

Engine::Promise<> CloudSaver::Write() {
    if (Found.NeedsChoice()) {
        writing = Engine::Promise<>::Rejected(std::runtime_error("the player is being asked"));
    } else {
        writing = Read().Then(Engine::NoOwner, [this] { return PostProgress(); });
    }
    writing.Catch(Engine::NoOwner, [this](const std::exception& error) {
        SaverLog.Info("The saves aren't copied to the server: {}", error.what());
        Found.IsAccountExchanged = dynamic_cast<const ExchangedAccountError*>(&error);
        constexpr int TooLarge = 413;
        if (Engine::GetStatus(error) == TooLarge && told.insert("too large: " + GetPlace()).second)
            SavefileHelper::Instance()->Announce("cloud_too_large");
    });
    return writing;
}

Engine::Promise<> CloudSaver::Refresh(float mostSeconds) {
    const Engine::Promise<> copying = WriteCloud();
    copying.Watch();
    if (copying.IsSettled()) return Engine::Promise<>::Resolved();
    return PromiseTimer::Instance()->WaitAtMost(mostSeconds, copying);
}

// Sends the local saves if the server's copy lacks any of their progress.
Engine::Promise<> CloudSaver::PostProgress() {
    SavefileHelper& saves = *SavefileHelper::Instance();
    const auto pack = [&] { return saves.GetCloudSaveData(saves.Clock()); };
    CloudSaveData here = pack();
    // If a local save was damaged or lost since the last synchronisation, restores it from the server's copy.
    if (!Found.NeedsChoice() && !HasAllProgress(GetSaveHistories(here), GetSaveHistories(known.Saves))) {
        Merge(known.Saves);
        here = pack();
    }
    if (Found.NeedsChoice())
        throw std::runtime_error("The player must first choose between this device's saves and another one's.");
    return IsCopied(here, known.Saves) ? Engine::Promise<>::Resolved() : Post(std::move(here));
}

Engine::Promise<> CloudSaver::Post(CloudSaveData saves) {
    auto sent = std::make_shared<ServerCopy>(ServerCopy{.Place = GetPlace(), .Sum = {}, .Saves = saves});
    // The server refuses the saves if its copy isn't this one any more, because they lack the newer copy's progress.
    const std::string replaced = known.Sum.empty() ? NoCopy : known.Sum;
    return PackInBackground(std::move(saves))
        .Then(Engine::NoOwner,
              [this, sent, replaced](const Base::Bytes& packed) {
                  if (sent->Place != GetPlace()) throw std::runtime_error("Another player has logged in.");
                  sent->Sum = Base::Sha256(Base::ToBase64(packed));
                  return MultiplayerManager::Instance()->Ask(Endpoints::PostCloudSave, {{"overwrite", replaced}},
                                                             {std::string(packed.begin(), packed.end())}, InBackground);
              })
        .Then(Engine::NoOwner, [this, sent] {
            if (sent->Place != GetPlace()) return;
            known = std::move(*sent);
            SavefileHelper::Instance()->Progress().LastCloudSave = known.Saves.LastKnownSave;
            SavefileHelper::Instance()->SaveProgress();
        });
}

// Packs the saves on another thread, because this takes longer than a frame.
Engine::Promise<Base::Bytes> CloudSaver::PackInBackground(CloudSaveData saves) {
    Engine::Promise<Base::Bytes> result;
    if (packing.joinable()) packing.join();  // cleans up the previous thread, which has already finished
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
    const bool isUncopied = HasUncopiedProgress();
    if (!isUncopied && !waiting && writing.IsSettled()) return;
    isEnding = true;
    Engine::App& app = GetRunningApp();
    const Engine::Promise<> copying = isUncopied ? WriteCloud() : waiting.value_or(writing);
    copying.Watch();
    auto last = Clock::now();
    for (const auto begun = last; !copying.IsSettled();) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        const auto now = Clock::now();
        // Stops waiting after the time limit. The saves are then copied to the server at the next start of the game.
        if (std::chrono::duration<double>(now - begun).count() > mostSeconds) return;
        app.MainThread.Drain();
        app.Http.Step(std::chrono::duration<float>(now - last).count());
        last = now;
    }
}

// ---- Reading

Engine::Promise<> CloudSaver::ReadCloud() {
    Found = {};
    if (!HasCloud()) return Engine::Promise<>::Resolved();
    return Read()
        .Then(Engine::NoOwner,
              [this] {
                  if (!Found.NeedsChoice()) WriteCloud();
              })
        .Catch(Engine::NoOwner, [this, place = GetPlace()](const std::exception& error) {
            SaverLog.Info(  // the misspelling is required
                "[SeverCloudSaver] Unhandled exception while loading cloud save. "
                "Delete the corrupted cloud save or try again. {}",
                error.what());
            if (place != GetPlace()) return;  // the player has logged out, or is somebody else
            Found.IsNewer = dynamic_cast<const Base::NewerVersionError*>(&error);
            Found.SyncFailed = !Found.IsNewer && !Found.ContinuedGame;
        });
}

// Requests the server's copy of the saves, and merges it with the local saves if another device has replaced it.
Engine::Promise<> CloudSaver::Read() {
    const std::string place = GetPlace();
    if (known.Place != place) known = {};
    SaverLog.Info("[ServerCloudSaver] Reading cloud save");
    return MultiplayerManager::Instance()
        ->Ask(Endpoints::GetCloudSave, {{"known", known.Sum}}, {}, InBackground)
        .Then(Engine::NoOwner, [this, place](const std::optional<Models::GetCloudSave>& answer) {
            if (place != GetPlace()) throw std::runtime_error("Another player has logged in.");
            const std::string copy = answer ? answer->SaveDataBase64 : "";
            if (answer && copy.empty()) return;  // the server's copy hasn't changed since the last request
            Found = {};
            known = {.Place = {}, .Sum = SumOf(copy), .Saves = {}};
            if (!copy.empty()) MergeCopy(copy);
            if (!Found.NeedsChoice()) known.Place = place;
        });
}

// Merges saves with the local ones. While the game is closing, only progress and scores are merged: the next start does
// the rest, when the player can read messages about conflicts and damaged files.
void CloudSaver::Merge(const CloudSaveData& there) {
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (!isEnding) return static_cast<void>(Found.Campaigns = saves.StoreCloudSaveData(there));
    if (!HasAllProgress(GetSaveHistories(saves.GetCloudSaveData({})), GetSaveHistories(there)))
        throw std::runtime_error("The game is closing.");
    saves.StoreCloudSaveData({.Progress = there.Progress, .DrillfestSaveData = there.DrillfestSaveData});
}

void CloudSaver::MergeCopy(const std::string& copy) {
    auto there = UnpackCopy(copy, InstallationAccount::GetSealKey());
    if (!there) {
        SaverLog.Info("The server's copy isn't the player's, or is damaged. It will be replaced.");
        if (told.insert("replaced: " + GetPlace()).second) SavefileHelper::Instance()->Announce("cloud_replaced");
        return;
    }
    try {
        Merge(*there);
    } catch (const OpenGameError&) {
        Found.ContinuedGame = std::move(there);
        throw;
    }
    known.Saves = std::move(*there);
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

}  // namespace Gushmere::Client
