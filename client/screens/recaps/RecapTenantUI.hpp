#pragma once
#include "client/foundation/looks/SheetAnimations.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "client/screens/recaps/RecapPurchases.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A player's sheet in the recap of a year: it drops in, shows the purchases, and gets a laurel wreath for the best
// result.
class RecapTenantUI : public Engine::Component {
public:
    static constexpr size_t MAX_DISPLAYED_UPGRADES = 6;

    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, sheet),  // the player's sheet, which drops into view
                     (Engine::Child<Engine::Image>, portraitBackground), (Engine::Child<Engine::Image>, portraitGuy),
                     (Engine::Child<Engine::Node>, plain),        // visible if the player has no frame
                     (Engine::Child<FrameCosmeticData>, framed),  // visible if the player has a frame
                     (Engine::Child<Engine::Label>, nameText), (Engine::Child<Engine::Label>, profitText),
                     (Engine::Child<Engine::Label>, refundText), (Engine::Child<Engine::Node>, upgradeRoot),
                     (std::string, upgradePrefab, "screens/recaps/purchase"),
                     (Engine::Child<WinnerLaurel>, winnerLaurelRoot), (Engine::Child<Engine::Node>, winnerBanner),
                     (Engine::Child<BadgeStamp>, stampRoot), (Engine::Child<Engine::Particles>, dustParticles),
                     (Engine::Child<Engine::Button>, replayButton), (float, sheetYStart, 1100),
                     (float, sheetIntroDuration, 0.55f), (float, upgradeAnimDuration, 0.22f),
                     (Engine::Color, lossColor, {0.66f, 0.1f, 0.08f, 1}))

    void Setup(const LevelRecapRow& shown);
    int GetEntry() const { return row.Entry; }
    bool IsWinner() const { return row.IsWinner; }
    bool HasStamp() const { return stampRoot->HasStamp(); }

    // Drops the sheet into view. The following animations show its purchases, its stamp and the winner's crown.
    Engine::Routine DropIn();
    Engine::Routine ShowPurchases();
    Engine::Routine PressStamp();
    Engine::Routine Crown();
    void ShowAll();  // shows everything at once, without the animations

private:
    void AddPurchase(const RecapPurchase& purchase);
    void WatchLevel();
    LevelRecapRow row;
};

}  // namespace Gushmere::Client
