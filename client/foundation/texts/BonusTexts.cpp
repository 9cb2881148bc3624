#include "client/foundation/texts/BonusTexts.hpp"

#include <array>
#include <string_view>

#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {
namespace {

struct BonusText {
    std::string_view Name;  // the field's name in LevelBonuses
    const char* Key;
    bool IsRefund = false;
};

// The bonuses, in the order in which the report lists them. The misspelling of "widthdrawal" is required.
constexpr std::array Texts{BonusText{"LandLeasePayback", "land_lease_payback", true},
                           BonusText{"EarlyWithdrawalBonus", "bonus_for_early_widthdrawal"},
                           BonusText{"OilDepletedBonus", "bonus_for_all_oil_depleted"},
                           BonusText{"GasDepletedBonus", "bonus_for_all_gas_depleted"},
                           BonusText{"WaterDepletedBonus", "bonus_for_all_water_depleted"},
                           BonusText{"AllOilSoldBonus", "bonus_for_all_oil_sold"},
                           BonusText{"NoSpillageBonus", "bonus_for_no_spillage"}};

}  // namespace

std::vector<ShownBonus> ListBonuses(const LevelBonuses& bonuses) {
    std::vector<ShownBonus> shown;
    for (const BonusText& text : Texts) {
        LevelBonuses::Fields(bonuses, [&](const std::string_view name, Fix64 amount) {
            if (name == text.Name && amount != Fix64::Zero())
                shown.push_back({Localization::GetString(text.Key), amount.Double(), text.IsRefund});
        });
    }
    return shown;
}

int GetShownFine(const LevelStats& stats) { return -Fix64::FloorToInt(-stats.SpillageFine); }

}  // namespace Gushmere::Client
