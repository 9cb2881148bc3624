#include "client/hud/UICompanyScript.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LeaseDates.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/hints/LevelHints.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/input/Input.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(UICompanyScript);

// Returns when a buyer who is switching between oil and petrol will buy again.
std::string UICompanyScript::FindOpeningDay(const Level& level, const Company& buyer) {
    return FormatDay(level, Fix32::FloorToInt(buyer.ProductChangeTime / level.DayDuration()));
}

void UICompanyScript::Bound() {
    ShowHouse();
    if (!Settings::WagonWheelNumbers.IsOn()) wagonWheel->EdgeOpacity = 0;
    Listen(wagonUp->Pressed, [this] { Press(Level::WagonCompanyAction::More); });
    Listen(wagonDown->Pressed, [this] { Press(Level::WagonCompanyAction::Less); });
    Listen(wagonWheel->Started, [this] {
        isDragging = true;
        PlacementMode::Of(GetScene()).End();
    });
    Listen(wagonWheel->ClosestChanged, [this](Wheel&, int count) {
        if (isDragging) AssignUpTo(count);
    });
    Listen(wagonWheel->Snapped, [this](Wheel&, int count) {
        if (isDragging) AssignUpTo(count);
        isDragging = false;
        wheelShows = -1;  // forces an update of the wheel, in case the command was refused
    });
    Listen(switchProduct->Clicked, [this] {
        if (!PlacementMode::Of(GetScene()).IsActive() && !GetLevel().IsReplay) GetLevel().SwitchCompanyProduct(Shown());
    });
    // One buyer is enough for the sound, which is the same for all.
    if (CompanyIndex(GetLevel().Data(), Shown()) == 0)
        Listen(GetLevel().WagonOperationChanged, [this] {
            const double now = GetClock().RealTime;
            if (std::exchange(wagonsHeardAt, now) != now) PlaySound("level/company_wagons");
        });
    Listen(Shown().CompanyStartedChangingProduct, &UICompanyScript::BeginChange);
    Listen(Shown().CompanyChangedProduct, [this] {
        GetApp().Audio.Stop(std::exchange(changeVoice, 0), 0.2f);
        PlaySound("level/company_change_end");
        ShowProduct();
    });
    Listen(Shown().CompanySoldOil,
           [this](Level&, const EventArgs::CompanyEventArgs& args) { CountEarnings(args.MoneyEarned); });
    ShowProduct();
}

void UICompanyScript::BeginChange() {
    PlaySound("level/company_change_start");
    if (GetLevelScript().PlaySounds()) {
        changeVoice =
            GetApp().Audio.Play(GetApp().Audio.GetSound("level/company_change_loop"), {.PlaysWhilePaused = false});
    }
    if (!GetLevel().IsReplay)
        LevelHints::Of(GetScene()).AnnounceBuyerChange(Shown(), FindOpeningDay(GetLevel(), Shown()));
    ShowProduct();
}

// Counts the money while a wagon unloads, with a coin for about every ¥10. ShowEarnings shows the total afterwards.
void UICompanyScript::CountEarnings(Fix32 money) {
    if (!GetLevel().IsReplay && Shown().OilPrice().Float() < 0.25f)
        AchievementManager::Instance()->EarnAchievement("ach_oil_sold_below_25");
    if (GetLevelScript().isReplaySkipping) return;
    if (earned == 0) earnsSince = GetClock().Time;
    earned += money.Double();
    soldAt = GetClock().Time;
    coinsDue += money.Float() / 10;
    if (coinsDue < 1) return;
    coins->Emit(1);
    coinsDue = std::min(coinsDue - 1, 1.f);
}

