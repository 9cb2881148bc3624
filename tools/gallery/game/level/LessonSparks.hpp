/*
 * Brings about the events that start lessons. Begin comes first and sets up a campaign whose year,
 * upgrades and records allow the lesson; the caller loads the level from it and passes it to
 * TriggerLesson, which picks the event by the key of the lesson's first line. The events buy,
 * drill and fill things through the level's own methods, and Tick runs the level until the result
 * is there. If it doesn't come about, they throw instead of waiting forever.
 */
#pragma once
#include <functional>
#include <map>
#include <stdexcept>
#include <string>

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/tutorials/level/EventLessons.hpp"
#include "core/level/LevelBuilder.hpp"

// Triggers each of the lessons that wait for an event: prepares the campaign and makes the event happen in the level.
// The level's own rules then start the lesson.
namespace LessonSparks {

using namespace Gushmere;
using Gushmere::Client::CampaignManager;
using Gushmere::Client::EventLesson;

// --- Events

inline void Tick(Level& level, const std::function<bool()>& until, int most = 6000) {
    // The condition is asked before each tick, so nothing runs if it already holds. It may also
    // change the level, as SpillOil uses it to do.
    for (int i = 0; i < most && !until(); ++i) level.DoTick();
    if (!until()) throw std::logic_error("it never comes about");
}

// Returns a free place with nothing underground that would stop a drill.
inline Fix32 FindPlace(Level& level) {
    for (int i = -330; i < 330; i += 10) {
        bool isFree =
            SiloFits(level.Data(), level.Config(), Fix32(i)) && RigFits(level.Data(), level.Config(), Fix32(i));
        // Tests points ten units apart, from 30 left to 30 right of the place and down to a depth
        // of 80. For place 0 these are 7 columns of 9 points, and a single well, rock or lava
        // among them rules the place out.
        for (int side = -30; side <= 30; side += 10) {
            for (int depth = 0; depth < 90; depth += 10) {
                const GamePosition at{Fix32(i + side), Fix32(depth)};
                isFree = isFree && !WellAt(level.Data(), at) && !RockAt(level.Data(), at) && !LavaAt(level.Data(), at);
            }
        }
        if (isFree) return Fix32(i);
    }
    throw std::logic_error("this land is full");
}

// The money is set first, so that the purchase can't fail for lack of it. The rig belongs to the
// level.
inline Rig& BuildRig(Level& level) {
    level.Data().Money = Fix64(5000);
    return *level.BuyRig(FindPlace(level));
}

// Drills a pipe from a new rig into an obstacle that `place` creates.
inline void Drill(Level& level, const std::function<void(GamePosition)>& place, bool hasDrill = false, int side = 0) {
    Elbow* start = nullptr;
    if (level.IsDeepMode()) {
        // Keeps the first elbow of the list: later rounds leave `start` as it is. In deep mode the
        // pipe starts there, and a rig is only built if there is no elbow.
        for (Elbow& elbow : level.Data().Elbows) start = start ? start : &elbow;
    }
    if (!start) {
        Rig& rig = BuildRig(level);
        if (hasDrill) level.UpgradeRigDrill(rig);
        start = &rig.Elbow();
    }
    // The obstacle goes 40 below the start and the pipe is laid to 60, so the drill has to meet it
    // on the way. It must be placed before the pipe is bought.
    place(start->Position + GamePosition(Fix32(side), Fix32(40)));
    // Fills up the money again, because the rig and its drill may have used it.
    level.Data().Money = Fix64(5000);
    const Pipe* pipe = level.BuyPipe(*start, start->Position + GamePosition(Fix32(side), Fix32(60)));
    if (!pipe) throw std::logic_error("no pipe can be laid here");
    // An obstacle can destroy the pipe instead of letting it finish, so either ends the wait.
    Tick(level, [&] { return pipe->Done || pipe->Destroyed; });
}

// A triangle 24 wide and 20 high with its tip upwards. Around a point at depth 40 it reaches from
// 30 to 50, and a drill coming straight down meets the tip.
inline Triangle Around(GamePosition at) {
    return {at + GamePosition(Fix32(-12), Fix32(10)), at + GamePosition(Fix32(12), Fix32(10)),
            at + GamePosition(Fix32(0), Fix32(-10))};
}

inline void PutRock(Level& level, GamePosition at, bool isHard) {
    auto rock = std::make_shared<RockWell>(std::vector{Around(at)}, isHard);
    // Hard rock is listed twice, and both lists share the same object. This line copies the
    // pointer and so must stay before the move below.
    if (isHard) level.Data().HardRockWells.push_back(rock);
    level.Data().RockWells.push_back(std::move(rock));
}

inline void FindWater(Level& level, int side = 0) {
    const auto place = [&](GamePosition at) {
        // The centre is 20 deeper than the given point, so 60 below the start. With a radius of 18
        // the water begins at 42, and a pipe to 60 ends in the middle of it.
        Well& well = LevelBuilder::AddWell(level, LevelGenConfig::Classic(), Fix32(18), at + GamePosition(0, 20));
        // Replaces whatever supply the new well was given, so that it holds water.
        well.Supply = Container::WaterSupply(Fix64(500));
    };
    Drill(level, place, false, side);
}

inline Silo& BuildSilo(Level& level) {
    level.Data().Money = Fix64(5000);
    return *level.BuySilo(FindPlace(level));
}

// The conversion adds the new refinery at the end of the list, where it is then fetched. The silo
// shouldn't be used afterwards.
inline Refinery& BuildRefinery(Level& level) {
    level.ConvertSiloToRefinery(BuildSilo(level));
    return level.Data().Refineries[level.Data().Refineries.Count() - 1];
}

// Switches the refinery on and lets the level run until its own rules make it explode.
inline void Explode(Level& level) {
    Refinery& refinery = BuildRefinery(level);
    level.SetRefineryEnabledState(refinery, true);
    Tick(level, [&] { return refinery.HasExploded; });
}

// The switch must be allowed before it is asked for. It may take some ticks, so the old product is
// remembered and compared until it changes.
inline void SwitchProduct(Level& level, int buyer) {
    Company& company = level.Data().Companies[buyer];
    company.AllowProductSwitch = true;
    const ResourceType before = company.CurrentProduct;
    level.SwitchCompanyProduct(company);
    Tick(level, [&] { return company.CurrentProduct != before; });
}

// Loads a new wagon with petrol by hand and then assigns it to the first company, so that the load
// is already there when the task is given.
inline void SendWrongWagon(Level& level) {
    level.Data().Money = Fix64(5000);
    Wagon& wagon = *level.BuyWagon(Fix32(0));
    wagon.Supply.Petrol = Fix64(5);
    level.SetWagonCompanyTask(level.Data().Companies[0], Level::WagonCompanyAction::More);
}

inline void SpillOil(Level& level) {
    Rig& rig = BuildRig(level);
    // The condition fills the rig up to its capacity before every tick. Oil that the rig receives
    // then finds no room, until some of it has spilled.
    Tick(level, [&] {
        rig.Supply.Oil = Fix64(level.Config().RigOilCapacity);
        return rig.TotalSpillage > 0;
    });
}

inline void SpillGas(Level& level) {
    BuildRig(level).Supply.Gas = Fix64(5);
    level.DoTick();
}

// Puts a diamond and a mole at the same point, 30 below a free place. The config values are
// changed before the mole is bought, so that they apply to it from the start.
inline void FetchDiamond(Level& level) {
    level.Data().Money = Fix64(5000);
    level.Config().MolePickupDiamond = Fix32(1);
    level.Config().MolePrice = Fix32(1);
    const GamePosition at{FindPlace(level), Fix32(30)};
    level.Config().DiamondRadius = Fix32(60);
    level.Data().Diamonds.Add().Position = at;
    level.BuyMole(at);
    Tick(level, [&] { return level.Data().OwnedDiamonds > 0; });
}

inline void ThrowLastStick(Level& level) {
    // With one stick left, the throw in the next line uses up the supply.
    level.Data().RemainingDynamite = 1;
    level.BuyDynamite({Fix32(0), Fix32(60)});
}

// --- The event for each lesson, identified by the first words of the lesson. Lessons that aren't listed begin with the
// level.

inline void TriggerLesson(const EventLesson& lesson, Level& level) {
    // A lesson of several lines is known by its first one. The conditions below are separate, so
    // more than one can apply: "deep_mode_outro_highscore" takes the money and also sets the
    // depth.
    const std::string words = lesson.Lines.front().Key, who = lesson.Lines.front().Who;
    const auto is = [&](std::initializer_list<std::string_view> any) { return std::ranges::count(any, words) > 0; };
    LevelData& data = level.Data();
    if (is({"tut_spillage"})) SpillOil(level);
    if (is({"tut_gas_spillage"})) SpillGas(level);
    if (is({"tut_loan"})) data.Money = Fix64(400);
    if (is({"tut_wagonspeed_1"})) data.Money = Fix64(5000), level.BuyWagonUpgrade();
    if (is({"tut_rig_drill_1", "tut_rig_drillspeed_1"})) BuildRig(level);
    if (is({"tut_elbow_switch_free"})) BuildRig(level);
    if (is({"tut_extratime"})) FetchDiamond(level);
    if (is({"tut_silo_convert"})) BuildSilo(level);
    if (is({"refinery_after_build", "refinery_feed", "refinery_booster_tut"})) BuildRefinery(level);
    if (is({"refinery_broken"})) Explode(level);
    // The speaker tells which buyer is meant: "buyer_right" is company 0, others stand for company
    // 1.
    if (is({"tut_company_switch_no_refinery"})) SwitchProduct(level, who == "buyer_right" ? 0 : 1);
    if (is({"tut_wagon_assign_resource_conflict"})) SendWrongWagon(level);
    if (is({"out_of_dynamite"})) ThrowLastStick(level);
    if (is({"tut_hit_water", "tut_water_hit_upgrade", "tut_water_hit_upgrade_deep"})) FindWater(level);
    if (is({"tut_rock", "tut_hit_hard_rock"})) Drill(level, [&](auto at) { PutRock(level, at, true); });
    if (is({"tut_hit_soft_rock"})) {
        level.Config().RigDrillPrice = Fix32(200);
        Drill(level, [&](auto at) { PutRock(level, at, false); });
    }
    // Here the rig gets a drill upgrade before it meets the rock, unlike in the lesson about soft
    // rock above.
    if (is({"tut_hit_underground_rock"}))
        Drill(
            level, [&](auto at) { PutRock(level, at, false); }, true);
    if (is({"tut_diamond"})) Drill(level, [&](auto at) { data.Diamonds.Add().Position = at; });
    if (is({"tut_hit_gem"})) Drill(level, [&](auto at) { data.DeepModeGems.Add().Position = at; });
    if (is({"tut_lava_hit"}))
        Drill(level,
              [&](auto at) { data.LavaWells.emplace_back(std::vector{Around(at)}, std::vector<LineSegment>{}); });
    if (is({"tut_silo_convert_too_much_oil"})) {
        Silo& silo = BuildSilo(level);
        // The oil must be in the silo before the conversion, which is what the lesson is about.
        silo.Supply.Oil = Fix64(10000);
        level.ConvertSiloToRefinery(silo);
    }
    if (is({"deep_mode_outro_win"})) data.DepthReached = Fix32(level.Config().DepthTarget * 10);
    if (is({"tut_deep_mode_end", "deep_mode_outro_highscore", "deep_mode_outro_lose"})) data.Money = Fix64(0);
    // Stay above the first checkpoint, because reaching it would pay a reward.
    if (is({"deep_mode_outro_highscore"})) data.DepthReached = Fix32(200);
}

// --- Levels

inline std::string GetCampaign(const EventLesson& lesson) {
    // A lesson that names no campaigns is played in "gushmere", others in the first campaign of
    // their list.
    return std::string(lesson.In.empty() ? "gushmere" : *lesson.In.begin());
}

// Gives the player the first estate of the current area that hasn't been played. There must be
// one, because the result is used without a check. Begin sets the occasion before it calls this.
inline void TakeLand(Campaign::CampaignData& campaign) {
    const auto free = std::ranges::find_if(campaign.Estates, [&](const Campaign::Estate& estate) {
        return estate.AreaIndex == campaign.GetCurrentAreaIndex() && !estate.Played();
    });
    campaign.ActivePlayer().CurrentEstateID = free->ID;
}

// Prepares a campaign in a year and a state in which the lesson can occur. The caller then opens the level.
inline void Begin(const EventLesson& lesson, const char* played = nullptr) {
    using Gushmere::Client::SceneSwitcher;
    // Tutorials are switched on here in case the settings had them off, since lessons depend on
    // it.
    Gushmere::Client::Settings::ShowTutorials.Set(true);
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.CurrentSaveName = "school";
    campaigns.StartCampaign(campaigns.FindCampaign(played ? played : GetCampaign(lesson)), 77, "");
    // Marks the campaign as past its initial tutorial, so that the event lessons get their turn.
    campaigns.CampaignSave->TutorialData.IsInitialTutorial = false;
    Campaign::CampaignData& campaign = *campaigns.CampaignData();
    Campaign::TenantData& player = campaign.ActivePlayer();
    const std::string words = lesson.Lines.front().Key;
    const bool isDeep = lesson.At == EventLesson::Deep || words == "tut_hit_gem";
    // Deep levels use the campaign's second deep occasion, and at() throws if there are fewer than
    // two. Other lessons play on occasion 10, unless one of the lines below moves them to an early
    // one.
    campaign.Occasion = isDeep ? campaign.Campaign->DeepmodeOccassions.at(1) : 10;
    if (words == "mayorstip_body_30") campaign.Occasion = 1;
    if (words == "tut_company_deal_dlc") campaign.Occasion = 2;
    if (words == "mayorstip_body_31") campaign.Occasion = 3;
    // `Needs` may be null, in which case the lesson requires no upgrade.
    if (lesson.Needs) player.OwnedUpgrades.emplace_back(lesson.Needs);
    if (words == "refinery_booster_tut") player.OwnedUpgrades.emplace_back("refinery");
    if (words == "tut_wagonspeed_1") player.OwnedUpgrades.emplace_back("wagon_2");
    if (words == "dynamite_intro" || words == "tut_hit_hard_rock") player.Dynamites = 2;
    if (words == "deep_mode_intro_secondary_target") player.MaxDepthReached = Fix32(500);
    // The best depth so far is 100. TriggerLesson leaves the depth alone for this lesson, while
    // for the high score it sets 200 and no earlier best is entered here.
    if (words == "deep_mode_outro_lose") player.MaxDepthReached = Fix32(100);
    // Running out of money also triggers "tut_deep_mode_end", so it is marked as completed to let
    // the outro come instead.
    if (words == "deep_mode_outro_highscore" || words == "deep_mode_outro_lose")
        campaigns.CampaignSave->TutorialData.CompletedTutorials.emplace_back("tut_deep_mode_end");
    TakeLand(campaign);
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.Reset({.Type = Gushmere::Client::GameType::Campaign, .DeepMode = isDeep});
}

}  // namespace LessonSparks
