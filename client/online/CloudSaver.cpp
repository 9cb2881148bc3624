#include "client/online/CloudSaver.hpp"

#include <algorithm>
#include <chrono>
#include <memory>
#include <set>
#include <utility>

#include "base/Keys.hpp"
#include "base/Log.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/saves/CopyPacking.hpp"
#include "client/saves/FallBacks.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/saves/TurnedDown.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {
namespace {

constexpr Base::Log SaverLog("CloudSaver");
const RequestHelper CloudRequest{.ShowSpinner = false};
constexpr const char* NoCopy = "none";
constexpr int Replaced = 409;  // by another device

bool IsReplaced(const std::exception& error) {
    const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
    return refusal && refusal->Response.Status == Replaced;
}

constexpr const char* UntoldKept = "kept_untold";  // also after a run that ended before the player could hear of it

void BeginAnew(CloudConflict& found) {
    found = {};
    found.HasKept = GetRunningApp().Preferences.Has(UntoldKept);
}

void NoteKept(CloudConflict& found) {
    found.HasKept = true;
    GetRunningApp().Preferences.SetInt(UntoldKept, 1);
}

std::string SumOf(const std::string& copy) { return copy.empty() ? "" : Base::Sha256(copy); }

bool IsLevel(const std::string& name) { return name.starts_with("level_"); }

// A campaign that lies damaged here is missing, or is what it was before. The copy that has more isn't replaced, but
// read first.
bool IsLess(const SaveStamps& here, const SaveStamps& there) {
    return std::ranges::any_of(there, [&](const auto& known) {
        const auto& [name, stamp] = known;
        if (IsLevel(name) || name == SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE) return false;
        const auto own = here.find(name);
        return own == here.end() || own->second < stamp;
    });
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
    return std::to_string(MultiplayerManager::Instance()->Session.UserID) + " " +
           SavefileHelper::Instance()->ConnectionString;
}

bool CloudSaver::HasNews() const {
    return HasCloud() && (known != GetPlace() || SavefileHelper::Instance()->Stamps.Latest() > copied);
}

// ---- Writing

void CloudSaver::CopyNews() {
    if (HasNews()) WriteCloud();
}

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
    if (Found.NeedsChoice()) {
        writing = Engine::Promise<>::Rejected(std::runtime_error("the player is being asked"));
    } else if (leftAlone == GetPlace()) {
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
    const DateTime now = saves.NextStamp();
    SaveStamps stamps;
    Engine::Promise<Base::Bytes> ready;
    try {
        CloudSaveData copy = saves.GetCloudSaveData(now);
        stamps = GetStamps(copy);
        ready = PackMeanwhile(std::move(copy));
    } catch (...) {
        return Engine::Promise<>::Rejected(std::current_exception());
    }
    copied = now;
    auto sum = std::make_shared<std::string>();
    auto posted = ready
                      .Then(Engine::NoOwner,
                            [this, place, stamps, sum](const Base::Bytes& packed) {
                                if (place != GetPlace()) throw std::runtime_error("Somebody else plays now.");
                                *sum = Base::Sha256(Base::ToBase64(packed));
                                // Noted before: the answer may get lost, or the game end, and the copy is this device's
                                // nevertheless.
                                CopyMemory memory(place);
                                if (IsLess(stamps, memory.There)) memory.Sum.clear();
                                memory.Sent.push_back(stamps);
                                memory.Keep();
                                return MultiplayerManager::Instance()->Ask(
                                    Endpoints::PostCloudSave, {{"overwrite", memory.Sum.empty() ? NoCopy : memory.Sum}},
                                    {std::string(packed.begin(), packed.end())}, CloudRequest);
                            })
                      .Then(Engine::NoOwner, [this, place, stamps, sum, now] {
                          CopyMemory memory(place);
                          memory.Sum = *sum;
                          memory.Replace(stamps);
                          memory.Sent.clear();
                          memory.Keep();
                          if (place != GetPlace()) return;
                          known = place;
                          SavefileHelper::Instance()->Progress().LastCloudSave = now;
                          SavefileHelper::Instance()->SaveProgress(SaveTime::Soon);
                      });
    posted.Catch(Engine::NoOwner, [this](const std::exception&) { copied = {}; });
    return posted;
}

// It takes longer than a frame.
Engine::Promise<Base::Bytes> CloudSaver::PackMeanwhile(CloudSaveData saves) {
    Engine::Promise<Base::Bytes> result;
    if (packing.joinable()) packing.join();  // it is done: there is one copy at a time
    packing = std::thread([&queue = GetRunningApp().MainThread, result, saves = std::move(saves)]() mutable {
        Base::Bytes packed;
        std::exception_ptr failure;
        try {
            packed = PackCopy(saves);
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
    if (!HasNews() && writing.IsSettled()) return;
    isEnding = true;
    Engine::App& app = GetRunningApp();
    const Engine::Promise<> copying = HasNews() ? WriteCloud() : writing;
    copying.Watch();
    auto last = Clock::now();
    for (const auto begun = last; !copying.IsSettled();) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        const auto now = Clock::now();
        if (std::chrono::duration<double>(now - begun).count() > mostSeconds) return;  // the next start does it
        app.MainThread.Drain();
        app.Http.Step(std::chrono::duration<float>(now - last).count());
        last = now;
    }
}

// ---- Reading

Engine::Promise<> CloudSaver::ReadCloud() {
    BeginAnew(Found);
    leftAlone.clear();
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
    BeginAnew(Found);
    return MultiplayerManager::Instance()
        ->Ask(Endpoints::GetCloudSave, {}, {}, CloudRequest)
        .Then(Engine::NoOwner, [this, place = GetPlace()](const std::optional<Models::GetCloudSave>& answer) {
            if (place != GetPlace()) throw std::runtime_error("Somebody else plays now.");
            const std::string copy = answer ? answer->SaveDataBase64 : "";
            const bool isSame = CopyMemory(place).Sum == SumOf(copy);
            if (isEnding && !isSame && !IsOwnPast(copy)) {
                throw std::runtime_error("The game ends, and nobody would hear what is found.");
            }
            if (!isEnding || !isSame) Settle(copy);
            known = place;
        });
}

// Nobody else has gone on since. It needn't be the latest copy: its server may have gone back to a backup.
bool CloudSaver::IsOwnPast(const std::string& copy) const {
    if (copy.empty()) return true;
    const CopyMemory memory(GetPlace());
    try {
        const auto pairs =
            FindDifferences(SavefileHelper::Instance()->GetCloudSaveData({}), UnpackCopy(Base::FromBase64(copy)));
        return std::ranges::all_of(
            pairs, [&](const SavePair& pair) { return memory.Compare(pair) == CopyMemory::Ahead::Here; });
    } catch (const Base::BinaryError&) {  // damaged, or a newer game's
        return false;
    }
}

void CloudSaver::Settle(const std::string& copy) {
    const std::string place = GetPlace();
    CopyMemory memory(place);
    memory.Sum = SumOf(copy);
    if (copy.empty()) return memory.Keep();
    CloudSaveData saves;
    try {
        saves = UnpackCopy(Base::FromBase64(copy));
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const Base::BinaryError& error) {
        SaverLog.Info("The cloud save is damaged: {}", error.what());
        damaged = copy;
        Found.IsDamaged = true;
        return memory.Keep();
    }
    Settle(saves, memory);
    memory.Keep();
}

void CloudSaver::Settle(const CloudSaveData& copy, CopyMemory& memory) {
    SavefileHelper& saves = *SavefileHelper::Instance();
    const CloudSaveData own = saves.GetCloudSaveData({});
    const DateTime reset = std::max(own.DrillfestSaveData.value_or(DrillfestSaveData{}).ResetTime,
                                    copy.DrillfestSaveData.value_or(DrillfestSaveData{}).ResetTime);
    const auto isForgotten = [&](const SavePair& pair, DateTime stamp) {
        const bool isOfFest = pair.Name == SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE ||
                              pair.Name == GetLevelName(SingleGameSaveType::DrillfestChallenge);
        return isOfFest && stamp < reset;
    };
    SaveStamps there = GetStamps(copy);
    std::set<std::string> taken;
    for (const SavePair& pair : FindDifferences(own, copy)) {
        const CopyMemory::Ahead ahead = memory.Compare(pair);
        const bool isPlayed = IsPlayed && IsPlayed(pair);
        if (ahead == CopyMemory::Ahead::Here || isForgotten(pair, pair.There)) continue;
        if ((ahead == CopyMemory::Ahead::There && !isPlayed) || isForgotten(pair, pair.Here)) {
            taken.insert(pair.Name);
            if (!IsTurnedDown(copy.Progress, pair.Name, pair.Here)) continue;
            pair.IsLevel ? saves.Keep(*FindLevel(own, pair.Name))
                         : saves.Keep(pair.Name, *FindCampaign(own, pair.Name));
            NoteKept(Found);
        } else if (pair.IsLevel) {  // that takes minutes: nobody is asked, and the later one is gone on with
            const bool takesTheirs = pair.There > pair.Here && !isPlayed;
            if (takesTheirs) taken.insert(pair.Name);
            saves.Keep(*FindLevel(takesTheirs ? own : copy, pair.Name));
            TurnDown(saves.Progress(), pair.Name, takesTheirs ? pair.Here : pair.There);
            NoteKept(Found);
        } else {
            Found.Campaigns.push_back({pair.Name, *FindCampaign(own, pair.Name), *FindCampaign(copy, pair.Name)});
            // Not settled: the next reading finds both as they are then.
            there.erase(pair.Name);
            if (memory.There.contains(pair.Name)) there[pair.Name] = memory.There[pair.Name];
        }
    }
    CloudSaveData wanted = copy;
    // Levels that were finished here since, while the server wasn't reached, don't come back.
    std::erase_if(wanted.SingleGameSaves, [&](const SingleGameSave& level) {
        return memory.Knows(GetLevelName(level.Type), level.Timestamp) && saves.HasEnded(level.Type, level.Timestamp);
    });
    saves.StoreCloudSaveData(wanted, [&](const SavePair& pair) { return taken.contains(pair.Name); });
    for (const std::string& name : copy.CampaignSaveNames) {
        if (std::ranges::find(Found.Campaigns, name, &CloudConflict::Campaign::Name) == Found.Campaigns.end())
            FallBacks::Forget(name);
    }
    // What didn't find a place here isn't missed.
    std::erase_if(there, [&](const auto& one) { return !IsLevel(one.first) && !saves.CampaignSaveExists(one.first); });
    memory.Replace(there);
}

// ---- The player's choice

void CloudSaver::Choose(std::string campaign, bool keepsThisDevices) {
    const auto found = std::ranges::find(Found.Campaigns, campaign, &CloudConflict::Campaign::Name);
    if (found == Found.Campaigns.end()) return;
    SavefileHelper& saves = *SavefileHelper::Instance();
    CloudConflict::Campaign chosen = *found;
    if (auto now = saves.PeekCampaign(campaign)) chosen.Here = std::move(*now);  // he may have played on
    const DateTime there = chosen.There.Timestamp;
    saves.Keep(campaign, keepsThisDevices ? chosen.There : chosen.Here);
    const DateTime turnedDown = keepsThisDevices ? there : chosen.Here.Timestamp;
    // The chosen one is saved anew, as the latest of all: so other devices that haven't gone on since just take it.
    if (!saves.SaveCampaign(keepsThisDevices ? chosen.Here : chosen.There, campaign))
        throw std::runtime_error("The campaign can't be saved here.");
    TurnDown(saves.Progress(), campaign, turnedDown);
    saves.SaveProgress();
    FallBacks::Forget(campaign);
    CopyMemory memory(GetPlace());
    memory.There[campaign] = there;
    memory.Keep();
    Found.Campaigns.erase(found);
    if (!Found.NeedsChoice()) WriteCloud();
}

bool CloudSaver::TakeKept() {
    if (!std::exchange(Found.HasKept, false)) return false;
    GetRunningApp().Preferences.Remove(UntoldKept);
    return true;
}

void CloudSaver::ReplaceDamaged(bool isWanted) {
    Found.IsDamaged = false;
    if (!isWanted) {
        leftAlone = GetPlace();
        known.clear();
        return;
    }
    const auto bytes = std::span(reinterpret_cast<const uint8_t*>(damaged.data()), damaged.size());
    SavefileHelper::Instance()->KeepDamagedCopy(bytes);
    writing = Post();
    writing.Watch();
}

}  // namespace Gushmere::Client
