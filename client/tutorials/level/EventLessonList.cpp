/*
 * Holds the table of lessons that react to events in a level, and the small functions its rows
 * refer to: they find an object to point at, measure progress, test a condition or build a text.
 * GetEventLessons builds the list once, and Join fills in what rows leave to their group.
 * EventLessons then selects rows with IsFor when a level begins, arms them, and calls the row's
 * functions while the lesson waits or its text is open. The functions keep no state and read the
 * level anew on each call. Rows without a trigger are told in table order.
 */
#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/hud/UICompanyScript.hpp"
#include "client/hud/menus/DepthMenu.hpp"
#include "client/level/hints/LevelProblems.hpp"
#include "client/level/views/PipeScript.hpp"
#include "client/level/views/RefineryScript.hpp"
#include "client/level/views/RigScript.hpp"
#include "client/level/views/SiloScript.hpp"
#include "client/tutorials/level/LessonMoments.hpp"

// To add a lesson, add a row here, its texts to data/texts/*/lessons.json, and the event that triggers it to
// tools/gallery/game/level/LessonSparks.hpp. The tests and the gallery use all rows.
namespace Gushmere::Client {

using namespace Engine;

namespace {

using Case = LessonCase;

// --- Objects to point at

auto Hud(const char* id) {
    // The lambda keeps only the pointer, so `id` must outlive the table; the rows pass string
    // literals. The scene must have a node called "hud". The search runs on each call, so the
    // result fits the scene at that moment.
    return [id](Scene& scene) { return scene.Find("hud")->Find(id); };
}

// Returns a function that finds a node by its id within the first or the most recently created View.
template <class View>
auto FindBelow(const char* id, bool isFirst) {
    return [id, isFirst](Scene& scene) -> Node* {
        const auto views = scene.GetRoot().GetAllBelow<View>();
        // Without a view the result is null, and the text then has no subject. The choice of front
        // or back relies on GetAllBelow listing the views in order of creation.
        return views.empty() ? nullptr : (isFirst ? views.front() : views.back())->GetNode().Find(id);
    };
}
// The rows that use this keep the "Tap" gesture, so their texts still appear when the button is
// hidden or there is no rig view; only the finger is left out.
auto OnFirstRig(const char* id) { return FindBelow<RigScript>(id, true); }
template <class View>
auto Newest(const char* id) {
    // The newest view is looked up again on each call. If a second silo is bought while the text
    // about the first is still queued, the finger goes to the second.
    return FindBelow<View>(id, false);
}

// The row that uses this has the gesture "Point", so a null result makes its text irrelevant and
// it is skipped.
Node* FindProductSwitch(Scene& scene) {
    Node* found = nullptr;
    for (const auto* buyer : scene.GetRoot().GetAllBelow<UICompanyScript>()) {
        // The loop doesn't stop at a match, so if several buyers show an active switch, the last
        // one is used.
        if (buyer->switchProduct->GetNode().IsActiveInScene()) found = &buyer->switchProduct->GetNode();
    }
    return found;
}

// Uses the same FindRelief result as ChooseSpillText, so that the finger and the advice agree.
// Keep the two in step when a kind of relief is added.
Node* FindRelieving(Scene& scene) {
    const Level& land = *LevelScript::Of(scene).level;
    const Relief relief = FindRelief(land);
    if (relief == Relief::Wagon) return scene.Find("hud")->Find("buyWagon");
    if (relief == Relief::Store) return scene.Find("hud")->Find("buySilo");
    // For the remaining kinds there is nothing to click. The spill text still appears, but without
    // a finger.
    if (relief != Relief::Sell) return nullptr;
    for (const auto* buyer : scene.GetRoot().GetAllBelow<UICompanyScript>()) {
        // Compares addresses, not contents, so Shown must refer to the very company in the level's
        // data that FindBestOilBuyer returns. If no view shows that company, the result is null.
        if (&buyer->Shown() == FindBestOilBuyer(land)) return &buyer->wagonUp->GetNode();
    }
    return nullptr;
}

// --- Values that increase when the player follows the advice

// Returns a number that rises whenever the player relieves an overflowing rig: by buying a wagon or a silo, or by
// assigning a wagon to a buyer.
int CountRelief(const Level& land) {
    const auto isSent = [](const Wagon& wagon) { return wagon.Operation() != WagonOperation::Rig; };
    // A wagon counts once for existing and once more while it is assigned to anything but the
    // rigs. With a WagonCount of 2, one of them sent, and 1 silo, the value is 2 + 1 + 1 = 4;
    // sending the other wagon makes it 5, which closes the text. Calling a wagon back lowers the
    // value again, and only a value above the one at the opening of the text counts as progress.
    return WagonCount(land.Data()) + static_cast<int>(std::ranges::count_if(land.Data().Wagons, isSent)) +
           land.Data().Silos.Count();
}
// Negated because LessonLine::Grows must rise on success: going from 5 to 4 sticks of dynamite
// changes the value from -5 to -4.
int CountDynamiteUsed(const Level& land) { return -land.Data().RemainingDynamite; }
// The cast drops fractions, so the debt must reach the next whole number before the text closes.
// Repaying lowers the value.
int CountLoans(const Level& land) { return static_cast<int>(land.Data().Debt.Double()); }

int CountDrills(const Level& land) {
    // Counts the rigs that have no drill upgrade left to buy. The value therefore rises when a rig
    // gets its last available one, and buying a rig that can still be upgraded leaves it
    // unchanged.
    return static_cast<int>(std::ranges::count_if(
        land.Data().Rigs, [&](const Rig& rig) { return !RigDrillUpgradeAvailable(land.Config(), rig); }));
}

int CountSpeed(const Level& land) {
    int sum = 0;
    // Adding up the tiers makes an upgrade of any rig count, not just of the one pointed at: tiers
    // 0 and 1 give 1, and raising either by one gives 2.
    for (const Rig& rig : land.Data().Rigs) sum += rig.Elbow().SpeedTier;
    return sum;
}

// --- Conditions

bool IsBeginner(const Case&) { return CampaignManager::Instance()->CampaignSave->TutorialData.BeginnerTutorialEnabled; }
// The condition is a template argument because LessonLine::IsFollowed is a plain function pointer,
// which can't carry a captured value. Without refineries the result is false, so the text isn't
// skipped.
template <auto Condition>
bool IsAnyRefinery(const Level& land) {
    return std::ranges::any_of(land.Data().Refineries, Condition);
}
bool IsFed(const Refinery& refinery) { return refinery.OilSupply > 0; }
bool IsBoosted(const Refinery& refinery) { return refinery.Boosted; }

// True as soon as FindDryRefinery finds nothing. The text after building a refinery is then
// skipped, although its lesson is triggered by each new refinery.
bool HasNewestRefineryWater(const Level& land) { return !FindDryRefinery(land); }

// In deep mode this holds even for a player who owns the refinery upgrade.
bool HasNoRefinery(const Case& now) { return now.Land.IsDeepMode() || !now.Owns("refinery"); }
// Both upgrades must be missing. A player with just "company_switch_left" gets neither this water
// lesson nor the one for drill owners, which needs "water_drill_1".
bool CannotUseWater(const Case& now) { return !now.Owns("company_switch_left") && !now.Owns("water_drill_1"); }
// This is the entry saved for the row whose first text has this key, so renaming that text breaks
// the link. As an `If` condition it is checked when the level begins: the first lost run gets the
// general explanation, and the record and defeat texts can follow from the next level on.
bool WasDeepModeEndTaught(const Case& now) { return now.HasTaught("tut_deep_mode_end"); }

// The year is a template argument because EventLesson::If can't hold a captured value. The rows
// with this condition have an empty key, so they return on each land of that year. Their entry
// contains the year, as in "mayorstip_body_30@1", which keeps a resumed level from repeating a
// text already heard.
template <int Year>
bool IsYear(const Case& now) {
    return now.Campaign.Occasion == Year;
}

// Returns the button that sends a wagon back to the rigs.
Node* FindWagonReturn(Scene& scene) {
    for (const auto* buyer : scene.GetRoot().GetAllBelow<UICompanyScript>()) {
        // Both tests are needed: a button can be interactable while the controls around it are
        // hidden. The first buyer that passes is used; without one, the text appears without a
        // finger.
        if (buyer->wagonDown->Interactable && buyer->controls->IsActiveInScene()) return &buyer->wagonDown->GetNode();
    }
    return nullptr;
}

bool HasWater(const Level&, const EventArgs::ElbowEventArgs& reached) {
    // An elbow may end without a well, so the pointer is tested before its supply is read.
    const Well* well = reached.Elbow.Well();
    return well && well->Supply.Water > 0;
}

// Returns whether the left buyer's demand for petrol matches `IsPetrol`.
template <bool IsPetrol>
bool DoesLeftBuyerBuy(const Level& level, const EventArgs::CompanyEventArgs&) {
    // Takes the first company as the left buyer. The event's own company is ignored, so a change
    // at either buyer leads to this check. The rows with `true` and `false` exclude each other,
    // and exactly one of them matches.
    return level.Data().Companies[0].BuysPetrol() == IsPetrol;
}

// Decides by the destination and the load after the wagon's order has changed.
bool CarriesWrongProduct(const Level& level, const EventArgs::WagonEventArgs& sent) {
    for (const Company& buyer : level.Data().Companies) {
        // Skips the buyers to whom this wagon isn't going.
        if (sent.Wagon.Operation() != GetCompanyOperation(CompanyIndex(level.Data(), buyer))) continue;
        // The first buyer that matches settles the result. A wagon with 3 units of oil conflicts
        // with a buyer of petrol, and one with petrol conflicts with a buyer of oil. An empty
        // wagon never conflicts, nor does a buyer who takes neither product.
        return buyer.BuysPetrol() ? sent.Wagon.Supply.Oil > 0 : buyer.BuysOil() && sent.Wagon.Supply.Petrol > 0;
    }
    // Reached when the wagon goes to no buyer, for example back to the rigs.
    return false;
}

bool IsGoalReached(const Case& now) { return IsDepthTargetReached(now.Land.Data(), now.Land.Config()); }

// Excluding a reached goal keeps the texts for victory and defeat from both being triggered by the
// same state.
bool IsLost(const Case& now) { return DepthReached::HasRunEnded(now.Land) && !IsGoalReached(now); }

bool IsRecord(const Case& now) {
    // The saved record is in metres and the level's depth in smaller units, hence the factor. A
    // record of 50 metres must be exceeded by more than 50 * UnitsPerMetre; equalling it isn't
    // enough. The comparison only works until this run's depth is stored as the new record,
    // because the depth would then equal it.
    return now.Land.Data().DepthReached > now.Campaign.ActivePlayer().MaxDepthReached * UnitsPerMetre;
}

bool HasSecondGoal(const Case& now) {
    // The level knows a single target, so the second goal is recognised by its value: it equals
    // the secondary target of the current year.
    return now.Land.Config().DepthTarget ==
           now.Campaign.GetCurrentDeepModeTarget(now.Campaign.Occasion).SecondaryDepthTarget;
}

std::string GetGoal(const Case& now) { return FormatDepth(now.Land.Config().DepthTarget.Double()); }

template <bool IsWanted>
bool TakesRigDrill(const Level& level, const EventArgs::PipeCollisionEventArgs& hit) {
    // The two rows for rocks use this with `true` and `false`, so each hit passes exactly one of
    // the filters and gets the matching text.
    return TakesRockDrill(level, hit.CollisionPosition) == IsWanted;
}

std::string GetValvePrice(const Case& now) { return FormatPrice(now.Land.Config().ElbowWrapPrice.Double()); }

std::string ChooseValveText(const Case& now, const char* key) {
    return Localization::GetString(key, {"price", GetValvePrice(now)});
}

// Returns the advice about spilled oil that fits the player's situation and the landscape.
std::string ChooseSpillText(const Case& now, const char* key) {
    // May be empty, which is why it is tested before Province is read below.
    const auto& land = now.Land.Data().SourceLevelGenInput;
    const Relief relief = FindRelief(now.Land);
    // The row's own key serves as the advice to buy a wagon; the other situations replace it. The
    // last branch takes whatever kind of relief isn't named above it. Because the open text is
    // refreshed through this function, the advice can change while it is shown.
    const char* words = relief == Relief::Wagon   ? key
                        : relief == Relief::Sell  ? "tut_spillage_wagons"
                        : relief == Relief::Store ? "tut_spillage_store"
                        : relief == Relief::None  ? "tut_spillage_poor"
                                                  : "tut_spillage_shut";
    const std::string there = land ? "ground_" + land->Province : "";
    // A province without a text of its own gets the words for a meadow, so a new province works
    // before its text is written.
    const std::string ground = Localization::GetString(Localization::KeyExists(there) ? there : "ground_meadow");
    // Both values are passed whichever of the five texts was chosen.
    return Localization::GetStringWithOptionalValues(words, {"ground", ground, "price", GetValvePrice(now)});
}

std::string WithGoal(const Case& now, const char* key) {
    return Localization::GetString(key, {"target", GetGoal(now)});
}

std::string WithShares(const Case& now, const char* key) {
    // The row that uses this requires a reward above zero, so the text doesn't announce zero
    // stocks.
    return Localization::GetString(
        key, {"target", GetGoal(now), "stocks", std::to_string(now.Land.Config().DepthTargetStockReward)});
}

// Lessons for the campaigns with these stories, or for all campaigns.
struct Group {
    // Applies to lessons that leave their own `In` empty. If this is empty too, the lesson is for
    // all campaigns. A row can't widen its group to all campaigns, because its empty set means "as
    // in the group".
    std::set<std::string_view> In;
    // Likewise a default: a row's AnyDepth means "as in the group", so a row in a Surface group
    // can't ask for all depths.
    EventLesson::Depth At;
    std::vector<EventLesson> Lessons;
};

// Returns all lessons, with the fields that they share with their group. A lesson is named after its first text.
std::vector<EventLesson> Join(const std::vector<Group>& groups) {
    std::vector<EventLesson> all;
    for (const Group& group : groups) {
        // Copies each lesson, because the groups are const and the fields below are changed.
        for (EventLesson lesson : group.Lessons) {
            // Only a null key is replaced. An empty key must stay empty, as it marks a lesson that
            // is repeated on each land. IsFor, GetEntry and Tell read the key without testing for
            // null, so they depend on this step, and each row needs at least one line.
            if (!lesson.Key) lesson.Key = lesson.Lines.front().Key;
            // A row's own set wins. The gas spill lesson in the first group names two stories,
            // since "vantrel" has a row with the same key and another speaker; without the set,
            // both would be armed there.
            if (lesson.In.empty()) lesson.In = group.In;
            // The loan lesson, for example, keeps its own Surface, while the spill lesson takes
            // AnyDepth from the group.
            if (lesson.At == EventLesson::AnyDepth) lesson.At = group.At;
            all.push_back(std::move(lesson));
        }
    }
    return all;
}

}  // namespace

const std::vector<EventLesson>& GetEventLessons() {
    // Built on the first call and unchanged from then on. EventLessons keeps pointers to lessons
    // and lines in its callbacks and compares their addresses to recognise the open and the last
    // text, so the list must not be rebuilt or modified during the game.
    static const std::vector<EventLesson> lessons = Join({
        // --- In all campaigns
        {{},
         EventLesson::AnyDepth,
         {
             {.When = OnEach(&Rig::RigSpilledOil, [](const Level& level, const auto&) { return !level.IsTimeHeld(); }),
              .Lines = {{.Who = "barney",
                         .Key = "tut_spillage",
                         .At = FindRelieving,
                         .Words = ChooseSpillText,
                         .Grows = CountRelief}}},
             {.In = {"gushmere", "underground"},
              .When = OnEach(&Rig::RigSpilledGas),
              .Lines = {{"mayor", "tut_gas_spillage"}}},
             {.In = {"gushmere", "vantrel"}, .When = OnEach(&Pipe::HitRock), .Lines = {{"fred", "tut_rock"}}},
             {.At = EventLesson::Surface,
              .Once =
                  [](const Case& now) {
                      // Checked again on each update, but because of CanWait only while nobody
                      // speaks. If the money is back at 500 or more by then, the lesson keeps
                      // waiting; 499 is still low enough.
                      return now.Land.Data().Money < 500 && CanLoan(now.Land.Data(), now.Land.Config());
                  },
              .CanWait = true,
              .Lines = {{.Who = "william", .Key = "tut_loan", .At = Hud("money"), .Grows = CountLoans}}},
             {.Key = "tut_wagonspeed",
              .When =
                  On(&Level::WagonsUpgraded,
                     [](const Level& level, const auto&) { return !HasMaxWagonTier(level.Data(), level.Config()); }),
              .Lines = {{.Who = "zirozi",
                         .Key = "tut_wagonspeed_1",
                         .At = Hud("upgradeWagons"),
                         .Gesture = "Point",
                         .Size = 0.5f,
                         .IsFollowed = [](const Level& land) { return HasMaxWagonTier(land.Data(), land.Config()); }},
                        {"zirozi", "tut_wagonspeed_2"}}},
             {.Key = "tut_rig_drill",
              .Needs = "rig_rocks",
              .When = On(&Level::RigBought),
              .Lines = {{.Who = "fred",
                         .Key = "tut_rig_drill_1",
                         .At = OnFirstRig("upgradeDrill"),
                         .Size = 0.7f,
                         .Grows = CountDrills},
                        {"fred", "tut_rig_drill_2"}}},
             {.Key = "tut_rig_drillspeed",
              .Needs = "rig_speed_2",
              .When = On(&Level::RigBought),
              .Lines = {{.Who = "fred",
                         .Key = "tut_rig_drillspeed_1",
                         .At = OnFirstRig("upgradeSpeed"),
                         .Size = 0.7f,
                         .Grows = CountSpeed},
                        {"fred", "tut_rig_drillspeed_2"}}},
         }},
        {{"gushmere"},
         EventLesson::AnyDepth,
         {
             {.If = IsBeginner, .When = OnEach(&Pipe::HitDiamond), .Lines = {{"edward", "tut_diamond"}}},
             {.If = IsBeginner,
              .When = On(&Level::DiamondAcquired),
              .Lines = {{"mayor", "tut_extratime", Hud("calendar/diamondDisplay")}}},
         }},
        {{"vantrel"},
         EventLesson::AnyDepth,
         {
             {.When = OnEach(&Rig::RigSpilledGas), .Lines = {{"mayor2", "tut_gas_spillage"}}},
             {.Key = "", .If = IsYear<1>, .Lines = {{"mayor2", "mayorstip_body_30"}}},
             {.Key = "", .If = IsYear<2>, .Lines = {{"buyer_left", "tut_company_deal_dlc"}}},
             {.Key = "", .If = IsYear<3>, .Lines = {{"fred", "mayorstip_body_31"}}},
             {.When = OnEach(&Pipe::HitLava), .Lines = {{"mayor2", "tut_lava_hit"}}},
         }},
        // --- Underground: valves, buyers, refineries and water
        {{"underground"},
         EventLesson::Surface,
         {
             {.When = OnEach(&Elbow::ElbowFinished),
              .Lines = {{.Who = "fred", .Key = "tut_elbow_switch_free", .Words = ChooseValveText},
                        {"fred", "tut_elbow_switch_free2"}}},
             {.If =
                  [](const Case& now) {
                      // Checked once, when the level begins. If the switch becomes available in
                      // year 3, a player without a refinery hears this from year 3 on, and one
                      // with a refinery can hear it earlier.
                      return now.Owns("refinery") ||
                             now.Campaign.Occasion >= now.Campaign.Campaign->CompanySwitchAvailableOccasion;
                  },
              .Lines = {{"buyer_right", "tut_company_switch", FindProductSwitch, "Point"}}},
             {.Needs = "refinery",
              .When = On(&Level::SiloBought),
              .Lines = {{"fred", "tut_silo_convert", Newest<SiloScript>("convertSilo"), "Point"}}},
             {.Needs = "refinery", .Lines = {{"fred", "refinery_intro"}}},
             {.Needs = "refinery",
              .When = On(&Level::RefineryCreated),
              .Again = true,
              .Lines = {{.Who = "fred", .Key = "refinery_after_build", .IsFollowed = HasNewestRefineryWater}}},
             {.Needs = "refinery",
              .When = On(&Level::RefineryCreated),
              .Lines =
                  {{.Who = "fred", .Key = "refinery_feed", .At = FindWagonReturn, .IsFollowed = IsAnyRefinery<IsFed>}}},
             {.Needs = "refinery", .When = OnEach(&Refinery::Exploded), .Lines = {{"fred", "refinery_broken"}}},
             {.Needs = "refinery_booster",
              .If = [](const Case& now) { return now.Owns("refinery"); },
              .When = On(&Level::RefineryCreated),
              .Lines = {{.Who = "fred",
                         .Key = "refinery_booster_tut",
                         .At = Newest<RefineryScript>("boostButton"),
                         .Gesture = "Point",
                         .IsFollowed = IsAnyRefinery<IsBoosted>}}},
             {.Key = "tut_water_hit",
              .If = CannotUseWater,
              .When = OnEach(&Elbow::ElbowFinished, HasWater),
              .Lines = {{"waterperson", "tut_hit_water"}}},
             {.Needs = "water_drill_1",
              .When = OnEach(&Elbow::ElbowFinished, HasWater),
              .Lines = {{"waterperson", "tut_water_hit_upgrade"}}},
         }},
        // --- Underground: obstacles and finds of drills
        {{"underground"},
         EventLesson::AnyDepth,
         {
             {.If = HasNoRefinery,
              .When = OnEach(&Company::CompanyChangedProduct, DoesLeftBuyerBuy<true>),
              .Lines = {{"buyer_right", "tut_company_switch_no_refinery"}}},
             {.If = HasNoRefinery,
              .When = OnEach(&Company::CompanyChangedProduct, DoesLeftBuyerBuy<false>),
              .Lines = {{"buyer_left", "tut_company_switch_no_refinery"}}},
             {.Needs = "refinery",
              .When = On(&Level::SiloConversionFailed),
              .Again = true,
              .Lines = {{"fred", "tut_silo_convert_too_much_oil"}}},
             {.When = On(&Level::WagonOperationChanged, CarriesWrongProduct),
              .Lines = {{"mayor", "tut_wagon_assign_resource_conflict"}}},
             {.Key = "tut_rock_underground_hit",
              .When = OnEach(&Pipe::PipeProgressed, [](const Level&, const auto& drill) { return drill.DrillingRock; }),
              .Lines = {{"fred", "tut_hit_underground_rock"}}},
             {.Key = "tut_hard_rock_hit",
              .When = OnEach(&Pipe::HitRock, TakesRigDrill<false>),
              .Lines = {{"dale", "tut_hit_hard_rock"}}},
             {.Key = "tut_soft_rock_hit",
              .When = OnEach(&Pipe::HitRock, TakesRigDrill<true>),
              .Lines = {{"dale", "tut_hit_soft_rock"}}},
             {.When = OnEach(&Pipe::HitGem), .Lines = {{"boyd", "tut_hit_gem"}}},
             {.If = [](const Case& now) { return CanAffordDynamite(now.Land.Data()); },
              .Lines = {{.Who = "dale",
                         .Key = "dynamite_intro",
                         .At = Hud("buyDynamite"),
                         .Gesture = LessonLine::Wedges,
                         .Grows = CountDynamiteUsed}}},
             {.When = On(&Level::DynamiteCreated,
                         [](const Level& level, const auto&) { return !CanAffordDynamite(level.Data()); }),
              .Lines = {{"dale", "out_of_dynamite"}}},
         }},
        // --- Deep mode: its purpose and its end
        {{"underground"},
         EventLesson::Deep,
         {
             {.Key = "tut_water_hit_deep",
              .If = CannotUseWater,
              .When = OnEach(&Elbow::ElbowFinished, HasWater),
              .Lines = {{"waterperson", "tut_hit_water"}}},
             {.Needs = "water_drill_1",
              .When = OnEach(&Elbow::ElbowFinished, HasWater),
              .Lines = {{"waterperson", "tut_water_hit_upgrade_deep", Hud("water/gauge"), LessonLine::Wedges}}},
             {.Lines = {{"boyd", "deep_mode_intro"}, {"boyd", "deep_mode_intro_gem"}}},
             {.Key = "",
              .If = [](const Case& now) { return now.Land.Config().DepthTargetStockReward > 0; },
              .Lines = {{.Who = "boyd", .Key = "deep_mode_intro_stocks", .Words = WithShares}}},
             {.Key = "",
              .If = HasSecondGoal,
              .Lines = {{.Who = "boyd", .Key = "deep_mode_intro_secondary_target", .Words = WithGoal}}},
             {.Key = "deep_mode_valve",
              .Needs = "water_drill_1",
              .Lines = {{"boyd", "tut_deepmode_valve", Hud("water/valve"), LessonLine::Wedges}}},
             {.Key = "",
              .Once = [](const Case& now) { return DepthReached::HasRunEnded(now.Land) && IsGoalReached(now); },
              .Lines = {{"boyd", "deep_mode_outro_win"}}},
             {.Once = IsLost, .Lines = {{"boyd", "tut_deep_mode_end"}}},
             {.Key = "",
              .If = WasDeepModeEndTaught,
              .Once = [](const Case& now) { return IsLost(now) && IsRecord(now); },
              .Lines = {{"boyd", "deep_mode_outro_highscore"}}},
             {.Key = "",
              .If = WasDeepModeEndTaught,
              .Once = [](const Case& now) { return IsLost(now) && !IsRecord(now); },
              .Lines = {{"boyd", "deep_mode_outro_lose"}}},
         }},
    });
    return lessons;
}

}  // namespace Gushmere::Client
