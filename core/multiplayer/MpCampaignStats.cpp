#include "core/multiplayer/MpCampaignStats.hpp"

#include <algorithm>
#include <map>
#include <mutex>

#include "core/level/Replay.hpp"
#include "core/multiplayer/MpPlayer.hpp"

namespace Gushmere::Multiplayer::MpCampaignStats {
namespace {

struct Entry {
    Function Read;
    MpCampaignStatType Type;
};
using Registry = std::map<std::string, Entry>;

std::mutex registryMutex;

Registry& Entries() {
    static Registry registry{
        {MpStatKeys::TOTAL_LEVEL_PROFIT, {TotalProfit, MpCampaignStatType::Additive}},
        {MpStatKeys::TOTAL_LEVEL_SPENDINGS, {Spendings, MpCampaignStatType::Additive}},
        {MpStatKeys::TOTAL_PIPE_LENGTH, {TotalPipeLength, MpCampaignStatType::Additive}},
        {MpStatKeys::TOTAL_OIL_SOLD, {OilSold, MpCampaignStatType::Additive}},
        {MpStatKeys::TOTAL_OIL_UNSOLD, {UnsoldOil, MpCampaignStatType::Additive}},
        {MpStatKeys::TOTAL_HORSES_BOUGHT, {HorsesBought, MpCampaignStatType::Additive}},
        {MpStatKeys::TOTAL_MOLES_BOUGHT, {MolesBought, MpCampaignStatType::Additive}},
        {MpStatKeys::TOTAL_SPILLAGE, {Spillage, MpCampaignStatType::Additive}},
        {MpStatKeys::TOTAL_LEVEL_LOANS, {LoanedMoney, MpCampaignStatType::Additive}},
        {MpStatKeys::AVG_OIL_PRICE, {AverageOilPrice, MpCampaignStatType::Average}},
    };
    return registry;
}

const LevelStats& StatsOf(const Replay& replay) { return *replay.Level().Stats; }

Fix64 AveragePrice(const LevelStats::Series& earned, const LevelStats::Series& sold) {
    const Fix64 amount = Sum<Fix64>(sold);
    return amount == 0 ? Fix64::Zero() : Sum<Fix64>(earned) / amount;
}

}  // namespace

void AddCampaignStat(const std::string& label, Function func, MpCampaignStatType type) {
    const std::lock_guard lock(registryMutex);
    Entries().insert_or_assign(label, Entry{std::move(func), type});
}

std::vector<Reading> ReadLevel(const Replay& replay) {
    const std::lock_guard lock(registryMutex);
    std::vector<Reading> readings;
    for (const auto& [key, entry] : Entries()) readings.push_back({key, entry.Read(replay), entry.Type});
    return readings;
}

void ResolveCampaignStats(MpPlayer& player, const std::vector<Reading>& readings) {
    for (const Reading& reading : readings) player.UpdateStat(reading.Key, reading.Value, reading.Type);
}

Fix64 TotalProfit(const Replay& replay) { return Fix64(StatsOf(replay).CalcMoneyEarned()); }
// Returns the total length of all finished pipes. The finished parts of stopped pipes are included, since they are
// separate pipes.
Fix64 TotalPipeLength(const Replay& replay) {
    return Sum<Fix64>(replay.Level().Data().Pipes,
                      [](const Pipe& pipe) { return pipe.Destroyed ? Fix64::Zero() : Fix64(pipe.Length); });
}
Fix64 OilSold(const Replay& replay) { return StatsOf(replay).OilSold(); }
Fix64 PetrolSold(const Replay& replay) { return StatsOf(replay).PetrolSold(); }
Fix64 UnsoldOil(const Replay& replay) {
    const LevelData& data = replay.Level().Data();
    const auto oil = [](const auto& store) { return store.Supply.Oil; };
    return Sum<Fix64>(data.Wagons, oil) + Sum<Fix64>(data.SuperSilos, oil) +
           Sum<Fix64>(data.Silos,
                      [&](const Silo& silo) { return silo.Merged || silo.Converted ? Fix64::Zero() : oil(silo); });
}
Fix64 HorsesBought(const Replay& replay) { return Fix64(replay.Level().Data().Wagons.Count()); }
Fix64 MolesBought(const Replay& replay) { return Fix64(replay.Level().Data().Moles.Count()); }
Fix64 Spendings(const Replay& replay) { return StatsOf(replay).TotalSpendings; }
// DaySpillage is a running total, which is 0 on days that the level didn't reach. Its maximum is therefore the final
// total.
Fix64 Spillage(const Replay& replay) { return std::ranges::max(StatsOf(replay).DaySpillage); }
Fix64 LoanedMoney(const Replay& replay) { return replay.Level().Data().Debt; }
Fix64 AverageOilPrice(const Replay& replay) {
    return AveragePrice(StatsOf(replay).EarnedFromOilCompany, StatsOf(replay).OilSoldToCompany);
}
Fix64 AveragePetrolPrice(const Replay& replay) {
    return AveragePrice(StatsOf(replay).EarnedFromPetrolCompany, StatsOf(replay).PetrolSoldToCompany);
}

}  // namespace Gushmere::Multiplayer::MpCampaignStats
