#pragma once
#include <functional>

#include "client/foundation/looks/MeshLineChart.hpp"
#include "client/mpcampaign/overview/Ledger.hpp"

namespace Gushmere::Client {

// A line for each player over the years of a campaign, from 0 up, with his face at its end. Losses dip below the
// lowest line of the paper, however large they are.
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
    // Lines that stay low leave room up to `least`.
    void Show(Lines lines, const Seats& seats, Years years, float least, const std::function<std::string(int)>& format);

    // Where a year stands, from 0 to 1.
    static float GetPlace(int index, int years);

private:
    void ShowEnds(const Lines& lines, const Seats& seats, int years);
};

}  // namespace Gushmere::Client
