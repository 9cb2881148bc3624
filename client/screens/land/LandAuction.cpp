#include "client/screens/land/LandAuction.hpp"

#include <algorithm>
#include <climits>
#include <utility>

#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TenantNames.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(LandAuction);

// ---- The kind of meeting

// Returns whether land is handed out without an auction, as in the first year.
bool LandAuction::ShouldGiftEstates() const { return auction && !auction->Done() && Data().Occasion == 1; }

bool LandAuction::HasDiamondsToFetch() const {
    const int area = Data().GetCurrentAreaIndex();
    const Campaign::CampaignUpgrade* moles = Data().Campaign->FindUpgrade("mole_diamond");
    return area >= 0 && Data().Campaign->Areas.at(static_cast<size_t>(area)).AvgDiamonds > Fix32(0) && moles &&
           moles->Occasion <= Data().Occasion;
}

// ---- The beginning

void LandAuction::Created() {
    Listen(startButton->Clicked, &LandAuction::MayorButton);
    Listen(continueButton->Clicked, &LandAuction::MayorButton);
    Listen(returnButton->Clicked, &LandAuction::CloseAuction);
    Listen(scroll->labelCloseClicked, &LandAuction::HandleScrollClosed);
    Listen(scroll->labelOpenClicked, &LandAuction::OpenScroll);
    Listen(nextButton->Clicked, [this] { ShowHelp(helpPage + 1); });
    Listen(prevButton->Clicked, [this] { ShowHelp(helpPage - 1); });
    Listen(leaveButton->Clicked, &LandAuction::CloseAuction);
    Listen(pauseButton->Clicked, [this] { PauseWanted.Raise(*this, 0); });
    Listen(mapRect->Entered, [this] { mouseOnMap = true; });
    Listen(mapRect->Left, [this] { mouseOnMap = false; });
    Listen(mapRect->Clicked, [this](auto&, const PointerEvent& pointer) { OnMapClick(pointer.Position); });
    guyPanel->CancelButton->GetNode().SetActive(false);
    Listen(guyPanel->OkButtonClicked, [this] { guyPanel->GetNode().SetActive(false); });
    confirmationPopup->SetYesCallback([this] { Bid(*selectedEstate); });
    confirmationPopup->SetNoCallback([this] { MovePawnToTown(Player()); });
    viewPosition = map->view->GetPosition();
    viewSize = map->view->GetSize();
    HideButtons();
    Social::RichPresence::GetProvider().SetDetailParameter(Social::DetailParameter::LandAuction);
}

void LandAuction::Start() {
    currentProvince = Data().GetCurrentAreaIndex();
    PlaceEstates();
    for (const Campaign::TenantData& tenant : Data().Tenants) {
        // Skips tenants who were knocked out, and free seats.
        if (!tenant.Away && !tenant.Name.empty()) AddPawn(tenant);
    }
    ShowMeeting();
    if (currentProvince > 0 && Data().Occasion == Data().GetStartingOccasionForArea(currentProvince)) {
        map->ShowDiscovery();
    }
    Begin();
}

void LandAuction::Begin() {
    const bool isFirstVisit = Player().LastEstateID < 0 && Data().Occasion == 1;
    introducedTenants = !isFirstVisit;
    for (const Campaign::TenantData& tenant : Data().Tenants) {
        if (introducedTenants && pawns.contains(&tenant)) AddBidder(tenant);
    }
    if (BonusIslandGift()) return Narrate("narrative_gift_mayor_intro", *startButton);
    CreateAuction();
    leaveButton->GetNode().SetActive(!isFirstVisit);
    if (ResumeAuction()) return;
    if (!introducedTenants) return NarrateStage("tenants", *startButton);
    if (ShouldGiftEstates()) return NarrateStage("estates", *continueButton);
    Narrate("narrative_auction_intro", *startButton);
}

void LandAuction::ShowMeeting() {
    const std::string province =
        Localization::GetString("province_name_" + (BonusIslandGift() ? "island" : Data().CurrentProvince()));
    status->Text =
        Localization::GetString("auction_title", {"province", province, "year", FormatYear(Data().Occasion)});
}

