#include "client/screens/water/WaterMap.hpp"

#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(WaterMap);

void WaterMap::Created() {
    Listen(closeButton->Clicked, [this] { Close(); });
    Listen(confirmButton->Clicked, &WaterMap::ConfirmDrilling);
    Listen(mapRect->Clicked, [this](auto&, const PointerEvent& pointer) {
        AuctionEstate* closest = map->GetClosestEstate(pointer.Position);
        if (closest && !map->animatingZoom) ClickEstate(*closest);
    });
}

void WaterMap::Start() {
    playerPortrait->Setup(Player(), true, BidType::LANDAUCTION);
    playerPortrait->SetIntroductionTexts();
    map->Show(Data(), Data().GetCurrentAreaIndex());
    UpdateWaterIcons(1);
    PlacePawns();
    Refresh();
    map->ZoomToProvince(Data().CurrentProvince());
}

// Places the pawns of tenants who already have their land.
void WaterMap::PlacePawns() {
    if (!Data().LandAuctionFinished()) return;
    for (const Campaign::TenantData& tenant : Data().Tenants) {
        const Campaign::Estate* estate = tenant.GetCurrentEstate(Data());
        const AuctionEstate* marker = estate ? map->Find(*estate) : nullptr;
        if (!marker) continue;
        auto& pawn = pawnContainer->AddTemplate<Pawn>(pawnPrefab);
        pawn.SetImage(tenant);
        pawn.HideLabels();
        pawn.StandOn(marker->GetNode());
        pawn.GetNode().SetZ(-marker->GetNode().GetPosition().Y);
    }
}

// ---- Choosing places

void WaterMap::ClickEstate(AuctionEstate& marker) {
    if (isDrilling || !GetTests().MayDrill(*marker.GetEstate())) return;
    const auto chosen = std::ranges::find(selectedEstates, Handle<AuctionEstate>(marker));
    const bool isAdded = chosen == selectedEstates.end();
    if (isAdded && std::ssize(selectedEstates) + GetTests().GetTestCount() >= GetTests().GetMaxTestCount()) return;
    if (isAdded) {
        selectedEstates.emplace_back(marker);
    } else {
        selectedEstates.erase(chosen);
    }
    marker.selectedForWaterDrilling->SetActive(isAdded);
    PlaySound(*this, isAdded ? "auction/placed" : "auction/removed");
    Refresh();
}

void WaterMap::Refresh() {
    const WaterTests tests = GetTests();
    const int chosen = isDrilling ? 0 : static_cast<int>(selectedEstates.size());
    introText->Text = Localization::GetString(tests.GetIntroKey(chosen));
    ShowPrices();
    if (tests.IsLimitReached()) {
        playerPortrait->SetExchangeTexts(nullptr);
        confirmButtonText->Text = Localization::GetString("confirm_button_exhausted_text");
    } else if (chosen > 0) {
        confirmButtonText->Text =
            Localization::GetString("confirm_button_ready_text", {"cost", std::to_string(tests.GetCost(chosen))});
    } else {
        confirmButtonText->Text = Localization::GetString("confirm_button_default_text");
    }
    ButtonTip::Refuse(*confirmButton, isDrilling               ? ""
                                      : tests.IsLimitReached() ? nullptr
                                      : chosen == 0            ? "refusal_no_land"
                                                               : GetPriceRefusal(Data(), tests.GetCost(chosen)));
}

void WaterMap::ShowPrices() {
    const int made = GetTests().GetTestCount(), chosen = isDrilling ? 0 : static_cast<int>(selectedEstates.size());
    for (int i = 0; i < std::ssize(drillPriceTexts); ++i) {
        Label& text = *drillPriceTexts[static_cast<size_t>(i)];
        const std::string price = FormatPrice(GetTests().GetPrice(i));
        text.Text = i < made ? "<s>" + price + "</s>" : price;
        text.Tint = i >= made && i < made + chosen ? chosenPriceColor : priceColor;
        text.GetNode().GetParent()->SetOpacity(i < made ? 0.5f : 1);
        text.GetNode().GetParent()->SetActive(i < GetTests().GetMaxTestCount());
    }
}

// ---- Drilling

// Drills the chosen test wells. They are paid for and saved before the animation, so a player who leaves now sees the
// results the next time.
void WaterMap::ConfirmDrilling() {
    if (isDrilling) return;
    const WaterTests tests = GetTests();
    if (selectedEstates.empty()) {
        if (tests.IsLimitReached()) Close();
        return;
    }
    if (Data().ActivePlayerSpendableMoney() < tests.GetCost(static_cast<int>(selectedEstates.size()))) return;
    std::vector<int32_t> estates;
    for (const auto& marker : selectedEstates) {
        coins->Throw(playerPortrait->GetNode(), marker->GetNode(), 4);
        estates.push_back(marker->GetEstate()->ID);
        marker->selectedForWaterDrilling->SetActive(false);
    }
    Data().DrillForWater(estates);
    CampaignManager::Instance()->SaveCurrentCampaign(false);
    AchievementManager::Instance()->EarnAchievement("ach_water_research");
    playerPortrait->UpdateMoney();
    PlaySound(*this, "money/out");
    StartRoutine(Drill());
}

Routine WaterMap::Drill() {
    isDrilling = true;
    Refresh();
    std::vector<Handle<Node>> drills;
    for (const auto& marker : selectedEstates) drills.emplace_back(marker->GetNode().AddTemplate(drillPrefab));
    noise = GetApp().Audio.Play(GetApp().Audio.GetSound("level/pipe_drill_water"), {.Volume = 2});
    for (float time = 0; time < DrillAnimationTime; time += GetClock().Delta) {
        UpdateWaterIcons(time / DrillAnimationTime);
        co_await NextFrame{};
    }
    StopNoise();
    PlaySound(*this, "level/elbow_finish_water");
    for (const auto& drill : drills) drill->Destroy();
    UpdateWaterIcons(1);
    std::vector<int32_t> tested;
    for (const auto& marker : selectedEstates) tested.push_back(marker->GetEstate()->ID);
    selectedEstates.clear();
    isDrilling = false;
    Refresh();
    introText->Text = Localization::Join(Localization::GetString(GetTests().GetFindKey(tested)), introText->Text);
}

void WaterMap::UpdateWaterIcons(float progress) {
    for (const auto& marker : map->GetEstates()) {
        const bool isNew = std::ranges::find(selectedEstates, marker) != selectedEstates.end();
        marker->UpdateWaterDisplay(Data(), isNew ? progress : 1);
        marker->openSpot->GetNode().SetActive(GetTests().MayDrill(*marker->GetEstate()));
    }
}

}  // namespace Gushmere::Client
