#include "client/mpcampaign/MultiplayerCampaignSubscriber.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/mpcampaign/TownNews.hpp"
#include "client/mpcampaign/YearRecaps.hpp"
#include "client/online/Refusals.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MultiplayerCampaignSubscriber);

namespace {

constexpr Base::Log SubscriberLog("MultiplayerCampaignSubscriber");
constexpr float Looks[]{0.3f, 0.3f, 0.3f, 1, 2};  // seconds between them after the player's own move

MultiplayerCampaign& Online() { return *MultiplayerCampaign::Instance(); }
Campaign::CampaignData& Data() { return *CampaignManager::Instance()->CampaignData(); }

// Not while another game is being loaded, and this town is still there.
bool IsLoaded() { return CampaignManager::Instance()->CampaignData() != nullptr; }

// What is told of others may be the player's own, garbled.
bool IsAllLandKnown() {
    const auto& seen = *Online().LastOccasionData;
    return std::ranges::all_of(seen.AuctionedEstates, [&seen](const auto& sold) {
        return sold.EstateIndex >= 0 && sold.EstateIndex < std::ssize(Data().Estates) &&
               std::ranges::count(seen.PlayerInfo, sold.CampaignPlayerID, &MultiplayerCampaign::PlayerInfo::PlayerID);
    });
}

// As for a question that shows it by itself.
Promise<> ShowWaiting(const Promise<>& answer) {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    ++server.SpinnerRequestCount;
    server.RequestStarted.Raise(server, {});
    return answer.Finally(NoOwner, [&server] { --server.SpinnerRequestCount; });
}

void LeaveForGood(const CampaignRequestError& refusal) {
    GlobalPopup::Display(refusal.ExplainEnd());
    Online().HasToldOfLostSeat |= refusal.IsSeatLost();
    SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
}

}  // namespace

void MultiplayerCampaignSubscriber::Created() {
    if (!GameKind::Now().IsOnlineCampaign()) return;
    ListenToTown();
    Listen(Online().Moved, [this] {
        ++decisions;
        seenRecap = -1;
        StartRoutine(FollowMove());
    });
    Listen(Online().BidRefused, [this] { LookAnew(); });
    Listen(Online().NamesCame, [this] { Show(); });
}

void MultiplayerCampaignSubscriber::Start() {
    if (GameKind::Now().IsOnlineCampaign()) StartRoutine(Poll());
}

// ---- What the player does

void MultiplayerCampaignSubscriber::Send(std::function<Promise<>()> action) {
    ++decisions;
    actions = actions.Then(this, std::move(action)).Catch(this, [this](const std::exception& error) {
        TellRefusal(error);
        LookAnew();
    });
}

void MultiplayerCampaignSubscriber::ListenToTown() {
    TownEvents& events = TownEvents::Of(GetScene());
    Listen(events.UpgradeBought, [this](auto&, const UpgradeBoughtEventArgs& args) {
        Send([this, name = args.BoughtUpgrade.Name] {
            return Online().BuyUpgrade(name).Then(this, [this, name] {
                const auto* upgrade = Data().Campaign->FindUpgrade(name);
                if (!upgrade || !Data().TenantBuyUpgrade(Data().ActivePlayer(), *upgrade)) return;
                SavefileHelper::Instance()->AddedUnlockedUpgrade(upgrade->NameLocalization());
                Show();
            });
        });
    });
    Listen(events.IncreaseLoan, [this](auto&, const LoanEventArgs& args) {
        ChangeLoan(args.Units);
        Send([units = args.Units] { return Online().LoanMoney(units); });
    });
    Listen(events.DecreaseLoan, [this](auto&, const LoanEventArgs& args) {
        const int units = std::min(args.Units, Data().ActivePlayer().LoanUnits);
        if (units < 1) return;
        ChangeLoan(-units);
        Send([units] { return Online().PaybackLoan(units); });
    });
    Listen(events.BuySaloonOffer, [this](auto&, const BuySaloonOfferEventArgs& args) {
        Data().BuySaloonOffer(Data().ActivePlayer(), args.Offer);
        Show();
        Send([id = args.Offer.ID] { return Online().TakeSaloonOffer(id); });
    });
    Listen(events.StartCampaignLevel, &MultiplayerCampaignSubscriber::StartLevel);
    Listen(events.StartOccasion, [] {
        Data().ActivePlayer().LoanUnits = 0;
        Data().ActivePlayer().PurchasedSaloonOfferIDs.clear();
    });
}

