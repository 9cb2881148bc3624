#include "client/town/cards/InventionScroll.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Log.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ScrollInvention);
ENGINE_COMPONENT(InventionScroll);

constexpr Base::Log Log("InventionScroll");

// An easing function that starts fast and slows down at the end.
static float Ease(float share) { return std::sin(std::clamp(share, 0.f, 1.f) * std::numbers::pi_v<float> / 2); }

// ---- A single upgrade

void ScrollInvention::Setup(const std::string& inventName, const Sprite* inventionSprite) {
    inventionName = inventName;
    inventionImg->Picture = inventionSprite;
    inventionImg->GetNode().SetActive(false);
}

void ScrollInvention::Show(bool pops) {
    if (IsShown()) return;
    inventionImg->GetNode().SetActive(true);
    GetNode().Require<Image>().Picture = ownedTile;
    if (pops) StartRoutine(Pop());
}

Routine ScrollInvention::Pop() {
    for (float past = 0; past < INVENTIONTILE_ANIM_DURATION; past += GetClock().Delta) {
        GetNode().SetScale(InventionImageEnlargeSize +
                           (1 - InventionImageEnlargeSize) * Ease(past / INVENTIONTILE_ANIM_DURATION));
        co_await NextFrame{};
    }
    GetNode().SetScale(1);
}

// ---- The scroll

void InventionScroll::Start() {
    Listen(handle->Clicked, [this] { Slide(!isOpen); });
    categories->Add<DeactivateWithEscape>([this](auto& escape) { escape.Close = [this] { Slide(false); }; });
    Listen(GetNode().Require<Touchable>().Clicked, [this] { Slide(true); });
}

void InventionScroll::GenerateInventionTiles(const Campaign::Campaign& campaign) {
    for (const Campaign::CampaignUpgrade& upgrade : campaign.Upgrades) AddInvention(upgrade);
    UpdateCompletionCounter();
}

void InventionScroll::AddInvention(const Campaign::CampaignUpgrade& upgrade) {
    const std::string title = Localization::GetString(upgrade.Building);
    auto house = std::ranges::find(houses, title, &Category::Title);
    if (house == houses.end()) {
        Node& added = categories->AddTemplate(categoryTemplate);
        house = houses.insert(house, {title, added.Find<Label>("completed"), added.Find("inventions"), {}});
        added.Find<Label>("title")->Text = title;
    }
    ScrollInvention& tile = house->Places->AddTemplate<ScrollInvention>(inventionPrefab);
    house->Inventions.emplace_back(tile);
    const InventionMap* look = InventionMapping::Get().Find(upgrade.Name);
    if (!look) Log.Error("Can't find invention mapping for {}", upgrade.Name);
    tile.Setup(upgrade.Name, look ? look->inventionImage : nullptr);
    Touchable& touch = tile.GetNode().Require<Touchable>();
    Listen(touch.Entered,
           [this, name = Localization::GetString(upgrade.NameLocalization())] { InventionPointed.Raise(*this, name); });
    Listen(touch.Left, [this] { InventionPointed.Raise(*this, {}); });
}

void InventionScroll::UpdateCompletionCounter() {
    for (const Category& house : houses) {
        const auto owned = std::ranges::count_if(house.Inventions, [](const auto& one) { return one->IsShown(); });
        const float share = static_cast<float>(owned) / static_cast<float>(house.Inventions.size());
        house.CompletedText->Text =
            "<size=36>" + std::to_string(std::lrint(share * 100)) + "%\n</size>" + Localization::GetString("complete");
    }
}

void InventionScroll::ShowInventions(const std::vector<std::string>& owned, bool pops) {
    for (const Category& house : houses) {
        for (const auto& tile : house.Inventions) {
            if (std::ranges::find(owned, tile->inventionName) != owned.end()) tile->Show(pops);
        }
    }
    UpdateCompletionCounter();
}

bool InventionScroll::Shows(const std::string& invention) const {
    return std::ranges::none_of(houses, [&](const Category& house) {
        return std::ranges::any_of(
            house.Inventions, [&](const auto& tile) { return tile->inventionName == invention && !tile->IsShown(); });
    });
}

// ---- Opening and closing

void InventionScroll::Slide(bool opens) {
    if (isOpen == opens) return;
    isOpen = opens;
    from = out;
    time = 0;
    categories->SetActive(true);
    categories->ArrangeNow();
    GetNode().SetSize({GetNode().GetSize().X, categories->GetRect().Height() + margin});
    scrollLabel->Picture = opens ? labelUpImage : labellDownImage;
    PlaySound(*this, opens ? "interface/scroll_open" : "interface/scroll_close");
}

void InventionScroll::Update() {
    GetNode().SetTouchable(!IsAnnouncement);
    if (!IsMoving()) return;
    time += GetClock().Delta;
    out = from + ((isOpen ? 1.f : 0.f) - from) * Ease(time / SCROLL_ANIM_DURATION);
    GetNode().SetPosition({GetNode().GetPosition().X, closedPos + out * (GetNode().GetSize().Y - closedPos)});
    if (!IsMoving() && !isOpen) categories->SetActive(false);
}

}  // namespace Gushmere::Client
