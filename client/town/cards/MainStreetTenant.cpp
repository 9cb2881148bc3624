#include "client/town/cards/MainStreetTenant.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TownState.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MainStreetTenant);
ENGINE_COMPONENT(MultiplayerTenantStatus);

bool MultiplayerTenantStatus::IsKnown() const {
    const auto& year = MultiplayerCampaign::Instance()->LastOccasionData;
    return year && seat < year->PlayerInfo.size();
}

void MultiplayerTenantStatus::UpdateStatusIcons() {
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    const int player = IsKnown() ? online.LastOccasionData->PlayerInfo[seat].PlayerID : -1;
    const SeatStatus status = GetSeatStatus(online, *CampaignManager::Instance()->CampaignData(), player);
    loadingAnim->SetActive(status.IsLoading);
    landAuctionRequired->SetActive(status.LandAuctionRequired);
    stockAuctionRequired->SetActive(status.StockAuctionRequired);
    playingLevel->SetActive(status.PlayingLevel);
    finished->SetActive(status.Finished);
    botIndicator->SetActive(status.IsBot);
    // The player may already be logged out, because the town stays visible until the start screen opens.
    const bool isIn = MultiplayerManager::Instance()->LoggedIn();
    const bool isUnknown = isIn && online.LastCampaignStatus && !online.CurrentPlayerStatus();
    if (!isUnknown || std::exchange(isMissed, true)) return;
    constexpr Base::Log log("MultiplayerTenantStatus");
    log.Error("loggedInUserID: {}", MultiplayerManager::Instance()->Session.UserID);
    log.Error("PlayerStatuses: ");
    for (const auto& one : online.LastCampaignStatus->PlayerStatuses)
        log.Error("UserID: {} PlayerID: {}", one.UserID, one.PlayerID);
    log.Error("Could not find active player status");
}

constexpr Color Debt{0.5f, 0, 0, 1}, Credit{0.28f, 0.14f, 0.07f, 1}, Gone{0.85f, 0.79f, 0.66f, 1};

static void ShowCount(Node& icon, Label& text, int count) {
    icon.SetActive(count > 0);
    text.GetNode().SetActive(count > 0);
    text.Text = std::to_string(count);
}

const Campaign::TenantData& MainStreetTenant::GetTenant() const {
    return CampaignManager::Instance()->CampaignData()->Tenants.at(static_cast<size_t>(tenant));
}

void MainStreetTenant::Setup(int index) {
    tenant = index;
    displayedMoney = lastDisplayedMoney = targetMoney = static_cast<float>(GetTenant().Money());
    const bool isPlayer = index == 0;
    status->seat = static_cast<size_t>(index);
    if (TownState::Now()->HasSeat() && !status->IsKnown()) {
        Base::Log("MultiplayerMainStreetTenant").Error("Player info is null");
    }
    status->GetNode().SetActive(TownState::Now()->ShowsPendingActions(GetTenant()));
    card->Picture = isPlayer ? goldenFrame : defaultFrame;
    ShowSeat();
    scroll->GenerateInventionTiles(*CampaignManager::Instance()->Campaign());
}

void MainStreetTenant::Update() {
    if (!CampaignManager::Instance()->CampaignInitialized()) return;
    AnimateMoney();
    ShowPossessions();
    ShowSeat();
    ExplainCard();
    Beat();
    if (GetTenant().Away) GreyOutPortrait();
}

// ---- Money

int MainStreetTenant::GetUnseenPrices() const {
    int sum = 0;
    for (const Campaign::CampaignUpgrade* owned :
         CampaignManager::Instance()->CampaignData()->GetOwnedUpgrades(GetTenant())) {
        if (!scroll->Shows(owned->Name)) sum += owned->Price;
    }
    return sum;
}

