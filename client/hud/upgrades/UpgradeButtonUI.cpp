#include "client/hud/upgrades/UpgradeButtonUI.hpp"

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>
#include <utility>

#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/hud/UICompanyScript.hpp"
#include "client/hud/upgrades/OfferButton.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/WellsInSight.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(UpgradeButtonUI);

constexpr float Swelling = 0.06f;  // how much the button grows when it pulsates

std::string CalcGain(Fix32 now, Fix32 then) {
    const double gain = now > Fix32::Zero() ? then.Double() / now.Double() - 1 : 0;
    return std::to_string(std::lround(gain * 100));
}

std::string DescribeGain(std::string_view key, Fix32 now, Fix32 then) {
    return Localization::GetString(key, {"percent", CalcGain(now, then)});
}

void UpgradeButtonUI::Created() {
    floating->GetNode().SetActive(false);
    Listen(floating->Clicked, &UpgradeButtonUI::Buy);
}

void UpgradeButtonUI::Show(UpgradeButtonConfig offer) {
    config = std::move(offer);
    ++floating->Turn;  // a click that was aimed at the previous offer must not accept this one
    isNew = true;
    shownSeconds = 0;
    floating->GetNode().SetActive(true);
    ButtonTipBox::HideTipsOver(floating->GetNode());
    isUnder = false;
    slide = 0;
    Refresh();
    config.TargetPosition ? MoveOffWells() : MoveOffBuyers();
    if (isUnder && IsUnderSpeech(floating->GetNode())) {
        isUnder = false;
        Place();
    }
    MoveOffMarks();
    constexpr int Usual = -1, OverSpeech = 51;
    GetNode().SetOrder(IsUnderSpeech(floating->GetNode()) ? OverSpeech : Usual);
}

// Moves the upgrade button away from the buyers' controls. Players may need these controls first, to send wagons to
// another buyer.
void UpgradeButtonUI::MoveOffBuyers() {
    const Rect here = GetScreenArea(floating->GetNode());
    const auto buyers = GetScene().GetRoot().GetAllBelow<UICompanyScript>();
    isUnder = std::ranges::any_of(buyers, [&](const UICompanyScript* buyer) {
        return buyer->controls->IsActive() && GetScreenArea(*buyer->controls).Overlaps(here);
    });
    Place();
}

// Returns how many offers of buildings this window covers.
size_t UpgradeButtonUI::CountOffersUnder() const {
    const Rect here = GetScreenArea(floating->GetNode());
    return static_cast<size_t>(std::ranges::count_if(
        GetScene().GetRoot().GetAllBelow<OfferButton>(),
        [&](const OfferButton* offer) { return offer->IsActive() && GetScreenArea(offer->GetNode()).Overlaps(here); }));
}

// Moves the button away from other offers, wells, joints and pipes, which the player may want to use next.
void UpgradeButtonUI::MoveOffWells() {
    // Covering a well or an offer is as bad as covering this many pipes.
    constexpr size_t Well = 10, Offer = 100;
    size_t least = std::numeric_limits<size_t>::max();
    std::pair<bool, float> best;
    for (const bool under : {false, true}) {
        for (const float aside : {0.f, -1.f, 1.f}) {
            std::tie(isUnder, slide) = std::pair(under, aside);
            Place();
            const size_t hidden = Offer * CountOffersUnder() + Well * CountWellsUnder(floating->GetNode()) +
                                  CountPipesUnder(floating->GetNode());
            if (hidden < least) best = {under, aside};
            least = std::min(least, hidden);
        }
    }
    std::tie(isUnder, slide) = best;
    Place();
}

// Returns whether this window covers an object that a lesson has marked.
bool UpgradeButtonUI::IsOverMark() const {
    const Node* marks = GetScene().Find("lesson/marks");
    const Rect here = GetScreenArea(floating->GetNode());
    for (size_t i = 0; marks && i < marks->ChildCount(); ++i) {
        const PixelPoint mark = marks->GetChild(i).GetPixelPosition();
        if (here.Grown(here.Height() / 5).Contains({mark.X, mark.Y})) return true;
    }
    return false;
}