// Places the signs on the buyer's house at the positions that are defined for its picture.
void UICompanyScript::ShowHouse() {
    const std::string name = IsLeft() ? "world/company_left" : "world/company_right";
    const LevelScript& script = GetLevelScript();
    figure->SetName(name);
    const char* look = !Shown().AllowProductSwitch ? "_base" : script.IsProvincePetrol() ? "_oil" : "";
    const Sprite* house = GetApp().Resources.GetSprite(name + (script.IsProvinceSnow() ? "_snow" : look));
    if (Node* wall = figure->GetPart("house")) wall->Require<Image>().Picture = house;
    const auto place = [&](const char* point) {
        return house->GetPoint(point) * (figure->GetNode().GetScale().X / GetScene().PixelsPerUnit);
    };
    product->GetNode().GetParent()->SetPosition(place("board"));
    lockedImage->SetPosition(place("window"));
    coins->GetNode().SetPosition(place("door") + Vec2{0, 2});
    // Places the offer and the picture of a mouse on the side of the building that faces the middle of the land.
    for (Node* node : {offer.Get(), mouseScrollIconParent.Get()}) {
        const Vec2 beside = node->GetPosition();
        node->SetPosition({IsLeft() ? std::abs(beside.X) : -std::abs(beside.X), beside.Y});
    }
    switchTip->SetPivot({IsLeft() ? 0.f : 1.f, 0});

    const LevelConfig& rules = GetLevel().Config();
    const int side = CompanyIndex(GetLevel().Data(), Shown());
    const bool takesGas = rules.CompanyElbowAvailable.Count() > side && rules.CompanyElbowAvailable[side] > 0;
    companyPipe->SetActive(takesGas);
    gasSign->SetActive(takesGas);
    gasSign->SetPosition({IsLeft() ? 2.f : -2.f, gasSign->GetPosition().Y});
    const float depth = ToWorld(rules.CompanyElbowDistance) + companyPipe->GetPosition().Y;
    const Image& pipe = companyPipe->Require<Image>();
    companyPipe->SetScale({1, depth / pipe.GetNaturalSize().Y});
}

void UICompanyScript::ShowProduct() {
    const bool isSwitching = IsCompanySwitchingProduct(GetLevel().Data(), GetLevel().Config(), Shown());
    const char* picture = Shown().BuysOil() ? "hud/oil" : Shown().BuysPetrol() ? "hud/petrol" : "hud/water";
    product->ShowSprite(picture);
    product->GetNode().SetActive(!isSwitching);
    board->Require<ButtonTip>().localizationTag = isSwitching ? "tooltip_company_opens" : "tooltip_company_price";
    switchProduct->GetNode().SetActive(Shown().AllowProductSwitch && !IsLocked());
    switchProduct->Interactable = !isSwitching;
    switchProduct->GetNode().Find<Image>("icon")->Picture =
        // Shows the product to which the buyer can switch.
        GetApp().Resources.GetSprite(Shown().BuysOil() ? "hud/petrol" : "hud/oil");
    switchTip->Find<Label>("label")->Text =
        Localization::GetString(Shown().BuysOil() ? "company_switch_petrol_tooltip" : "company_switch_oil_tooltip");
    if (Node* disc = figure->GetPart("product")) {
        disc->SetActive(Shown().AllowProductSwitch);
        disc->SetAngle(Shown().BuysOil() ? 0 : 180);
    }
}

std::string UICompanyScript::GetPriceText(Fix32 price) { return FormatMoney(price.Double(), true); }

void UICompanyScript::Assign(Level::WagonCompanyAction action) {
    if (!TakesInput() || !GetLevel().CanAssignWagon(Shown(), action)) return;
    GetLevel().SetWagonCompanyTask(Shown(), action);
}

void UICompanyScript::AssignUpTo(int count) {
    const int now = WagonsOperating(GetLevel().Data(), Shown());
    for (int i = now; i < count; ++i) AddWagon();
    for (int i = now; i > count; --i) RemoveWagon();
}

void UICompanyScript::Press(Level::WagonCompanyAction action) {
    press.Begin(GetClock());
    PlacementMode::Of(GetScene()).End();
    Assign(action);
}

void UICompanyScript::Update() {
    const Level& level = GetLevel();
    const bool isLocked = IsLocked(), isSwitching = IsCompanySwitchingProduct(level.Data(), level.Config(), Shown());
    const bool hasPrice = level.Data().CurrentTick > 0;  // the first tick determines the prices
    priceText->Text = isSwitching ? FindOpeningDay(level, Shown())
                      : hasPrice  ? GetPriceText(Shown().CurrentPrice())
                                  : "";
    lockedImage->SetActive(isLocked);
    const bool isUnknown = LessonLocks::Of(GetScene()).Any(&LessonLock::Wagons);  // until a lesson introduces the buyer
    board->SetActive(!isUnknown);
    board->Require<ButtonTip>().beside = offer->ChildCount() == 0;  // otherwise the tip would cover the buyer's offer
    controls->SetActive(!isLocked && !isSwitching && !isUnknown);
    controls->SetTouchable(TakesInput());
    if (isLocked) switchProduct->GetNode().SetActive(false);
    const int count = WagonsOperating(level.Data(), Shown());
    wagonDown->Interactable = count > 0 && !level.IsReplay;
    wagonUp->Interactable = WagonCount(level.Data()) > count && !level.IsReplay;
    while (press.TakeStep(*wagonUp, GetClock())) AddWagon();
    while (press.TakeStep(*wagonDown, GetClock())) RemoveWagon();
    UpdateWheel();
    TurnByMouseWheel();
    UpdateGas();
    UpdateBuyer();
    ShowEarnings();
    if (isSwitching && GetClock().Delta > 0 && !GetScene().IsPaused()) {
        if (Node* disc = figure->GetPart("product")) disc->SetAngle(disc->GetAngle() + 120 * GetClock().Delta);
    }
}

