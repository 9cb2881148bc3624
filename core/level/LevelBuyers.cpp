/*
 * Handles the level's trade with its buyers, and its loans. Gas moves from a buyer's joint into
 * the buyer's supply, where the gas tick turns it into a change of price, while the other sales
 * ticks turn oil, petrol and water into money through SellToCompanies. Commands of the player
 * check their conditions, record themselves with StoreReplay, and only then change the level's
 * data and raise their event. One buyer at most can sign a land contract, and the refund for it
 * depends on the month of signing and the last month of the lease.
 */
#include <algorithm>

#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {
namespace {

// The limit counts loans of LoanUnitAmount, so a unit of 1000 allows a debt of 100000.
constexpr int MaxLoans = 100;

// Returns the value that belongs to the highest threshold that the price reaches, or 0 if it reaches none.
Fix32 ValueAtPrice(const Tiers<Fix32>& values, const Tiers<Fix32>& thresholds, Fix32 price) {
    // Searches from the top down, so the thresholds must be in ascending order, and each needs a
    // value at the same index. With thresholds 1, 2 and 3, a price of 2.5 fails at index 2 and
    // returns values[1]. A price equal to a threshold reaches it.
    for (int i = thresholds.Count(); i-- > 0;) {
        if (price >= thresholds[i]) return values[i];
    }
    return Fix32::Zero();
}

}  // namespace

// Both edges count as part of the company: with a position of 10 and a half width of 2, the range
// is 8 to 12 inclusive.
bool CompanyAt(const LevelData& data, const LevelConfig& config, Fix32 i) {
    for (const Company& company : data.Companies) {
        if (i >= company.Position - config.CompanyHalfWidth && i <= company.Position + config.CompanyHalfWidth) {
            return true;
        }
    }
    return false;
}

// The index also selects the company's minimum prices in the config and its entries in the
// statistics. Index 0 belongs to the left company in commands.
int CompanyIndex(const LevelData& data, const Company& company) { return data.Companies.IndexOf(company); }

// Becomes true for a company as soon as another one has taken the deal. Companies are compared by
// address, so pass the element of data.Companies itself: a copy of the company that took the deal
// would count as boarded up.
bool IsBoardedUp(const LevelData& data, const Company& company) {
    return std::any_of(data.Companies.begin(), data.Companies.end(),
                       [&](const Company& other) { return other.DealTaken && &other != &company; });
}

// Tells whether the debt is still below the limit. The limit is calculated in Fix64, since 100
// units of 1000 already exceed the range of Fix32.
bool CanLoan(const LevelData& data, const LevelConfig& config) {
    return data.Debt < Fix64(config.LoanUnitAmount) * MaxLoans;
}

// Tells whether several loans at once fit under the limit, which they may reach exactly. With a
// unit of 1000 and a debt of 95000, 5 loans fit and 6 don't. Without the check of the unit, a unit
// of 0 would allow any number of loans while there is no debt.
bool CanLoan(const LevelData& data, const LevelConfig& config, int amountOfLoans) {
    const Fix64 unit(config.LoanUnitAmount);
    return unit > 0 && data.Debt + unit * amountOfLoans <= unit * MaxLoans;
}

void Level::TakeLoan() {
    if (!AcceptsCommand(CommandIDs::TAKELOAN)) return;
    if (!CanLoan(*data, config)) {
        Refuse(InvalidReplayActionException("Cannot loan since already at max loans."));
        return;
    }
    StoreReplay(CommandIDs::TAKELOAN, -1);
    // Money and debt rise by the same amount. The cost of a loan comes from DoDebtTick.
    data->Money += config.LoanUnitAmount;
    data->Debt += config.LoanUnitAmount;
    if (Stats) Stats->Debt = data->Debt;
    LoanTaken.Raise(*this, {});
}

Fix32 CurrentLoanInterestRate(const LevelData& data, const LevelConfig& config, int furtherLoans) {
    const Fix64 loans = data.Debt / Fix64(config.LoanUnitAmount) + furtherLoans;
    return config.LoanMonthlyInterest + Fix32(Fix64(config.LoanInterestFactor) * loans);
}