void LandAuction::CreateAuction() {
    using namespace Campaign;
    auction = LandAuctionFactory::CreateLocal(Data().Campaign->LandAuctionConfig, LandAuctionAIConfig::Classic(),
                                              Data(), Player(), GetScene().Random.Range(0, INT_MAX));
    Listen(auction->AuctionStarted, [this] {
        map->ZoomToProvince(Data().CurrentProvince());
        leaveButton->GetNode().SetActive(false);
    });
    Listen(auction->BidMade, [this](auto&, const LandAuctionBidEventArgs& bid) { OnBidMade(bid); });
    Listen(auction->AuctionEnded, &LandAuction::OnAuctionEnded);
    Listen(auction->InsufficientPlayerFunds, [this] {
        const std::string amount = FormatPrice(Data().Campaign->LandAuctionConfig.BidStart);
        const char* words = Data().HasLoans() ? "narrative_auction_nomoney" : "fest_auction_nomoney";
        MayorNotify(Localization::GetString(words, {"amount", amount}));
        returnButton->GetNode().SetActive(true);
        leaveButton->GetNode().SetActive(true);
    });
    Listen(static_cast<LandAuctionLocal&>(*auction).EstateAssigned,
           [this](auto&, const LandAuctionBidEventArgs& bid) { StartRoutine(AnimateBid(bid, false)); });
}

// Restores the bids of an interrupted auction, so that leaving doesn't cancel the rivals' bids.
bool LandAuction::ResumeAuction() {
    if (!Town()->WasInterrupted(Due::Land)) return false;
    auto& bidding = CampaignManager::Instance()->CampaignSave->LandBidding;
    // If the auction can't start, the player has already been told why.
    if (!auction->StartAuction()) {
        bidding.reset();
        return true;
    }
    isResuming = true;
    const auto bid = [&](int32_t id) {
        const auto& estates = auction->PlayableEstates();
        const auto estate = std::ranges::find(estates, id, [](const auto* one) { return one->ID; });
        return estate != estates.end() && auction->MakeBid(**estate, auction->CurrentTurnTenant());
    };
    auto& made = bidding->Estates;
    made.erase(std::ranges::find_if_not(made, bid), made.end());
    isResuming = false;
    for (const auto& [tenant, pawn] : pawns) {
        Campaign::Estate* estate = auction->TenantEstate(*tenant);
        Campaign::TenantData& holder = Data().Tenants.at(static_cast<size_t>(Data().IndexOf(*tenant)));
        if (estate) StartRoutine(AnimateBid({nullptr, holder, *estate, estate->Price}, false));
    }
    scroll->Close();
    UpdateClock();
    RecordResult();
    return true;
}

// Saves the bid before any rival reacts to it.
void LandAuction::Record(const Campaign::Estate& estate) {
    CampaignManager& campaigns = *CampaignManager::Instance();
    auto& bidding = campaigns.CampaignSave->LandBidding;
    if (!Town()->WasInterrupted(Due::Land)) bidding = LandBidding{.Occasion = Data().Occasion};
    bidding->Estates.push_back(estate.ID);
    campaigns.SaveDuringLevel();
}

// Introduces the player first and then each rival.
Routine LandAuction::IntroduceTenants() {
    introducingTenants = true;
    AddBidder(Player());
    bidders.at(&Player())->SetIntroductionTexts();
    for (const Campaign::TenantData& tenant : Data().Tenants) {
        if (&tenant == &Player()) continue;
        if (const TenantMap* look = TenantMapping::Get().Find(tenant.Name)) {
            if (guyPanel->goldFrameUp) guyPanel->goldFrameUp->SetActive(false);
            if (guyPanel->goldFrameDown) guyPanel->goldFrameDown->SetActive(false);
            guyPanel->Name->Text = GetTenantName(tenant.Name);
            guyPanel->GuyImage->Picture = look->portraitSprite;
            guyPanel->GuyBackground->Tint = look->tenantColor;
            guyPanel->Voice = look->voice;
            guyPanel->Dialog->Text = Localization::GetString("prelude_" + look->localizationKey);
            guyPanel->GetNode().SetActive(true);
            guyPanel->UpdateSize();
            if (const auto pawn = pawns.find(&tenant); pawn != pawns.end()) {
                guyPanel->AddArrow(*pawn->second->pointer);
                pawn->second->Play("wave");
            }
            co_await Until{[&] { return !guyPanel->GetNode().IsActive(); }};
        }
        AddBidder(tenant);
        bidders.at(&tenant)->SetIntroductionTexts();
    }
    introducedTenants = true;
    introducingTenants = false;
    map->ZoomToProvince(Data().CurrentProvince());
    NarrateStage("estates", *continueButton);
}

