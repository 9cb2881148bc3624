#include "client/screens/map/ProvinceMap.hpp"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "base/Log.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ProvinceMap);

constexpr float SheetEdge = 80;  // the width of the paper's margin around the map
// The margin around a province's outermost estates, in units of the map, and additional space above for pawns.
constexpr float Margin = 60, Headroom = 40;

Vec2 ProvinceMap::MapToWorld(GamePosition position) { return {position.I.Float(), MAPHEIGHT - position.J.Float()}; }

// ---- The content of the map

void ProvinceMap::Show(Campaign::CampaignData& campaign, int province) {
    data = &campaign;
    Resources& resources = GetApp().Resources;
    const Campaign::Campaign& definition = *campaign.Campaign;
    const std::string name = "map/" + definition.Map.Value;
    const auto add = [&](const std::string& picture, float edge) -> Node& {
        Node& sheet = land->AddChild(picture);
        sheet.SetAnchors({0, 0}, {1, 1});
        sheet.SetSize({2 * edge, 2 * edge});
        sheet.Add<Image>([&](Image& image) {
            image.ShowSprite(picture);
            image.BlocksTouch = false;
        });
        return sheet;
    };
    add(name, SheetEdge);
    const bool hasIsland = definition.ShouldGiftBonusIslandWhenWon && campaign.PlayerWon();
    if (definition.BonusIslandInput && (hasIsland || campaign.BonusIslandPlayed)) add(name + "_island", 0);
    for (int order = definition.ProvinceAmount() - 1; order >= 0; --order) {
        const std::string picture = name + "_" + definition.ProvinceOrdered(order);
        if (!resources.HasSprite(picture)) {
            Base::Log("ProvinceMap").Error("Could not find province image \"{}\"", definition.ProvinceOrdered(order));
        } else if (province == -1 || order <= province) {
            Node& sheet = add(picture, 0);
            if (order == province) newest = sheet;
        }
    }
    for (Campaign::Estate& estate : campaign.Estates) {
        estates.emplace_back(AddEstate(estate, province != -1 && province < definition.ProvinceOrder(estate.Province)));
    }
}

// Darkens the map around lands where much oil was found, because neighbouring lands are similar. The largest known
// amount is always dark, even if it is only slightly above the average.
bool ProvinceMap::ShowOil() {
    constexpr float Darkest = 0.5f, Slight = 0.2f;
    const int area = data->GetCurrentAreaIndex();
    if (area < 0) return false;
    const float usual = std::max(1.f, data->Campaign->Areas[static_cast<size_t>(area)].AvgOilSupply.Float());
    const auto getSurplus = [&](const Campaign::Estate& estate) {
        const bool isKnown = estate.Played() && estate.AreaIndex == area;
        return isKnown ? static_cast<float>(estate.OilSupply) / usual - 1 : 0;
    };
    float most = 0;
    for (const Campaign::Estate& estate : data->Estates) most = std::max(most, getSurplus(estate));
    for (const Campaign::Estate& estate : data->Estates) {
        const float surplus = getSurplus(estate);
        if (surplus <= 0) continue;
        Node& stain = land->AddChild("oil");
        stain.SetAnchors({0, 0}, {0, 0});
        stain.SetPosition(MapToWorld(estate.Position));
        stain.SetSize({2 * Likeness, 2 * Likeness});
        stain.Add<Image>([&](Image& image) {
            image.ShowSprite("ui/glow");
            image.Tint = {0.13f, 0.07f, 0.05f, surplus / std::max(most, Slight) * Darkest};
            image.BlocksTouch = false;
        });
    }
    return most > 0;
}

// Reveals the areas gradually, as if they were being painted.
Routine ProvinceMap::Discover() {
    constexpr float wait = 0.7f, seconds = 1.8f;
    if (!newest) co_return;
    for (float time = -wait; time < seconds; time += GetClock().RealDelta) {
        newest->SetOpacity(std::clamp(time / seconds, 0.f, 1.f));
        estateContainer->SetOpacity(std::clamp(time * 2 / seconds - 1, 0.f, 1.f));
        co_await NextFrame{};
    }
    newest->SetOpacity(1);
    estateContainer->SetOpacity(1);
}