// Collects the interest separately, instead of deducting it from the money. TotalDebt includes it.
void Level::DoDebtTick() {
    if (data->Debt != 0) {
        // Spreads a month's interest evenly over its ticks. At a debt of 3000 and a rate of 0.018,
        // a month adds 54. Interest is charged on the debt alone, not on earlier interest.
        data->Interest += data->Debt * Fix64(CurrentLoanInterestRate(*data, config)) / ticksPerMonth;
    }
    if (Stats) Stats->Interest = data->Interest;
}

void Level::DoCompanySwitchProductTick() {
    // The time of the previous tick separates a change that completes now from one that was
    // handled before. With a TickDelay of 0.5 and 10 timed ticks it is 4.5: a ProductChangeTime of
    // 4.5 is skipped, while 4.75 is handled in this tick. Without this check, the product would
    // flip again in every later tick.
    const Fix32 previousTime = config.TickDelay * (data->TimedTicks() - 1);
    for (Company& company : data->Companies) {
        if (IsCompanySwitchingProduct(*data, config, company) || company.ProductChangeTime <= previousTime) continue;
        company.CurrentProduct = company.CurrentProduct == ResourceType::Oil ? ResourceType::Petrol : ResourceType::Oil;
        company.CompanyChangedProduct.Raise(*this, {company});
    }
}

void Level::SwitchCompanyProduct(Company& company) {
    // A change that is under way can't be restarted or reversed.
    if (!company.AllowProductSwitch || IsCompanySwitchingProduct(*data, config, company)) return;
    const CommandIDs command =
        CompanyIndex(*data, company) == 0 ? CommandIDs::SWITCHCOMPANYLEFT : CommandIDs::SWITCHCOMPANYRIGHT;
    if (!AcceptsCommand(command)) return;
    StoreReplay(command, -1);
    // The wagons are released when the change starts, not when it completes.
    UnassignWagonsFromCompany(company);
    // CurrentProduct keeps its old value until DoCompanySwitchProductTick finds that this time has
    // come.
    company.ProductChangeTime = CurrentTime() + config.CompanyChangeProductTime;
    company.CompanyStartedChangingProduct.Raise(*this, {company});
}

void Level::DoCompanyPriceTick() {
    const Fix32 time = CurrentTime();
    // The lists of minimum prices are read at the company's index, so each needs an entry for
    // every company in the level.
    for (int k = 0; k < data->Companies.Count(); ++k) {
        data->Companies[k].UpdatePrices(time, config.CompanyMinPrices[k], config.CompanyMinPetrolPrices[k],
                                        config.CompanyMinWaterPrices[k]);
    }
}

Fix32 Level::CompanyDealIn(int month) const {
    // The offer falls by the same amount each month and stops at 0. With a start of 1000 and a
    // reduction of 150, month 1 offers 1000, month 3 offers 700, and month 8 offers 0 instead of
    // -50.
    return Fix32::Max(Fix32::Zero(), config.CompanyDealStart - config.CompanyDealReduction * (month - 1));
}

void Level::DoCompanyDealTick() {
    // Runs once per month, because the month is remembered below, and no longer runs after the
    // offers have expired.
    if (currentDate.Month == data->LastCompanyDealMonth || data->CompanyDealExpired) return;
    data->LastCompanyDealMonth = currentDate.Month;
    data->CompanyCurrentDeal = CompanyDealIn(currentDate.Month);
    CompanyDealChanged.Raise(*this, {data->CompanyCurrentDeal});
    // An offer that has dropped to 0 raises both events: first the change to 0, then the expiry.
    if (data->CompanyCurrentDeal > Fix32::Zero()) return;
    data->CompanyDealExpired = true;
    CompanyDealExpired.Raise(*this, {Fix32::Zero()});
}

