#pragma once
#include "client/foundation/speech/GuyPanel.hpp"
#include "client/guys/GuyAnimation.hpp"
#include "client/town/offers/PlayWagon.hpp"

namespace Gushmere::Client {

// The wagon that takes the player to his land, and who drives it. What she answers stands in offers/PlayWagon.hpp.
class Jill : public Engine::Component {
public:
#define JILL_FIELDS(F)                                                 \
    F(Engine::Child<GuyAnimation>, guy, {})                            \
    F(Engine::Child<Engine::Node>, moveLocation, {}) /* she gets on */ \
    F(Engine::Child<Engine::Node>, coinTarget, {})                     \
    F(Engine::Child<Engine::Node>, buildingPointer, {})                \
    F(std::string, guyID, "jill")                                      \
    F(std::string, coin, "town/start_coin")                            \
    F(float, coinDelay, 0.2f) /* seconds */
    GUSHMERE_FIELDS(JILL_FIELDS)
#undef JILL_FIELDS

    bool StartedLevel = false;  // she is on her way: nothing else can be done

    void Start() override;
    void DisplayPanel();
    void ClosePanel();
    bool IsPanelOpen() const;
    void Confirm();
    void ShowPointer(bool isAllowed);

private:
    void Leave();
    void BeginAnew();
    Engine::Routine CoinAnimation();
    Engine::Routine OpenLoanMenu();

    Engine::Handle<JillPanel> panel;
    StartAnswer answer;
};

}  // namespace Gushmere::Client
