#include "client/hud/MoneyCounter.hpp"

#include <cmath>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MoneyCounter);

double MoneyCounter::GetMoney() const {
    const LevelData& data = GetLevel().Data();
    return (data.Money - data.LentMoney).Double();
}

void MoneyCounter::Start() { shown = GetMoney(); }

void MoneyCounter::Update() {
    const double money = GetMoney();
    const double keep = std::pow(0.002, static_cast<double>(GetClock().RealDelta));
    shown = std::abs(shown - money) < 1 ? money : money + (shown - money) * keep;
    std::string& text = GetNode().Require<Engine::Label>().Text;
    text = FormatMoney(shown);
    // The fine is paid at the end of the year, but is already subtracted here.
    const double fine = GetLevel().Stats ? std::ceil(GetLevel().Stats->SpillageFine.Double()) : 0;
    if (fine > 0) {
        text += "<br><size=65%><color=#ff9a80>" +
                Localization::GetString("money_fine", {"amount", FormatMoney(-fine)}) + "</color></size>";
    }
}

}  // namespace Gushmere::Client
