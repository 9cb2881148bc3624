#include "core/player/ScriptedPlayer.hpp"

#include <algorithm>
#include <array>
#include <cmath>

namespace Gushmere {

namespace {
using Action = Level::WagonCompanyAction;

constexpr std::array Styles = {
    PlayStyle{.Name = "idle", .Behaviour = "does nothing", .Acts = false},
    PlayStyle{.Name = "careless",
              .Behaviour = "drills whatever it sees, sells whenever it can, looks at no price",
              .ComparesCosts = false,
              .MaxRigs = 3,
              .MaxWagons = 5,
              .Dowsers = 3,
              .Upgrades = false,
              .LeavesEarly = false},
    PlayStyle{.Name = "sound", .Behaviour = "two rigs, grows with what it finds", .MaxWagons = 12, .Dowsers = 4},
    PlayStyle{.Name = "lean",
              .Behaviour = "one rig, few wagons, out early",
              .MaxRigs = 1,
              .MaxWagons = 7,
              .Dowsers = 3,
              .Upgrades = false},
    PlayStyle{.Name = "prospector",
              .Behaviour = "finds every well before others would",
              .MaxRigs = 3,
              .MaxWagons = 14,
              .Dowsers = 12,
              .Moles = 3,
              .Scanners = 2},
    PlayStyle{.Name = "hoarder",
              .Behaviour = "stores its oil until the price is right",
              .MaxWagons = 12,
              .Dowsers = 4,
              .Silos = 3},
    PlayStyle{.Name = "booster",
              .Behaviour = "leads gas to the buyers to raise their prices",
              .MaxWagons = 12,
              .Dowsers = 4,
              .Moles = 3,
              .BoostsPrices = true},
    PlayStyle{.Name = "refiner",
              .Behaviour = "turns its oil into petrol",
              .MaxWagons = 12,
              .Dowsers = 4,
              .Moles = 2,
              .Refines = true},
};
}  // namespace

std::span<const PlayStyle> PlayStyles() { return Styles; }

const PlayStyle* FindPlayStyle(std::string_view name) {
    const auto found =
        std::find_if(Styles.begin(), Styles.end(), [&](const auto& style) { return style.Name == name; });
    return found == Styles.end() ? nullptr : &*found;
}

ScriptedPlayer::ScriptedPlayer(Level& level, const PlayStyle& style)
    : level(level),
      rules(level.Config()),
      style(style),
      ticksPerDecision(std::max(1, Fix32::RoundToInt(1 / rules.TickDelay))) {}

double ScriptedPlayer::TimeLeft() const { return (level.LeaseEndTime() - level.CurrentTime()).Double(); }

void ScriptedPlayer::Play() {
    if (level.Data().Done || level.Data().CurrentTick % ticksPerDecision != 0) return;
    if (!style.Acts) {
        if (level.IsDeepMode()) level.EndNow();  // a deep level never ends by itself
        return;
    }
    Look();
    if (level.IsDeepMode()) return Dive();
    Trade();
    if (LeaveWhenDone()) return;
    Invest();
}

bool ScriptedPlayer::Invest() {
    if (RunRefinery() || BuyTransport()) return true;
    if (TimeLeft() < 25) return false;
    const bool searchesFurther =
        (style.BoostsPrices || style.Refines) && level.CurrentTime() > 15 &&
        std::all_of(level.Data().Moles.begin(), level.Data().Moles.end(), [](const Mole& mole) { return mole.Done; });
    if (searchesFurther && Money() > 400 && SendMole()) return true;
    return BuyDrill() || DrillBestWell() || ConnectGasToBuyers() || BuyStorage() || BuyUpgrades() || Explore();
}

double ScriptedPlayer::OilInTransit() const {
    const LevelData& data = level.Data();
    const auto sum = [](const auto& list) {
        return Sum<Fix64>(list, [](const auto& item) { return item.Supply.Oil; }).Double();
    };
    double stored = 0;
    for (const Silo& silo : data.Silos)
        if (!silo.Converted) stored += silo.Supply.Oil.Double();
    for (const Refinery& refinery : data.Refineries)
        if (refinery.WaterSupply > 5) stored += (refinery.OilSupply + refinery.PetrolSupply).Double();
    return sum(data.Wagons) + sum(data.Rigs) + stored + sum(data.SuperSilos) + sum(data.Elbows);
}

void ScriptedPlayer::AssignWagons(int companyIndex, int wanted) {
    Company& company = level.Data().Companies[companyIndex];
    const int have = WagonsOperating(level.Data(), company);
    if (have == wanted) return;
    const Action action = have < wanted ? Action::More : Action::Less;
    for (int i = std::abs(wanted - have); i > 0 && level.CanAssignWagon(company, action); --i)
        level.SetWagonCompanyTask(company, action);
    ++actions;
}

// Decides when to sell. Play styles with silos wait for better prices unless the silos are full or the level is about
// to end. Play styles without silos always sell.
void ScriptedPlayer::Trade() {
    LevelData& data = level.Data();
    if (data.Companies.Count() < 2) return;
    const double left = data.Companies[0].OilPrice().Double();
    const double right = data.Companies[1].OilPrice().Double();
    const double price = std::max(left, right);
    meanPrice += (price - meanPrice) / ++pricesSeen;
    if (data.Wagons.Empty()) return;
    const int wagons = WagonCount(data);
    int buyer = left >= right ? 0 : 1;
    if (!style.ComparesCosts) buyer = 0;
    // Sending the wagons to the other buyer takes time, so a small difference in price isn't worth it.
    const int current = WagonsOperating(data, data.Companies[0]) >= WagonsOperating(data, data.Companies[1]) ? 0 : 1;
    if (std::abs(left - right) < 0.08) buyer = current;
    int sellers = wagons;
    if (style.Silos > 0 && !data.Silos.Empty()) {
        const bool full = std::all_of(data.Silos.begin(), data.Silos.end(),
                                      [](const Silo& silo) { return silo.OilFillFraction() > Fix32(0.85); });
        const bool ending = TimeLeft() < 40 + OilInTransit() / std::max(1.0, wagons * 2.0);
        // If money is short, sells immediately: new wells earn more than waiting for a better price.
        const bool needsMoney = Money() < 800 && TimeLeft() > 120;
        // Turning wagons back halfway wastes their trip, so a lower price is accepted while they are already selling.
        const double wanted = meanPrice * (selling ? 0.8 : 0.95);
        selling = full || ending || needsMoney || price >= wanted;
        sellers = !selling ? 0 : ending ? wagons : (wagons * 3 + 3) / 4;
    }
    // With a refinery, some wagons carry petrol, some supply the refinery, and the others sell oil.
    if (data.Companies[1].BuysPetrol() && !data.Refineries.Empty()) {
        const Refinery& refinery = data.Refineries[0];
        // Some wagons sell oil while the refinery has enough of it, or lacks water.
        selling = refinery.OilSupply > (selling ? 300 : 900) || refinery.WaterSupply < 5;
        const int petrol = std::min(wagons / 3, refinery.PetrolSupply > 150 ? 4 : 3);
        AssignWagons(1, petrol);
        AssignWagons(0, selling ? std::max(0, wagons - petrol - 2) : 0);
        return;
    }
    AssignWagons(1 - buyer, 0);
    AssignWagons(buyer, sellers);
}

// Ends the level when there is nothing left to sell or find, because the player gets a refund for the remaining months.
bool ScriptedPlayer::LeaveWhenDone() {
    LevelData& data = level.Data();
    if (!style.LeavesEarly || data.Rigs.Empty() || TimeLeft() < 30 || OilInTransit() > 20) return false;
    for (const Well& well : data.Wells) {
        const bool tapped = std::any_of(data.Elbows.begin(), data.Elbows.end(),
                                        [&](const Elbow& elbow) { return !elbow.Destroyed && elbow.Well() == &well; });
        if (tapped && well.Supply.Oil > 20) return false;
    }
    if (DrillBestWell() || Explore()) return true;
    for (int w = 0; w < data.Wells.Count(); ++w)  // waits for a well that will soon be within reach
        if (known[static_cast<size_t>(w)] && data.Wells[w].Position.J > data.CurrentGroundHeight) return false;
    if (std::any_of(data.Dowsers.begin(), data.Dowsers.end(), [](const auto& d) { return !d.Done; }) ||
        std::any_of(data.Pipes.begin(), data.Pipes.end(), [](const auto& p) { return !p.Destroyed && !p.Done; }))
        return false;
    level.RevokeLease();
    level.EndNow();
    ++actions;
    return true;
}

int PlayLevel(Level& level, const PlayStyle& style) {
    ScriptedPlayer player(level, style);
    while (!level.Data().Done) {
        player.Play();
        level.DoTick();
    }
    // Deep levels have no statistics about money; their result is the depth.
    return level.Stats ? level.Stats->CalcMoneyEarned() : 0;
}

}  // namespace Gushmere
