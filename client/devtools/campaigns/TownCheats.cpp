/*
 * Changes a running campaign from the town: it hands out money, diamonds and artefacts, and skips
 * auctions or whole levels. GetRefusal decides first whether cheating is possible, and the helpers
 * that reach into the campaign data rely on that check. Offline, the data is edited directly and
 * the town is told through AnnounceCheats. Online, promise chains send requests to the server in
 * order, and failures go to DisplayRefusal. Skipping a level also closes the town and loads the
 * campaign again, so that the next year begins.
 */
#include "client/devtools/campaigns/TownCheats.hpp"

#include <algorithm>
#include <optional>
#include <vector>

#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/screens/TownScreen.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/LevelQuestions.hpp"
#include "core/multiplayer/CheatEndpoints.hpp"
#include "engine/app/App.hpp"
#include "engine/maths/Random.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {
namespace {

using Campaign::Estate;
using Campaign::TenantData;
namespace Endpoints = Multiplayer::Endpoints;

CampaignManager& Campaigns() { return *CampaignManager::Instance(); }
// A campaign must be loaded, which IsInTown and thus an empty GetRefusal establish.
Campaign::CampaignData& Data() { return *Campaigns().CampaignData(); }

// Closes open auctions, which would otherwise continue with outdated data.
void CloseScreens() {
    const Engine::Scene& town = *GetRunningApp().FindScene(SceneNames::TownSceneName);
    for (TownScreen* screen : town.GetRoot().GetAllBelow<TownScreen>()) screen->Close();
}

void AnnounceCheats() {
    Engine::Scene* scene = GetRunningApp().FindScene(SceneNames::TownSceneName);
    if (!scene) return;
    TownEvents& town = TownEvents::Of(*scene);
    town.Raise(town.Changed);
}

Multiplayer::Parameters GetGameParameters() { return {{"game", std::to_string(Campaigns().MultiplayerGameID)}}; }

void AskForMoney(const char* who) {
    auto parameters = GetGameParameters();
    parameters.emplace_back("who", who);
    MpCampaignRequestClientWrapper::Ask(Endpoints::CheatMoney, parameters)
        .Then(Engine::NoOwner, [] { return MultiplayerCampaign::Instance()->GetOccasionData(); })
        .Then(Engine::NoOwner,
              [](const Multiplayer::Models::OccasionData&) {
                  // The player may have left the town while the answers were on their way, and
                  // then there may be no data to update.
                  if (!TownCheats::IsInTown()) return;
                  MultiplayerCampaign::Instance()->UpdateOccasionData(Data());
                  AnnounceCheats();
              })
        .Catch(Engine::NoOwner, DisplayRefusal);
}

template <class Gift>
void Give(Gift give) {
    // Online campaigns are left alone here. Money has its own request to the server, but diamonds
    // and artefacts are given offline only.
    if (!TownCheats::GetRefusal().empty() || TownCheats::IsOnline()) return;
    for (TenantData& tenant : Data().Tenants) give(tenant, &tenant == &Data().ActivePlayer());
    AnnounceCheats();
}

// Gives money to the player, to the rivals, or to both. `who` is the server's name for them.
void GiveMoney(const char* who, bool toPlayer, bool toRivals) {
    // A refused cheat falls through to Give, which checks the refusal again and does nothing.
    if (TownCheats::IsOnline() && TownCheats::GetRefusal().empty()) return AskForMoney(who);
    Give([=](TenantData& tenant, bool isPlayer) {
        if (isPlayer ? toPlayer : toRivals) tenant.AddMoney(TownCheats::Gift);
    });
}

std::vector<Estate*> FindFreeLand() {
    std::vector<Estate*> free;
    for (Estate& estate : Data().Estates) {
        // Keeps the order of Estates, so repeated calls on unchanged data return the same lands in
        // the same order.
        if (estate.AreaIndex == Data().GetCurrentAreaIndex() && !estate.Played()) free.push_back(&estate);
    }
    return free;
}

Engine::Promise<> BidForLand() {
    MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    if (online.IsEndgame()) return Engine::Promise<>::Resolved();  // the end game sells no land, only shares
    Multiplayer::Models::LandAuctionBid bids;
    const std::vector<Estate*> free = FindFreeLand();
    // At most one bid per player of the campaign: with 6 free lands and 4 players, the first 4 are
    // bid for, numbered 0 to 3.
    const size_t most = std::min(free.size(), static_cast<size_t>(Data().Campaign->NumPlayers));
    for (size_t i = 0; i < most; ++i) {
        bids.EstateBids.push_back({free[i]->ID, TownCheats::SkippedProfit, static_cast<int32_t>(i)});
    }
    return online.SendLandBids(Data().Occasion, std::move(bids.EstateBids));
}

Engine::Promise<> BidOnline() {
    // The bid for shares waits until the land bids have gone through, and is skipped in a year
    // without shares.
    return BidForLand().Then(Engine::NoOwner, [] {
        return Data().GetStocks() > 0 ? MultiplayerCampaign::Instance()->SendStockBid(Data().Occasion, 1)
                                      : Engine::Promise<>::Resolved();
    });
}

// Gives the year's shares to a random tenant who still owns less than half of the town afterwards.
void DistributeShares(Campaign::CampaignData& data, Engine::Random& random) {
    constexpr int Most = 49;
    const int shares = data.GetStocks();
    std::vector<TenantData*> candidates;
    for (TenantData& tenant : data.Tenants) {
        // All of the year's shares go to one tenant. With 10 on sale, an owner of 39 qualifies
        // (49), while an owner of 40 doesn't (50).
        if (!tenant.Away && tenant.Stocks + shares <= Most) candidates.push_back(&tenant);
    }
    // Occasion counts from 1, the list from 0. An Occasion of 0 would wrap to a huge index, which
    // the range check below rejects.
    const auto year = static_cast<size_t>(data.Occasion - 1);
    if (shares <= 0 || candidates.empty() || year >= data.LevelStocks.size()) return;
    random.Choose(candidates)->Stocks += shares;
    data.LevelStocks[year] = 0;
}

void DistributeLand(Campaign::CampaignData& data) {
    const std::vector<Estate*> free = FindFreeLand();
    // Does nothing if the player already has land, or if there isn't a separate land for each
    // tenant.
    if (data.ActivePlayer().HasEstate() || free.size() < data.Tenants.size()) return;
    for (size_t i = 0; i < data.Tenants.size(); ++i) data.Tenants[i].CurrentEstateID = free[i]->ID;
}

// Ends the player's level. In deep mode, this is as if the player had just reached the target depth.
void FinishLevel(Campaign::CampaignData& data) {
    Campaign::LevelResult result;
    result.OwnedDiamonds = data.ActivePlayer().Diamonds;
    result.RemainingDynamite = data.ActivePlayer().Dynamites;
    // Declared outside the branch, because result keeps a pointer to it that must stay valid until
    // data.FinishLevel has returned.
    std::optional<LevelConfig> deep;
    if (data.ReadyToPlayDeepMode()) {
        result.DeepModeConfig = &deep.emplace(data.CreateDeepModeLevelConfig(data.ActivePlayer()));
        // The cast drops any fraction and 1 is added, so the depth lies beyond the target: a
        // target of 300.5 gives 301 metres.
        result.DepthReached = Fix32((static_cast<int>(deep->DepthTarget) + 1) * UnitsPerMetre);
    } else {
        result.Profit = TownCheats::SkippedProfit;
    }
    data.FinishLevel(result);
}

// Closes the town, which still shows the previous year.
void CloseTown() {
    if (Engine::Scene* town = GetRunningApp().FindScene(SceneNames::TownSceneName)) town->Close();
    SceneSwitcher::Instance()->HandOver.Town.HasPlayed = true;
}

void BeginYearOnline() {
    Campaigns().CampaignSave->LevelProgressData.reset();
    Campaigns().SaveCurrentCampaign(false);
    CloseTown();
    GetRunningApp().MainThread.Post([] {  // runs in the next frame, when the town no longer uses the campaign
        const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        online.LoadCampaign(Campaigns().MultiplayerGameID, online.CampaignServerUrl, online.QueueType, {})
            .Catch(Engine::NoOwner, DisplayRefusal);
    });
}

void SkipOnline() {
    const auto submit = [](const Multiplayer::Models::OccasionData&) {
        const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        // If somebody has won or only shares are left to sell, there is no level to skip.
        if (online.FindWinner() || online.IsEndgame()) return Engine::Promise<>::Resolved();
        // Stands for a level in which nothing was done: the replay is an encoded empty list of
        // commands.
        const Multiplayer::Models::SubmitGameModel untouched{TownCheats::SkippedProfit,
                                                             ToBase64(std::vector<LevelCommand>()), false, "",
                                                             Multiplayer::MpLevelReplay::EMPTY_SUBMISSION};
        return MpCampaignRequestClientWrapper::Ask(Endpoints::SubmitReplay, GetGameParameters(), untouched);
    };
    // Without land, the bids go first. Each later step waits for the one before, and a failure
    // skips the remaining steps and ends in Catch.
    const bool hasLand = Data().ActivePlayer().HasEstate();
    (hasLand ? Engine::Promise<>::Resolved() : BidOnline())
        .Then(Engine::NoOwner, [] { return MultiplayerCampaign::Instance()->GetOccasionData(); })
        .Then(Engine::NoOwner, submit)
        .Then(Engine::NoOwner, BeginYearOnline)
        .Catch(Engine::NoOwner, DisplayRefusal);
}

}  // namespace

