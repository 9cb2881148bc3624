#include <algorithm>
#include <vector>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/screens/recaps/RecapIntro.hpp"
#include "client/screens/recaps/RecapTenantUI.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Shows all players' results of a year. The lowest appears first, and the best gets a laurel wreath.
class LevelRecapUI : public RecapView {
public:
    GUSHMERE_MEMBERS((Child<Node>, tenantsRoot), (std::string, tenantPrefab, "screens/recaps/tenant"),
                     (Child<Label>, currentYearText), (Child<RecapIntro>, intro), (Child<Button>, nextButton),
                     (Child<Label>, nextText), (Child<Touchable>, skipOverlay), (float, sheetIntroItemDelay, 0.7f),
                     (float, endingDelay, 0.8f))

    void ShowRecap(const RecapOrder& order) override {
        Base::Log("LevelRecapUI").Info("Displaying level recap for occasion {}", order.Occasion);
        const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
        const int year = GetYear(order.Occasion);
        currentYearText->Text = std::to_string(year);
        const bool isLastYear = order.Occasion >= CampaignManager::Instance()->Campaign()->GetMaxOccasions();
        nextText->Text = Localization::GetString(!isLastYear                      ? "recap_next"
                                                 : WereSharesSold(order.Occasion) ? "recap_next_stocks"
                                                                                  : "stockauction_return");
        const auto* recap = online.FindRecap(order.Occasion);
        if (!recap) return Finish();
        CampaignManager& campaigns = *CampaignManager::Instance();
        campaigns.CampaignData()->ActivePlayer().SetMoney(recap->PlayerMoney);
        for (const auto& row : GetLevelRecap(*recap, online.GetPlayersOfRecap(order.Occasion), *campaigns.Campaign())) {
            auto& added = tenantsRoot->AddTemplate<RecapTenantUI>(tenantPrefab);
            added.Setup(row);
            TenantUIs.emplace_back(added);
        }
        if (order.WasSeen) return SkipAnimations();
        intro->StartIntro(Localization::GetString("recap_intro_level_2", {"year", std::to_string(year)}));
        StartRoutine(Display());
    }

    void Created() override {
        nextButton->GetNode().SetActive(false);
        Listen(nextButton->Clicked, [this] { Turn(Way::Next); });
        Listen(skipOverlay->Clicked, &LevelRecapUI::SkipAnimations);
        Social::RichPresence::GetProvider().SetDetailParameter(Social::DetailParameter::Recap);
    }

private:
    Routine Display() {
        co_await Until{[this] { return !intro->IsAnimating(); }};
        auto order = TenantUIs;
        std::ranges::sort(order, {}, [](const auto& row) { return row->GetEntry(); });
        for (const auto& row : order) {
            row->StartRoutine(row->DropIn());
            co_await Seconds{sheetIntroItemDelay};
        }
        for (const auto& row : TenantUIs) {
            Routine purchases = row->ShowPurchases();
            co_await purchases;
        }
        for (const auto& row : TenantUIs) {
            if (!row->HasStamp()) continue;
            Routine stamp = row->PressStamp();
            co_await stamp;
            co_await Seconds{0.3f};
        }
        for (const auto& row : TenantUIs) {
            if (row->IsWinner()) row->StartRoutine(row->Crown());
        }
        co_await Seconds{endingDelay};
        Finish();
    }

    void SkipAnimations() {
        StopRoutines();
        intro->Stop();
        for (const auto& row : TenantUIs) row->ShowAll();
        Finish();
    }

    void Finish() {
        skipOverlay->GetNode().SetActive(false);
        nextButton->GetNode().SetActive(true);
    }

    std::vector<Handle<RecapTenantUI>> TenantUIs;
};
ENGINE_COMPONENT(LevelRecapUI);

}  // namespace Gushmere::Client