void Level::CompanyTakeDeal(Company& company) {
    if (data->CompanyCurrentDeal <= Fix32::Zero()) return;
    // A contract with either company rules out a second one.
    for (const Company& other : data->Companies) {
        if (other.DealTaken) return;
    }
    const int index = CompanyIndex(*data, company);
    const CommandIDs command = index == 0 ? CommandIDs::COMPANYDEALLEFT : CommandIDs::COMPANYDEALRIGHT;
    if (!AcceptsCommand(command)) return;
    StoreReplay(command, -1);
    // The other company is boarded up from now on, so its wagons are released. The loop stops
    // after the first company that isn't the signing one.
    for (Company& other : data->Companies) {
        if (&other == &company) continue;
        UnassignWagonsFromCompany(other);
        break;
    }
    data->Money += data->CompanyCurrentDeal;
    if (Stats) Stats->DealWithCompany.at(static_cast<size_t>(index)) = Fix64(data->CompanyCurrentDeal);
    company.DealTaken = true;
    // Months count from 1, so any value other than 0 tells CompanyDealRemaining that a contract
    // exists.
    data->CompanyDealMonth = currentDate.Month;
    CompanyDealTaken.Raise(*this, {company, data->CompanyCurrentDeal});
}

// Returns what the player must pay back to the buyer when giving back the land now: the contract's payment for the
// remaining months. The month in which the contract was signed doesn't count, so leaving at once costs the whole
// payment.
Fix64 Level::CompanyDealRemaining() const {
    // A month of 0 means that there is no contract, or that it has already been paid back.
    const int first = data->CompanyDealMonth, last = data->LastMonth;
    const bool isOver = first == 0 || currentDate.Month >= last;
    if (isOver || !AppliesRule(RuleChange::BuyersArePaidBack)) return Fix64::Zero();
    // The payment is calculated again from the month of signing, because CompanyCurrentDeal keeps
    // falling after the contract is signed. For 850 signed in month 2 of a lease until month 12,
    // leaving in month 7 costs 850 * 5 / 10 = 425. The divisor can't be 0 here, since the current
    // month is before the last one and not before the first.
    return Fix64(CompanyDealIn(first)) * (last - currentDate.Month) / (last - first);
}

// Pays the buyer back for the remaining months of the contract, and stops all further offers. Called when the player
// gives back the land.
void Level::RefundCompany() {
    if (const Fix64 share = CompanyDealRemaining(); share != 0) {
        data->CompanyDealMonth = 0;  // prevents the payment from being reclaimed twice
        data->Money -= share;
        // DealTaken stays set after the refund, so the other company remains boarded up.
        for (int k = 0; Stats && k < data->Companies.Count(); ++k) {
            if (data->Companies[k].DealTaken) Stats->DealWithCompany.at(static_cast<size_t>(k)) -= share;
        }
    }
    // Offers also stop if nothing had to be paid back, for instance because no contract was
    // signed.
    if (!AppliesRule(RuleChange::BuyersArePaidBack) || data->CompanyDealExpired) return;
    data->CompanyCurrentDeal = Fix32::Zero();
    data->CompanyDealExpired = true;
    CompanyDealExpired.Raise(*this, {Fix32::Zero()});
}

// Buyers don't pay for gas, but gas raises their prices for everything else.
void Level::DoSellCompanyGasTick() {
    const Fix32 tick = config.TickDelay;
    for (int k = 0; k < data->Companies.Count(); ++k) {
        Company& company = data->Companies[k];
        // Limits the gas sold in one tick to the transfer rate times the length of the tick. Any
        // excess stays in the supply for later ticks.
        const Fix32 sold(Fix64::Min(Fix64(config.CompanyMaxGasTransfer * tick), company.Supply.Gas));
        // The fraction is 1 if the gas sold matches CompanyGasSellFactor for the length of this
        // tick, and it can be larger.
        const Fix32 fraction = TMath::Fraction(sold, Fix32::Zero(), config.CompanyGasSellFactor * tick);
        const Fix32 price = company.OilPrice();
        // The oil price selects the price changes, which then apply to all three products. The low
        // value applies in full when no gas is sold.
        const Fix32 low =
            tick * ValueAtPrice(config.CompanyMinGasPriceChange, config.CompanyMinGasPriceChangeThreshold, price);
        const Fix32 high = fraction == 0 ? Fix32::Zero()  // unused if the fraction is 0
                                         : tick * ValueAtPrice(config.CompanyMaxGasPriceChange,
                                                               config.CompanyMaxGasPriceChangeThreshold, price);
        // Blends from low to high up to a fraction of 1, and adds more of high beyond that. With a
        // low of -2 and a high of 4, a fraction of 0 gives -2, 0.5 gives 1, and 1.5 gives 4 + 0.5
        // * 4 = 6.
        const Fix32 change = TMath::Lerp(low, high, TMath::Clamp(fraction, Fix32::Zero(), Fix32::One())) +
                             Fix32::Max(Fix32::Zero(), fraction - Fix32::One()) * high;
        company.LastPriceIncrementChange = change;
        company.Supply.Gas -= sold;
        // The increments are kept at 0 or above, so a long time without gas can't build up a
        // negative value that later gas would first have to make up for.
        for (Fix32* increment :
             {&company.OilPriceIncrement, &company.PetrolPriceIncrement, &company.WaterPriceIncrement}) {
            *increment = Fix32::Max(*increment + change, Fix32::Zero());
        }
        if (company.CompanySoldGas) company.CompanySoldGas.Raise(*this, {company});
        if (Stats) {
            Stats->DayCompanyGas.at(static_cast<size_t>(k))[GetStatisticsDay()] += sold;
        }
    }
}

