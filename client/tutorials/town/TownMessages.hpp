#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/campaign/TownState.hpp"

// The messages that people in town say on their own initiative, in one table for each campaign. To add a message, add a
// row and its text. Conditions are combined like this:
//
//   {TownMoment::Street, BuildingType::TOWNHALL, "introduce_mayorstips_dlc", All({Year(6), HasLand})},
namespace Gushmere::Client {

// The moments at which messages can appear. Conditions are checked whenever the street becomes visible; a message isn't
// repeated during the same visit.
enum class TownMoment {
    Street,
    NewYear,  // shown after a level, before all other messages
    TenantsKnown,
    TrainArrived,  // TrainArrived and CarArrived occur only in the first year
    CarArrived,
    Won,  // the player has won the campaign
    Lost
};

// What happens after the player has read the message.
enum class Sequel {
    None,
    LandAuction,
    Tenants,   // the tenants introduce themselves
    Reminder,  // the message is repeated until the player leaves the town
    VisitFactory,
    ExplainFactory,
    TrainLeaves,
    Dynamite,   // the player gets dynamite as a gift
    LastFlight  // the character Boyd leaves the town by balloon
};

using TownCondition = std::function<bool(const TownState&)>;

struct TownMessage {
    TownMoment When{};
    BuildingType Who{};  // the building whose keeper speaks; NONE: the wagon's driver
    std::string Text;    // the key of the text
    TownCondition If;
    Sequel Then = Sequel::None;
    bool IsIntroduction = false;  // if true, the name of a new building appears after this message
    bool OncePerCampaign = false;
    bool AlwaysLast = false;   // if true, the message waits until everybody else has spoken
    std::string RecordedAs{};  // the name under which the save records the message; by default, the key of its text
    std::string Guest{};       // the id of the speaker if it isn't the building's keeper; otherwise empty

    const std::string& GetRecord() const { return RecordedAs.empty() ? Text : RecordedAs; }
    // Returns whether the save records that the message was read. This applies to messages that appear only once per
    // campaign, and to those after a victory or a defeat. Invitations are repeated until the player has accepted them.
    bool IsToldOnce() const {
        const bool isFarewell = When == TownMoment::Won || When == TownMoment::Lost;
        return OncePerCampaign || (isFarewell && Then != Sequel::LandAuction);
    }
};

// --- Conditions
bool Always(const TownState& town);
bool HasLand(const TownState& town);  // whether the player has land for this year
bool IsLandless(const TownState& town);
bool IsExpert(const TownState& town);
bool IsFirstVisit(const TownState& town);  // whether the player hasn't played the guided first land yet
bool SellsStocks(const TownState& town);
// Returns whether the mayor explains the sale of shares. In its first year, he does so after the land auction. Players
// who then go to the sale first are told in the next year.
bool ExplainsStocks(const TownState& town);
bool Lends(const TownState& town);      // whether the bank offers loans this year
bool HasWinner(const TownState& town);  // whether a tenant has the majority of the shares
// Returns whether the goal must still be explained: the campaign began with a version of the game that didn't explain
// it, and no share has been sold yet.
bool MissesGoalExplanation(const TownState& town);
TownCondition Year(int occasion);
// Returns a condition that is true `years` years before the last year with land, or in that year itself for 0.
TownCondition YearsBeforeLandEnds(int years);
TownCondition AreaBegins(int area);  // areas are counted from 0
TownCondition AreaIsHalfway(int area);
TownCondition Opens(BuildingType building);             // true in the year in which the building opens
TownCondition SellsInvention(const std::string& name);  // true in the first year in which a shop sells the invention
TownCondition OpensShop(BuildingType building);         // true if the building opens this year with its first upgrade
TownCondition All(std::vector<TownCondition> conditions);
TownCondition Not(TownCondition condition);

// --- Functions for frequent kinds of rows
TownMessage Once(TownMessage message);  // shows the message only once per campaign
TownMessage Visitor(std::string guest, TownMoment when, std::string text, TownCondition condition,
                    Sequel then = Sequel::None);
// Returns the message that next year's land auction is the last one, and that afterwards the tenant with the fewest
// shares has to leave the town.
TownMessage AnnounceLandEndInAdvance();
TownMessage AnnounceLandEnd();
TownMessage AnnounceWholeYear();  // announces the first lease of a whole year
TownMessage Introduction(BuildingType building, TownCondition when, Sequel then = Sequel::None);
// Introduces a shopkeeper as soon as the shop has something for sale, unless the player visits it first.
TownMessage IntroduceShopkeeper(BuildingType building, const std::string& text);
TownMessage IntroduceBankWithoutLoans();  // introduces the banker in campaigns whose bank doesn't lend money
TownMessage AnnounceLoans();              // announces that the bank has begun to offer loans
// Explains once, before a land auction, why a rival earned much more than the player.
TownMessage ExplainRichRival();
const Campaign::TenantData& FindBestRival(const TownState& town);  // the rival with last year's highest profit

// Returns the messages that are due at this moment, in their order. `told` contains the texts that were already shown
// during this visit; the new ones are added.
std::vector<const TownMessage*> ChooseMessages(const std::vector<TownMessage>& messages, TownMoment when,
                                               const TownState& town, std::vector<std::string>& told);

// These functions return the messages of each campaign's town.
const std::vector<TownMessage>& GetGushmereMessages();
const std::vector<TownMessage>& GetVantrelMessages();
const std::vector<TownMessage>& GetUndergroundMessages();

}  // namespace Gushmere::Client
