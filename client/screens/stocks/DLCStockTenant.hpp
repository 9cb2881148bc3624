#pragma once
#include <string>
#include <vector>

#include "core/campaign/TenantData.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A bidder in front of the stage, with a speech bubble and a pile of money for each bid.
class DLCStockTenant : public Engine::Component {
public:
    static constexpr float TEXTZOOMDURATION = 0.5f, STACKMOVEDURATION = 0.5f, STACKTHROWDELAY = 0.35f;
    static constexpr int MAXSTACKSPERPILE = 7;

    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, frameImage), (Engine::Child<Engine::Image>, backGround),
                     (Engine::Child<Engine::Image>, topFrame), (const Engine::Sprite*, goldenFrame),
                     (Engine::Child<Engine::Image>, speechBubble), (Engine::Child<Engine::Label>, speechText),
                     (Engine::Child<Engine::Label>, nameText), (Engine::Child<Engine::Label>, moneyText),
                     (Engine::Child<Engine::Label>, shareText), (Engine::Child<Engine::Node>, bezierStart),
                     (Engine::Child<Engine::Node>, bezierTop),
                     // Where the flying money lands, one node for each pile.
                     (std::vector<Engine::Handle<Engine::Node>>, bezierEndpoints),
                     (Engine::Child<Engine::Node>, flyingStackRoot),
                     (std::string, moneyStackPrefab, "screens/stocks/bundle"), (float, stackHeight, 13))

    // Returns how many bundles of money represent a bid. The number grows more slowly for high bids.
    static int CountStacks(int bid);

    void Setup(const Campaign::TenantData& who, bool isPlayer);
    void UpdateMoney();
    void ShowMessage(const std::string& text);
    void HideMessage() { speaks = false; }
    void SetBid(int bid);
    const Campaign::TenantData* GetTenant() const { return tenant; }

    void Update() override;

private:
    Engine::Routine ThrowStacks();
    Engine::Routine Throw(Engine::Node& stack, Engine::Node& pile, Engine::Vec2 end);
    const Campaign::TenantData* tenant = nullptr;
    int stacksToSpawn = 0, stacksSpawned = 0;
    std::vector<int> stacksOnSpot;  // the height of each pile
    size_t spot = 0;                // the pile that is growing
    bool speaks = false;
    float spoken = 0;  // the size of the speech bubble, from 0 to 1
    Engine::RoutineHandle throwing;
};

}  // namespace Gushmere::Client
