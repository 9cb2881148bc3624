#include <algorithm>
#include <functional>
#include <optional>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/TownEvents.hpp"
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

// Sends the player's actions in an online town to the campaign's server, and updates the town with the server's data.
//
// Actions are sent one after another in the player's order, and a level only starts when all have been answered, so
// that the client and the server use the same rules. Loans and offers are shown at once. If the server refuses an
// action, or the answer gets lost, the town requests the current state instead of repeating the action.
class MultiplayerCampaignSubscriber : public Component {
public:
    // patience: the number of seconds without an answer after which the player returns to the menu
    GUSHMERE_MEMBERS((float, pollSeconds, 8), (float, patience, 60))

    void Created() override;
    void Start() override;

    // Sends a request as soon as all earlier ones have been answered.
    void Send(std::function<Promise<>()> action);

private:
    void ListenToTown();
    void ChangeLoan(int units);
    void Show();  // updates the views; must be called when the campaign's data has changed
    Promise<> FetchYear();
    Promise<> RefreshCampaign();  // requests and shows new data; a failed request is repeated later
    void StartLevel();
    Routine Poll();
    Routine RefreshAfterMove();
    Promise<> UpdateCampaignStatus();

    Promise<> actions = Promise<>::Resolved();
    Promise<> update = Promise<>::Resolved();
    int decisions = 0;   // the number of decisions, including those not answered by the server yet
    int seenRecap = -1;  // the latest recap's year when the data was last loaded; -1: reload
    float silence = 0;   // seconds since the server's last answer
    // Why the latest request since that answer has failed.
    std::optional<HttpError> failure;
};
ENGINE_COMPONENT(MultiplayerCampaignSubscriber);

constexpr Base::Log SubscriberLog("MultiplayerCampaignSubscriber");
// Delays in seconds between status requests after the player's own action.
constexpr float Looks[]{0.3f, 0.3f, 0.3f, 1, 2};

static MultiplayerCampaign& Online() { return *MultiplayerCampaign::Instance(); }
static Campaign::CampaignData& Data() { return *CampaignManager::Instance()->CampaignData(); }

// Returns whether the campaign's data is loaded. While another game is being loaded, the town still exists for a moment
// without this data.
static bool IsLoaded() { return CampaignManager::Instance()->CampaignData() != nullptr; }

// Returns whether all sold land exists and belongs to players of this game. If not, the server's answer is damaged.
static bool IsAllLandKnown() {
    const auto& seen = *Online().LastOccasionData;
    return std::ranges::all_of(seen.AuctionedEstates, [&seen](const auto& sold) {
        return sold.EstateIndex >= 0 && sold.EstateIndex < std::ssize(Data().Estates) &&
               std::ranges::count(seen.PlayerInfo, sold.CampaignPlayerID, &MultiplayerCampaign::PlayerInfo::PlayerID);
    });
}

// Shows the waiting indicator until the request is answered.
static Promise<> ShowWaiting(const Promise<>& answer) {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    ++server.SpinnerRequestCount;
    server.RequestStarted.Raise(server, {});
    return answer.Finally(NoOwner, [&server] { --server.SpinnerRequestCount; });
}

static void LeaveLostCampaign(const CampaignRequestError& refusal) {
    GlobalPopup::Display(refusal.ExplainEnd());
    Online().HasAnnouncedLostSeat |= refusal.IsSeatLost();
    SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
}

void MultiplayerCampaignSubscriber::Created() {
    if (!GameKind::Now().IsOnlineCampaign()) return;
    ListenToTown();
    Listen(Online().Moved, [this] {
        ++decisions;
        seenRecap = -1;
        StartRoutine(RefreshAfterMove());
    });
    Listen(Online().BidRefused, [this] { RefreshCampaign(); });
    Listen(Online().NameLoaded, [this] { Show(); });
}

void MultiplayerCampaignSubscriber::Start() {
    if (GameKind::Now().IsOnlineCampaign()) StartRoutine(Poll());
}

// ---- The player's actions

void MultiplayerCampaignSubscriber::Send(std::function<Promise<>()> action) {
    ++decisions;
    actions = actions.Then(this, std::move(action)).Catch(this, [this](const std::exception& error) {
        DisplayRefusal(error);
        RefreshCampaign();
    });
}

void MultiplayerCampaignSubscriber::ListenToTown() {
    TownEvents& events = TownEvents::Of(GetScene());
    Listen(events.UpgradeBought, [this](auto&, const UpgradeBoughtEventArgs& args) {
        Send([this, name = args.BoughtUpgrade.Name] {
            return Online().BuyUpgrade(name).Then(this, [this, name] {
                const auto* upgrade = Data().Campaign->FindUpgrade(name);
                if (!upgrade || !Data().TenantBuyUpgrade(Data().ActivePlayer(), *upgrade)) return;
                // The common progress of all servers only lists the game's own inventions.
                if (Localization::KeyExists(upgrade->NameLocalization()))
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

// Requests the year's data. If the player makes a decision in the meantime, the answer is outdated and the request is
// repeated.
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

Promise<> MultiplayerCampaignSubscriber::RefreshCampaign() {
    return FetchYear().Catch(this, [this](const std::exception& error) {
        seenRecap = -1;
        SubscriberLog.Info("The year's data couldn't be loaded: {}", error.what());
    });
}

// Waits until all running requests have been answered, then starts the level. Otherwise, the game and the server could
// use different data, and the server would reject the result.
void MultiplayerCampaignSubscriber::StartLevel() {
    SaveQuestions::Instance()
        .BeforePlay()
        .Then(this, [this] { return ShowWaiting(FetchYear()); })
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
            DisplayRefusal(error);
            MainStreet::Of(GetScene()).GetJill()->ComeBack();
            RefreshCampaign();
        });
}

// ---- The other players' actions

// Requests the status after an action of the player, because the action may have completed the year.
Routine MultiplayerCampaignSubscriber::RefreshAfterMove() {
    const int told = Online().GetRecapOccasion();
    for (const float pause : Looks) {
        co_await RealSeconds{pause};
        // Waits for the previous status request. It was sent before the player's action, so its answer is outdated.
        co_await Until{[this] { return update.IsSettled(); }};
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
        // Doesn't report the lost connection while a screen is open, because the player's input there remains valid and
        // the server may respond again.
        if (silence <= patience || MainStreet::Of(GetScene()).GetOpenScreen()) continue;
        if (!failure || !NoConnectionPopup::ShowIfNetworkError(*failure)) NoConnectionPopup::Display();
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
                                  failure.reset();
                                  if (!IsLoaded()) return Promise<>::Resolved();
                                  const bool isSame =
                                      Online().GetRecapOccasion() == seenRecap && AreAnswersOfSameYear(Online());
                                  // Updates the town if another player has changed something.
                                  return isSame ? Promise<>::Resolved() : RefreshCampaign();
                              })
                        .Then(this,
                              [this] {
                                  if (!IsLoaded()) return;
                                  // Updates the rivals' money, because the recap that contains it may have arrived
                                  // late.
                                  Online().UpdateRivalTenants(Data());
                                  Show();
                                  GetNode().Require<YearRecaps>().ShowDue();
                              })
                        .Catch(this, [this](const std::exception& error) {
                            const auto* refusal = dynamic_cast<const CampaignRequestError*>(&error);
                            if (refusal && !refusal->ExplainEnd().empty()) return LeaveLostCampaign(*refusal);
                            if (refusal) failure = *refusal;
                            SubscriberLog.Info("The other players' progress couldn't be loaded: {}", error.what());
                        });
}

}  // namespace Gushmere::Client