// Shows a row for each possible number of wagons, including zero.
void UICompanyScript::UpdateWheel() {
    if (!controls->IsActive()) {
        isDragging = false;
        return;
    }
    const Level& level = GetLevel();
    const size_t rows = static_cast<size_t>(WagonCount(level.Data())) + 1;
    if (wagonWheel->GetCount() != rows) {
        wagonWheel->Show(rows, [](ListRow& row, size_t i) { row.Get<Label>("label").Text = std::to_string(i); });
        wheelShows = -1;
    }
    const int count = WagonsOperating(level.Data(), Shown());
    if (isDragging || wheelShows == count) return;
    wagonWheel->JumpTo(count);
    wheelShows = wagonWheel->GetClosest();
}

// Sends a wagon to this buyer, or calls one back, for each notch of the mouse wheel while the pointer is on the buyer's
// half of the land.
void UICompanyScript::TurnByMouseWheel() {
    const bool isOff = Settings::CompanyMousewheel.IsOn();
    mouseScrollIconParent->SetActive(!isOff && TakesInput() && GetApp().Input.IsMouse());
    const float turn = InputManager::Instance()->CompanyScroll.Value;
    const float pointer = CameraController::Of(GetScene()).GetCamera().ToWorld(GetApp().Input.GetPointer()).X;
    const bool isHere = GetLevel().Data().Companies.Count() == 1 || IsLeft() == (pointer <= 0);
    if (turn == 0 || isOff || !isHere || !controls->IsActive() || !TakesInput() || GetScene().IsPaused()) return;
    notches += turn;  // touchpads report fractions of a notch
    for (; notches >= 1; --notches) AddWagon();
    for (; notches <= -1; ++notches) RemoveWagon();
    LevelHints::Of(GetScene()).ExplainMouseWheel(Shown());
}

// Lets the price sign blink while the buyer receives gas. Gas isn't paid for, but it raises the prices of other
// products.
void UICompanyScript::UpdateGas() {
    const bool sells = Shown().Supply.Gas.Double() > 0.01;
    const Color ink = GetApp().Resources.GetColor("ink"), red = GetApp().Resources.GetColor("red");
    priceText->Tint = sells && std::fmod(GetClock().Time, 2.0 * flashDuration) < flashDuration ? red : ink;
    Audio& audio = GetApp().Audio;
    if (sells && !gasVoice && GetLevelScript().PlaySounds()) {
        gasVoice = audio.Play(audio.GetSound("level/company_sell_gas"), {.PlaysWhilePaused = false});
    } else if (!sells && gasVoice) {
        audio.FinishLoop(std::exchange(gasVoice, 0));
    }
}

// Shows the earnings of one wagon, or the total of several in a row, so that the numbers never overlap.
void UICompanyScript::ShowEarnings() {
    constexpr double Gap = 0.3, Shortest = 1, Longest = 2;
    const double now = GetClock().Time, lasts = now - earnsSince;
    if (earned < 1 || lasts < Shortest || (now - soldAt < Gap && lasts < Longest)) return;
    // The amounts rise beside the house and the mouse symbol, because the wagon counter hangs above the house.
    const Vec2 beside{IsLeft() ? 11.5f : -11.5f, 4};
    ParticleManager::Of(GetScene()).EmitRefund(std::exchange(earned, 0), GetNode().GetWorldPosition() + beside);
    PlaySound("money/coin", 0.5f);
}

// Updates the buyer's figure. It talks to the drivers during unloading, and is hidden while the buyer speaks to the
// player.
void UICompanyScript::UpdateBuyer() {
    const bool isAway = GuyManager::Of(GetScene()).IsOnStage(GetBuyer());
    for (const char* part : {"body", "head"}) {
        if (Node* his = figure->GetPart(part)) his->SetActive(!isAway);
    }
    if (GetScene().IsPaused()) return;
    auto& player = figure->GetPlayer();
    const bool isTalking = !IsLocked() && GetClock().Time - soldAt < 1;
    if (isTalking != player.IsPlaying("talk")) isTalking ? player.Play("talk") : player.Stop("talk");
}

void UICompanyScript::Disabled() {
    GetApp().Audio.Stop(std::exchange(gasVoice, 0));
    GetApp().Audio.Stop(std::exchange(changeVoice, 0));
}

}  // namespace Gushmere::Client