void LandAuction::AddBidder(const Campaign::TenantData& tenant) {
    Node& root = *bidderRoots.at(bidders.size() % bidderRoots.size());
    auto& bidder = root.AddTemplate<Bidder>(bidderPrefab);
    bidder.Setup(tenant, &tenant == &Player(), BidType::LANDAUCTION);
    bidders[&tenant] = bidder;
}

// ---- The mayor's messages

void LandAuction::MayorNotify(const std::string& text) {
    constexpr float Usual = 140, Most = 330, Edges = 46;
    Node& words = scroll->text->GetNode();
    scroll->text->Text = text;
    words.SetSize({words.GetSize().X, std::clamp(scroll->text->GetPreferredSize(words.GetSize().X).Y, Usual, Most)});
    scroll->openHeight = words.GetSize().Y + Edges;
    scroll->Open();
    HideButtons();
}

void LandAuction::HideButtons() {
    for (Button* button : {&*startButton, &*continueButton, &*returnButton, &*prevButton, &*nextButton}) {
        button->GetNode().SetActive(false);
    }
}

void LandAuction::Narrate(const std::string& key, Button& answer) {
    if (helpActive == 0) question = {key, &answer};
    MayorNotify(Localization::GetString(key));
    answer.GetNode().SetActive(true);
}

// Shows the mayor's text for this stage of the auction. Some campaigns have their own version of the text; Drillfest
// campaigns never do, and expert campaigns only for the first stage.
void LandAuction::NarrateStage(const std::string& stage, Button& answer) {
    const CampaignKind& kind = CampaignKind::Now();
    const std::string own = kind.GetDefinitionName(stage == "tenants" && Data().Campaign->IsExpert);
    Narrate("narrative_distribution_mayor_" + stage + (Data().Campaign->Name == own ? kind.TextKeySuffix : ""), answer);
}

void LandAuction::MayorButton() {
    if (introducingTenants) return;
    scroll->Close();
    HideButtons();
    if (!introducedTenants) {
        StartRoutine(IntroduceTenants());
        return;
    }
    const int help = std::exchange(helpActive, 0);
    const auto asked = std::exchange(question, {});
    if (help == 0) return Proceed();
    if (help != 9 && auction && !auction->Started() && !ShouldGiftEstates()) {
        auction->StartAuction();
    } else if (asked.second) {
        Narrate(asked.first, *asked.second);
    }
}

void LandAuction::Proceed() {
    if (BonusIslandGift()) return CampaignManager::Instance()->GiftedBonusIsland ? CloseAuction() : GiveIsland();
    if (ShouldGiftEstates()) return GiveLand();
    if (!auction || auction->Done()) return CloseAuction();
    if (!auction->Started() && !Explain()) auction->StartAuction();
}

bool LandAuction::Explain() {
    if (Data().Occasion == 2 && !CampaignManager::Instance()->SkipTutorials()) {
        helpActive = 1;
        leaveButton->GetNode().SetActive(false);
        ShowHelp(0);
        return true;
    }
    if (!HasDiamondsToFetch() || Data().Occasion != Data().GetStartingOccasionForArea(1)) return false;
    helpActive = 4;
    Narrate("help_auction_diamond", *continueButton);
    return true;
}

// ---- The help pages

void LandAuction::OpenScroll() {
    if (returnButton->GetNode().IsActive()) return scroll->Open();  // shows the mayor's last message again
    if (introducingTenants) return guyPanel->Nudge();
    if (!introducedTenants) return;
    helpActive = 9;
    ShowHelp(0);
}

std::vector<const char*> LandAuction::GetHelp() const {
    std::vector<const char*> pages{"help_auction1", DescribeMap()};
    if (HasDiamondsToFetch()) pages.push_back("help_auction_diamond");
    return pages;
}

