#include "client/screens/recaps/RecapTenantUI.hpp"

#include "client/foundation/audio/Sounds.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(RecapTenantUI);

void RecapTenantUI::Setup(const LevelRecapRow& shown) {
    row = shown;
    nameText->Text = MultiplayerCampaign::Instance()->GetUserName(row.Info);
    profitText->Text = FormatCurrencyDisplayStringSymbol(row.Profit);
    if (row.Profit < 0) profitText->Tint = lossColor;
    if (const TenantMap* look = TenantMapping::Get().Find(row.Info.TenantName)) {
        portraitGuy->Picture = look->portraitSprite;
        portraitBackground->Tint = look->tenantColor;
    }
    if (row.Interest > 1) AddPurchase(GetApp().Resources.GetSprite("ticket/loan"), "recap_townloans");
    for (const std::string& name : row.Upgrades) {
        const InventionMap* invention = InventionMapping::Get().Find(name);
        if (invention) AddPurchase(invention->inventionImage, "invention_name_" + name);
    }
    sheet->SetPosition({0, sheetYStart});
    winnerLaurelRoot->SetActive(false);
    winnerBanner->SetActive(false);
}

void RecapTenantUI::AddPurchase(const Sprite* picture, const std::string& nameKey) {
    if (upgradeRoot->ChildCount() >= MAX_DISPLAYED_UPGRADES) return;
    Node& icon = upgradeRoot->AddTemplate(upgradePrefab);
    icon.Find<Image>("upgradeImage")->Picture = picture;
    icon.Require<ButtonTip>().localizationTag = nameKey;
    icon.SetOpacity(0);
}

Routine RecapTenantUI::DropIn() {
    PlaySound(*this, "interface/page", {.Pitch = 0.9f + 0.07f * static_cast<float>(row.Entry)});
    for (float time = 0; time < sheetIntroDuration; time += GetClock().Delta) {
        sheet->SetPosition({0, sheetYStart * (1 - Ease::Back(time / sheetIntroDuration))});
        co_await NextFrame{};
    }
    sheet->SetPosition({});
}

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

Routine RecapTenantUI::Crown() {
    winnerLaurelRoot->SetActive(true);
    winnerBanner->SetActive(true);
    PlaySound(*this, "games/win");
    for (float time = 0; time < laurelDuration; time += GetClock().Delta) {
        winnerLaurelRoot->SetScale(Ease::Back(time / laurelDuration));
        winnerBanner->SetScale({Ease::Out(time / laurelDuration), 1});
        co_await NextFrame{};
    }
    winnerLaurelRoot->SetScale(1);
    winnerBanner->SetScale(1);
}

void RecapTenantUI::ShowAll() {
    StopRoutines();
    sheet->SetPosition({});
    for (size_t i = 0; i < upgradeRoot->ChildCount(); ++i) {
        upgradeRoot->GetChild(i).SetOpacity(1);
        upgradeRoot->GetChild(i).SetScale(1);
    }
    winnerLaurelRoot->SetActive(row.IsWinner);
    winnerBanner->SetActive(row.IsWinner);
    winnerLaurelRoot->SetScale(1);
    winnerBanner->SetScale(1);
}

}  // namespace Gushmere::Client
