#pragma once
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/guys/GuyAnimation.hpp"
#include "client/town/offers/PlayWagon.hpp"

namespace Gushmere::Client {

// Jill drives the wagon that takes the player to their land. Her answers are in offers/PlayWagon.hpp.
class Jill : public Engine::Component {
public:
    // moveLocation: where the driver boards the wagon; moveLocationEndGame: where she sees the last train off
    GUSHMERE_MEMBERS((Engine::Child<GuyAnimation>, guy), (Engine::Child<Engine::Node>, moveLocation),
                     (Engine::Child<Engine::Node>, moveLocationEndGame), (Engine::Child<Engine::Node>, coinTarget),
                     (Engine::Child<Engine::Node>, buildingPointer), (Engine::Child<Engine::Node>, buildingNametag),
                     (std::string, guyID, "jill"), (std::string, coin, "town/start_coin"),
                     (float, coinDelay, 0.2f))  // in seconds

    bool StartedLevel = false;  // whether the wagon is leaving for the level, which blocks other actions

    void Start() override;
    void DisplayPanel();
    void ClosePanel();
    bool IsPanelOpen() const { return panel && panel->GetNode().IsActive(); }
    void Confirm();
    void ComeBack();  // brings the wagon back; must be called if the land can't be opened
    void ShowPointer(bool isAllowed);

private:
    void RestartCampaign();
    void ChooseRouteText(const TownState& town, const StartAnswer& way);
    void PlacePanel();
    Engine::Routine CoinAnimation();
    Engine::Routine OpenLoanMenu();

    Engine::Handle<JillPanel> panel;
    StartAnswer answer;
    Engine::Vec2 home;
};

}  // namespace Gushmere::Client
