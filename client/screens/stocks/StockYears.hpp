#pragma once
#include <optional>
#include <span>
#include <vector>

#include "core/campaign/CampaignData.hpp"
#include "core/multiplayer/OccasionRecap.hpp"
#include "engine/ui/ScrollArea.hpp"

namespace Gushmere::Client {

// The shares for sale in one year of an online campaign.
struct StockYear {
    int Occasion;
    std::optional<int> Stocks;  // the number of shares for sale; empty for future rounds of the end game
    int Final = 0;              // the round of the end game; 0 for an ordinary year
};
std::vector<StockYear> GetStockYears(const Campaign::CampaignData& data,
                                     std::span<const Multiplayer::Models::OccasionRecap> recaps);

// A row that shows all years, and can be scrolled if it is too long.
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