bool TownCheats::IsInTown() {
    return GetRunningApp().FindScene(SceneNames::TownSceneName) && GameKind::Now().IsCampaign() &&
           Campaigns().CampaignData();
}

bool TownCheats::IsOnline() { return GameKind::Now().NeedsServer(); }

// An empty text means that cheating is allowed. Online, that takes the internal server; a
// Drillfest challenge is refused online and offline.
std::string TownCheats::GetRefusal() {
    if (!IsInTown()) return "There is no town.";
    const bool isElsewhere = IsOnline() && MultiplayerManager::Instance()->BaseURL != InternalServerAddress;
    if (isElsewhere || Campaigns().DrillfestChallenge()) return "Results are compared here: cheats don't work.";
    return {};
}

void TownCheats::CheatMoney() { GiveMoney("all", true, true); }
void TownCheats::CheatPlayerMoney() { GiveMoney("player", true, false); }
void TownCheats::CheatAIMoney() { GiveMoney("rivals", false, true); }

void TownCheats::CheatDiamond() {
    Give([](TenantData& tenant, bool) { ++tenant.Diamonds; });
}

void TownCheats::CheatArtifacts() {
    Give([](TenantData& tenant, bool isPlayer) {
        if (!isPlayer) return;
        for (const auto& artifact : Data().Campaign->Artifacts) ++tenant.Artifacts[artifact.Name];
    });
}

