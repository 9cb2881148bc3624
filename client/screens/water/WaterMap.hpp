#pragma once
#include <string>
#include <vector>

#include "client/screens/FlyingCoins.hpp"
#include "client/screens/TownScreen.hpp"
#include "client/screens/map/Bidder.hpp"
#include "client/screens/map/Pawn.hpp"
#include "client/screens/map/ProvinceMap.hpp"
#include "client/screens/water/WaterTests.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Before the land is shared out, the waterworks drill where the player points, and tell him how wet it is there.
class WaterMap : public TownScreen {
public:
#define WATER_MAP_FIELDS(F)                                                                         \
    F(Engine::Child<ProvinceMap>, map, {})                                                          \
    F(Engine::Child<Engine::Touchable>, mapRect, {})                                                \
    F(Engine::Child<Engine::Button>, closeButton, {})                                               \
    F(Engine::Child<Engine::Button>, confirmButton, {})                                             \
    F(Engine::Child<Engine::Label>, confirmButtonText, {})                                          \
    F(Engine::Child<Engine::Label>, introText, {})                                                  \
    F(std::vector<Engine::Handle<Engine::Label>>, drillPriceTexts, {}) /* one for each of a year */ \
    F(Engine::Child<Bidder>, playerPortrait, {})                                                    \
    F(Engine::Child<FlyingCoins>, coins, {})                                                        \
    F(Engine::Child<Engine::Node>, pawnContainer, {})                                               \
    F(std::string, pawnPrefab, "screens/map/pawn")                                                  \
    F(std::string, drillPrefab, "screens/water/drill")                                              \
    F(Engine::Color, priceColor, {0.18f, 0.1f, 0.07f, 1})                                           \
    F(Engine::Color, chosenPriceColor, {0.71f, 0.28f, 0.18f, 1})                                    \
    F(float, DrillAnimationTime, 1.5f)
    GUSHMERE_FIELDS(WATER_MAP_FIELDS)
#undef WATER_MAP_FIELDS

    void ClickEstate(AuctionEstate& marker);
    void ConfirmDrilling();

    void Created() override;
    void Start() override;
    void Destroyed() override { StopNoise(); }

private:
    WaterTests GetTests() const { return {Data()}; }
    void PlacePawns();
    void Refresh();
    void ShowPrices();
    void UpdateWaterIcons(float progress);
    Engine::Routine Drill();
    void StopNoise();

    std::vector<Engine::Handle<AuctionEstate>> selectedEstates;  // in the order of their drills
    bool isDrilling = false;
    Engine::VoiceId noise = 0;
};

}  // namespace Gushmere::Client
