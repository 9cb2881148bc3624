#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/screens/recaps/RecapIntro.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "client/screens/stocks/TenantStockBidUI.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Shows all players' sealed offers for a year's shares.
class MultiplayerStocksUI : public RecapView {
public:
    GUSHMERE_MEMBERS((Engine::Child<StockBids>, tenantStocksParent), (Engine::Child<Engine::Label>, currentYearText),
                     (Engine::Child<RecapIntro>, intro), (Engine::Child<Engine::Button>, closeButton),
                     (Engine::Child<Engine::Button>, backButton), (Engine::Child<Engine::Touchable>, skipOverlay))

    void ShowRecap(const RecapOrder& order) override {
        const int occasion = order.Occasion + 1;  // the auction for a year takes place at the end of the previous one
        const int final = occasion - CampaignManager::Instance()->Campaign()->GetMaxOccasions();
        const std::string round = std::to_string(final), year = FormatYear(occasion);
        currentYearText->Text = final > 0 ? Localization::GetString("mp_stock_finals_tooltip", {"round", round})
                                          : Localization::GetString("recap_year", {"year", year});
        if (WasSkipped()) {
            SkipRecap();
        } else {
            intro->StartIntro(final > 0 ? Localization::GetString("recap_intro_final", {"round", round})
                                        : Localization::GetString("recap_intro_stocks_2", {"year", year}));
        }
        tenantStocksParent->IsHeld = true;
        Listen(tenantStocksParent->Finished, [this, isEndgame = order.IsEndgame] { Finish(isEndgame); });
        AddRows(order.Occasion);
        MultiplayerCampaign::Instance()->UpdateOccasionData(*CampaignManager::Instance()->CampaignData());
    }

    void SkipRecap() {
        WasSkipped() = true;
        tenantStocksParent->Skip();
        intro->Stop();
    }

    void Created() override {
        closeButton->GetNode().SetActive(false);
        backButton->GetNode().SetActive(false);
        Listen(closeButton->Clicked, [this] { Turn(Way::Close); });
        Listen(backButton->Clicked, [this] { Turn(Way::Back); });
        Listen(skipOverlay->Clicked, &MultiplayerStocksUI::SkipRecap);
    }

    void Update() override { tenantStocksParent->IsHeld = intro->IsAnimating(); }

private:
    struct Skipped {
        bool Value = false;
    };
    // Whether the player has skipped a share auction during this visit to the town. All later ones are then shown fast.
    bool& WasSkipped() const { return GetScene().Members.GetOrAdd<Skipped>().Value; }

    void AddRows(int occasion) {
        const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        const auto* recap = online.FindRecap(occasion);
        if (!recap) return Finish(true);
        for (const auto& info : online.GetPlayersOfRecap(occasion)) {
            const auto* own = recap->FindPlayer(info.PlayerID);
            if (!own) continue;
            const bool isWinner = recap->StockAuctionWinner == info.PlayerID;
            hasWon |= isWinner && info.UserID == MultiplayerManager::Instance()->Session.UserID;
            auto& row = tenantStocksParent->Add({.Look = TenantMapping::Get().Find(info.TenantName),
                                                 .Bid = own->StockBid,
                                                 .IsWinner = isWinner,
                                                 .Stocks = recap->Stocks});
            FollowName(row, info, *row.tenantName);
            FollowPortrait(row, info.UserID,
                           [&row](const Cosmetic& worn) { row.tenantPortrait->Picture = worn.sprite; });
        }
    }

    void Finish(bool isEndgame) {
        skipOverlay->GetNode().SetActive(false);
        closeButton->GetNode().SetActive(true);
        backButton->GetNode().SetActive(!isEndgame);
        PlaySound(*this, hasWon ? "games/win" : "auction/closed");
        if (hasWon) GetNode().AddTemplate("screens/stocks/fanfare").SetIndex(1);  // drawn behind the boards
    }

    bool hasWon = false;
};
ENGINE_COMPONENT(MultiplayerStocksUI);

}  // namespace Gushmere::Client
