#pragma once
#include <string>

namespace Gushmere::Client {

class LevelScript;

LevelScript* FindOpenLevel();  // null if no level is open

// Cheats for the open level.
class LevelCheats {
public:
    float moneyToAdd = 1000;
    static constexpr float moneyAddedPerStep = 100;

    // Returns the reason why cheats don't work, or an empty text. They are disabled where results are compared.
    static std::string GetRefusal(const LevelScript& level);
    // These functions do nothing where cheats are disabled.
    void AddMoney(LevelScript& level) const;  // in campaigns, the player keeps the money after the level
    void AddMoneyInTown() const;
    static bool IsInOwnTown();
    static void ShowAllOil();                   // on the map of an open land auction
    static void ToggleFog(LevelScript& level);  // hides or shows the unexplored ground
    static void ToggleGroundHeight(LevelScript& level);

    static void ToggleFrameRate();  // switches between 30 and 60
};

std::string GetBuildInformation();

}  // namespace Gushmere::Client