void MainStreetTenant::AnimateMoney() {
    const float target = static_cast<float>(GetTenant().Money() + GetUnseenPrices() - taken - awaited);
    const double now = GetClock().Time;
    if (target != targetMoney) {
        targetMoney = target;
        lastDisplayedMoney = displayedMoney;
        lastMoneyChange = now;
    }
    const float past = static_cast<float>(now - lastMoneyChange) / MONEY_LERP_DURATION;
    const float share = std::clamp(std::pow(std::max(past, 0.f), MONEY_LERP_POW), 0.f, 1.f);
    displayedMoney = lastDisplayedMoney + (targetMoney - lastDisplayedMoney) * share;
    money->Text = FormatMoney(displayedMoney);
    money->Tint = displayedMoney < 0 ? Debt : Credit;
}

void MainStreetTenant::Receive(int amount) {
    awaited -= amount;
    lastBeat = GetClock().Time;
}

// Briefly enlarges the displayed amount of money whenever a coin arrives.
void MainStreetTenant::Beat() {
    constexpr float Seconds = 0.18f, Size = 0.16f;
    const float past = std::clamp(static_cast<float>(GetClock().Time - lastBeat) / Seconds, 0.f, 1.f);
    money->GetNode().SetScale(1 + Size * std::sin(past * std::numbers::pi_v<float>));
}

// ---- Other content

void MainStreetTenant::ShowPossessions() {
    const auto& tenants = CampaignManager::Instance()->CampaignData()->Tenants;
    const Campaign::TenantData& who = GetTenant();
    stockRoot->SetActive(!who.Away && !who.Name.empty() &&
                         std::ranges::any_of(tenants, [](const auto& one) { return one.Stocks > 0; }));
    stocks->Text = std::to_string(who.Stocks) + "%";
    ShowCount(*diamondImg, *diamondText, who.Diamonds);
    ShowCount(*dynamiteImg, *dynamiteText, who.Dynamites);
}

// Explains in the card's tip who the tenant is and, for a rival whose purchases aren't known yet, when they had the
// displayed money.
void MainStreetTenant::ExplainCard() {
    const auto told = TownState::Now()->GetRivalMoneyOccasion();
    ButtonTip& tip = card->GetNode().Require<ButtonTip>();
    tip.localizationTag = tenant == 0                ? "tooltip_card_you"
                          : GetTenant().Name.empty() ? "tooltip_card_free"
                          : told                     ? "tooltip_card_rival_before"
                                                     : "tooltip_card_rival";
    tip.Values = {"year", told ? FormatYear(*told) : ""};
}

// Shows the name and portrait of the seat's current player. Both can change at any time, because names may arrive late
// and free seats may be taken.
void MainStreetTenant::ShowSeat() {
    const auto town = TownState::Now();
    nameText->Text = town->GetNameOf(GetTenant());
    const int user = town->GetUserOf(GetTenant());
    if (std::pair(user, GetTenant().Name) != shown) ShowPortrait(user);
}

void MainStreetTenant::ShowPortrait(int userID) {
    shown.emplace(userID, GetTenant().Name);
    const bool isFree = GetTenant().Name.empty();
    money->GetNode().SetActive(!isFree);
    if (const TenantMap* look = TenantMapping::Get().Find(GetTenant().Name)) {
        frameImage->Picture = look->portraitSprite;
        backGround->Tint = look->tenantColor;
    }
    FollowPortrait(*this, userID, [this, userID](const Cosmetic& worn) {
        if (userID == shown->first) frameImage->Picture = worn.sprite;
    });
    framed->GetNode().SetActive(false);
    FollowFrame(*this, userID, [this, userID](const Cosmetic&) {
        if (userID != shown->first) return;
        framed->GetNode().SetActive(true);
        framed->UpdateCosmetics(userID);
        framed->background->Tint = backGround->Tint;
    });
}

void MainStreetTenant::GreyOutPortrait() {
    card->Picture = greyedOutFrame;
    backGround->Tint = Gone;
    frameImage->GetNode().SetOpacity(0.5f);
    framed->GetNode().SetOpacity(0.5f);
}

}  // namespace Gushmere::Client
