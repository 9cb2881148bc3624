#include "client/screens/recaps/YearRecap.hpp"

#include "client/campaign/MultiplayerCampaign.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(YearRecap);

std::optional<RecapPage> FindNextPage(RecapPage page, bool isForward, bool isLastYear) {
    using enum RecapPage;
    const RecapPage beforeStocks = isLastYear ? Level : Land, afterLevel = isLastYear ? Stocks : Land;
    switch (page) {
        case Level:
            return isForward ? std::optional(afterLevel) : std::nullopt;
        case Land:
            return isForward ? Stocks : Level;
        case Stocks:
            return isForward ? std::nullopt : std::optional(beforeStocks);
    }
    return std::nullopt;
}

bool WereSharesSold(int occasion) {
    const auto* recap = MultiplayerCampaign::Instance()->FindRecap(occasion);
    return recap && recap->Stocks > 0;
}

void YearRecap::Show(const RecapOrder& next) {
    order = next;
    if (view) view->GetNode().Destroy();
    const std::string& layout = order.Page == RecapPage::Level  ? levelPage
                                : order.Page == RecapPage::Land ? landPage
                                                                : stocksPage;
    view = pageRoot->AddTemplate<RecapView>(layout);
    Listen(view->Turned, [this](auto&, RecapView::Way way) { Turn(way); });
    view->ShowRecap(order);
}

void YearRecap::Turn(RecapView::Way way) {
    const bool isLastYear = order.Occasion >= Data().Campaign->GetMaxOccasions();
    const auto page =
        way == RecapView::Way::Close ? std::nullopt : FindNextPage(order.Page, way == RecapView::Way::Next, isLastYear);
    if (!page || (*page == RecapPage::Stocks && !WereSharesSold(order.Occasion))) return Close();
    Show({order.Occasion, *page, order.IsEndgame, way == RecapView::Way::Back});
}

}  // namespace Gushmere::Client
