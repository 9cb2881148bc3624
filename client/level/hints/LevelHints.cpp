#include "client/level/hints/LevelHints.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/level/Finds.hpp"
#include "client/level/LeaseDates.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/hints/FirstSteps.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(LevelHints);

constexpr const char* ToldOfHoard = "Hints.Hoard";
constexpr const char* ToldOfWheel = "Hints.Wheel";
// The key of the setting that remembers the last month of the lease, as most recently announced to the player.
constexpr const char* ToldLastMonth = "Hints.LastMonth";

HintBalloon& LevelHints::Balloon() const { return HintBalloon::Of(GetScene()); }
bool LevelHints::IsTaught() const { return LessonLocks::Of(GetScene()).Any(&LessonLock::Hints); }

void LevelHints::Explain(const Elbow& joint) {
    HintBalloon& balloon = Balloon();
    const Vec2 place = ToWorld(joint.Position);
    // The lesson about valves locks the pipes and asks the player to hold the joint. A click means that they released
    // it too early. If valves are locked as well, the player should only watch.
    const LessonLocks& locks = LessonLocks::Of(GetScene());
    if (locks.Any(&LessonLock::Pipes)) {
        if (!locks.Any(&LessonLock::Valves)) balloon.Refuse("hint_hold_longer", place, HintBalloon::JointReach);
        return;
    }
    const Company* buyer = joint.Company();
    const char* words = IsWaiting(joint)                                  ? "hint_well_waits"
                        : buyer && IsBoardedUp(GetLevel().Data(), *buyer) ? "hint_inlet_boarded_up"
                        : buyer                                           ? "hint_inlet_company"
                        : joint.Refinery()                                ? "hint_inlet_refinery"
                        : !CanBranchElbow(GetLevel().Config(), joint)     ? "pipe_disallowed_branch"
                                                                          : nullptr;
    words ? balloon.SayAt(words, place, HintBalloon::JointReach) : balloon.ShowDrag(place);
}

void LevelHints::HintAtNextPlacement(Node& button, const std::string& words) {
    if (IsTaught() || !CountHint("Hints.Next")) return;
    Balloon().ShowHintBelow(words, button);
    Balloon().EndWhen([this] { return !PlacementMode::Of(GetScene()).IsActive(); });
}

void LevelHints::Created() {
    Listen(GetLevel().LastMonthStarted, [this] { leaseNews = LeaseNews::LastMonth; });
    Listen(GetLevel().LandLeaseWithdrawn, [this] { isLeaseReturned = true; });
    Listen(GetLevel().MoleBought, &LevelHints::HintAtMole);
    if (GetLevel().Data().FogRemover.Started) leaseNews = LeaseNews::End;
    Listen(GetLevel().FogRemoverStarted, [this] { leaseNews = LeaseNews::End; });
    Listen(GetLevel().UsedDiamond, [this] { isOver = false; });
    Listen(PlacementMode::Of(GetScene()).Changed, &LevelHints::WarnOfSearch);
    // Explains how to use water when a finished pipe has reached some.
    Listen(GetLevel().PipeCreated, [this](Level&, const EventArgs::PipeEventArgs& args) {
        Listen(args.Pipe.PipeFinished, [this, &pipe = args.Pipe] {
            hasDug = true;
            HintAtWater(pipe);
        });
    });
}

// Returns whether the calendar is available, which isn't the case on a beginner's first lands.
bool LevelHints::HasCalendar() const {
    const Node* calendar = GetScene().Find("hud/calendar");
    return !calendar || calendar->IsActive();
}

