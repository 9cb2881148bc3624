#pragma once
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "client/mpcampaign/overview/YearChart.hpp"

namespace Gushmere::Client {

// A chart of all players' profits, year by year.
class CampaignOverviewProfits : public OverviewPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<YearChart>, chart))
    void Fill(const LedgerData& ledger) override;
};

// A chart of the players' shares, and below it the price of each year's shares as banknotes.
class CampaignOverviewStocks : public OverviewPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<YearChart>, chart), (Engine::Child<Engine::Node>, barChartRoot),
                     (std::string, bar, "mpcampaign/overview/bar"), (std::string, note, "mpcampaign/overview/note"),
                     (float, noteHeight, 17), (float, bidStep, 22), (float, maxBarHeight, 190),
                     (float, moneyStackMaxHorizontalOffset, 3))
    void Fill(const LedgerData& ledger) override;

private:
    void SetStockBids(const std::vector<StockSale>& sales, const Seats& seats, int years);
};

}  // namespace Gushmere::Client
