#pragma once
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/guys/GuyAnimation.hpp"
#include "client/town/offers/PlayWagon.hpp"

namespace Gushmere::Client {

// The wagon that takes the player to his land, and who drives it. What she answers stands in offers/PlayWagon.hpp.
class Jill : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<GuyAnimation>, guy), (Engine::Child<Engine::Node>, moveLocation),  // she gets on
                     (Engine::Child<Engine::Node>, coinTarget), (Engine::Child<Engine::Node>, buildingPointer),
                     (std::string, guyID, "jill"), (std::string, coin, "town/start_coin"),
                     (float, coinDelay, 0.2f))  // seconds

    bool StartedLevel = false;  // she is on her way: nothing else can be done

    void Start() override;
    void DisplayPanel();
    void ClosePanel();
    bool IsPanelOpen() const;
    void Confirm();
    void ComeBack();  // the land couldn't be reached
    void ShowPointer(bool isAllowed);

private:
    void Leave();
    void BeginAnew();
    void NameWay(bool leadsToNewBeginning);
    void PlacePanel();
    Engine::Routine CoinAnimation();
    Engine::Routine OpenLoanMenu();

    Engine::Handle<JillPanel> panel;
    StartAnswer answer;
    Engine::Vec2 home;
};

}  // namespace Gushmere::Client