AuctionEstate& ProvinceMap::AddEstate(Campaign::Estate& estate, bool isHidden) {
    auto& marker = estateContainer->AddTemplate<AuctionEstate>(estatePrefab);
    marker.GetNode().SetAnchors({0, 0}, {0, 0});
    marker.GetNode().SetPosition(MapToWorld(estate.Position));
    marker.Setup(estate, isHidden, *data);
    return marker;
}

AuctionEstate* ProvinceMap::Find(const Campaign::Estate& estate) const {
    const auto found = std::ranges::find(estates, &estate, [](const auto& marker) { return marker->GetEstate(); });
    return found == estates.end() ? nullptr : &**found;
}

// Returns the estate closest to the pointer, or null if none is near. Distances are measured on the map, so they don't
// depend on the zoom or the size of the window.
AuctionEstate* ProvinceMap::GetClosestEstate(PixelPoint pointer) const {
    const Vec2 point = estateContainer->FromPixels(pointer) - estateContainer->GetRect().Min;
    AuctionEstate* closest = nullptr;
    float nearest = MAX_ESTATE_DISTANCE_SQUARED;
    for (const auto& marker : estates) {
        const Vec2 way = marker->GetNode().GetPosition() - point;
        if (Dot(way, way) >= nearest) continue;
        nearest = Dot(way, way);
        closest = &*marker;
    }
    return closest;
}

// ---- Zooming

ProvinceMap::Look ProvinceMap::LookAt(const Rect& part) const {
    const Rect& room = view->GetRect();
    const float zoom = std::min({room.Width() / part.Width(), room.Height() / part.Height(), maxZoom});
    const Vec2 middle = view->GetPosition() + room.Centre();
    return {middle - (part.Centre() - Vec2{MAPWIDTH, MAPHEIGHT} / 2) * zoom, zoom};
}

float ProvinceMap::GetRoomAbove(const AuctionEstate& estate) const {
    return shown.Max.Y - estate.GetNode().GetPosition().Y;
}

// Moves and scales the map. Markers grow when the map is seen from afar, so that their numbers stay readable.
void ProvinceMap::Place(const Look& look) {
    constexpr float ReadableZoom = 1.3f, Largest = 1.55f;
    world->SetPosition(look.Position);
    world->SetScale(look.Zoom);
    const float size = std::clamp(ReadableZoom / look.Zoom, 1.f, Largest);
    for (const auto& marker : estates) marker->GetNode().SetScale(size);
}

// Updates the map in every frame, because the size of the window may change.
void ProvinceMap::LateUpdate() {
    if (!animatingZoom) Place(LookAt(shown));
}

void ProvinceMap::ZoomTo(const AuctionEstate& estate) {
    StartRoutine(Zoom(Rect::Around(estate.GetNode().GetPosition(), {400, 400})));
}

void ProvinceMap::ZoomToProvince(std::string_view province) {
    constexpr float far = std::numeric_limits<float>::max();
    Rect part{{far, far}, {-far, -far}};
    for (const auto& marker : estates) {
        if (marker->GetEstate()->Province != province) continue;
        const Vec2 at = marker->GetNode().GetPosition();
        part = {{std::min(part.Min.X, at.X), std::min(part.Min.Y, at.Y)},
                {std::max(part.Max.X, at.X), std::max(part.Max.Y, at.Y)}};
    }
    if (part.IsEmpty()) return;
    part = part.Grown(Margin);
    part.Max.Y += Headroom;
    StartRoutine(Zoom(part));
}

Routine ProvinceMap::Zoom(Rect part) {
    ++runningAnimations;
    co_await Until{[&] { return !animatingPawns && !animatingZoom; }};
    animatingZoom = true;
    const Look from{world->GetPosition(), world->GetScale().X};
    for (float time = 0; time <= PROVINCEZOOMDURATION; time += GetClock().Delta) {
        const float share = std::sin(time / PROVINCEZOOMDURATION * std::numbers::pi_v<float> / 2);
        const Look to = LookAt(part);
        Place({Lerp(from.Position, to.Position, share), Lerp(from.Zoom, to.Zoom, share)});
        co_await NextFrame{};
    }
    shown = part;
    Place(LookAt(shown));
    co_await Seconds{PROVINCEZOOMDURATION};
    animatingZoom = false;
    --runningAnimations;
}

}  // namespace Gushmere::Client
