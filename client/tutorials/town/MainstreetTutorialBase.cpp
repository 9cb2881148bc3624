#include "client/tutorials/town/MainstreetTutorialBase.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TenantNames.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/screens/map/AuctionEstate.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "client/town/street/TownEnd.hpp"
#include "core/campaign/RivalAI.hpp"

namespace Gushmere::Client {

using namespace Engine;

namespace {

// The texts that were queued and those that were read during this visit to the town. Leaving to watch a recording
// doesn't end the visit.
struct ThisVisit : Singleton<ThisVisit> {
    bool HasBegun = false;
    std::vector<std::string> Told, Read;
};

// Returns the translated text with its values filled in, such as last year's best rival and the number of shares.
std::string GetWords(const std::string& key, const TownState& town) {
    const Campaign::TenantData& best = FindBestRival(town);
    const Campaign::Estate* land = best.GetLastEstate(town.Data);
    const int barrels = land ? AuctionEstate::CountOil(*land, town.Data) * AuctionEstate::DIVISIONFACTOR : 0;
    const int today = std::max(0, town.Data.GetStocks());
    const auto bidConfig = Campaign::StockAuctionAIConfig::Classic();
    const float offered = Campaign::RivalAI::GetShareOffered(bidConfig, town.Data.LevelStocks, town.Data.Occasion) +
                          bidConfig.AIBalanceFactorVariation / 2;
    return Localization::GetStringWithOptionalValues(
        key,
        {"rival", GetTenantName(best.Name), "profit", FormatMoney(static_cast<double>(best.LastProfit)), "barrels",
         FormatAmount(barrels), "year", FormatYear(town.GetFirstShareOccasion()), "last",
         FormatYear(town.Definition().GetMaxOccasions()), "share", std::to_string(today), "later",
         std::to_string(town.CountSharesToCome() - today), "percent", std::to_string(std::lround(offered * 10) * 10)});
}

TownMoment GetFarewellMoment(const TownState& town) { return town.HasWon() ? TownMoment::Won : TownMoment::Lost; }

}  // namespace

MainStreet& MainstreetTutorialBase::GetStreet() const { return MainStreet::Of(GetScene()); }

bool MainstreetTutorialBase::IsSilent() const {
    const auto town = TownState::Now();
    return town && !town->HasIntroductions();
}

void MainstreetTutorialBase::Created() {
    if (IsSilent()) return;
    TownEvents& events = TownEvents::Of(GetScene());
    Listen(events.StartOccasion, [this] { Tell(TownMoment::NewYear); });
    Listen(events.TownEntered, &MainstreetTutorialBase::OnEnterTown);
    Listen(events.Changed, &MainstreetTutorialBase::SayFarewell);
}

void MainstreetTutorialBase::Start() {
    const auto town = TownState::Now();
    if (town && !IsSilent() && IsOver(*town)) GetStreet().end->Show();
}

void MainstreetTutorialBase::Remove() {
    StopListening();
    StopRoutines();
}

// Returns whether the town shows that the campaign is over. After a victory, it does so as soon as the message about
// the victory appears.
bool MainstreetTutorialBase::IsOver(const TownState& town) {
    return town.HasLost() || (town.HasWon() && town.Data.EndGameEvents.empty());
}

void MainstreetTutorialBase::OnEnterTown() {
    ThisVisit& visit = *ThisVisit::Instance();
    if (!std::exchange(hasArrivedInTown, true)) {
        if (!GetStreet().GetArrival().IsSameVisit) {
            visit.HasBegun = true;
            visit.Read.clear();
        }
        visit.Told = visit.Read;
    }
    if (!visit.HasBegun) return;
    PrepareTown(*TownState::Now());
    Tell(TownMoment::Street);
    SayFarewell();
}

// Says the remaining farewells after the campaign has ended. A player who left the town before the last one hears the
// rest on the next visit.
void MainstreetTutorialBase::SayFarewell() {
    const auto town = TownState::Now();
    if (!town || !hasArrivedInTown || !ThisVisit::Instance()->HasBegun) return;
    if (!town->Data.IsEndGame() || !town->Data.EndGameEvents.empty()) return;
    if (town->HasWon() || town->HasLost()) Tell(GetFarewellMoment(*town));
}

bool MainstreetTutorialBase::HasFarewell(const TownState& town, BuildingType who) const {
    std::vector<std::string> told;
    return std::ranges::count(ChooseMessages(GetMessages(), GetFarewellMoment(town), town, told), who,
                              &TownMessage::Who) > 0;
}

// Says the messages that are due. To a bankrupt player, these are only farewells: the bank explains why it's over, and
// news and offers are of no use any more.
void MainstreetTutorialBase::Tell(TownMoment when) {
    const auto town = TownState::Now();
    if (town->Data.Bankrupt() && when != TownMoment::Lost) return;
    for (const TownMessage* message : ChooseMessages(GetMessages(), when, *town, ThisVisit::Instance()->Told)) {
        Say(*message);
    }
}

void MainstreetTutorialBase::Say(const TownMessage& message) {
    // The player may have been to an auction before the speaker's turn comes. A gift is never outdated.
    const auto isTrue = [&message] {
        const auto town = TownState::Now();
        return town && (message.Then == Sequel::Dynamite || message.If(*town));
    };
    const auto then = [this, &message, isTrue] {
        if (!isTrue()) return;
        RecordHeardMessage(message);
        Follow(message);
    };
    Show(message, then, message.Then == Sequel::LandAuction ? std::optional(Due::Land) : std::nullopt, isTrue);
}

void MainstreetTutorialBase::Show(const TownMessage& message, std::function<void()> then, std::optional<Due> invites,
                                  std::function<bool()> isTrue) {
    MainStreetBuilding* house = message.IsIntroduction ? GetStreet().FindBuilding(message.Who) : nullptr;
    const auto present = [house = Handle<MainStreetBuilding>(house)] {
        if (house) house->ShowName(true);
    };
    if (house && TownState::Now()->IsNew(message.Who)) house->ShowName(false);
    // In some towns several houses open at once. Only one of their keepers can speak last.
    const bool isOneLast =
        GetStreet().guyManager->ContainsDialog([](const GuyDialog& waiting) { return waiting.AlwaysLast; });
    MainStreet::Message told{.Building = message.Who,
                             .Text = GetWords(message.Text, *TownState::Now()),
                             .OnClose =
                                 [present, then = std::move(then)] {
                                     present();  // shows the building's name, even if the message was never opened
                                     then();
                                 },
                             .AlwaysLast = message.AlwaysLast && !isOneLast,
                             .OnOpen = present,
                             .Invites = invites,
                             .IsIntroduction = message.IsIntroduction,
                             .IsTrue = std::move(isTrue)};
    if (message.Guest.empty()) return GetStreet().AddBuildingMessage(std::move(told));
    GetStreet().AddMessage(MakeGuestDialog(message.Guest), std::move(told));
}

// Creates the dialog for a guest in the street. Most guests walk quickly across it, but the mayor appears at the train
// or the car.
GuyDialog MainstreetTutorialBase::MakeGuestDialog(const std::string& guest) {
    constexpr float Hurry = 2.5f;
    const Node& street = *GetStreet().streetRoot->Find("street");
    const Node& stage = GetStreet().guyManager->GetNode();
    const auto at = [&](const char* place) { return stage.FromPixels(street.Find(place)->GetPixelPosition()); };
    if (guest == "mayortrain") {
        GuyDialog dialog(guest, at("train/guySpawn"), at("train/guyWalkPosition"), this);
        dialog.Scale = dialog.WalkSpeedFactor = street.Find("train")->GetScale().X;  // the tracks are in the distance
        return dialog;
    }
    if (guest == "mayorcar") return {guest, at("car/guySpawn"), at("car/guyWalkPosition"), this};
    GuyDialog dialog(guest, at("guySpawn"), at("guyWalkPosition"), this);
    dialog.WalkSpeedFactor = Hurry;
    dialog.Exit = at("guyEndPosition");
    return dialog;
}

// Records that the player has heard the whole message. Shopkeepers who have introduced themselves don't do so again in
// their building.
void MainstreetTutorialBase::RecordHeardMessage(const TownMessage& message) {
    ThisVisit::Instance()->Read.push_back(message.Text);
    if (!message.IsToldOnce() && !message.IsIntroduction) return;
    CampaignManager::Instance()->RecordHeardText(message.GetRecord());
    CampaignManager::Instance()->SaveDuringLevel();
}

}  // namespace Gushmere::Client
