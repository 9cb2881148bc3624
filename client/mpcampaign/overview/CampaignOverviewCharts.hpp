#pragma once
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "client/mpcampaign/overview/YearChart.hpp"

namespace Gushmere::Client {

// What everybody's level has brought, year by year.
class CampaignOverviewProfits : public OverviewPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<YearChart>, chart))
    void Fill(const LedgerData& ledger) override;
};

// How much of the company everybody holds, and below it what was paid for each year's stocks, in banknotes.
class CampaignOverviewStocks : public OverviewPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<YearChart>, chart), (Engine::Child<Engine::Node>, barChartRoot),
                     (std::string, bar, "mpcampaign/overview/bar"), (std::string, note, "mpcampaign/overview/note"),
                     (float, noteHeight, 17), (float, maxBarHeight, 190), (float, moneyStackMaxHorizontalOffset, 3))
    void Fill(const LedgerData& ledger) override;

private:
    void SetStockBids(const std::vector<StockSale>& sales, const Seats& seats, int years);
};

}  // namespace Gushmere::Client
