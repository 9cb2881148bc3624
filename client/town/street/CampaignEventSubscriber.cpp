#include <algorithm>
#include <utility>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/campaign/TownState.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/TownEnd.hpp"
#include "core/campaign/HigherLower.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

// Applies the player's actions in town to a single-player campaign, saves it, and announces its end.
class CampaignEventSubscriber : public Engine::Component {
public:
    void Start() override;
    void Update() override;

private:
    static Campaign::CampaignData& Data();
    static Campaign::TenantData& Player() { return Data().ActivePlayer(); }
    void ChangeLoan(int units);
    void BuyUpgrade(const Campaign::CampaignUpgrade& upgrade);
    void TradeArtifact(Campaign::ArtifactMarketOffer& offer, bool buys);
    void OnTownInitialized();
    void OnTownEntered();
    void WarnOfBankruptcy();
    void AnnounceNextEndGameEvent();  // shows the next unread announcement from the save, unless one is open
    void Announce(const Campaign::EndGameEvent& event);
    void EndNotice();
    void RecordVictory();
    void Finish();  // updates all views and saves the campaign

    // Subscribes a handler that changes the campaign. After each call, the campaign is saved.
    template <class Args, class Handler>
    void Apply(TownEvents::Channel<Args>& channel, Handler handler) {
        Listen(channel, [this, handler](TownEvents&, const Args& args) {
            handler(args);
            Finish();
        });
    }

    bool isOwnCampaign = false;
    int lastBankruptcyDisplayOccasion = -1;
    bool isAnnouncing = false;  // an announcement about the end of the campaign is being shown
};
ENGINE_COMPONENT(CampaignEventSubscriber);

namespace {

constexpr int HighArtifactPrice = 2000;

void Earn(const char* achievement) { AchievementManager::Instance()->EarnAchievement(achievement); }

void SaveProgress() {
    SavefileHelper& saves = *SavefileHelper::Instance();
    saves.SaveProgress();
    if (saves.WriteCloud) saves.WriteCloud();
}

}  // namespace

Campaign::CampaignData& CampaignEventSubscriber::Data() { return *CampaignManager::Instance()->CampaignData(); }

void CampaignEventSubscriber::Start() {
    isOwnCampaign = CampaignManager::Instance()->CampaignInitialized() && !GameKind::Now().IsOnlineCampaign();
    if (!isOwnCampaign) return;
    Data().CheckAndFixGlitchedBonusIsland();
    TownEvents& events = TownEvents::Of(GetScene());
    Apply(events.UpgradeBought, [this](const auto& args) { BuyUpgrade(args.BoughtUpgrade); });
    Apply(events.IncreaseLoan, [this](const auto& args) { ChangeLoan(args.Units); });
    Apply(events.DecreaseLoan, [this](const auto& args) { ChangeLoan(-std::min(args.Units, Player().LoanUnits)); });
    Apply(events.BuySaloonOffer, [](const auto& args) { Data().BuySaloonOffer(Player(), args.Offer); });
    Apply(events.SellDiamond, [](const auto&) {
        if (Player().Diamonds < 1) return Base::Log("Bank").Error("Selling diamonds when the player has none!");
        --Player().Diamonds;
        Player().AddMoney(Data().DiamondOffer);
    });
    Apply(events.UseDiamond, [](const auto&) { Data().UseDiamond(Player()); });
    Apply(events.BuyDynamite, [](const auto&) { Data().BuyDynamite(Player()); });
    Apply(events.BuyArtifact, [this](const auto& args) { TradeArtifact(args.Offer, true); });
    Apply(events.SellArtifact, [this](const auto& args) { TradeArtifact(args.Offer, false); });
    Listen(events.CreateUnderground, [](auto&, const auto& args) { args.Callback(Data().ArtifactMarketOffers); });
    Listen(events.CreateHigherLowerGame, [](auto&, const auto& args) {
        args.Callback(Campaign::HigherLowerFactory::CreateLocal(
            Data(), Player(), static_cast<int>(Data().GetHigherLowerPrize()),
            static_cast<int>(Data().GetHigherLowerCost()), Data().Campaign->NumHigherLowerCards,
            Data().HigherLowerSeed(), CampaignManager::Instance()->CampaignSave->higherLowerIndex));
    });
    Listen(events.StartCampaignLevel, [this] {
        SaveQuestions::Instance().BeforePlay().Then(this, [] {
            SceneSwitcher& scenes = *SceneSwitcher::Instance();
            const bool isIsland = CampaignManager::Instance()->GiftedBonusIsland;
            Data().ReadyToPlayDeepMode() && !isIsland ? scenes.LoadCampaignDeepMode() : scenes.LoadCampaignEstate();
        });
    });
    Listen(events.TownInitialized, &CampaignEventSubscriber::OnTownInitialized);
    Listen(events.TownEntered, &CampaignEventSubscriber::OnTownEntered);
}

