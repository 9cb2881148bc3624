#pragma once
#include <functional>

#include "client/foundation/looks/MeshLineChart.hpp"
#include "client/mpcampaign/overview/Ledger.hpp"

namespace Gushmere::Client {

// A chart with a line for each player over the years of a campaign, and the players' faces at the ends. All negative
// values are shown at the same height, slightly below the lowest line.
class YearChart : public Engine::Component {
public:
    GUSHMERE_MEMBERS((int, chartRows, 5), (float, lineAlpha, 1), (float, seatScale, 0.36f), (float, seatGap, 46),
                     (Engine::Child<MeshLineChart>, targetChart), (Engine::Child<Engine::Node>, yearIndicatorRoot),
                     (Engine::Child<Engine::Node>, scaleIndicatorRoot), (Engine::Child<Engine::Node>, ends),
                     (std::string, yearLabel, "mpcampaign/overview/year"),
                     (std::string, scaleLabel, "mpcampaign/overview/scale"),
                     (std::string, seat, "mpcampaign/overview/seat"))

    struct Years {
        int First = 0, Count = 1;
    };
    // Shows the chart. The upper end of its vertical scale is at least `least`.
    void Show(Lines lines, const Seats& seats, Years years, float least, const std::function<std::string(int)>& format);

    // Returns the horizontal position of a year, from 0 to 1.
    static float GetPlace(int index, int years);

private:
    void ShowEnds(const Lines& lines, const Seats& seats, int years);
};

}  // namespace Gushmere::Client
