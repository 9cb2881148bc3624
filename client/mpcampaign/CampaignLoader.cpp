#include "client/mpcampaign/CampaignLoader.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "client/app/LoadingScreenManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/WaitingResults.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/MultiplayerDefinitions.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/mpcampaign/TownNews.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/campaign/EstateGenerator.hpp"

namespace Gushmere::Client {
namespace {

using Engine::NoOwner;
using Engine::Promise;
constexpr Base::Log LoaderLog("CampaignLoader");

CampaignManager& Campaigns() { return *CampaignManager::Instance(); }
MultiplayerCampaign& OpenGame() { return *MultiplayerCampaign::Instance(); }

// ---- Creating the campaign's data from the server's answers

void SeatTenants(Campaign::CampaignData& data) {
    data.Tenants.clear();
    for (const auto& info : OpenGame().LastOccasionData->PlayerInfo) {
        Campaign::TenantData& tenant = data.Tenants.emplace_back(info.TenantName);
        tenant.Stocks = info.Stocks;
    }
}

void AddSaloonOffers(Campaign::CampaignData& data) {
    const auto& definitions = data.Campaign->SaloonOffers;
    data.SaloonOffers.clear();
    for (const auto& offer : OpenGame().LastOccasionData->SaloonOffers) {
        const auto* definition = Campaign::FindSaloonOfferDefinition(definitions, offer.DefinitionName);
        if (!definition) continue;
        try {
            data.SaloonOffers.push_back(offer.ToOffer(*definition, data.GetCurrentAreaIndex()));
        } catch (const std::logic_error&) {  // a group or a variation that the definition doesn't have
            LoaderLog.Warn("The server offers an unknown deal: {}", offer.DefinitionName);
        }
    }
}

void InitMultiplayerCampaign() {
    MultiplayerCampaign& online = OpenGame();
    if (!online.LastOccasionData) throw std::logic_error("LastOccasionData not set");
    if (!online.CurrentPlayerStatus() || !online.CurrentPlayerInfo()) {
        throw std::runtime_error("the player has no seat in this campaign");
    }
    Campaign::CampaignData& data = *Campaigns().CampaignData();
    data.Occasion = online.LastOccasionData->PlayerOccasion;
    data.LevelStocks.clear();
    SeatTenants(data);
    data.Estates = data.Campaign->GetEstateGenerator()->GenerateEstates(0);
    AddSaloonOffers(data);
    online.UpdateOccasionData(data);
}

// ---- Loading. These functions require that the kind of the next game is already set.

Promise<Models::ActiveCampaign> FindRecord() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    const auto find = [game = Campaigns().MultiplayerGameID](const std::vector<Models::ActiveCampaign>& all) {
        const auto found = std::ranges::find(all, game, &Models::ActiveCampaign::ID);
        return found == all.end() ? std::nullopt : std::optional(*found);
    };
    if (const auto known = find(server.LastActiveCampaigns)) return Promise<Models::ActiveCampaign>::Resolved(*known);
    return server.Ask(Endpoints::GetActiveCampaigns)
        .Then(NoOwner, [find](const std::vector<Models::ActiveCampaign>& all) {
            const auto found = find(all);
            if (!found) {
                Engine::HttpResponse none;
                none.Status = 404;
                throw CampaignRequestError({"the player has no seat in this campaign", none},
                                           Campaigns().MultiplayerGameID, Endpoints::GetActiveCampaigns.Name);
            }
            return *found;
        });
}

Promise<> CachePlayerCosmetics(const std::vector<Models::PlayerStatus>& players) {
    std::vector<Promise<>> all;
    for (const auto& player : players) {
        if (player.UserID == -1) continue;
        all.push_back(CosmeticsManager::Instance()
                          ->GetCosmeticIds(player.UserID, true)
                          .Then(NoOwner, [](const CosmeticsManager::Ids&) {})
                          // If the request for the player's look fails, the default look is shown.
                          .Catch(NoOwner, [](const std::exception&) {}));
    }
    return Engine::All(all);
}

// Throws if another campaign was opened in the meantime, so that late answers don't change the new one.
void RequireOpen(int game) {
    if (game != Campaigns().MultiplayerGameID) throw std::runtime_error("another campaign was opened meanwhile");
}

Promise<> LoadRules(const Models::ActiveCampaign& record) {
    const auto definitions = MultiplayerDefinitions::ForCurrentServer();
    return definitions.GetLevelConfig(record.LevelConfigName, record.LevelConfigVersion)
        .Then(NoOwner, [definitions, record](const LevelConfig& rules) {
            return definitions.GetCampaign(record.DefinitionName, record.DefinitionVersion)
                .Then(NoOwner, [rules, game = record.ID](const Campaign::CampaignPtr& definition) {
                    RequireOpen(game);
                    auto own = std::make_shared<Campaign::Campaign>(*definition);
                    own->Config = rules;
                    Campaigns().CreateEmptyMultiplayerCampaign(own);
                });
        });
}

Promise<> LoadGame() {
    return FindRecord().Then(NoOwner, [](const Models::ActiveCampaign& record) {
        return LoadRules(record)
            .Then(
                NoOwner,
                [record] {
                    return Engine::All({OpenGame().GetOccasionData().Then(NoOwner, [](const Models::OccasionData&) {}),
                                        CachePlayerCosmetics(record.PlayerStatuses)});
                })
            .Then(NoOwner, [] { return OpenGame().UpdateOccasionRecaps(); })
            .Then(NoOwner,
                  // Requests the year's data again if a new year has begun in the meantime, so that the data matches
                  // the recaps.
                  [] {
                      if (AreAnswersOfSameYear(OpenGame())) return Promise<>::Resolved();
                      return OpenGame().GetOccasionData().Then(NoOwner, [](const Models::OccasionData&) {});
                  })
            .Then(NoOwner, [record] {
                RequireOpen(record.ID);
                InitMultiplayerCampaign();
            });
    });
}

// Prepares an unfinished level if the server has sent its land. Uses the same rules as the server, which will check the
// result.
Promise<> LoadInterruptedLevel() {
    return LoadGame()
        .Then(NoOwner, [] { return OpenGame().GetCurrentEstateLevelConfig(); })
        .Then(NoOwner, [](Models::LevelInputConfig land) {
            Campaign::CampaignData& data = *Campaigns().CampaignData();
            const LevelProgressData& progress = Campaigns().CampaignSave.value().LevelProgressData.value();
            HandOver& level = SceneSwitcher::Instance()->HandOver;
            level.LevelGenInput = land.ToLevelGenInput(*data.Campaign);
            auto left = std::make_shared<ReplayData>(
                progress.ToReplayData(OpenGame().GetRules(land), LevelGenConfig::Classic(), *level.LevelGenInput));
            level.ContinueLevel(std::move(left), progress.EstateCost);
        });
}

// ---- Finished levels that the server hasn't accepted yet

void DropLevel() {
    Campaigns().CampaignSave.value().LevelProgressData.reset();
    Campaigns().SaveCurrentCampaign(true);
}

// Loads the town after a finished level was sent to the server. `year` is the current year on this device. If the
// server is still in an earlier year, it hasn't accepted the level, so the town doesn't show the level's report.
Promise<> LoadTown(int year) {
    return LoadGame().Then(NoOwner, [year] {
        if (Campaigns().CampaignData()->Occasion < year) SceneSwitcher::Instance()->HandOver.Town.HasPlayed = false;
    });
}

Promise<> SendFinishedLevel(int year) {
    const int game = Campaigns().MultiplayerGameID;
    return WaitingResults::Instance()
        ->Send({WaitingResults::Kind::CampaignYear, game, OpenGame().CampaignServerUrl},
               Campaigns().CampaignSave.value().LevelProgressData.value())
        .Then(NoOwner, [game, year](bool) {
            RequireOpen(game);
            return LoadTown(year);
        });
}

void OpenTown(LoadingScreenManager::PromiseFactory load) {
    LoadingScreenManager::Instance().AddLoadingPromise(std::move(load));
    SceneSwitcher::Instance()->LoadTownMultiplayer();
}

// Prepares an unfinished level while the loading screen is shown. If the server has already finished this level's year,
// its result is useless, and the loading screen waits for the town instead.
Promise<> ContinueLevel() {
    return OpenGame().GetCampaignStatus().Then(NoOwner, [](const Models::CampaignStatus&) {
        const auto* player = OpenGame().CurrentPlayerStatus();
        const auto& left = Campaigns().CampaignSave.value().LevelProgressData;
        if (player && left && player->PlayerOccasion == left->Occasion) return LoadInterruptedLevel();
        DropLevel();
        OpenTown(LoadGame);
        return Promise<>();  // the loading screen doesn't wait for the level any more
    });
}

Promise<> LoadCampaign(int campaignID, const std::string& campaignServerUrl, Models::QueueType queueType,
                       const std::map<int, std::string>& userNameMap) {
    // Ignores a late answer to an earlier click if another campaign is already being opened.
    if (LoadingScreenManager::IsShown()) return Promise<>::Resolved();
    MultiplayerCampaign& online = OpenGame();
    CampaignManager& campaigns = Campaigns();
    if (campaigns.MultiplayerGameID != campaignID) {
        online.LastCampaignStatus.reset();
        online.LastOccasionData.reset();
    }
    online.CampaignServerUrl = campaignServerUrl;
    online.QueueType = queueType;
    for (const auto& [user, name] : userNameMap) {  // empty names don't replace names that are already known
        if (!name.empty()) online.UserNameMap[user] = name;
    }
    const LoginSession& own = MultiplayerManager::Instance()->Session;
    if (!own.Username.empty()) online.UserNameMap[own.UserID] = own.Username;
    const auto* town = campaigns.MultiplayerGameID == campaignID ? campaigns.CampaignData() : nullptr;
    const int year = town ? town->Occasion : 0;
    campaigns.MultiplayerGameID = campaignID;
    campaigns.CampaignSave = SavefileHelper::Instance()->LoadMultiplayerCampaign(campaignID);
    if (!campaigns.CampaignSave->MultiplayerData) campaigns.CampaignSave->MultiplayerData.emplace();

    const auto& level = campaigns.CampaignSave->LevelProgressData;
    if (!level || (level->Commands.empty() && !level->IsFinishedLevel)) {
        OpenTown([year] { return LoadTown(year); });
    } else if (level->IsFinishedLevel) {
        OpenTown([year] { return SendFinishedLevel(year); });
    } else {
        LoadingScreenManager::Instance().AddLoadingPromise(ContinueLevel);
        SceneSwitcher::Instance()->ContinueCampaignMultiplayer();
    }
    return Promise<>::Resolved();
}

// ---- While a campaign is open

bool IsOpen(int game) { return GameKind::Now().IsOnlineCampaign() && game == Campaigns().MultiplayerGameID; }

struct Watch {
    // Looks up the campaign's server when the window regains focus, because the server may have changed while the
    // player was away.
    Base::Subscription FocusGained = GetRunningApp().FocusGained.Subscribe([](auto&, auto&) {
        const int game = Campaigns().MultiplayerGameID;
        if (IsOpen(game) && Campaigns().IsOnline())
            OpenGame().FindServer(game).Catch(NoOwner, [](const std::exception&) {});
    });
    Base::Subscription RequestFailed = OpenGame().RequestFailed.Subscribe([](auto&, int game) {
        if (IsOpen(game)) SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
    });
};

}  // namespace

void CampaignLoader::Begin() {
    OpenGame().LoadCampaign = LoadCampaign;
    GetRunningApp().Members.GetOrAdd<Watch>();
}

}  // namespace Gushmere::Client
