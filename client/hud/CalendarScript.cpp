#include "client/hud/CalendarScript.hpp"

#include <cmath>
#include <utility>

#include "client/foundation/texts/Localization.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(CalendarScript);

void CalendarScript::Created() {
    if (GetLevel().IsDeepMode()) GetNode().GetParent()->SetActive(false);  // deep mode has no months
    Listen(GetLevel().LastMonthStarted, [this] { PlaySound("level/last_month"); });
}

void CalendarScript::Update() {
    // The calendar keeps showing the last day after the level has ended.
    if (GetLevel().Data().Done && month > 0) return;
    const Date date = GetLevel().CurrentDate();
    const int before = std::exchange(month, date.Month);
    const bool isNew = before > 0 && before != month;
    if (isNew && month < GetLevel().Config().LastMonth) PlaySound("level/month");  // the last month has its own sound
    auto& label = GetNode().Require<Engine::Label>();
    label.Text =
        Localization::GetString("date_" + std::to_string(date.Month) + (UseNewlineDateFormat ? "_newline" : "_short"),
                                {"daynumber", std::to_string(date.Day)});
    const bool isRed = month >= GetLevel().Data().LastMonth && std::fmod(GetClock().RealTime, 1.0) < 0.5;
    label.Tint = GetApp().Resources.GetColor(isRed ? "red" : "ink");
}

}  // namespace Gushmere::Client
