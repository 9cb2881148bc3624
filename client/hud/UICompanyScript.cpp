#include "client/hud/UICompanyScript.hpp"

#include <algorithm>
#include <cmath>

#include "base/Format.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(UICompanyScript);

void UICompanyScript::Bound() {
    const bool isLeft = Shown().Position < Fix32::Zero();
    figure->SetName(isLeft ? "world/company_left" : "world/company_right");
    const Sprite* house = GetApp().Resources.GetSprite(isLeft ? "world/company_left" : "world/company_right");
    const auto place = [&](const char* point) {
        const auto found = house->Points.find(point);
        return found == house->Points.end()
                   ? Vec2{}
                   : found->second * (figure->GetNode().GetScale().X / GetScene().PixelsPerUnit);
    };
    board->SetPosition(place("board"));
    coins->GetNode().SetPosition(place("door") + Vec2{0, 2});
    // Towards the middle of the land.
    Vec2 beside = controls->GetPosition();
    controls->SetPosition({isLeft ? std::abs(beside.X) : -std::abs(beside.X), beside.Y});

    Listen(wagonUp->Pressed, [this] { pressTime = 0, AddWagon(); });
    Listen(wagonDown->Pressed, [this] { pressTime = 0, RemoveWagon(); });
    Listen(Shown().CompanySoldOil, [this](Level&, const EventArgs::CompanyEventArgs& args) {
        // A wagon that unloads sells each tick: a coin for about every ¥20.
        coinsDue += GetLevelScript().isReplaySkipping ? 0 : args.MoneyEarned.Float() / 20;
        if (coinsDue < 1) return;
        coins->Emit(1);
        coinsDue = std::min(coinsDue - 1, 1.f);
    });
}

int UICompanyScript::WagonAssignedAfterTime(float seconds) {
    return static_cast<int>(std::floor(std::pow(seconds + 1, 4)));
}

void UICompanyScript::Assign(Level::WagonCompanyAction action) {
    if (GetLevel().IsReplay || !GetLevel().CanAssignWagon(Shown(), action)) return;
    GetLevel().SetWagonCompanyTask(Shown(), action);
    PlaySound("level/company_wagons");
}

void UICompanyScript::RepeatWhileHeld(Button& button, Level::WagonCompanyAction action) {
    if (button.GetState() != Control::State::Pressed) return;
    const int before = WagonAssignedAfterTime(pressTime);
    pressTime += GetClock().RealDelta;
    for (int i = before; i < WagonAssignedAfterTime(pressTime); ++i) Assign(action);
}

void UICompanyScript::Update() {
    const Level& level = GetLevel();
    const double price = std::floor(Shown().CurrentPrice().Double() * 100) / 100;
    priceText->Text =
        std::string(CURRENCY_SIGN) + Base::FormatNumber(price, {.Decimals = 2, .Group = "'", .Point = "."});
    const int count = level.WagonsOperating(Shown());
    wagonCounter->Text = std::to_string(count);
    wagonDown->Interactable = count > 0 && !level.IsReplay;
    wagonUp->Interactable = level.WagonCount() > count && !level.IsReplay;
    RepeatWhileHeld(*wagonUp, Level::WagonCompanyAction::More);
    RepeatWhileHeld(*wagonDown, Level::WagonCompanyAction::Less);
}

}  // namespace Gushmere::Client