void CampaignEventSubscriber::Finish() {
    TownEvents& events = TownEvents::Of(GetScene());
    CampaignManager::Instance()->SaveCurrentCampaign(false);
    events.Raise(events.Changed);
}

// ---- The player's actions

void CampaignEventSubscriber::ChangeLoan(int units) {
    if (units > 0 && !Data().HasLoans()) return;
    Campaign::TenantData& player = Player();
    player.LoanUnits += units;
    player.AddMoney(int64_t{Data().Campaign->LoanUnitSize} * units);
}

void CampaignEventSubscriber::BuyUpgrade(const Campaign::CampaignUpgrade& upgrade) {
    Campaign::CampaignData& data = Data();
    Campaign::TenantData& player = Player();
    if (!data.TenantBuyUpgrade(player, upgrade)) return;
    const auto ownsAll = [&](std::string_view building) {
        return std::ranges::all_of(data.Campaign->Upgrades, [&](const auto& one) {
            return one.Building != building || player.OwnsUpgrade(one.Name);
        });
    };
    for (const auto& award : CampaignKind::Now().ShopAwards) {
        if (award.Building && ownsAll(award.Building)) Earn(award.Achievement);
    }
    SavefileHelper::Instance()->AddedUnlockedUpgrade(upgrade.NameLocalization());
}

void CampaignEventSubscriber::TradeArtifact(Campaign::ArtifactMarketOffer& offer, bool buys) {
    Campaign::CampaignData& data = Data();
    Campaign::TenantData& player = Player();
    int& owned = player.Artifacts[offer.ArtifactName];
    if (offer.Taken || (buys ? player.Money() < offer.Price : owned < 1)) return;
    owned += buys ? 1 : -1;
    player.AddMoney(buys ? -offer.Price : offer.Price);
    offer.Taken = true;
    if (!buys && offer.Price >= HighArtifactPrice) Earn("ach_artefact_highprice");
    const bool hasAll = player.Artifacts.size() == data.Campaign->Artifacts.size() &&
                        std::ranges::all_of(player.Artifacts, [](const auto& one) { return one.second > 0; });
    if (buys && hasAll) Earn("ach_artefacts_all");
}

// ---- Announcements

void CampaignEventSubscriber::OnTownInitialized() {
    const bool isLandSold = Data().Occasion == Data().Campaign->GetMaxOccasions() + 1;
    if (isLandSold && !Player().Away && !Player().HasMajority() && !Data().PlayerWon()) {
        MainStreet::Of(GetScene())
            .AddBuildingMessage({BuildingType::TOWNHALL, Localization::GetString("introduce_area5start_mayor_done")});
    }
    // Drillfest campaigns award medals, but don't unlock provinces.
    if (CampaignManager::Instance()->DrillfestChallenge()) return;
    int& highest = SavefileHelper::Instance()->Progress().*CampaignKind::Now().HighestArea;
    if (highest >= Data().GetCurrentAreaIndex()) return;
    highest = Data().GetCurrentAreaIndex();
    SaveProgress();
}