void LevelHints::HintAtLease() {
    const bool isLearning = leaseNews == LeaseNews::Arrival && FirstSteps::Of(GetScene()).IsNeeded() &&
                            // Beginners get this hint in February at the latest.
                            GetLevel().CurrentDate().Month == 1;
    if (leaseNews == LeaseNews::None || !HasCalendar() || isLearning) return;
    const LeaseNews news = std::exchange(leaseNews, LeaseNews::None);
    if (GetLevel().IsDeepMode()) return;
    HintBalloon& balloon = Balloon();
    isOver = news == LeaseNews::End;
    if (isOver) {
        const Level& land = GetLevel();
        const Fix32 end = land.LeaseEndTime();
        // Announces an early end if the player has returned the lease, even if only a few days were left.
        const bool isEarly = isLeaseReturned || land.CurrentTime() + land.Config().FogRemoverDuration < end;
        return balloon.Announce(Localization::GetString(isEarly ? "hint_lease_given_back" : "hint_lease_over"), true);
    }
    const int month = GetLevel().Data().LastMonth;
    Preferences& preferences = GetApp().Preferences;
    const bool isWholeYear = month == GetLevel().Config().Calendar.Count();
    // A lease of a full year isn't announced if the previous lease was just as long.
    if (news == LeaseNews::Arrival && isWholeYear && preferences.GetInt(ToldLastMonth) == month) return;
    preferences.SetInt(ToldLastMonth, month);
    const bool isExtended = GetLevel().Data().ExtraTime > Fix32::Zero();
    const bool isLastMonth = news == LeaseNews::LastMonth && !isExtended;
    // The player can change the end of the lease while the text is visible.
    const auto tell = [this, isLastMonth] {
        const std::string date = FormatLastDay(GetLevel());
        if (!isLastMonth) return Localization::GetString("hint_lease", {"date", date});
        const int64_t unsold = GetLevel().Stats->CountUnsoldBarrels();
        return unsold > 0 ? Localization::GetString("hint_lease_last_month_unsold",
                                                    {"date", date, "amount", FormatAmount(unsold)})
                          : Localization::GetString("hint_lease_last_month", {"date", date});
    };
    balloon.Announce(tell());
    balloon.SetTextUpdater(tell);
}

void LevelHints::Update() {
    const bool isTaught = IsTaught();
    // Hides the hint when a lesson continues, so that only the lesson's texts are visible.
    if (isTaught && !wasTaught) Balloon().Hide();
    wasTaught = isTaught;
    if (GetLevel().IsReplay || isTaught || GetLevel().Data().Done) return;
    if (GetScene().IsPaused()) {
        if (!Balloon().IsPermanentHint()) return;
        Balloon().Hide();  // the hint is no longer needed, because the player has opened the menu
        checksBeforeAdvice = 15;
        return;
    }
    if (Balloon().IsPlayerReading()) return;
    const bool isExplaining = ParticleManager::Of(GetScene()).IsExplaining();
    if (!isExplaining) HintAtLease();
    if (isOver) return;
    WatchRigs();  // doesn't wait for the end of a floating text, because a full rig soon costs a fine
    if (isExplaining) return;
    if (GetLevelScript().IsFastForwardSuspended() && !Balloon().IsShown() && TakeHint("Hints.TimeWaits"))
        Balloon().Announce(Localization::GetString("hint_time_waits"));
    secondsToCheck -= GetClock().RealDelta;
    const bool isPipeNews = hasDug && Balloon().CanBeReplaced();
    if (secondsToCheck > 0 && !isPipeNews) return;
    secondsToCheck = delay;
    WatchMoney();
    if (isPipeNews) WatchWells();  // after a new pipe was built, hints about wells come first
    if (!Balloon().IsShown()) FirstSteps::Of(GetScene()).ShowNextHint();
    if (!Balloon().IsShown()) WatchWagons();
    if (!Balloon().IsShown() && !isPipeNews) WatchWells();
    if (!Balloon().IsShown()) WatchStores();
    if (!Balloon().IsShown()) WatchRings();
    if (!Balloon().IsShown()) WatchPipes();
    if (!Balloon().IsShown()) HintAtSearch();
}

bool LevelHints::CountHint(const char* hint) {
    Preferences& preferences = GetApp().Preferences;
    const int shown = preferences.GetInt(hint);
    if (shown >= mostOfEach) return false;
    preferences.SetInt(hint, shown + 1);
    return true;
}

bool LevelHints::TakeHint(const char* what) {
    if (std::ranges::count(shownHints, what) > 0 || !CountHint(what)) return false;
    shownHints.emplace_back(what);
    return true;
}

void LevelHints::ExplainMouseWheel(const Company& buyer) {
    const bool isKnown = GetApp().Preferences.GetInt(ToldOfWheel) > 0;
    if (isKnown || IsTaught() || !CountHint(ToldOfWheel)) return;
    Balloon().SayAt("hint_mouse_wheel", {ToWorld(buyer.Position), 0}, 0.5f);
}

