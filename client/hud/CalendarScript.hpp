#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// The level's date; it blinks in the last month.
class CalendarScript : public LevelComponent {
public:
    void Created() override;
    void Update() override;

private:
    bool blinks = false;
};

}  // namespace Gushmere::Client
