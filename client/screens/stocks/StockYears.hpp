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
#define MULTIPLAYER_STOCK_YEAR_ENTRY_FIELDS(F)                                   \
    F(Engine::Child<Engine::Image>, backgroundImage, {})                         \
    F(Engine::Child<Engine::Label>, stockText, {})                               \
    F(Engine::Child<Engine::Label>, endgameRoundText, {})                        \
    F(Engine::Child<Engine::Label>, tooltipText, {}) /* the year; always seen */ \
    F(Engine::Child<Engine::Node>, trophyImage, {})                              \
    F(Engine::Child<Engine::Node>, yearPointer, {}) /* this year */              \
    F(Engine::Color, backgroundColor, {1, 1, 1, 1})                              \
    F(Engine::Color, inactiveBackgroundColor, {0.55f, 0.47f, 0.42f, 1})          \
    F(Engine::Color, finalColor, {0.22f, 0.16f, 0.2f, 1})
    GUSHMERE_FIELDS(MULTIPLAYER_STOCK_YEAR_ENTRY_FIELDS)
#undef MULTIPLAYER_STOCK_YEAR_ENTRY_FIELDS

    void Init(const StockYear& year, int currentOccasion);
};

// All of them in a row; where there is no room for all, it can be pushed along.
class StockYearStrip : public Engine::Component {
public:
#define STOCK_YEAR_STRIP_FIELDS(F)                         \
    F(Engine::Child<Engine::ScrollArea>, area, {})         \
    F(Engine::Child<Engine::Node>, yearStockRoot, {})      \
    F(std::string, stockYearPrefab, "screens/stocks/year") \
    F(float, widthOfYear, 100)
    GUSHMERE_FIELDS(STOCK_YEAR_STRIP_FIELDS)
#undef STOCK_YEAR_STRIP_FIELDS

    void Show(const std::vector<StockYear>& years, int currentOccasion);
    void Layout() override;

private:
    float length = 0, current = 0;
    bool isPlaced = false;
};

}  // namespace Gushmere::Client
