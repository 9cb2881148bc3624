#pragma once
#include <string>

namespace Gushmere::Client {

class LevelScript;

LevelScript* FindOpenLevel();  // returns the open level; null if there is none

// Cheats for the open level.
class LevelCheats {
public:
    float moneyToAdd = 1000;
    static constexpr float moneyAddedPerStep = 100;

    // Returns the reason why cheats don't work, or an empty text. Cheats are disabled in levels whose results are
    // compared.
    static std::string GetRefusal(const LevelScript& level);
    // These functions do nothing in levels where cheats are disabled.
    void AddMoney(LevelScript& level) const;  // adds money, which the player keeps after the level in campaigns
    void AddMoneyInTown() const;
    static bool IsInOwnTown();
    static void ShowAllOil();                   // shows the oil on the map of an open land auction
    static void ToggleFog(LevelScript& level);  // hides or shows the unexplored ground
    static void ToggleGroundHeight(LevelScript& level);

    static void ToggleFrameRate();  // switches between 30 and 60 frames per second
};

std::string GetBuildInformation();

}  // namespace Gushmere::Client
