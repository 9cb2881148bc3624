#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// The level's date; it blinks in the last month.
class CalendarScript : public LevelComponent {
public:
    GUSHMERE_MEMBERS((bool, UseNewlineDateFormat))  // in two lines

    void Created() override;
    void Update() override;

private:
    int month = 0;  // that was shown last
};

}  // namespace Gushmere::Client
