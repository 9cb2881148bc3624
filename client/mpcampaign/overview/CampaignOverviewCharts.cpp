#include <algorithm>

#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "client/mpcampaign/overview/YearChart.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

namespace {

std::string FormatBid(int bid) {
    constexpr int Thousand = 1000, LeastShort = 100000;
    return bid < LeastShort ? FormatMoney(bid) : FormatMoney(bid / Thousand) + "k";
}

}  // namespace

// A chart of all players' profits, year by year.
class CampaignOverviewProfits : public OverviewPage {
public:
    GUSHMERE_MEMBERS((Child<YearChart>, chart))

    void Fill(const LedgerData& ledger) override {
        const int years = ledger.Definition->GetMaxOccasions();
        const Seats& seats = ledger.Players;
        constexpr float LeastProfit = 1000;
        chart->Show(GetProfits(ledger.Years, seats, years), seats, {GetYear(1), years}, LeastProfit, FormatShortMoney);
    }
};
ENGINE_COMPONENT(CampaignOverviewProfits);

// A chart of the players' shares, and below it the price of each year's shares as banknotes.
class CampaignOverviewStocks : public OverviewPage {
public:
    GUSHMERE_MEMBERS((Child<YearChart>, chart), (Child<Node>, barChartRoot),
                     (std::string, bar, "mpcampaign/overview/bar"), (std::string, note, "mpcampaign/overview/note"),
                     (float, noteHeight, 17), (float, bidStep, 22), (float, maxBarHeight, 190),
                     (float, moneyStackMaxHorizontalOffset, 3))

    void Fill(const LedgerData& ledger) override {
        const int years = ledger.Definition->GetMaxOccasions();
        const Seats& seats = ledger.Players;
        const auto sales = GetStockSales(ledger.Years, years);
        constexpr float LeastShares = 8;
        chart->Show(GetStocksHeld(sales, seats), seats, {1902, years}, LeastShares,
                    [](int percent) { return std::to_string(percent) + "%"; });
        SetStockBids(sales, seats, years);
    }

private:
    void SetStockBids(const std::vector<StockSale>& sales, const Seats& seats, int years) {
        int largest = 0;
        for (const StockSale& sale : sales) largest = std::max(largest, sale.Bid);
        const int noteValue = GetNoteValue(largest, maxBarHeight / noteHeight);
        for (size_t i = 0; i < sales.size(); ++i) {
            const auto winner = std::ranges::find(seats, sales[i].WinnerID, &Multiplayer::Models::PlayerInfo::PlayerID);
            if (winner == seats.end()) continue;
            Node& place = barChartRoot->AddTemplate(bar);
            const float year = YearChart::GetPlace(static_cast<int>(i), years);
            place.SetAnchors({year, 0}, {year, 0});
            Label& bid = *place.Find<Label>("bid");
            bid.Text = FormatBid(sales[i].Bid);
            // Every other price is higher, because there may be little room between the years.
            if (i % 2 == 1) bid.GetNode().SetPosition({0, bidStep});
            Node& pile = *place.Find("pile");
            const int notes = CountNotes(sales[i].Bid, noteValue);
            for (int k = 0; k < notes; ++k) {
                const float shift =
                    GetScene().Random.Range(-moneyStackMaxHorizontalOffset, moneyStackMaxHorizontalOffset);
                pile.AddTemplate(note).SetPosition({shift, static_cast<float>(k) * noteHeight});
            }
            auto& face = place.Find("seat")->Require<CampaignOverviewTenant>();
            face.GetNode().SetPosition(face.GetNode().GetPosition() + Vec2{0, static_cast<float>(notes) * noteHeight});
            face.Setup(*winner);
        }
    }
};
ENGINE_COMPONENT(CampaignOverviewStocks);

}  // namespace Gushmere::Client