void CampaignEventSubscriber::OnTownEntered() {
    const CampaignKind& kind = CampaignKind::Now();
    if (!CampaignManager::Instance()->DrillfestChallenge())
        AchievementManager::Instance()->CheckCampaignAchievements(
            Data(), Data().Campaign->IsExpert ? kind.ExpertWinAward : kind.WinAward);
    RecordVictory();
    WarnOfBankruptcy();
    AnnounceNextEndGameEvent();
    auto& presence = Social::RichPresence::GetProvider();
    presence.SetStatusSpCampaign();
    presence.SetDetailParameter(Social::DetailParameter::Town);
    presence.SetMoneyParameter(Player().Money());
    presence.SetSharesParameter(Player().Stocks);
    presence.SetYearParameter(GetYear(Data().Occasion));
    Finish();
}

void CampaignEventSubscriber::WarnOfBankruptcy() {
    const Campaign::CampaignData& data = Data();
    const bool hasYearsLeft = !data.IsEndGame() && !data.GameOver();
    if (data.BankruptOccasions == 0 || !hasYearsLeft) return;
    if (std::exchange(lastBankruptcyDisplayOccasion, data.Occasion) == data.Occasion) return;
    MainStreet::Of(GetScene()).AddBuildingMessage({BuildingType::BANK, Localization::GetString("bankrupt_warning")});
}

// Checks in every frame whether the next announcement can be shown. The current one can end at any moment: when the
// player has read it or opens a screen.
void CampaignEventSubscriber::Update() {
    if (isOwnCampaign && CampaignManager::Instance()->CampaignInitialized()) AnnounceNextEndGameEvent();
}

void CampaignEventSubscriber::AnnounceNextEndGameEvent() {
    const MainStreet& street = MainStreet::Of(GetScene());
    if (isAnnouncing || street.IsCovered() || street.IsDeparting()) return;
    auto& events = Data().EndGameEvents;
    // After the last year, announcements of an early win are skipped, because the final announcement names the same
    // winner.
    while (Data().IsEndGame() && !events.empty() && events.front().Type == Campaign::EndGameEventType::PreEndgameWin)
        events.pop_front();
    if (events.empty()) return;
    const Campaign::EndGameEvent event = events.front();
    isAnnouncing = true;
    Base::Log("CampaignEventSubscriber")
        .Info("Handling endgame event '{}' round {}", EndGameEventTypeName(event.Type), event.RoundNumber);
    Announce(event);
}

// Removes the announcement from the save only after it was read, so that a player who quits earlier sees it again.
void CampaignEventSubscriber::EndNotice() {
    if (!std::exchange(isAnnouncing, false)) return;
    Data().EndGameEvents.pop_front();
    Finish();
}

// Marks the campaign as won in the player's progress as soon as the save contains the victory. This unlocks expert
// mode.
void CampaignEventSubscriber::RecordVictory() {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    if (campaigns.DrillfestChallenge() || !(Data().PlayerWon() || Player().HasMajority())) return;
    const CampaignKind& kind = CampaignKind::Now();
    bool& isWon = SavefileHelper::Instance()->Progress().*(campaigns.IsExpert() ? kind.IsExpertWon : kind.IsWon);
    if (!std::exchange(isWon, true)) SaveProgress();
}

