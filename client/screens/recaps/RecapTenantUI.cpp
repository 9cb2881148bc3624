#include "client/screens/recaps/RecapTenantUI.hpp"

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/online/Cosmetics.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/screens/recaps/RecapReplay.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(RecapTenantUI);

void RecapTenantUI::Setup(const LevelRecapRow& shown) {
    row = shown;
    const auto showName = [this] { nameText->Text = MultiplayerCampaign::Instance()->GetUserName(row.Info); };
    showName();
    Listen(MultiplayerCampaign::Instance()->NameLoaded, showName);
    profitText->Text = FormatMoney(row.Profit);
    if (row.Profit < 0) profitText->Tint = lossColor;
    refundText->GetNode().SetActive(row.Refund > 0);
    refundText->Text = Localization::GetString("recap_refund", {"amount", FormatMoney(row.Refund)});
    if (const TenantMap* look = TenantMapping::Get().Find(row.Info.TenantName)) {
        portraitGuy->Picture = look->portraitSprite;
        portraitBackground->Tint = look->tenantColor;
    }
    FollowPortrait(*this, row.Info.UserID, [this](const Cosmetic& worn) { portraitGuy->Picture = worn.sprite; });
    FollowFrame(*this, row.Info.UserID, [this](const Cosmetic&) {
        plain->SetActive(false);
        framed->GetNode().SetActive(true);
        framed->UpdateCosmetics(row.Info.UserID);
        framed->background->Tint = portraitBackground->Tint;
    });
    for (const RecapPurchase& one : GetRecapPurchases(row, *CampaignManager::Instance()->Campaign())) AddPurchase(one);
    stampRoot->SetStamp(row.Badge);
    replayButton->GetNode().SetActive(!row.Info.IsBot && row.Info.UserID != -1);
    Listen(replayButton->Clicked, &RecapTenantUI::WatchLevel);
    sheet->SetPosition({0, sheetYStart});
    winnerBanner->SetActive(false);
}

void RecapTenantUI::AddPurchase(const RecapPurchase& purchase) {
    if (upgradeRoot->ChildCount() >= MAX_DISPLAYED_UPGRADES) return;
    Node& icon = upgradeRoot->AddTemplate(upgradePrefab);
    icon.Find<Image>("upgradeImage")->Picture = purchase.Picture;
    icon.Find<Label>("tip/label")->Text = purchase.Text;
    icon.Find("dealRoot")->SetActive(purchase.IsDeal);
    icon.SetOpacity(0);
}

// Opens the recording; afterwards the town shows the same recap again.
void RecapTenantUI::WatchLevel() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    AnalyticsFactory::Instance()->CustomEvent("view_recap_replay", "occasion", std::to_string(row.Occasion));
    MultiplayerCampaign::Instance()
        ->GetEstateReplay(campaigns.MultiplayerGameID, row.Info.PlayerID, row.Occasion)
        .Then(this, [this](const Multiplayer::Models::EstateReplay& replay) { OpenReplay(replay, row); })
        .Catch(this, [](const std::exception& error) { DisplayRefusal(error); });
}

Routine RecapTenantUI::DropIn() {
    return DropSheet(*this, *sheet, *dustParticles, sheetYStart, sheetIntroDuration, row.Entry);
}

Routine RecapTenantUI::PressStamp() { return stampRoot->Press(); }
Routine RecapTenantUI::Crown() { return winnerLaurelRoot->Crown(*winnerBanner); }

Routine RecapTenantUI::ShowPurchases() {
    for (size_t i = 0; i < upgradeRoot->ChildCount(); ++i) {
        Node& icon = upgradeRoot->GetChild(i);
        PlaySound(*this, "interface/dot", {.Pitch = 0.9f + 0.05f * static_cast<float>(i)});
        icon.SetOpacity(1);
        for (float time = 0; time < upgradeAnimDuration; time += GetClock().Delta) {
            icon.SetScale(Ease::Back(time / upgradeAnimDuration));
            co_await NextFrame{};
        }
        icon.SetScale(1);
    }
}

void RecapTenantUI::ShowAll() {
    StopRoutines();
    sheet->SetPosition({});
    for (size_t i = 0; i < upgradeRoot->ChildCount(); ++i) {
        upgradeRoot->GetChild(i).SetScale(1);
        upgradeRoot->GetChild(i).SetOpacity(1);
    }
    stampRoot->ShowAtOnce();
    winnerLaurelRoot->ShowAtOnce(*winnerBanner, row.IsWinner);
}

}  // namespace Gushmere::Client
