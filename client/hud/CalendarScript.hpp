#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// Shows the level's date, and blinks in the last month.
class CalendarScript : public LevelComponent {
public:
    GUSHMERE_MEMBERS((bool, UseNewlineDateFormat))  // puts day and month on separate lines

    void Created() override;
    void Update() override;

private:
    int month = 0;  // the month that was last shown
};

}  // namespace Gushmere::Client