// Sells the whole supply of one resource at every company. The member pointers select the
// resource, its price, and the two statistics that record the amount and the earnings, so the
// three sales ticks share the same steps.
void Level::SellToCompanies(Fix64 Container::*resource, Fix32 (Company::*price)() const,
                            LevelStats::Series LevelStats::*soldTo, LevelStats::Series LevelStats::*earnedFrom) {
    for (int k = 0; k < data->Companies.Count(); ++k) {
        Company& company = data->Companies[k];
        const Fix64 amount = company.Supply.*resource;
        if (amount <= 0) continue;
        // Amounts and earnings use Fix64, and only the event below gets the earnings as Fix32. For
        // example, 2.5 units at a price of 4 earn 10.
        const Fix64 earned = amount * Fix64((company.*price)());
        if (Stats) {
            (Stats.get()->*soldTo).at(static_cast<size_t>(k)) += amount;
            (Stats.get()->*earnedFrom).at(static_cast<size_t>(k)) += earned;
            Stats->DayEarnings[GetStatisticsDay()] += earned;
        }
        data->Money += earned;
        // Emptying the supply prevents the next tick from selling the same amount again.
        company.Supply.*resource = Fix64::Zero();
        // This event is raised for water and petrol too, despite its name.
        company.CompanySoldOil.Raise(*this, {company, Fix32(earned)});
    }
}

// Sells the water that buyers have received. The statistics have no entries for water, so it is recorded as oil.
void Level::DoSellCompanyWaterTick() {
    SellToCompanies(&Container::Water, &Company::CurrentPrice, &LevelStats::OilSoldToCompany,
                    &LevelStats::EarnedFromOilCompany);
}

void Level::DoSellCompanyOilTick() {
    SellToCompanies(&Container::Oil, &Company::OilPrice, &LevelStats::OilSoldToCompany,
                    &LevelStats::EarnedFromOilCompany);
}

void Level::DoSellCompanyPetrolTick() {
    SellToCompanies(&Container::Petrol, &Company::PetrolPrice, &LevelStats::PetrolSoldToCompany,
                    &LevelStats::EarnedFromPetrolCompany);
}

// Moves gas from the buyers' joints to the buyers. The fuller a joint is, the larger the fraction that it passes on: a
// full joint passes on all its gas, a half-full one half of it.
void Level::DoCompanyGasTransferTick() {
    for (Company& company : data->Companies) {
        Elbow* elbow = data->Elbows.Find(company.elbowIndex);
        // A company without a joint gets no gas this way.
        if (!elbow || elbow->Supply.Gas == 0) continue;
        // With a storage of 100, a joint that holds 40 passes on 40 * 0.4 = 16 and keeps 24.
        const Fix64 moved = elbow->Supply.Gas * (elbow->Supply.Gas / Fix64(config.ElbowGasStorage));
        elbow->Supply.Gas -= moved;
        company.Supply.Gas += moved;
    }
}

}  // namespace Gushmere
