#pragma once
#include "core/campaign/CampaignData.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

struct TenantMap;

// An estate on a map. Free land has a marker for bids. Drilled land shows its former content, with the colour and the
// face of the last owner.
class AuctionEstate : public Engine::Component {
public:
    static constexpr int DIVISIONFACTOR = 1000;

    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, openSpot), (Engine::Child<Engine::Image>, completedSpot),
                     (Engine::Child<Engine::Node>, prioritySpot),  // shows the land's rank in the player's sealed bids
                     (Engine::Child<Engine::Label>, priorityText), (Engine::Child<Engine::Image>, priorityImage),
                     (Engine::Child<Engine::Node>, selectedForWaterDrilling),
                     (Engine::Child<Engine::Node>, waterAmountIndicator),
                     (Engine::Child<Engine::Image>, waterRadialFill), (float, minWaterFill, 0.25f),
                     (float, maxWaterFill, 1), (Engine::Color, waterMinColor, {0.75f, 0.85f, 0.85f, 1}),
                     (Engine::Color, waterMaxColor, {0.16f, 0.45f, 0.6f, 1}),
                     (float, minScale, 0.7f),  // the marker's scale for land without oil
                     (float, maxScale, 0.6f),  // land with the maximum amount of oil has the scale minScale + maxScale
                     (Engine::Child<Engine::Label>, amount), (Engine::Child<Engine::Node>, diamondImg),
                     (Engine::Child<Engine::Image>, ownerFace))  // the face of last year's owner

    void Setup(Campaign::Estate& estate, bool isHidden, const Campaign::CampaignData& data);
    void DebugDisplayOil(const Campaign::CampaignData& data);  // shows the oil, even if nobody has drilled there
    void UpdateWaterDisplay(const Campaign::CampaignData& data, float progress);
    void ShowPriority(int priority);  // shows the land's rank in the player's sealed bids; 0: none
    // Returns how much oil the estate contains, in thousands of barrels and including a bonus well.
    static int CountOil(const Campaign::Estate& estate, const Campaign::CampaignData& data);
    int GetOil() const { return thousands; }  // in thousands of barrels; 0 if the player can't know it
    Campaign::Estate* GetEstate() const { return estate; }
    void SetOwner(const TenantMap& owner);

    // Returns a brighter colour, because dark ones would hardly be visible on the map.
    static Engine::Color Brightened(const Engine::Color& color);

private:
    Campaign::Estate* estate = nullptr;
    int thousands = 0;
    bool displayOil = false;
};

}  // namespace Gushmere::Client
