#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "client/screens/map/AuctionEstate.hpp"
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Client {

// The painted map of a campaign's land, with a marker on each estate. It lies on `world`, which moves and grows below
// the screen so that a part of the map fills `view`.
//
//   map->Show(data, data.GetCurrentAreaIndex());
//   map->ZoomToProvince(data.CurrentProvince());
//   if (AuctionEstate* estate = map->GetClosestEstate(pointer)) ...
class ProvinceMap : public Engine::Component {
public:
    // The rules' maps, whose J grows downwards.
    static constexpr float MAPWIDTH = 1190, MAPHEIGHT = 1080;
    static constexpr float PROVINCEZOOMDURATION = 0.5f;
    static constexpr float MAX_ESTATE_DISTANCE_SQUARED = 2000;

    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, world), (Engine::Child<Engine::Node>, land),
                     (Engine::Child<Engine::Node>, estateContainer), (Engine::Child<Engine::Node>, view),
                     (std::string, estatePrefab, "screens/map/estate"), (float, maxZoom, 2.2f))

    // Provinces up to this one, which may be -1 for all, and their estates.
    void Show(Campaign::CampaignData& data, int province);
    void ShowDiscovery() { StartRoutine(Discover()); }  // of that province
    // Stains the newest province round wells that held more than is usual there; false if there were none.
    bool ShowOil();
    AuctionEstate& AddEstate(Campaign::Estate& estate, bool isHidden);
    AuctionEstate* Find(const Campaign::Estate& estate) const;
    const std::vector<Engine::Handle<AuctionEstate>>& GetEstates() const { return estates; }

    static Engine::Vec2 MapToWorld(GamePosition position);  // on the land's node, from its lower left
    // Null if none is near enough to be meant.
    AuctionEstate* GetClosestEstate(Engine::PixelPoint pointer) const;

    void ZoomToProvince(std::string_view province);
    void ZoomTo(const AuctionEstate& estate);

    // What moves on the map. Pawns wait for a zoom, a zoom for pawns, players and rivals for both.
    bool animatingZoom = false, animatingPawns = false;
    int runningAnimations = 0;
    float GetRoomAbove(const AuctionEstate& estate) const;  // to the upper edge of what is shown, in units of the map
    bool IsStill() const { return !animatingZoom && !animatingPawns && runningAnimations == 0; }

    void Created() override { shown = Engine::Rect::At({}, {MAPWIDTH, MAPHEIGHT}); }
    void LateUpdate() override;

private:
    struct Look {
        Engine::Vec2 Position;
        float Zoom;
    };
    Look LookAt(const Engine::Rect& part) const;
    void Place(const Look& look);
    Engine::Routine Zoom(Engine::Rect part);
    Engine::Routine Discover();

    Campaign::CampaignData* data = nullptr;
    std::vector<Engine::Handle<AuctionEstate>> estates;
    Engine::Handle<Engine::Node> newest;
    Engine::Rect shown;  // of the land's node
};

}  // namespace Gushmere::Client