// Moves the button to one side if the player couldn't do what a lesson asks for.
void UpgradeButtonUI::MoveOffMarks() {
    const float before = slide;
    for (const float aside : {-1.f, 1.f, before}) {
        if (!IsOverMark()) return;
        slide = aside;
        Place();
    }
}

void UpgradeButtonUI::Hide() {
    floating->GetNode().SetActive(false);
    config = {};
}

void UpgradeButtonUI::Update() {
    if (!IsShown()) return;
    const bool isOver = !config.Owner || !config.IsOffered() || PlacementMode::Of(GetScene()).IsActive();
    if (isOver || InputManager::Instance()->Cancel.WasPressed || (!isNew && IsPressedOutside())) return Hide();
    isNew = false;
    Refresh();
    Highlight();
}

// Makes the button pulsate, to show that nothing is bought until it is pressed.
void UpgradeButtonUI::Highlight() {
    constexpr float Speed = 5;
    shownSeconds += GetClock().RealDelta;
    floating->GetNode().SetScale(1 + Swelling * std::abs(std::sin(shownSeconds * Speed)));
}

// Returns whether the player presses anything but the offer. Answering a speech doesn't count.
bool UpgradeButtonUI::IsPressedOutside() const {
    const auto& touches = GetApp().Input.GetTouches();
    return std::any_of(touches.begin(), touches.end(), [&](const Touch& touch) {
        if (touch.Phase != TouchPhase::Began) return false;
        const Touchable* pressed = GetApp().Pointers.FindAt(touch.Position);
        return pressed != floating.Get() && !(pressed && pressed->GetNode().GetInParents<GuyPanel>());
    });
}

void UpgradeButtonUI::Refresh() {
    const double price = config.Price();
    const bool isTooExpensive = price > GetLevel().Data().Money.Double();
    floating->Interactable = price >= 0;
    buttonText->Text = config.Description();
    if (price >= 0) {
        const std::string shown =
            isTooExpensive ? "<color=#ff9a80>" + FormatPrice(price) + "</color>" : FormatPrice(price);
        buttonText->Text = Localization::GetString("press_to_buy", {"offer", buttonText->Text, "price", shown});
    }
    floating->GetNode().ArrangeNow();
    Place();
}

// Places the button above its target, or below it if there isn't enough space. The button always stays within the
// window.
void UpgradeButtonUI::Place() {
    Node& node = floating->GetNode();
    node.SetWorldPosition(config.TargetPosition.value_or(config.Owner->GetWorldPosition()));
    const Vec2 target = node.GetPosition(), size = node.GetSize(), window = GetNode().GetRect().Size();
    // The panel needs a larger distance from buttons on the screen than from objects on the land.
    const bool isOnScreen = config.Owner->GetSpace() == Space::Screen;
    const float side = std::max(0.f, window.X / 2 - size.X / 2 - (isOnScreen ? 275 : 16));
    const float gap = isOnScreen ? config.Owner->GetSize().Y / 2 + 28 : distance;
    const bool hasRoomAbove = target.Y + gap + size.Y < window.Y / 2 - barHeight;
    const bool hasRoomBelow = target.Y - gap - size.Y > -window.Y / 2;
    const bool isAbove = hasRoomAbove && !(isUnder && hasRoomBelow);
    const float way = isAbove ? 1.f : -1.f;
    const float reach = size.X / 2 - 40;
    const float x = std::clamp(target.X + slide * reach, -side, side);
    // If the target has left the window, the button stays at the edge.
    const float bottom = (size.Y * (1 + Swelling) - window.Y) / 2, top = std::max(bottom, -bottom - barHeight);
    node.SetPosition({x, std::clamp(target.Y + way * (gap + size.Y / 2), bottom, top)});
    arrowDown->SetActive(isAbove);
    arrowUp->SetActive(!isAbove);
    for (Node* arrow : {arrowDown.Get(), arrowUp.Get()})
        arrow->SetPosition({std::clamp(target.X - x, -reach, reach), arrow->GetPosition().Y});
}

void UpgradeButtonUI::Buy() {
    const bool canPay = config.Price() <= GetLevel().Data().Money.Double();
    if (canPay && config.BuyCallback()) return Hide();
    canPay || config.IsSilo ? GetLevelScript().PlayAudioInvalidPlacement() : PlaySound("level/cannot_pay");
}

}  // namespace Gushmere::Client