void MultiplayerCampaignSubscriber::ChangeLoan(int units) {
    Campaign::TenantData& player = Data().ActivePlayer();
    player.LoanUnits += units;
    player.AddMoney(int64_t{Data().Campaign->LoanUnitSize} * units);
    Show();
}

void MultiplayerCampaignSubscriber::Show() {
    if (!IsLoaded()) return;
    TownEvents& events = TownEvents::Of(GetScene());
    events.Raise(events.Changed);
}

// What was asked for before a decision had its answer doesn't know of it, and would undo it: so it is asked for again.
Promise<> MultiplayerCampaignSubscriber::FetchYear() {
    return actions.Then(this, [this, decided = decisions] {
        return Online().GetOccasionData().Then(
            this, [this, decided, recap = Online().GetRecapOccasion()](const Models::OccasionData&) {
                if (!IsLoaded()) return Promise<>::Resolved();
                if (decided != decisions) return FetchYear();
                seenRecap = IsAllLandKnown() ? recap : -1;
                Online().UpdateOccasionData(Data());
                Show();
                return Promise<>::Resolved();
            });
    });
}

Promise<> MultiplayerCampaignSubscriber::LookAnew() {
    return FetchYear().Catch(this, [this](const std::exception& error) {
        seenRecap = -1;
        SubscriberLog.Info("The year's data hasn't come: {}", error.what());
    });
}

// By what the server knows: it plays the level again by its own rules, and refuses another result. What is asked
// without a word elsewhere is waited for here.
void MultiplayerCampaignSubscriber::StartLevel() {
    ShowWaiting(FetchYear())
        .Then(this, [] { return Online().GetCurrentEstateLevelConfig(); })
        .Then(this,
              [](Models::LevelInputConfig land) {
                  Versions::Instance()->RequireRules(land.ReplayVersion);
                  const LevelGenInput input = land.ToLevelGenInput(*Data().Campaign);
                  SceneSwitcher::Instance()->LoadCampaignEstateMultiplayer(
                      {.Input = input, .Rules = Online().GetRules(land), .ReplayVersion = land.ReplayVersion},
                      land.Price);
              })
        .Catch(this, [this](const std::exception& error) {
            TellRefusal(error);
            MainStreet::Of(GetScene()).GetJill()->ComeBack();
            LookAnew();
        });
}

// ---- What the others do

// A year may be complete with the player's own move.
Routine MultiplayerCampaignSubscriber::FollowMove() {
    const int told = Online().GetRecapOccasion();
    for (const float pause : Looks) {
        co_await RealSeconds{pause};
        co_await Until{[this] { return update.IsSettled(); }};  // it was asked before the move
        UpdateCampaignStatus();
        co_await Until{[this] { return update.IsSettled(); }};
        if (Online().GetRecapOccasion() != told) co_return;
    }
}

Routine MultiplayerCampaignSubscriber::Poll() {
    while (true) {
        const double due = GetApp().GetWallTime() + pollSeconds;
        co_await Until{[this, due] { return GetApp().GetWallTime() >= due && GetClock().Delta > 0; }};
        silence += pollSeconds;
        UpdateCampaignStatus();
        // A screen that is open in town stays open: what is done there stays valid, and the server may be back by then.
        if (silence <= patience || MainStreet::Of(GetScene()).GetOpenScreen()) continue;
        NoConnectionPopup::Display();
        CampaignManager::Instance()->SaveCurrentCampaign(false);
        SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
        co_return;
    }
}

Promise<> MultiplayerCampaignSubscriber::UpdateCampaignStatus() {
    if (!update.IsSettled()) return update;
    return update = Online()
                        .UpdateOccasionRecaps()
                        .Then(this,
                              [this] {
                                  silence = 0;
                                  if (!IsLoaded()) return Promise<>::Resolved();
                                  const bool isSame = Online().GetRecapOccasion() == seenRecap && AreInStep(Online());
                                  return isSame ? Promise<>::Resolved() : LookAnew();  // things have changed hands
                              })
                        .Then(this,
                              [this] {
                                  if (!IsLoaded()) return;
                                  Online().UpdateRivalTenants(Data());  // a year's recap may have come late
                                  Show();
                                  GetNode().Require<YearRecaps>().ShowDue();
                              })
                        .Catch(this, [](const std::exception& error) {
                            const auto* refusal = dynamic_cast<const CampaignRequestError*>(&error);
                            if (refusal && !refusal->ExplainEnd().empty()) return LeaveForGood(*refusal);
                            SubscriberLog.Info("The others' progress hasn't come: {}", error.what());
                        });
}

}  // namespace Gushmere::Client
