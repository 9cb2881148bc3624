#pragma once
#include <string>

namespace Gushmere::Client {

class LevelScript;

LevelScript* FindOpenLevel();  // null where none is played

// What a developer gives himself in the level that is open.
class LevelCheats {
public:
    float moneyToAdd = 1000;
    static constexpr float moneyAddedPerStep = 100;

    // Where results are compared, money and sight would make them false. Empty where cheats work.
    static std::string GetRefusal(const LevelScript& level);
    // Each does nothing there.
    void AddMoney(LevelScript& level) const;  // and in a campaign it comes home with him
    void AddMoneyInTown() const;
    static bool IsInOwnTown();
    static void ShowAllOil();                   // on the map of an auction that is open
    static void ToggleFog(LevelScript& level);  // the earth over what nobody has explored
    static void ToggleGroundHeight(LevelScript& level);

    static void ToggleFrameRate();  // between 30 and 60
};

std::string GetBuildInformation();

}  // namespace Gushmere::Client