void CampaignEventSubscriber::Announce(const Campaign::EndGameEvent& event) {
    using enum Campaign::EndGameEventType;
    const Campaign::CampaignData& data = Data();
    MainStreet& street = MainStreet::Of(GetScene());
    const CampaignManager& campaigns = *CampaignManager::Instance();
    const Campaign::TenantData& tenant = data.Tenants.at(static_cast<size_t>(event.Tenant));
    const bool isPlayer = &tenant == &data.ActivePlayer();
    const std::string name = Localization::GetString("guy_name_short_" + tenant.Name);
    const bool isExpert = campaigns.IsExpert();
    const char* land = CampaignKind::Now().TextKeySuffix;
    const std::string ownWords = std::string("narrative_endgame") + land;
    const std::string round = "narrative_endgame_round" + std::to_string(event.RoundNumber);
    MainStreet::Message message{BuildingType::TOWNHALL, {}};
    std::string key;
    switch (event.Type) {
        case PlayerLost:
            street.end->Celebrate();
            key = round + "_loser_human";
            message.OnClose = [&street, lost = event.Tenant] {
                street.cards->Hide(lost);
                CampaignManager::Instance()->SaveCurrentCampaign(true);
            };
            break;
        case PlayerWon:
            street.end->Celebrate();
            key = !*land     ? (data.BonusIslandPlayed ? "" : "narrative_endgame_winner_human")
                  : isExpert ? ownWords + "expert_winner_human"
                             : ownWords + "_winner_human";
            message.OnClose = [&street] { street.cards->HideAllButPlayer(); };
            break;
        case RivalLost:
            key = round + "_loser_rival";
            message.OnClose = [&street, lost = event.Tenant] { street.cards->Hide(lost); };
            break;
        case RivalWon:
            street.end->Celebrate();
            key = ownWords + "_lost_human";
            if (!Localization::KeyExists(key)) key = "narrative_endgame_winner_rival";
            break;
        case PreEndgameWin:
            if (!isPlayer) street.end->Celebrate();  // a rival has won early, because nobody can overtake them any more
            key = isPlayer ? "narrative_preendgame_won_player" : "narrative_preendgame_won_rival";
            break;
        case Bankrupt:
            key = "bankrupt_gameover";
            message.Building = BuildingType::BANK;
            message.OnOpen = [&street] { PlaySound(street, "money/bankrupt"); };
            message.OnClose = [&street] { street.end->Celebrate(); };
            break;
    }
    const Localization::Values who{"tenant", name, "share", std::to_string(tenant.Stocks)};
    // After the last land, a player without any shares is eliminated before the other tenants are compared.
    const Campaign::TenantData& player = data.ActivePlayer();
    if (event.RoundNumber == 1 && player.Away && player.Stocks < 1 && !isPlayer && !data.Bankrupt()) {
        const std::string own = Localization::GetString("guy_name_short_" + player.Name);
        street.AddBuildingMessage(
            {BuildingType::TOWNHALL, Localization::GetString("narrative_endgame_no_shares", {"tenant", own})});
    }
    if (!key.empty()) {
        const auto halves = std::ranges::count(data.Tenants, 50, &Campaign::TenantData::Stocks);
        if (halves == 2) {
            const char* tie =
                event.Type == PlayerWon ? "narrative_endgame_winner_human_tie" : "narrative_endgame_winner_rival_tie";
            street.AddBuildingMessage({BuildingType::TOWNHALL, Localization::GetStringWithOptionalValues(tie, who)});
        }
        message.Text = Localization::GetStringWithOptionalValues(key, who);
        // Debts can still cost a player the victory.
        if (const int years = data.Campaign->MaxBankruptOccasions; event.Type == PreEndgameWin && isPlayer && years > 0)
            message.Text +=
                "<br>" + Localization::GetString("narrative_preendgame_debt", {"years", std::to_string(years)});
        message.OnClose = [this, next = std::move(message.OnClose)] {
            EndNotice();
            if (next) next();
        };
        street.AddBuildingMessage(std::move(message));
        if (event.Type == RivalLost) {
            if (std::ranges::count(data.Tenants, false, &Campaign::TenantData::Away) == 2) {
                street.AddBuildingMessage(
                    {BuildingType::TOWNHALL, Localization::GetString("narrative_endgame_two_left")});
            }
            street.AddBuildingMessage({.Building = BuildingType::TOWNHALL,
                                       .Text = Localization::GetString("narrative_endgame_goto_stockexchange",
                                                                       {"share", std::to_string(data.GetStocks())}),
                                       .Invites = Due::Shares});
        }
    }
    if (key.empty()) EndNotice();
    TownEvents& events = TownEvents::Of(GetScene());
    if (event.Type == PlayerLost || event.Type == RivalWon) events.Raise(events.OnGameLost);
    if (event.Type == PlayerWon) events.Raise(events.OnGameWin);
}

}  // namespace Gushmere::Client
