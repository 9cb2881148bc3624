#pragma once
#include "client/screens/recaps/LevelRecap.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A player's sheet in the recap of a year's levels: it drops in, shows what he bought, and gets the laurel if he was
// the best.
class RecapTenantUI : public Engine::Component {
public:
    static constexpr size_t MAX_DISPLAYED_UPGRADES = 6;

#define RECAP_TENANT_FIELDS(F)                                 \
    F(Engine::Child<Engine::Node>, sheet, {}) /* what drops */ \
    F(Engine::Child<Engine::Image>, portraitBackground, {})    \
    F(Engine::Child<Engine::Image>, portraitGuy, {})           \
    F(Engine::Child<Engine::Label>, nameText, {})              \
    F(Engine::Child<Engine::Label>, profitText, {})            \
    F(Engine::Child<Engine::Node>, upgradeRoot, {})            \
    F(std::string, upgradePrefab, "screens/recaps/purchase")   \
    F(Engine::Child<Engine::Node>, winnerLaurelRoot, {})       \
    F(Engine::Child<Engine::Node>, winnerBanner, {})           \
    F(float, sheetYStart, 1100)                                \
    F(float, sheetIntroDuration, 0.55f)                        \
    F(float, upgradeAnimDuration, 0.22f)                       \
    F(float, laurelDuration, 0.6f)                             \
    F(Engine::Color, lossColor, {0.66f, 0.1f, 0.08f, 1})
    GUSHMERE_FIELDS(RECAP_TENANT_FIELDS)
#undef RECAP_TENANT_FIELDS

    void Setup(const LevelRecapRow& shown);
    int GetEntry() const { return row.Entry; }
    bool IsWinner() const { return row.IsWinner; }

    // Nothing of it is seen before they are run.
    Engine::Routine DropIn();
    Engine::Routine ShowPurchases();
    Engine::Routine Crown();
    void ShowAll();  // at once

private:
    void AddPurchase(const Engine::Sprite* picture, const std::string& nameKey);
    LevelRecapRow row;
};

}  // namespace Gushmere::Client