void TownCheats::DebugSkipAuctions() {
    if (!GetRefusal().empty()) return;
    CloseScreens();
    if (IsOnline()) {
        BidOnline().Catch(Engine::NoOwner, DisplayRefusal);
        return;
    }
    Campaign::CampaignData& data = Data();
    if (data.ReadyToPlayDeepMode() || data.IsEndGame()) return;
    DistributeShares(data, GetRunningApp().FindScene(SceneNames::TownSceneName)->Random);
    DistributeLand(data);
    AnnounceCheats();
}

void TownCheats::DebugSkipLevel() {
    if (!GetRefusal().empty()) return;
    if (IsOnline()) return SkipOnline();
    Campaign::CampaignData& data = Data();
    if (data.IsEndGame()) return;
    if (!data.ReadyToPlayDeepMode()) {
        if (!data.ActivePlayer().HasEstate()) DebugSkipAuctions();
        // Skipping the auctions gives no land if too few are free. The level can't be finished
        // without one, so the skip stops here.
        if (!data.ActivePlayer().HasEstate()) return;
    }
    FinishLevel(data);
    // The level is over, so its stored progress is dropped before the campaign is saved.
    Campaigns().CampaignSave->LevelProgressData.reset();
    Campaigns().SaveCurrentCampaign(false);
    // The old town is closed and HasPlayed is set before the campaign loads the town for the new
    // year.
    CloseTown();
    SceneSwitcher::Instance()->LoadCampaign();
}

}  // namespace Gushmere::Client
