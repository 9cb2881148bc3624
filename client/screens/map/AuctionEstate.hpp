#pragma once
#include "core/campaign/CampaignData.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

struct TenantMap;

// An estate on a map: a ring to bid for, or what its ground held, in the colour and with the face of who drilled there
// last.
class AuctionEstate : public Engine::Component {
public:
    static constexpr int DIVISIONFACTOR = 1000;

    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, openSpot), (Engine::Child<Engine::Image>, completedSpot),
                     (Engine::Child<Engine::Node>, prioritySpot),  // who bids first gets it, where all bid at once
                     (Engine::Child<Engine::Label>, priorityText), (Engine::Child<Engine::Image>, priorityImage),
                     (Engine::Child<Engine::Node>, selectedForWaterDrilling),
                     (Engine::Child<Engine::Node>, waterAmountIndicator),
                     (Engine::Child<Engine::Image>, waterRadialFill), (float, minWaterFill, 0.25f),
                     (float, maxWaterFill, 1), (Engine::Color, waterMinColor, {0.75f, 0.85f, 0.85f, 1}),
                     (Engine::Color, waterMaxColor, {0.16f, 0.45f, 0.6f, 1}),
                     (float, minScale, 0.7f),  // of a spot without oil
                     (float, maxScale, 0.6f),  // more for a full one
                     (Engine::Child<Engine::Label>, amount), (Engine::Child<Engine::Node>, diamondImg),
                     (Engine::Child<Engine::Image>, ownerFace))  // who drilled it last year

    void Setup(Campaign::Estate& estate, bool isHidden, const Campaign::CampaignData& data);
    void DebugDisplayOil(const Campaign::CampaignData& data);  // also where nobody has drilled
    void UpdateWaterDisplay(const Campaign::CampaignData& data, float progress);
    void ShowPriority(int priority);  // on the player's sealed list; 0: it isn't there
    // What was in the ground for who drilled it, in thousands of barrels: as much as the year's report may show sold.
    static int CountOil(const Campaign::Estate& estate, const Campaign::CampaignData& data);
    int GetOil() const { return thousands; }  // 0 where the player may not know
    Campaign::Estate* GetEstate() const { return estate; }
    void SetOwner(const TenantMap& owner);

    // Dark colours would drown in the map's.
    static Engine::Color Brightened(const Engine::Color& color);

private:
    Campaign::Estate* estate = nullptr;
    int thousands = 0;
    bool displayOil = false;
};

}  // namespace Gushmere::Client
