#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "client/screens/map/AuctionEstate.hpp"
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Client {

// The painted map of a campaign's land, with a marker on each estate. `world` is moved and scaled so that a part of the
// map fills `view`.
//
//   map->Show(data, data.GetCurrentAreaIndex());
//   map->ZoomToProvince(data.CurrentProvince());
//   if (AuctionEstate* estate = map->GetClosestEstate(pointer)) ...
class ProvinceMap : public Engine::Component {
public:
    // The size of the maps in the campaign rules. Their J axis points downward.
    static constexpr float MAPWIDTH = 1190, MAPHEIGHT = 1080;
    static constexpr float PROVINCEZOOMDURATION = 0.5f;
    static constexpr float MAX_ESTATE_DISTANCE_SQUARED = 2000;
    static constexpr float Likeness = 125;  // lands that are farther apart don't contain similar amounts of oil

    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, world), (Engine::Child<Engine::Node>, land),
                     (Engine::Child<Engine::Node>, estateContainer), (Engine::Child<Engine::Node>, view),
                     (std::string, estatePrefab, "screens/map/estate"), (float, maxZoom, 2.2f))

    // Shows all provinces up to this one, with their estates. -1 shows all of them.
    void Show(Campaign::CampaignData& data, int province);
    void ShowDiscovery() { StartRoutine(Discover()); }  // reveals the areas of the province that was passed to Show
    // Marks the lands of the newest province that contained more oil than average. Returns false if there were none.
    bool ShowOil();
    AuctionEstate& AddEstate(Campaign::Estate& estate, bool isHidden);
    AuctionEstate* Find(const Campaign::Estate& estate) const;
    const std::vector<Engine::Handle<AuctionEstate>>& GetEstates() const { return estates; }

    static Engine::Vec2 MapToWorld(GamePosition position);  // relative to the lower left corner of the land's node
    // Returns the estate nearest to the pointer, or null if none is near enough.
    AuctionEstate* GetClosestEstate(Engine::PixelPoint pointer) const;

    void ZoomToProvince(std::string_view province);
    void ZoomTo(const AuctionEstate& estate);

    // Whether the map is zooming, and whether pawns are walking. Each animation waits until the other one has ended,
    // and the auction waits for both.
    bool animatingZoom = false, animatingPawns = false;
    int runningAnimations = 0;
    // Returns the space between an estate and the upper edge of the visible part, in units of the map.
    float GetRoomAbove(const AuctionEstate& estate) const;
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
    Engine::Rect shown;  // the visible part of the map, relative to the land's node
};

}  // namespace Gushmere::Client
