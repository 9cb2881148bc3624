#pragma once
#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "client/town/cards/MainStreetTenant.hpp"

namespace Gushmere::Client {

// The cards along the street's lower edge, one for each tenant, the player's first. What rivals bought is shown when
// the street is calm, one card after the other.
class TenantCards : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::string, card, "town/cards/card"), (std::string, coin, "town/start_coin"),
                     (Engine::Handle<Engine::Node>, air))  // where coins fly

    void Start() override;

    std::function<bool()> IsCalm = [] { return true; };  // the street: nobody speaks, and nothing covers it
    MainStreetTenant& GetCard(int tenant) const { return *cards.at(static_cast<size_t>(tenant)); }
    void TakeAlong(int money);  // of the player's, on the way to a level
    int GetCount() const { return static_cast<int>(cards.size()); }
    void Hide(int tenant);  // who is out of the race, or not known yet
    void Show(int tenant);
    void HideAll();
    void HideAllButPlayer();
    void CloseScrolls();     // something else wants to be seen
    bool IsReading() const;  // the player has opened one

    // The player's money has changed by so much: coins fly from his card to the place, or back.
    void ShowMoney(int change, Engine::Node& place);
    // Something new flies from the place to his card.
    void ShowPurchase(const Engine::Sprite* picture, Engine::Node& place);

private:
    struct Purchase {
        int Tenant;
        std::vector<std::string> Inventions;
    };
    void Refresh();
    void TakePurchases();
    void ShowAtOnce(int tenant);
    Engine::Routine RevealPurchases();
    Engine::Routine RevealPurchase(Purchase purchase);
    Engine::Routine FlyCoins(int change, Engine::Handle<Engine::Node> place);

    std::vector<Engine::Handle<MainStreetTenant>> cards;
    std::deque<Purchase> tenantUIUpdateQueue;  // the first is being shown, or waits for a calm street
    Engine::RoutineHandle revealing;
};

}  // namespace Gushmere::Client