// Shows a hint that a buyer will change to another product. Players who have often seen this hint don't get it any
// more, since the sign at the buyer also shows the day.
void LevelHints::AnnounceBuyerChange(const Company& buyer, const std::string& day) {
    if (IsTaught() || !TakeHint("Hints.Change")) return;
    Balloon().ShowTextAt(Localization::GetString("hint_buyer_changes", {"date", day}), {ToWorld(buyer.Position), 0},
                         0.5f);
    Balloon().EndWhen(
        [this, &buyer] { return !IsCompanySwitchingProduct(GetLevel().Data(), GetLevel().Config(), buyer); });
}

// Gives hints about silos and refineries that the player has never used. Those that were used once may be empty on
// purpose.
void LevelHints::WatchStores() {
    const LevelData& land = GetLevel().Data();
    HintBalloon& balloon = Balloon();
    hasStored |= std::ranges::any_of(land.Silos, [](const Silo& silo) { return silo.Supply.Oil >= 1; });
    hasRefined |= std::ranges::any_of(land.Refineries, [](const Refinery& one) { return one.OilSupply >= 1; });
    if (!hasRefined && HasForgottenRefinery(GetLevel()) && TakeHint("Hints.Refineries")) {
        balloon.SayAt("hint_refinery_empty", {ToWorld(land.Refineries[0].Position), 0}, 2);
        balloon.EndWhen([this] { return !HasForgottenRefinery(GetLevel()); });
        return;
    }
    if (hasStored || !HasForgottenSilo(GetLevel())) {
        siloForgottenSince.reset();
        return;
    }
    constexpr int Weeks = 21;  // in days; after this time, the hint is shown even if the price is good
    if (!siloForgottenSince) siloForgottenSince = GetLevel().CurrentTime();
    const bool isOld = GetLevel().CurrentTime() - *siloForgottenSince > GetLevel().DayDuration() * Weeks;
    if ((!isOld && IsOilDear(GetLevel())) || !TakeHint("Hints.Silos")) return;
    const auto silo = std::ranges::find_if(land.Silos, [](const Silo& one) { return !one.Converted; });
    balloon.SayAt("hint_silo_empty", {ToWorld(silo->Position), 0}, 2);
    balloon.EndWhen([this] { return !HasForgottenSilo(GetLevel()); });
}

// Shows a hint if stored oil should be sold, or if wagons can't unload their oil.
void LevelHints::WatchWagons() {
    HintAtStoredOil();
    if (Balloon().IsShown()) return;
    const Company* buyer = FindBestOilBuyer(GetLevel());
    if (buyer && AreSilosFull(GetLevel()) && buyer->OilPrice() >= buyer->OilEquilibrium) {
        HintAtSelling();
    } else if (HasIdleWagons(GetLevel())) {
        HintAtIdleWagons();
    }
}

// Reminds players who store oil that wagons must carry it away before the lease ends. Shown on each land where this
// happens.
void LevelHints::HintAtStoredOil() {
    const Level& land = GetLevel();
    const Company* buyer = FindBestOilBuyer(land);
    const auto isSelling = [&land] { return AreAllWagonsSent(land); };
    if (!buyer || land.IsDeepMode() || isSelling() || std::ranges::count(shownHints, ToldOfHoard) > 0) return;
    // There is no warning if selling the stored oil takes fewer than Fewest days. For safety, the estimated time is
    // multiplied by Reserve.
    constexpr double Reserve = 1.2, Fewest = 10;
    const double day = land.DayDuration().Double(), days = EstimateSecondsToSell(land) / day;
    const Fix32 end = land.LeaseEndTime();
    if (days < Fewest || days * Reserve < (end - land.CurrentTime()).Double() / day) return;
    shownHints.emplace_back(ToldOfHoard);
    HintBalloon& balloon = Balloon();
    balloon.ShowTextAt(Localization::GetString("hint_hoard", {"days", std::to_string(std::lround(days)), "date",
                                                              FormatLastDay(GetLevel())}),
                       {ToWorld(buyer->Position), 0}, 0.5f);
    balloon.EndWhen(isSelling, longest);
}

