#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/campaign/TownState.hpp"

// What the people of a town say of their own accord: a table a campaign, a row a message. To add one, add a row and its
// text; conditions read like the sentence that explains them.
//
//   {TownMoment::Street, BuildingType::TOWNHALL, "introduce_mayorstips_dlc", All({Year(6), HasLand})},
namespace Gushmere::Client {

// When people look up. They are asked anew whenever the street is seen; who has spoken is silent until the next visit.
enum class TownMoment {
    Street,
    NewYear,  // a level is over: before everybody else
    TenantsKnown,
    TrainArrived,  // both only in the first year
    CarArrived,
    Won,  // the campaign
    Lost
};

// What follows once his words are read.
enum class Sequel {
    None,
    LandAuction,
    Tenants,   // introduce themselves
    Reminder,  // he says it again, until the player goes
    VisitFactory,
    ExplainFactory,
    TrainLeaves,
    Dynamite,   // comes as a gift
    LastFlight  // somebody leaves by balloon
};

using TownCondition = std::function<bool(const TownState&)>;

struct TownMessage {
    TownMoment When{};
    BuildingType Who{};  // whose keeper comes out and says it; NONE: who drives the wagon
    std::string Text;    // its key
    TownCondition If;
    Sequel Then = Sequel::None;
    bool IsIntroduction = false;  // of a new building: its name shows once its keeper has
    bool OnceACampaign = false;
    std::string Guest{};  // somebody from elsewhere says it instead: his id

    // Whether the save remembers that it was read. Farewells are said once a campaign, too.
    bool IsKept() const { return OnceACampaign || When == TownMoment::Won || When == TownMoment::Lost; }
};

// --- Conditions
bool Always(const TownState& town);
bool HasLand(const TownState& town);  // for this year
bool IsLandless(const TownState& town);
bool IsExpert(const TownState& town);
bool IsFirstVisit(const TownState& town);  // the guided first land is still to come
bool SellsStocks(const TownState& town);
bool Lends(const TownState& town);         // the bank, this year
bool HasWinner(const TownState& town);     // somebody owns more than half, though the years go on
bool HasMissedAim(const TownState& town);  // began before it was told, and no share was sold yet
TownCondition Year(int occasion);
TownCondition YearsBeforeLandEnds(int years);  // 0: the last in which there is land
TownCondition AreaBegins(int area);            // counted from 0
TownCondition AreaIsHalfway(int area);
TownCondition Opens(BuildingType building);      // this year
TownCondition Invents(const std::string& name);  // somebody sells it from this year on
TownCondition OpensShop(BuildingType building);  // with his first invention, this year
TownCondition All(std::vector<TownCondition> conditions);
TownCondition Not(TownCondition condition);

// --- Kinds of rows
TownMessage Once(TownMessage message);  // a campaign
TownMessage Visitor(std::string guest, TownMoment when, std::string text, TownCondition condition,
                    Sequel then = Sequel::None);
TownMessage LandEndsSoon();  // a year ahead, since whoever owns least of the town then has to leave it
TownMessage LandEndsNow();
TownMessage WholeYear();  // the first that one has on one's land
TownMessage Introduction(BuildingType building, TownCondition when, Sequel then = Sequel::None);
// Of who came with a whole town: not before he has something to sell, unless he is visited first.
TownMessage Newcomer(BuildingType building, const std::string& text);
TownMessage ThriftyBanker();  // the same of who lends nothing yet
TownMessage LoansBegin();     // after years without

// Who speaks now, in this order. `told` has the texts of this visit.
std::vector<const TownMessage*> ChooseMessages(const std::vector<TownMessage>& messages, TownMoment when,
                                               const TownState& town, std::vector<std::string>& told);

// The tables, by campaign.
const std::vector<TownMessage>& GetGushmereMessages();
const std::vector<TownMessage>& GetVantrelMessages();
const std::vector<TownMessage>& GetUndergroundMessages();

}  // namespace Gushmere::Client
