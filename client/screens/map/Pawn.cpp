#include "client/screens/map/Pawn.hpp"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>

#include "client/campaign/TenantNames.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Pawn);

// ---- The look

// Returns the colour with its saturation reduced by 0.1.
static Color Soften(const Color& color) {
    const auto [low, value] = std::minmax({color.R, color.G, color.B});
    if (value <= low) return color;
    return Lerp(color, {value, value, value, 1}, std::min(1.f, 0.1f * value / (value - low)));
}

void Pawn::SetImage(const Campaign::TenantData& tenant) {
    const TenantMap* look = TenantMapping::Get().Find(tenant.Name);
    if (!look) return;
    figure->SetName(look->pawnPrefab);
    base->Tint = offerRoot->Tint = look->tenantColor;
    nameRoot->Tint = Soften(look->tenantColor);
}

void Pawn::SetName(const std::string& tenant, const std::string& user) {
    tenantName->Text = user.empty() ? GetTenantName(tenant) : user;
    tenantName->Rich = user.empty();
}

void Pawn::SetOffer(double amount) {
    offerRoot->GetNode().SetActive(true);
    const bool isNamed = !tenantName->Text.empty();
    nameRoot->GetNode().SetActive(isNamed);
    offerRoot->GetNode().SetSize({offerRoot->GetNode().GetSize().X, isNamed ? namedHeight : plainHeight});
    offerText->Text = FormatMoney(amount);
}

void Pawn::HideLabels() {
    offerRoot->GetNode().SetActive(false);
    nameRoot->GetNode().SetActive(false);
}

void Pawn::SetBidMoney(int coins) {
    constexpr int Highest = 100;  // limits the number of coins, even if a server sends a higher price
    const auto count = static_cast<size_t>(std::clamp(coins, 0, Highest));
    for (; moneyImages.size() > count; moneyImages.pop_back()) moneyImages.back()->Destroy();
    while (moneyImages.size() < count) {
        Node& coin = moneyRoot->AddTemplate(moneyPrefab);
        coin.SetPosition({coin.GetPosition().X, static_cast<float>(moneyImages.size()) * YOFFSET});
        moneyImages.emplace_back(coin);
    }
}

// ---- The position

Vec2 Pawn::GetPlace(const Node& on) const {
    return GetNode().GetParent()->FromPixels(on.GetPixelPosition()) + Vec2{aside, 0};
}

Vec2 Pawn::GetHome() const { return spot ? GetPlace(*spot) - Vec2{aside, 0} : GetNode().GetPosition(); }
Vec2 Pawn::GetGoal() const { return spot ? GetHome() + Vec2{wantedAside, 0} : GetNode().GetPosition(); }

void Pawn::StandOn(Node& next) {
    spot = next;
    isWalking = false;
    GetNode().SetPosition(GetPlace(next));
}

void Pawn::LateUpdate() {
    aside = std::abs(wantedAside - aside) < 0.5f ? wantedAside
                                                 : Lerp(aside, wantedAside, std::min(1.f, GetClock().RealDelta * 12));
    if (!isWalking && spot) GetNode().SetPosition(GetPlace(*spot));
}

void Pawn::Move(ProvinceMap& map, Node& next, const std::string& gesture) {
    StopRoutines();
    if (isWalking) {  // the pawn is still moving, so its previous animation ends here
        --map.runningAnimations;
        map.animatingPawns = false;
    }
    StartRoutine(MoveRoutine(map, next, gesture));
}

Routine Pawn::MoveRoutine(Handle<ProvinceMap> map, Handle<Node> next, std::string gesture) {
    isWalking = true;
    spot = next;
    ++map->runningAnimations;
    co_await Until{[&] { return !map->animatingZoom; }};
    map->animatingPawns = true;
    const Vec2 from = GetNode().GetPosition();
    const float size = std::abs(figure->GetNode().GetScale().X);
    figure->GetNode().SetScale({GetPlace(*next).X < from.X ? -size : size, size});
    Play("run");
    for (float time = 0; time <= LERPDURATION; time += GetClock().Delta) {
        const float share = std::sin(time / LERPDURATION * std::numbers::pi_v<float> / 2);
        GetNode().SetPosition(Lerp(from, GetPlace(*next), share));
        co_await NextFrame{};
    }
    GetNode().SetPosition(GetPlace(*spot));
    Play("idle");
    if (!gesture.empty()) Play(gesture);
    co_await Seconds{LERPDURATION};
    isWalking = false;
    map->animatingPawns = false;
    --map->runningAnimations;
}

// ---- Several pawns on a map

