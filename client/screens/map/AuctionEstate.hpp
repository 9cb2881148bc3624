#pragma once
#include "core/campaign/CampaignData.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// An estate on a map: a ring to bid for, or what its ground held, in the colour of who drilled there last.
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
                     (Engine::Child<Engine::Label>, amount), (Engine::Child<Engine::Node>, diamondImg))

    void Setup(Campaign::Estate& estate, bool isHidden, const Campaign::CampaignData& data);
    void UpdateWaterDisplay(const Campaign::CampaignData& data, float progress);
    void ShowPriority(int priority);  // on the player's sealed list; 0: it isn't there
    Campaign::Estate* GetEstate() const { return estate; }
    void SetOwner(const Engine::Color& color) { completedSpot->Tint = Brightened(color); }

    // Dark colours would drown in the map's.
    static Engine::Color Brightened(const Engine::Color& color);

private:
    Campaign::Estate* estate = nullptr;
};

}  // namespace Gushmere::Client
