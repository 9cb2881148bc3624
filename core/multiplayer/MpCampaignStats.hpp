#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"

namespace Gushmere {
class Replay;
}

// The statistics that an online campaign collects about each player and shows at its end.
namespace Gushmere::Multiplayer {

struct MpPlayer;

enum class MpCampaignStatType : int32_t { Additive = 0, Average = 1, Highest = 2, Lowest = 3, Latest = 4 };

struct MpCampaignStat {
    GUSHMERE_MEMBERS((Fix64, StatValue), (Fix64, Weight))
};

namespace MpStatKeys {
inline constexpr const char* TOTAL_SALOON_SPENDINGS = "total_saloon_offer_spendings";
inline constexpr const char* HIGHEST_STOCKS_PRE_ENDGAME = "best_stocks_before_endgame";
inline constexpr const char* TOTAL_TOWN_LOANS = "total_town_loans";
inline constexpr const char* TOTAL_LEVEL_PROFIT = "total_profit";
inline constexpr const char* TOTAL_LEVEL_SPENDINGS = "spendings";
inline constexpr const char* TOTAL_PIPE_LENGTH = "pipe_length";
inline constexpr const char* TOTAL_OIL_SOLD = "sold_oil";
inline constexpr const char* TOTAL_OIL_UNSOLD = "unsold_oil";
inline constexpr const char* TOTAL_HORSES_BOUGHT = "horses_bought";
inline constexpr const char* TOTAL_MOLES_BOUGHT = "moles_bought";
inline constexpr const char* TOTAL_SPILLAGE = "spillage";
inline constexpr const char* TOTAL_LEVEL_LOANS = "in_level_loaned";
inline constexpr const char* AVG_OIL_PRICE = "average_oil_price";
inline constexpr const char* TOTAL_STOCK_SPENDINGS = "total_stock_spendings";
inline constexpr const char* TOTAL_UPGRADE_UNLOCK_SPENDINGS = "total_upgrade_unlock_spendings";
}  // namespace MpStatKeys

// The labels of a user's statistics over all games, as the server names them.
namespace UserStatLabels {
inline constexpr const char* CHALLENGES_PLAYED_TOTAL = "challenges_played_total";
inline constexpr const char* CAMPAIGNS_PLAYED_TOTAL = "campaigns_played_total";
inline constexpr const char* CAMPAIGN_FIRST_TOTAL = "campaign_first_total";
inline constexpr const char* CAMPAIGN_SECOND_TOTAL = "campaign_second_total";
inline constexpr const char* CAMPAIGN_THIRD_TOTAL = "campaign_third_total";
inline constexpr const char* CAMPAIGN_FOURTH_TOTAL = "campaign_fourth_total";
inline constexpr const char* SINGLE_GAMES_WON = "single_games_won";
inline constexpr const char* SINGLE_GAMES_PLAYED = "single_games_played";
}  // namespace UserStatLabels

// The statistics that are calculated from every accepted level. More can be added while other threads check levels. The
// functions that aren't used here are there for tools and other editions.
namespace MpCampaignStats {

using Function = std::function<Fix64(const Replay&)>;
struct Reading {
    std::string Key;
    Fix64 Value;
    MpCampaignStatType Type;
};

// Adds a statistic, or replaces the one with the same label.
void AddCampaignStat(const std::string& label, Function func, MpCampaignStatType type);
std::vector<Reading> ReadLevel(const Replay& replay);
void ResolveCampaignStats(MpPlayer& player, const std::vector<Reading>& readings);

Fix64 TotalProfit(const Replay& replay);
Fix64 TotalPipeLength(const Replay& replay);
Fix64 OilSold(const Replay& replay);
Fix64 PetrolSold(const Replay& replay);
Fix64 UnsoldOil(const Replay& replay);
Fix64 HorsesBought(const Replay& replay);
Fix64 MolesBought(const Replay& replay);
Fix64 Spendings(const Replay& replay);
Fix64 Spillage(const Replay& replay);
Fix64 LoanedMoney(const Replay& replay);
Fix64 AverageOilPrice(const Replay& replay);
Fix64 AveragePetrolPrice(const Replay& replay);

}  // namespace MpCampaignStats

}  // namespace Gushmere::Multiplayer