// Tells the player how to use idle wagons: after the first purchase, and when a new wagon is idle while others work.
bool LevelHints::HintAtIdleWagons() {
    if (LessonLocks::Of(GetScene()).Any(&LessonLock::Wagons)) return false;  // the wagon controls are still hidden
    const Company* buyer = FindBestOilBuyer(GetLevel());
    const bool isFirst = std::ranges::all_of(
        GetLevel().Data().Wagons, [](const Wagon& wagon) { return wagon.Operation() == WagonOperation::Rig; });
    if (!buyer) return false;
    const bool isNew = isFirst && FirstSteps::Of(GetScene()).TakeBuyerHint();
    if (!isNew && !TakeHint(isFirst ? "Hints.Wagons" : "Hints.NewWagon")) return false;
    Balloon().SayAt("hint_idle_wagons", {ToWorld(buyer->Position), 0}, 0.5f);
    Balloon().EndWhen([this] { return !HasIdleWagons(GetLevel()); }, isFirst ? longest : 0);
    return true;
}

// Reminds the player to sell. After learning to store oil, some players never resume selling.
bool LevelHints::HintAtSelling() {
    const Company* buyer = FindBestOilBuyer(GetLevel());
    if (!buyer || !TakeHint("Hints.Sell")) return false;
    Balloon().SayAt("hint_silos_full", {ToWorld(buyer->Position), 0}, 0.5f);
    Balloon().EndWhen([this] { return !AreSilosFull(GetLevel()); });
    return true;
}

// Explains each new reason why the gas within a ring of pipes doesn't grow.
void LevelHints::WatchRings() {
    const auto ring = FindIdleRing(GetLevel());
    const bool costsMoney = ring && ring->Words == std::string_view("hint_ring_open");
    if (costsMoney && !CanAffordElbowToggle(GetLevel().Data(), GetLevel().Config())) return;
    if (!ring || !TakeHint(ring->Words)) return;
    Balloon().SayAt(ring->Words, ToWorld(ring->Round->Position), ToWorld(ring->Round->Radius));
    Balloon().EndWhen([this, words = std::string_view(ring->Words)] {
        const auto now = FindIdleRing(GetLevel());
        return !now || now->Words != words;
    });
}

// Suggests another dowser if the player only waits for the end of the lease, because all wells are empty.
void LevelHints::HintAtSearch() {
    Node& button = *GetScene().Find("hud/buying/buyDowser");
    const bool isPossible =
        button.IsActive() && CanAffordDowser(GetLevel().Data(), GetLevel().Config()) && !IsSearchFutile(GetLevel());
    if (!isPossible || !HasRunDry(GetLevel()) || FindOilSpot(GetLevel()) || !TakeHint("Hints.Search")) return;
    Balloon().ShowHintBelow("hint_search_on", button);
    Balloon().EndWhen([this] { return !HasRunDry(GetLevel()); });
}

// Tells a player who has selected a dowser if it can't find anything.
void LevelHints::WarnOfSearch() {
    Node& button = *GetScene().Find("hud/buying/buyDowser");
    const Component* owner = PlacementMode::Of(GetScene()).GetOwner();
    const bool isTaught = IsTaught();
    if (isTaught || !owner || &owner->GetNode() != &button || !IsSearchFutile(GetLevel())) return;
    Balloon().ShowHintBelow("hint_dowser_futile", button);
    Balloon().EndWhen([this] { return !PlacementMode::Of(GetScene()).IsActive(); });
}

// Suggests widening a pipe that has been full for a while. Waits before doing so, because every new pipe is full at
// first.
void LevelHints::WatchPipes() {
    const Pipe* pipe = FindFullPipe(GetLevel());
    const int last = std::exchange(fullPipe, pipe ? pipe->index : -1);
    if (!pipe || last != pipe->index || GetLevel().Data().Wagons.Count() < 2 || !TakeHint("Hints.Pipes")) return;
    const Vec2 middle = (ToWorld(pipe->StartElbow().Position) + ToWorld(pipe->EndElbow().Position)) / 2;
    Balloon().SayAt("hint_widen_pipe", middle, HintBalloon::PipeReach);
    Balloon().EndWhen([pipe] { return pipe->Upgrading; });
}

