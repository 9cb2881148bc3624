#include "client/screens/recaps/MultiplayerStocksUI.hpp"

#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/online/Cosmetics.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MultiplayerStocksUI);

void MultiplayerStocksUI::Created() {
    closeButton->GetNode().SetActive(false);
    backButton->GetNode().SetActive(false);
    Listen(closeButton->Clicked, [this] { Turn(Way::Close); });
    Listen(backButton->Clicked, [this] { Turn(Way::Back); });
    Listen(skipOverlay->Clicked, &MultiplayerStocksUI::SkipRecap);
}

void MultiplayerStocksUI::ShowRecap(const RecapOrder& order) {
    const int occasion = order.Occasion + 1;  // the auction for a year takes place at the end of the previous one
    const int final = occasion - CampaignManager::Instance()->Campaign()->GetMaxOccasions();
    const std::string round = std::to_string(final), year = FormatYear(occasion);
    currentYearText->Text = final > 0 ? Localization::GetString("mp_stock_finals_tooltip", {"round", round}) : year;
    intro->StartIntro(final > 0 ? Localization::GetString("recap_intro_final", {"round", round})
                                : Localization::GetString("recap_intro_stocks_2", {"year", year}));
    tenantStocksParent->IsHeld = true;
    Listen(tenantStocksParent->Finished, [this, isEndgame = order.IsEndgame] { Finish(isEndgame); });
    AddRows(order.Occasion);
    MultiplayerCampaign::Instance()->UpdateOccasionData(*CampaignManager::Instance()->CampaignData());
}

void MultiplayerStocksUI::AddRows(int occasion) {
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    const auto* recap = online.FindRecap(occasion);
    if (!recap) return Finish(true);
    for (const auto& info : online.GetPlayersOfRecap(occasion)) {
        const auto own =
            std::ranges::find(recap->PlayerRecaps, info.PlayerID, &Multiplayer::Models::PlayerRecap::PlayerID);
        if (own == recap->PlayerRecaps.end()) continue;
        const bool isWinner = recap->StockAuctionWinner == info.PlayerID;
        hasWon |= isWinner && info.UserID == MultiplayerManager::Instance()->Session.UserID;
        auto& row = tenantStocksParent->Add({.DisplayName = online.GetUserName(info),
                                             .Look = TenantMapping::Get().Find(info.TenantName),
                                             .Bid = own->StockBid,
                                             .IsWinner = isWinner,
                                             .Stocks = recap->Stocks});
        row.Listen(MultiplayerCampaign::Instance()->NameLoaded,
                   [&row, &online, info] { row.tenantName->Text = online.GetUserName(info); });
        FollowPortrait(row, info.UserID, [&row](const Cosmetic& worn) { row.tenantPortrait->Picture = worn.sprite; });
    }
}

void MultiplayerStocksUI::Update() { tenantStocksParent->IsHeld = intro->IsAnimating(); }

void MultiplayerStocksUI::SkipRecap() {
    tenantStocksParent->Skip();
    intro->Stop();
}

void MultiplayerStocksUI::Finish(bool isEndgame) {
    skipOverlay->GetNode().SetActive(false);
    closeButton->GetNode().SetActive(true);
    backButton->GetNode().SetActive(!isEndgame);
    PlaySound(*this, hasWon ? "games/win" : "auction/closed");
    if (hasWon) GetNode().AddTemplate("screens/stocks/fanfare").SetIndex(1);  // drawn behind the boards
}

}  // namespace Gushmere::Client