// Draws pawns further down on the map in front of others.
static void SortPawns(const std::vector<Handle<Pawn>>& pawns) {
    std::vector<Node*> nodes;
    for (const auto& pawn : pawns) nodes.push_back(&pawn->GetNode());
    std::ranges::stable_sort(nodes, std::greater{}, [](const Node* node) { return node->GetPosition().Y; });
    for (size_t i = 0; i < nodes.size(); ++i) nodes[i]->SetIndex(i);
}

// Keeps neighbouring pawns apart. A pawn who bids for land that another one holds stands beside that pawn.
static void SpreadPawns(const std::vector<Handle<Pawn>>& pawns) {
    constexpr float Apart = 84, Tall = 130;  // minimum distance between pawns, and a pawn's height
    struct Place {
        Pawn* Who;
        Vec2 At;
        float Aside = 0;
    };
    std::vector<Place> places;
    for (const auto& pawn : pawns) places.push_back({&*pawn, pawn->GetHome()});
    std::ranges::stable_sort(places, {}, [](const Place& place) { return place.At.X; });
    for (size_t i = 0; i < places.size(); ++i) {
        for (size_t k = i + 1; k < places.size(); ++k) {
            const float gap = places[k].At.X + places[k].Aside - places[i].At.X - places[i].Aside;
            const float wanted = Apart * (1 - std::abs(places[k].At.Y - places[i].At.Y) / Tall);
            const float step = std::max(0.f, wanted - gap) / 2;
            places[i].Aside -= step;
            places[k].Aside += step;
        }
    }
    for (const Place& place : places) place.Who->SetSideOffset(place.Aside);
}

static float CountCovered(const Rect& area, const std::vector<Rect>& taken) {
    float sum = 0;
    for (const Rect& other : taken) {
        const Rect both = area.Intersection(other);
        if (!both.IsEmpty()) sum += both.Width() * both.Height();
    }
    return sum;
}

// Places each bid at its owner's feet, or as near as possible. A bid covers a cross rather than a pawn or another bid,
// and isn't nearer to another pawn than to its owner. The second round knows the places of all other bids.
static void PlaceBids(const std::vector<Handle<Pawn>>& pawns, const std::vector<Rect>& taken) {
    const Rect person{{-34, -12}, {34, 96}};
    constexpr float Arrow = 90, Hides = 4, Misleads = 2000;
    std::vector<Rect> people, tags(pawns.size());
    for (const auto& pawn : pawns) {
        const Vec2 at = pawn->GetGoal();
        people.push_back({at + person.Min, at + person.Max + Vec2{0, pawn->pointer->IsActive() ? Arrow : 0}});
    }
    for (size_t i = 0; i < 2 * pawns.size(); ++i) {
        const Pawn& pawn = *pawns[i % pawns.size()];
        Rect& tag = tags[i % pawns.size()];
        Node& root = pawn.offerRoot->GetNode();
        if (!root.IsActive()) continue;
        const Vec2 at = pawn.GetGoal();
        const float half = root.GetSize().Y / 2;
        const float under = -13 - half, above = 97 + half, far = -57 - half;
        const Vec2 places[]{{0, under},  {0, above},   {-98, 10},   {98, 10},     {112, -30},
                            {-112, -30}, {-98, 60},    {98, 60},    {0, far},     {-60, under},
                            {60, under}, {-60, above}, {60, above}, {-98, above}, {98, above}};
        tag = {};
        const auto rate = [&](Vec2 place) {
            const Rect area = Rect::Around(at + place, root.GetSize());
            const auto measure = [&](Vec2 feet) { return Distance(area.Centre(), feet + person.Centre()); };
            const bool isMisleading =
                std::ranges::any_of(pawns, [&](const auto& other) { return measure(other->GetGoal()) < measure(at); });
            return CountCovered(area, taken) + Hides * (CountCovered(area, people) + CountCovered(area, tags)) +
                   (isMisleading ? Misleads : 0);
        };
        const Vec2 best = *std::ranges::min_element(places, {}, rate);
        tag = Rect::Around(at + best, root.GetSize());
        const bool isLastRound = i >= pawns.size();
        if (isLastRound)
            root.SetPosition(Lerp(root.GetPosition(), best, std::min(1.f, pawn.GetClock().RealDelta * 10)));
    }
}

void ArrangePawns(const std::vector<Handle<Pawn>>& pawns, const std::vector<Rect>& taken) {
    SortPawns(pawns);
    SpreadPawns(pawns);
    PlaceBids(pawns, taken);
}

}  // namespace Gushmere::Client
