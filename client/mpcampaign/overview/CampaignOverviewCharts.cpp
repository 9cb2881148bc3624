#include <algorithm>
#include <functional>

#include "client/foundation/looks/MeshLineChart.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "client/mpcampaign/overview/CampaignOverviewTenant.hpp"
#include "client/mpcampaign/overview/Ledger.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// A chart with a line for each player over the years of a campaign, and the players' faces at the ends. All negative
// values are shown at the same height, slightly below the lowest line.
class YearChart : public Component {
public:
    GUSHMERE_MEMBERS((int, chartRows, 5), (float, lineAlpha, 1), (float, seatScale, 0.36f), (float, seatGap, 46),
                     (Child<MeshLineChart>, targetChart), (Child<Node>, yearIndicatorRoot),
                     (Child<Node>, scaleIndicatorRoot), (Child<Node>, ends),
                     (std::string, yearLabel, "mpcampaign/overview/year"),
                     (std::string, scaleLabel, "mpcampaign/overview/scale"),
                     (std::string, seat, "mpcampaign/overview/seat"))

    struct Years {
        int First = 0, Count = 1;
    };

    // Shows the chart. The upper end of its vertical scale is at least `least`.
    void Show(Lines lines, const Seats& seats, Years years, float least,
              const std::function<std::string(int)>& format) {
        constexpr float DeepestDip = 0.06f;
        float upper = least;
        for (const auto& line : lines) {
            for (const float value : line) upper = std::max(upper, value);
        }
        targetChart->ClearData();
        targetChart->desiredHorizontalScale = years.Count;
        targetChart->SetFixedRange(0, upper);
        const auto colors = GetLineColors(seats);
        for (size_t i = 0; i < lines.size(); ++i) {
            for (float& value : lines[i]) value = std::max(value, -DeepestDip * upper);
            targetChart->AddLineData(lines[i], colors[i].WithAlpha(lineAlpha));
        }
        if (!lines.empty() && !lines.front().empty()) {
            targetChart->GenerateMesh();
            ShowEnds(lines, seats, years.Count);
        }
        for (int i = 0; i < years.Count; ++i) {
            Node& label = yearIndicatorRoot->AddTemplate(yearLabel);
            label.SetAnchors({GetPlace(i, years.Count), 0.5f}, {GetPlace(i, years.Count), 0.5f});
            label.Require<Label>().Text = std::to_string(years.First + i);
        }
        const auto scale = GetScale(upper, chartRows);
        for (size_t i = 0; i < scale.size(); ++i) {
            const float height = 1 - GetPlace(static_cast<int>(i), chartRows);
            Node& label = scaleIndicatorRoot->AddTemplate(scaleLabel);
            label.SetAnchors({1, height}, {1, height});
            label.Require<Label>().Text = format(scale[i]);
        }
    }

    // Returns the horizontal position of a year, from 0 to 1.
    static float GetPlace(int index, int years) {
        return years > 1 ? static_cast<float>(index) / static_cast<float>(years - 1) : 0;
    }

private:
    void ShowEnds(const Lines& lines, const Seats& seats, int years) {
        const float height = ends->GetRect().Height();
        const float year = GetPlace(static_cast<int>(lines.front().size()) - 1, years);
        // Players with equal values stand side by side, if there is enough room on the right.
        const bool hasRoom = ends->GetRect().Width() * (1 - year) > seatGap * static_cast<float>(lines.size());
        std::vector<float> places;
        std::vector<std::ptrdiff_t> rows;
        for (const auto& line : lines) {
            const float place = line.back() / targetChart->ranges.upper * height;
            const auto equal = hasRoom ? std::ranges::find(places, place) : places.end();
            rows.push_back(equal - places.begin());
            if (equal == places.end()) places.push_back(place);
        }
        places = SpreadApart(places, seatGap, 0, height);
        for (size_t i = 0; i < lines.size(); ++i) {
            const auto column = std::count(rows.begin(), rows.begin() + static_cast<std::ptrdiff_t>(i) + 1, rows[i]);
            auto& face = ends->AddTemplate<CampaignOverviewTenant>(seat);
            face.GetNode().SetAnchors({year, 0}, {year, 0});
            face.GetNode().SetPosition({seatGap * static_cast<float>(column), places[static_cast<size_t>(rows[i])]});
            face.GetNode().SetScale(seatScale);
            face.Setup(seats[i]);
        }
    }
};
ENGINE_COMPONENT(YearChart);

static std::string FormatBid(int bid) {
    constexpr int Thousand = 1000, LeastShort = 100000;
    return bid < LeastShort ? FormatMoney(bid) : FormatMoney(bid / Thousand) + "k";
}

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
                     (float, noteHeight, 17), (float, bidStep, 26), (float, maxBarHeight, 190),
                     (float, moneyStackMaxHorizontalOffset, 3))

    void Fill(const LedgerData& ledger) override {
        const int years = ledger.Definition->GetMaxOccasions();
        const Seats& seats = ledger.Players;
        const auto sales = GetStockSales(ledger.Years, years);
        constexpr float LeastShares = 8;
        chart->Show(GetStocksHeld(sales, seats), seats, {GetYear(2), years}, LeastShares,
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
