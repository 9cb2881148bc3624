#pragma once
#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "client/town/cards/MainStreetTenant.hpp"

namespace Gushmere::Client {

// The tenants' cards along the lower edge of the street, with the player's first. Rivals' purchases are shown one after
// another when nothing else is happening.
class TenantCards : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::string, card, "town/cards/card"), (std::string, coin, "town/start_coin"),
                     (Engine::Handle<Engine::Node>, air),          // the layer in which coins fly
                     (Engine::Handle<Engine::Label>, cursorText))  // names the upgrade under the pointer

    void Start() override;
    void Update() override;

    // Returns whether nobody is speaking and nothing covers the street.
    std::function<bool()> IsCalm = [] { return true; };
    MainStreetTenant& GetCard(int tenant) const { return *cards.at(static_cast<size_t>(tenant)); }
    void SetTakenMoney(int money);  // hides the part of the player's money that is taken to a level
    int GetCount() const { return static_cast<int>(cards.size()); }
    // Hides the card of a tenant who was knocked out or isn't known yet.
    void Hide(int tenant) { GetCard(tenant).GetNode().SetActive(false); }
    void Show(int tenant) { GetCard(tenant).GetNode().SetActive(true); }
    void HideAll();
    void HideAllButPlayer();
    void CloseScrolls();     // closes all scrolls when something else needs the player's attention
    bool IsReading() const;  // whether the player has opened a scroll

    // Animates a change of the player's money: coins fly between the player's card and `place`.
    void ShowMoney(int change, Engine::Node& place);
    // Animates a new possession that flies from `place` to the player's card.
    void ShowPurchase(const Engine::Sprite* picture, Engine::Node& place);

private:
    struct Purchase {
        int Tenant;
        std::vector<std::string> Inventions;
    };
    void Refresh();
    void TakePurchases();
    Engine::Routine RevealPurchases();
    Engine::Routine RevealPurchase(Purchase purchase);
    Engine::Routine FlyCoins(int change, Engine::Handle<Engine::Node> place);

    std::vector<Engine::Handle<MainStreetTenant>> cards;
    std::deque<Purchase> tenantUIUpdateQueue;  // purchases that still have to be shown, including the current one
    Engine::RoutineHandle revealing;
    double pressedAt = 0;  // when the player last pressed anything
};

}  // namespace Gushmere::Client