void LandAuction::ShowHelp(size_t page) {
    const auto pages = GetHelp();
    // Once the player has turned a page, closing the help starts the auction, even if they opened the help themselves.
    if (helpActive && page > 0) helpActive = 1;
    helpPage = page;
    Narrate(pages.at(page), page + 1 < pages.size() ? *nextButton : *continueButton);
    prevButton->GetNode().SetActive(page > 0);
    if (page > 0 && CampaignKind::Now().MaySkipDiamondHelp) continueButton->GetNode().SetActive(true);
}

// ---- Handing out land

void LandAuction::GiveLand() {
    static_cast<Campaign::LandAuctionLocal&>(*auction).AssignFreeEstates(Data().Campaign->FreeLandCentre());
    RecordResult();
    leaveButton->GetNode().SetActive(true);
    ShowPointer(true);
    NarrateStage("done", *returnButton);
}

void LandAuction::GiveIsland() {
    CampaignManager::Instance()->GiftedBonusIsland = true;
    if (bonusIsland) {
        map->ZoomTo(*bonusIsland);
        pawns.at(&Player())->Move(*map, bonusIsland->GetNode());
    }
    ShowPointer(true);
    Narrate("narrative_auction_done", *returnButton);
}

// ---- The end

// Records the result before it is shown, so that a player who quits now has paid and owns the land.
void LandAuction::RecordResult() {
    if (!auction->Done() || std::exchange(isSettled, true)) return;
    if (Player().HasEstate()) Player().LastEstateID = Player().CurrentEstateID;
    CampaignManager::Instance()->CampaignSave->LandBidding.reset();
    CampaignManager::Instance()->SaveCurrentCampaign(false);
}

void LandAuction::OnAuctionEnded() {
    Social::RichPresence::GetProvider().SetMoneyParameter(Player().Money());
    AchievementManager& achievements = *AchievementManager::Instance();
    if (earnedOverbidAchievement) achievements.EarnAchievement("ach_auction_overbid");
    if (earnedBigSpender) achievements.EarnAchievement("ach_auction_estateprice_10000");
    leaveButton->GetNode().SetActive(true);
    StartRoutine(CloseBidding());
}

Routine LandAuction::CloseBidding() {
    status->Text = Localization::GetString("auction_closing");
    dial->Ring();
    PlaySound(*this, "auction/ring");
    co_await Until{[this, end = GetClock().Time + ENDDELAY] { return isHurried || GetClock().Time >= end; }};
    StartRoutine(StrikeHammer());
    CollectMoney();
    status->Text = Localization::GetString("auction_sold");
    ShowPointer(true);
    Narrate("narrative_auction_done", *returnButton);
}

// Moves the hammer in time with its sound.
Routine LandAuction::StrikeHammer() {
    constexpr float lifted = 42, blows[] = {0.05f, 0.34f, 0.75f};
    PlaySound(*this, "auction/closed");
    float time = 0;
    for (const float blow : blows) {
        const float begin = time;
        for (; time < blow; time += GetClock().RealDelta) {
            const float share = (time - begin) / (blow - begin);
            hammer->SetAngle(lifted * 4 * share * (1 - share * share));
            co_await NextFrame{};
        }
        hammer->SetAngle(0);
    }
    mayor->Play("wave");
    if (const auto pawn = pawns.find(&Player()); pawn != pawns.end()) pawn->second->Play("jump");
}

void LandAuction::CollectMoney() {
    for (const auto& [tenant, bidder] : bidders) {
        const Campaign::Estate* land = tenant->GetCurrentEstate(Data());
        if (!land || land->Price == 0) continue;
        coins->Throw(bidder->GetNode(), *block, std::clamp(land->Price / 1000, 2, 12));
        bidder->Pay(land->Price);
    }
}

// Leaves the auction if the button for leaving is visible. Otherwise closes the open help text or opens the pause menu,
// because a player without land must stay.
void LandAuction::Leave() {
    if (leaveButton->GetNode().IsActive()) return CloseAuction();
    if (helpActive && scroll->isOpen()) return MayorButton();
    PauseWanted.Raise(*this, 0);
}

}  // namespace Gushmere::Client
