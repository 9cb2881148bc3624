#include <algorithm>
#include <utility>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TenantNames.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/campaign/TownState.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/screens/underground/ArtifactCollection.hpp"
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
    static bool IsPlayer(const Campaign::EndGameEvent& event) {
        return &Data().Tenants.at(static_cast<size_t>(event.Tenant)) == &Player();
    }
    static std::string FindWords(const Campaign::EndGameEvent& event);
    void ExplainResult(const Campaign::EndGameEvent& event, const Localization::Values& who);
    void InviteToNextRound();
    void ShowConsequence(const Campaign::EndGameEvent& event);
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

constexpr int HighArtifactPrice = 2000;

static void Earn(const char* achievement) { AchievementManager::Instance()->EarnAchievement(achievement); }

static void SaveProgress() {
    SavefileHelper& saves = *SavefileHelper::Instance();
    saves.SaveProgress();
    if (saves.WriteCloud) saves.WriteCloud();
}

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
    if (buys && ArtifactCollection{data}.IsComplete()) Earn("ach_artefacts_all");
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
    if (data.BankruptOccasions == 0 || Player().Money() >= 0 || !hasYearsLeft) return;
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

// Returns the key of the message about an event, or an empty text if the player has already celebrated on the island.
std::string CampaignEventSubscriber::FindWords(const Campaign::EndGameEvent& event) {
    using enum Campaign::EndGameEventType;
    const std::string land = CampaignKind::Now().TextKeySuffix, own = "narrative_endgame" + land;
    const std::string round = "narrative_endgame_round" + std::to_string(event.RoundNumber);
    switch (event.Type) {
        case PlayerLost:
            return round + "_loser_human";
        case RivalLost:
            return round + "_loser_rival";
        case PlayerWon:
            if (land.empty()) return Data().BonusIslandPlayed ? "" : "narrative_endgame_winner_human";
            return CampaignManager::Instance()->IsExpert() ? own + "expert_winner_human" : own + "_winner_human";
        case RivalWon:
            return Localization::KeyExists(own + "_lost_human") ? own + "_lost_human"
                                                                : "narrative_endgame_winner_rival";
        case PreEndgameWin:
            return IsPlayer(event) ? "narrative_preendgame_won_player" : "narrative_preendgame_won_rival";
        case Bankrupt:
            return "bankrupt_gameover";
    }
    return {};
}

// Explains why a tenant has won or was eliminated, if the shares don't tell.
void CampaignEventSubscriber::ExplainResult(const Campaign::EndGameEvent& event, const Localization::Values& who) {
    const auto say = [&](const char* key, const Localization::Values& values) {
        MainStreet::Of(GetScene())
            .AddBuildingMessage({BuildingType::TOWNHALL, Localization::GetStringWithOptionalValues(key, values)});
    };
    // After the last land, a player without any shares is eliminated before the other tenants are compared.
    if (event.RoundNumber == 1 && Player().Away && Player().Stocks < 1 && !IsPlayer(event) && !Data().Bankrupt())
        say("narrative_endgame_no_shares", {"tenant", GetTenantName(Player().Name)});
    if (std::ranges::count(Data().Tenants, 50, &Campaign::TenantData::Stocks) != 2 || FindWords(event).empty()) return;
    const bool isWon = event.Type == Campaign::EndGameEventType::PlayerWon;
    say(isWon ? "narrative_endgame_winner_human_tie" : "narrative_endgame_winner_rival_tie", who);
}

// Invites the player to the auction of an eliminated rival's shares.
void CampaignEventSubscriber::InviteToNextRound() {
    MainStreet& street = MainStreet::Of(GetScene());
    if (std::ranges::count(Data().Tenants, false, &Campaign::TenantData::Away) == 2)
        street.AddBuildingMessage({BuildingType::TOWNHALL, Localization::GetString("narrative_endgame_two_left")});
    street.AddBuildingMessage({.Building = BuildingType::TOWNHALL,
                               .Text = Localization::GetString("narrative_endgame_goto_stockexchange",
                                                               {"share", std::to_string(Data().GetStocks())}),
                               .Invites = Due::Shares});
}

// Changes the street after the player has read the message about an event.
void CampaignEventSubscriber::ShowConsequence(const Campaign::EndGameEvent& event) {
    using enum Campaign::EndGameEventType;
    const MainStreet& street = MainStreet::Of(GetScene());
    if (event.Type == PlayerLost || event.Type == RivalLost) street.cards->Hide(event.Tenant);
    if (event.Type == PlayerLost) CampaignManager::Instance()->SaveCurrentCampaign(true);
    if (event.Type == PlayerWon) street.cards->HideAllButPlayer();
    if (event.Type == Bankrupt) street.end->Celebrate();
}

void CampaignEventSubscriber::Announce(const Campaign::EndGameEvent& event) {
    using enum Campaign::EndGameEventType;
    MainStreet& street = MainStreet::Of(GetScene());
    const Campaign::TenantData& tenant = Data().Tenants.at(static_cast<size_t>(event.Tenant));
    const Localization::Values who{"tenant", GetTenantName(tenant.Name), "share", std::to_string(tenant.Stocks)};
    const bool isEarlyVictory = event.Type == PreEndgameWin && IsPlayer(event);
    if (event.Type != RivalLost && event.Type != Bankrupt && !isEarlyVictory) street.end->Celebrate();
    ExplainResult(event, who);
    if (const std::string key = FindWords(event); key.empty()) {
        EndNotice();
    } else {
        std::string text = Localization::GetStringWithOptionalValues(key, who);
        // Debts can still cost a player the victory, if there are enough years left.
        const int years = Data().Campaign->MaxBankruptOccasions;
        const int possible = Data().BankruptOccasions + Data().Campaign->GetMaxOccasions() - Data().Occasion;
        if (isEarlyVictory && years > 0 && possible >= years)
            text += "<br>" + Localization::GetString("narrative_preendgame_debt", {"years", std::to_string(years)});
        MainStreet::Message message{event.Type == Bankrupt ? BuildingType::BANK : BuildingType::TOWNHALL, text};
        if (event.Type == Bankrupt) message.OnOpen = [&street] { PlaySound(street, "money/bankrupt"); };
        message.OnClose = [this, event] {
            EndNotice();
            ShowConsequence(event);
        };
        street.AddBuildingMessage(std::move(message));
        if (event.Type == RivalLost) InviteToNextRound();
    }
    TownEvents& events = TownEvents::Of(GetScene());
    if (event.Type == PlayerLost || event.Type == RivalWon) events.Raise(events.OnGameLost);
    if (event.Type == PlayerWon) events.Raise(events.OnGameWin);
}

}  // namespace Gushmere::Client
