#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// The level's date; it blinks in the last month.
class CalendarScript : public LevelComponent {
public:
#define CALENDAR_SCRIPT_FIELDS(F) F(bool, UseNewlineDateFormat, false) /* in two lines */
    GUSHMERE_FIELDS(CALENDAR_SCRIPT_FIELDS)
#undef CALENDAR_SCRIPT_FIELDS

    void Created() override;
    void Update() override;

private:
    bool blinks = false;
};

}  // namespace Gushmere::Client
