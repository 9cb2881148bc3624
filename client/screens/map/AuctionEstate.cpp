#include "client/screens/map/AuctionEstate.hpp"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "client/campaign/TownState.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/screens/map/WaterTests.hpp"
#include "core/level/LevelGen.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(AuctionEstate);

Color AuctionEstate::Brightened(const Color& color) {
    const float value = std::max({color.R, color.G, color.B}), low = std::min({color.R, color.G, color.B});
    if (value <= 0) return {0.25f, 0.25f, 0.25f, 1};
    const float hue = value == low       ? 0
                      : value == color.R ? (color.G - color.B) / (value - low) / 6
                      : value == color.G ? (2 + (color.B - color.R) / (value - low)) / 6
                                         : (4 + (color.R - color.G) / (value - low)) / 6;
    const bool isBlue = hue > 0.56f && hue < 0.67f;
    const float brighter = std::max(0.75f * value + 0.25f, isBlue ? 0.6f : 0.f) / value;
    return {color.R * brighter, color.G * brighter, color.B * brighter, 1};
}

int AuctionEstate::CountOil(const Campaign::Estate& estate, const Campaign::CampaignData& data) {
    int64_t oil = estate.OilSupply;
    const auto town = TownState::Now();
    if (town && town->HasBonusWell(estate))
        oil += Fix64::RoundToInt(LevelGen::BonusWellOil(data.Campaign->Config, estate.Seed));
    return static_cast<int>(std::clamp<int64_t>(oil / DIVISIONFACTOR, 0, 1000));
}

void AuctionEstate::Setup(Campaign::Estate& shown, bool isHidden, const Campaign::CampaignData& data) {
    estate = &shown;
    const bool isDone = estate->Played();
    openSpot->GetNode().SetActive(!isHidden && !isDone);
    // Uses one of several hand-drawn crosses.
    openSpot->ShowSprite("auction/cross_" + std::to_string(std::abs(estate->ID) % 3));
    openSpot->GetNode().SetAngle(static_cast<float>(estate->ID * 37 % 24 - 12));
    const bool showsOil = !isHidden && (isDone || displayOil);
    completedSpot->GetNode().SetActive(showsOil);
    if (!showsOil) return;
    thousands = CountOil(*estate, data);
    amount->Text = std::to_string(thousands);
    // In campaigns with test drills, all markers have the same size, to leave space for the gauge around them.
    if (data.Campaign->WaterTestDrillMaxCount == 0) {
        completedSpot->GetNode().SetScale(minScale + maxScale * std::min(1.f, static_cast<float>(thousands) / 100));
    }
    diamondImg->SetActive(estate->HasDiamond);
    const auto owner = std::ranges::find(data.Tenants, estate->ID, &Campaign::TenantData::LastEstateID);
    const TenantMap* look = owner == data.Tenants.end() ? nullptr : TenantMapping::Get().Find(owner->Name);
    if (look) SetOwner(*look);
}

void AuctionEstate::SetOwner(const TenantMap& owner) {
    completedSpot->Tint = Brightened(owner.tenantColor);
    ownerFace->GetNode().SetActive(true);
    ownerFace->Picture = owner.portraitSprite;
}

void AuctionEstate::DebugDisplayOil(const Campaign::CampaignData& data) {
    displayOil = true;
    Setup(*estate, false, data);
}

void AuctionEstate::ShowPriority(int priority) {
    prioritySpot->SetActive(priority > 0);
    priorityText->Text = std::to_string(priority);
}

void AuctionEstate::UpdateWaterDisplay(const Campaign::CampaignData& data, float progress) {
    const bool isTested =
        std::ranges::find(data.EstatesDrilledForWater, estate->ID) != data.EstatesDrilledForWater.end();
    waterAmountIndicator->SetActive(isTested);
    if (!isTested || data.GetCurrentAreaIndex() < 0) return;
    const float found = WaterTests::GetWetness(data, *estate);
    const float fill = std::clamp((minWaterFill + (maxWaterFill - minWaterFill) * found) * progress, 0.f, 1.f);
    waterRadialFill->Fill = fill;
    waterRadialFill->Tint = Lerp(waterMinColor, waterMaxColor, fill);
}

}  // namespace Gushmere::Client
