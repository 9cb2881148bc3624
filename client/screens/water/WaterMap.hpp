#pragma once
#include <string>
#include <vector>

#include "client/screens/FlyingCoins.hpp"
#include "client/screens/TownScreen.hpp"
#include "client/screens/map/Bidder.hpp"
#include "client/screens/map/Pawn.hpp"
#include "client/screens/map/ProvinceMap.hpp"
#include "client/screens/map/WaterTests.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Before the land auction, the player can pay for test drills, which show how much water the chosen lands have.
class WaterMap : public TownScreen {
public:
    GUSHMERE_MEMBERS((Engine::Child<ProvinceMap>, map), (Engine::Child<Engine::Touchable>, mapRect),
                     (Engine::Child<Engine::Button>, closeButton), (Engine::Child<Engine::Button>, confirmButton),
                     (Engine::Child<Engine::Label>, confirmButtonText), (Engine::Child<Engine::Label>, introText),
                     // The labels with the prices of this year's test drills.
                     (std::vector<Engine::Handle<Engine::Label>>, drillPriceTexts),
                     (Engine::Child<Bidder>, playerPortrait), (Engine::Child<FlyingCoins>, coins),
                     (Engine::Child<Engine::Node>, pawnContainer), (std::string, pawnPrefab, "screens/map/pawn"),
                     (std::string, drillPrefab, "screens/water/drill"),
                     (Engine::Color, priceColor, {0.18f, 0.1f, 0.07f, 1}),
                     (Engine::Color, chosenPriceColor, {0.71f, 0.28f, 0.18f, 1}), (float, DrillAnimationTime, 1.5f))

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
    void StopNoise() { GetApp().Audio.Stop(noise, 0.2f); }

    std::vector<Engine::Handle<AuctionEstate>> selectedEstates;  // in the order in which they will be drilled
    bool isDrilling = false;
    Engine::VoiceId noise = 0;
};

}  // namespace Gushmere::Client
