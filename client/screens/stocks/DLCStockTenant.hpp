#pragma once
#include <string>
#include <vector>

#include "core/campaign/TenantData.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Somebody at his place before the stage: what he says, and the money that he throws down for each bid.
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
                     (std::vector<Engine::Handle<Engine::Node>>, bezierEndpoints),  // a pile each
                     (Engine::Child<Engine::Node>, flyingStackRoot),
                     (std::string, moneyStackPrefab, "screens/stocks/bundle"), (float, stackHeight, 13))

    // How many stacks a bid is worth: large ones grow more slowly.
    static int CountStacks(int bid);

    void Setup(const Campaign::TenantData& who, bool isPlayer);
    void UpdateMoney();
    void ShowMessage(const std::string& text);
    void HideMessage() { speaks = false; }
    void SetBid(int bid);
    void ClearStacks() { flyingStackRoot->SetActive(false); }  // paid
    const Campaign::TenantData* GetTenant() const { return tenant; }

    void Update() override;

private:
    Engine::Routine ThrowStacks();
    Engine::Routine Throw(Engine::Node& stack, Engine::Node& pile, Engine::Vec2 end);
    const Campaign::TenantData* tenant = nullptr;
    int stacksToSpawn = 0, stacksSpawned = 0;
    bool speaks = false;
    float spoken = 0;  // 0 to 1, the size of the bubble
    Engine::RoutineHandle throwing;
};

}  // namespace Gushmere::Client