// Warns of a rig that will overflow within seconds.
void LevelHints::WatchRigs() {
    const HintBalloon& balloon = Balloon();
    // No warning is needed while the calendar is stopped, because spills cost nothing then.
    if (GetLevel().IsDeepMode() || GetLevel().IsTimeHeld() || (balloon.IsShown() && !balloon.IsNews())) return;
    const auto& rigs = GetLevel().Data().Rigs;
    const auto full = std::ranges::find_if(rigs, [](const Rig& rig) { return rig.OverflowTimer > Fix32::Zero(); });
    if (full != rigs.end()) HintAtFullRig(*full);
}

void LevelHints::HintAtFullRig(const Rig& full, bool isAsked) {
    const auto mayShow = [&](auto hint) { return isAsked || TakeHint(hint); };
    const bool isIdle = HasIdleWagons(GetLevel()), isStored = AreSilosFull(GetLevel());
    if ((isIdle && HintAtIdleWagons()) || (isStored && HintAtSelling())) return;
    // If wagons are already queuing at a refinery, additional wagons don't help.
    if (const Refinery* queue = FindCrowdedRefinery(GetLevel())) {
        if (!mayShow("Hints.Queue")) return;
        return Balloon().SayAt("hint_rig_full_refinery", {ToWorld(queue->Position), 0}, 12);
    }
    const Relief relief = FindRelief(GetLevel());
    if (relief == Relief::Sell && CountStuckWagons(GetLevel()) > 0 && mayShow("Hints.Stuck"))
        return HintAtStuckWagons({ToWorld(full.Position), 0});
    // Nothing spills on a beginner's first land. The warning is kept for the next one, where it is true. The advice to
    // add a wagon waits there until the player can pay for one.
    const bool spills = GetLevel().Config().RigTimer < Fix32::MaxValue();
    const bool isTooEarly = !spills && (relief == Relief::Shut || relief == Relief::None);
    if (!isAsked && (relief == Relief::Sell || isIdle || isStored || isTooEarly)) return;
    const bool isMisled = relief == Relief::Fetch;
    if (!mayShow(isMisled ? "Hints.Petrol" : spills ? "Hints.Rigs" : "Hints.CalmRigs")) return;
    const Refinery* dry = isMisled ? FindDryRefinery(GetLevel()) : nullptr;
    const char* words = dry                       ? "hint_refinery_dry"
                        : isMisled                ? "hint_rig_full_petrol"
                        : relief == Relief::Store ? "hint_rig_full_unsold"
                        : !spills                 ? "hint_rig_full_calm"
                        : relief == Relief::Shut  ? "hint_rig_full_limit"
                        : relief == Relief::None  ? "hint_rig_full_poor"
                                                  : "hint_rig_full";
    Balloon().SayAt(words, {ToWorld(dry ? dry->Position : full.Position), 0}, dry ? 12 : 2);
    if (relief != Relief::Wagon) return;
    // The advice is outdated as soon as the player has bought a wagon or can't pay for one.
    Balloon().EndWhen([this, owned = GetLevel().Data().Wagons.Count()] {
        return GetLevel().Data().Wagons.Count() > owned || FindRelief(GetLevel()) != Relief::Wagon;
    });
}

void LevelHints::HintAtStuckWagons(Vec2 rig) {
    const auto tell = [this] {
        return Localization::GetString("hint_rig_full_wagons", {"count", std::to_string(CountStuckWagons(GetLevel()))});
    };
    Balloon().ShowTextAt(tell(), rig, 2);
    Balloon().SetTextUpdater(tell);
    Balloon().EndWhen([this] { return CountStuckWagons(GetLevel()) == 0; });
}

// Explains that a pipe passes through a pocket of water, which some players mistake for a gem.
void LevelHints::HintAtWater(const Pipe& pipe) {
    const bool isBusy = GetLevel().IsReplay || IsTaught() || Balloon().IsShown();
    if (isBusy || GetLevel().IsDeepMode()) return;
    LevelData& land = GetLevel().Data();
    const GamePosition from = pipe.StartElbow().Position, way = pipe.EndElbow().Position - from;
    constexpr int Steps = 40;
    for (int i = 0; i <= Steps; ++i) {
        const Well* well = WellAt(land, from + way * (Fix32(i) / Steps));
        if (!well || well->Supply.Water <= 0 || well->Supply.Oil > 0) continue;
        if (TakeHint("Hints.Water")) Balloon().SayAt("hint_water", ToWorld(well->Position), ToWorld(well->Radius));
        return;
    }
}

