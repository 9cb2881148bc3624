#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/online/Refusals.hpp"
#include "client/screens/stocks/StockOfferInput.hpp"
#include "client/screens/stocks/StockRoom.hpp"
#include "client/screens/stocks/StockYears.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// The player's sealed offer for the year's shares in an online campaign. When all players have submitted theirs, the
// town's recap shows the result.
class MultiplayerStockExchange : public StockRoom {
public:
    GUSHMERE_MEMBERS((Child<StockOfferInput>, offer), (Child<Label>, stockText), (Child<Button>, leaveButton),
                     (Child<StockYearStrip>, years), (Child<Node>, prevWinnerRoot), (Child<Image>, prevWinner),
                     (Child<Image>, prevBackground), (Child<Label>, prevWinnerName), (Child<Label>, prevWinningOffer))

    void Created() override {
        occasion = Data().Occasion;
        stockText->Text =
            Localization::GetString("blind_auction_stock_amount", {"stocks", std::to_string(Data().GetStocks())});
        offer->SetMaxOffer(StockOffer::GetMaxOffer(Data()));
        Listen(offer->Submitted, [this](auto&, int bid) { SubmitOffer(bid); });
        Listen(leaveButton->Clicked, [this] { Close(); });
        Listen(Events().Changed, [this] {
            const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
            if (online.FindWinner()) return Close();
            if (isSending || !online.IsAuctionOver(occasion, &MultiplayerCampaign::PlayerStatus::LatestStockOccasion)) {
                return;
            }
            Close();
            if (!mayHaveArrived) GlobalPopup::Display(Localization::GetString("mp_auction_over"));
        });
        years->Show(GetStockYears(Data(), CampaignManager::Instance()->CampaignSave->MultiplayerData->OccasionRecaps),
                    Data().Occasion);
        prevWinnerRoot->SetActive(Data().Occasion > 2 && UpdatePortrait());
        UpdateFriendStatus();
    }

private:
    // Shows the last winner; returns false if nobody has won a share yet.
    bool UpdatePortrait() {
        const auto& recaps = CampaignManager::Instance()->CampaignSave->MultiplayerData->OccasionRecaps;
        const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        if (recaps.empty() || !online.LastOccasionData) return false;
        const auto& latest = *std::ranges::max_element(recaps, {}, &Multiplayer::Models::OccasionRecap::Occasion);
        const auto& players = online.LastOccasionData->PlayerInfo;
        const auto winner =
            std::ranges::find(players, latest.StockAuctionWinner, &MultiplayerCampaign::PlayerInfo::PlayerID);
        const auto* recap = latest.FindPlayer(latest.StockAuctionWinner);
        if (latest.Stocks < 1 || winner == players.end() || !recap) return false;
        FollowName(*this, *winner, *prevWinnerName);
        prevWinningOffer->Text = FormatMoney(recap->StockBid);
        if (const TenantMap* look = TenantMapping::Get().Find(winner->TenantName)) {
            prevWinner->Picture = look->portraitSprite;
            prevBackground->Tint = look->tenantColor;
        }
        FollowPortrait(*this, winner->UserID, [this](const Cosmetic& worn) { prevWinner->Picture = worn.sprite; });
        return true;
    }

    void SubmitOffer(int bid) {
        offer->Lock();
        isSending = true;
        LoadingOverlay::During([this, bid] {
            return MultiplayerCampaign::Instance()->SendStockBid(occasion, bid);
        }).Then(this, [this] {
              StartRoutine(Send());
          }).Catch(this, [this](const std::exception& error) {
            isSending = false;
            mayHaveArrived = !HasServerAnswered(error);
            DisplayRefusal(error);
            offer->Unlock();
        });
    }

    // Called after the server has accepted the offer.
    Routine Send() {
        Routine letter = offer->Send();
        co_await letter;
        Close();
    }

    int occasion = 0;
    bool isSending = false;
    bool mayHaveArrived = false;  // the offer was sent, but the server hasn't confirmed it
};
ENGINE_COMPONENT(MultiplayerStockExchange);

}  // namespace Gushmere::Client
