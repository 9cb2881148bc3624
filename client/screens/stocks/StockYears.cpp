#include "client/screens/stocks/StockYears.hpp"

#include <algorithm>
#include <string>
#include <utility>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "core/campaign/StockGenerator.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(StockYearStrip);

std::vector<StockYear> GetStockYears(const Campaign::CampaignData& data,
                                     std::span<const Multiplayer::Models::OccasionRecap> recaps) {
    constexpr int AnnouncedFinals = 2;
    const auto planned = data.Campaign->GetStockGenerator()->GenerateLevelStocks(0);
    const int last = static_cast<int>(planned.size());
    std::vector<StockYear> years;
    for (int i = 0; i < last; ++i) {
        const int stocks = planned[static_cast<size_t>(i)];
        if (i > 0 || stocks > 0) years.push_back({i + 1, stocks});
    }
    // Returns the number of shares sold in a round of the end game, if it is known. The recap of the previous year
    // contains it.
    const auto findFinal = [&](int occasion) -> std::optional<int> {
        if (occasion == data.Occasion) return data.EndgameStocks;
        const auto sold = std::ranges::find(recaps, occasion - 1, &Multiplayer::Models::OccasionRecap::Occasion);
        return sold == recaps.end() ? std::nullopt : std::optional<int>(sold->Stocks);
    };
    for (int final = 1; final <= std::max(AnnouncedFinals, data.Occasion - last); ++final) {
        years.push_back({last + final, findFinal(last + final), final});
    }
    return years;
}

// One year in the row of years, shown as a share certificate.
class MultiplayerStockYearEntry : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, backgroundImage), (Engine::Child<Engine::Label>, stockText),
                     (Engine::Child<Engine::Label>, endgameRoundText),
                     (Engine::Child<Engine::Label>, tooltipText),  // shows the year
                     (Engine::Child<Engine::Node>, trophyImage),
                     (Engine::Child<Engine::Node>, yearPointer),  // marks the current year
                     (Engine::Color, backgroundColor, {1, 1, 1, 1}),
                     (Engine::Color, inactiveBackgroundColor, {0.55f, 0.47f, 0.42f, 1}))

    void Init(const StockYear& year, int currentOccasion) {
        const bool isFinal = year.Final > 0;
        const Engine::Color& color = year.Occasion >= currentOccasion ? backgroundColor : inactiveBackgroundColor;
        backgroundImage->Tint = isFinal && year.Stocks ? Engine::Color{0, 0, 0, 1} : color;
        stockText->GetNode().SetActive(year.Stocks.has_value());
        if (year.Stocks) stockText->Text = std::to_string(*year.Stocks) + "%";
        if (isFinal) stockText->Tint = color;
        endgameRoundText->GetNode().SetActive(isFinal && !year.Stocks);
        endgameRoundText->Text = std::to_string(year.Final);
        trophyImage->SetActive(isFinal && !year.Stocks);
        tooltipText->Text =
            isFinal ? Localization::GetString("mp_stock_finals_tooltip", {"round", std::to_string(year.Final)})
                    : FormatYear(year.Occasion);
        yearPointer->SetActive(year.Occasion == currentOccasion);
        if (isFinal) {
            backgroundImage->BlocksTouch = true;
            backgroundImage->GetNode().Add<Engine::Touchable>();
            backgroundImage->GetNode().Add<ButtonTip>(
                [](ButtonTip& tip) { tip.localizationTag = "mp_stock_finals_tip"; });
        }
    }
};
ENGINE_COMPONENT(MultiplayerStockYearEntry);

void StockYearStrip::Show(const std::vector<StockYear>& years, int currentOccasion) {
    length = widthOfYear * static_cast<float>(years.size());
    yearStockRoot->SetSize({length, yearStockRoot->GetSize().Y});
    for (size_t i = 0; i < years.size(); ++i) {
        yearStockRoot->AddTemplate<MultiplayerStockYearEntry>(stockYearPrefab).Init(years[i], currentOccasion);
        if (years[i].Occasion == currentOccasion) current = widthOfYear * (static_cast<float>(i) + 0.5f);
    }
}

void StockYearStrip::Layout() {
    const float width = std::min(length, GetNode().GetRect().Size().X);
    Engine::Node& window = area->GetNode();
    if (window.GetSize().X != width) window.SetSize({width, window.GetSize().Y});
    if (!std::exchange(isPlaced, true)) area->ScrollTo(current - width / 2);
}

}  // namespace Gushmere::Client