// Explains that moles need training to carry artefacts and diamonds, if the player has sent a mole to one of them.
void LevelHints::HintAtMole(Level& level, const EventArgs::MoleEventArgs& args) {
    const LevelConfig& rules = level.Config();
    const auto isMeant = [&](const auto& find, Fix32 radius) {
        constexpr int Beside = 16;
        return !find.PickedUp && !level.Data().Ground.FogAt(find.Position) &&
               find.Position.DistanceTo(args.Mole.Goal) < radius + Beside;
    };
    const auto tell = [&](const auto& finds, Fix32 radius, const char* invention) {
        for (const auto& find : finds) {
            if (isMeant(find, radius)) return HintAtInvention(invention, ToWorld(find.Position), ToWorld(radius));
        }
    };
    if (rules.MolePickupDiamond <= 0) tell(level.Data().Diamonds, rules.DiamondRadius, "mole_diamond");
    if (rules.MolePickupArtifact <= 0) tell(level.Data().Artifacts, rules.ArtifactRadius, "mole_artefact");
}

void LevelHints::HintAtInvention(const char* name, Vec2 place, float extent) {
    const auto* campaign = CampaignManager::Instance()->Campaign();
    const auto* invention = campaign ? campaign->FindUpgrade(name) : nullptr;
    if (!invention || GetLevel().IsReplay || IsTaught()) return;
    const auto shop = std::ranges::find(campaign->Buildings, invention->Building, &Campaign::CampaignBuilding::Name);
    const GuyMap* keeper = shop == campaign->Buildings.end() ? nullptr : GuyMapping::Get().Find(shop->Guy);
    if (!keeper || !TakeHint("Hints.Moles")) return;
    const int year = CampaignManager::Instance()->CampaignData()->Occasion;
    const bool isSold = invention->Occasion <= year;
    Balloon().ShowTextAt(
        Localization::GetStringWithOptionalValues(
            isSold ? "hint_mole_untaught" : "hint_mole_untaught_yet",
            {"who", Localization::GetString(keeper->GetNameLocalizationKey()), "invention",
             Localization::GetString(invention->NameLocalization()), "year", FormatYear(invention->Occasion)}),
        place, extent);
}

void LevelHints::WatchMoney() {
    if (!HasCalendar()) return;  // no hints about money on a beginner's first lands, which have no calendar
    HintBalloon& balloon = Balloon();
    if (!IsOutOfMoney(GetLevel())) {
        if (balloon.IsPermanentHint()) balloon.Hide();
        checksBeforeAdvice = 1;
    } else if (checksBeforeAdvice > 0) {
        --checksBeforeAdvice;
    } else if (!balloon.IsShown()) {
        balloon.ShowPermanentHint(CanLoan(GetLevel().Data(), GetLevel().Config()) ? "hint_broke"
                                                                                  : "hint_broke_without_loan");
    }
}

void LevelHints::WatchWells() {
    hasDug = false;
    const auto found = FindIdleWell(GetLevel(), toldOfWells);
    const int last = std::exchange(idleWell, found ? found->Well : -1);
    if (!found || (last != found->Well && !found->IsPersistent)) return;
    toldOfWells.emplace_back(found->Well, found->Words);
    // Oil that a pipe has missed is lost without help, so this is explained on every land.
    if (!found->IsPersistent && !CountHint("Hints.Wells")) return;
    HintBalloon& balloon = Balloon();
    balloon.SayAt(found->Words, ToWorld(found->At), std::max(ToWorld(found->Radius), HintBalloon::JointReach));
    balloon.KeepPathFree(ToWorld(GetLevel().Data().Wells[found->Well].Position));
    balloon.EndWhen([this, well = found->Well] { return !IsIdle(GetLevel(), well); });
    balloon.IfMissed([this, told = toldOfWells.back()] { std::erase(toldOfWells, told); });
}

}  // namespace Gushmere::Client
