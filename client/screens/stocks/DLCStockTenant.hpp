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

#define DLC_STOCK_TENANT_FIELDS(F)                                                      \
    F(Engine::Child<Engine::Image>, frameImage, {})                                     \
    F(Engine::Child<Engine::Image>, backGround, {})                                     \
    F(Engine::Child<Engine::Image>, topFrame, {})                                       \
    F(const Engine::Sprite*, goldenFrame, nullptr)                                      \
    F(Engine::Child<Engine::Image>, speechBubble, {})                                   \
    F(Engine::Child<Engine::Label>, speechText, {})                                     \
    F(Engine::Child<Engine::Label>, nameText, {})                                       \
    F(Engine::Child<Engine::Label>, moneyText, {})                                      \
    F(Engine::Child<Engine::Label>, shareText, {})                                      \
    F(Engine::Child<Engine::Node>, bezierStart, {})                                     \
    F(Engine::Child<Engine::Node>, bezierTop, {})                                       \
    F(std::vector<Engine::Handle<Engine::Node>>, bezierEndpoints, {}) /* a pile each */ \
    F(Engine::Child<Engine::Node>, flyingStackRoot, {})                                 \
    F(std::string, moneyStackPrefab, "screens/stocks/bundle")                           \
    F(float, stackHeight, 13)
    GUSHMERE_FIELDS(DLC_STOCK_TENANT_FIELDS)
#undef DLC_STOCK_TENANT_FIELDS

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
