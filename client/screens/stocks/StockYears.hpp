#pragma once
#include <optional>
#include <span>
#include <vector>

#include "core/campaign/CampaignData.hpp"
#include "core/multiplayer/OccasionRecap.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/ScrollArea.hpp"

namespace Gushmere::Client {

// What an online campaign sells in one of its years.
struct StockYear {
    int Occasion;
    std::optional<int> Stocks;  // of finals to come nobody knows
    int Final = 0;              // which of them; 0 for an ordinary year
};
std::vector<StockYear> GetStockYears(const Campaign::CampaignData& data,
                                     std::span<const Multiplayer::Models::OccasionRecap> recaps);

// One of them, as a share to be had.
class MultiplayerStockYearEntry : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, backgroundImage), (Engine::Child<Engine::Label>, stockText),
                     (Engine::Child<Engine::Label>, endgameRoundText),
                     (Engine::Child<Engine::Label>, tooltipText),  // the year; always seen
                     (Engine::Child<Engine::Node>, trophyImage),
                     (Engine::Child<Engine::Node>, yearPointer),  // this year
                     (Engine::Color, backgroundColor, {1, 1, 1, 1}),
                     (Engine::Color, inactiveBackgroundColor, {0.55f, 0.47f, 0.42f, 1}),
                     (Engine::Color, finalColor, {0.22f, 0.16f, 0.2f, 1}))

    void Init(const StockYear& year, int currentOccasion);
};

// All of them in a row; where there is no room for all, it can be pushed along.
class StockYearStrip : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::ScrollArea>, area), (Engine::Child<Engine::Node>, yearStockRoot),
                     (std::string, stockYearPrefab, "screens/stocks/year"), (float, widthOfYear, 100))

    void Show(const std::vector<StockYear>& years, int currentOccasion);
    void Layout() override;

private:
    float length = 0, current = 0;
    bool isPlaced = false;
};

}  // namespace Gushmere::Client
