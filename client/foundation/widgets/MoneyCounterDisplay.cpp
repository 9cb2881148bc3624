#include "client/foundation/widgets/MoneyCounterDisplay.hpp"

#include <algorithm>
#include <cmath>

#include "client/foundation/texts/Money.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MoneyCounterDisplay);

void MoneyCounterDisplay::Created() {
    for (int i = 0; i < fieldCount; ++i) {
        displayFields.push_back(GetNode().AddTemplate<Engine::Label>("widgets/money_field"));
    }
    ClearFields();
}

void MoneyCounterDisplay::DisplayValue(float value, bool immediate) {
    targetMoney = value;
    if (immediate) SetFields(displayedMoney = value);
}

void MoneyCounterDisplay::Update() {
    // Real time: the counter isn't faster when the level is, and also counts while it is paused.
    displayedMoney += std::min(1.f, GetClock().RealDelta * 10) * (targetMoney - displayedMoney);
    if (std::abs(targetMoney - displayedMoney) < 1) displayedMoney = targetMoney;
    SetFields(displayedMoney);
}

void MoneyCounterDisplay::SetFields(float value) {
    const std::string digits = FormatDigits(value);
    const size_t count = displayFields.size();
    const size_t first = count - std::min(count, digits.size());
    for (size_t i = 0; i < count; ++i) {
        std::string& text = displayFields[i]->Text;
        if (digits.size() > count) {
            text = MAX_BALANCE;
        } else if (i >= first) {
            text = digits[i - first];
        } else {
            text = i == 0 ? CURRENCY_SIGN : "";
        }
    }
}

void MoneyCounterDisplay::ClearFields() {
    for (const auto& field : displayFields) field->Text.clear();
    displayFields.front()->Text = CURRENCY_SIGN;
    displayFields.back()->Text = NO_BALANCE;
}

std::string MoneyCounterDisplay::GetText() const {
    std::string text;
    for (const auto& field : displayFields) text += field->Text;
    return text;
}

}  // namespace Gushmere::Client
