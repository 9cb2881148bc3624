#pragma once
#include <optional>

#include "client/hud/BuyButton.hpp"
#include "client/level/NoMoneyBar.hpp"
#include "client/level/RequireInScene.hpp"
#include "client/level/views/PanelHighlight.hpp"
#include "client/level/views/ScannerViews.hpp"

namespace Gushmere::Client {

// Places the objects that BuyButtons sell. A preview at the pointer shows whether the object fits and is affordable;
// the object is bought when the finger is lifted. During a touch, there is also an area where the object can be dropped
// to cancel.
class GhostPlacement : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, ghost), (Engine::Child<Engine::Node>, ghostWords),
                     (Engine::Child<Engine::Label>, ghostPrice),
                     // Marks an invalid position with a cross, because some players can't distinguish the preview's red
                     // colour.
                     (Engine::Child<Engine::Node>, refusal), (Engine::Child<ScannerGhostDrawer>, circle),
                     (Engine::Child<PanelHighlight>, panel), (Engine::Child<NoMoneyBar>, noMoneyBar))

    // Returns the component "placement" in the scene's layout.
    static GhostPlacement& Of(Engine::Scene& scene) { return RequireInScene<GhostPlacement>(scene, "placement"); }

    BuyButton* FindPlacing();
    bool IsTooExpensive() const { return isTooExpensive; }  // whether the player can't pay for the held object
    void DragWithTouch(int touch);  // Places the object where this finger is lifted. Used for drags from the toolbar.
    void Created() override;
    void Update() override;

private:
    bool IsInBand(const BuyButton& button, Engine::Vec2 finger) const;
    // Returns the text key of the reason why the object can't be placed here, or null if it can.
    const char* GetRefusal(const BuyButton& button, Engine::Vec2 finger) const;
    const char* FindRoomBeside(const BuyButton& button, GamePosition at) const;
    void Show(const BuyButton& button, Engine::Vec2 finger, bool canPlace);
    void ExplainInvalidPlace(const BuyButton& button, Engine::Vec2 finger, bool fits);
    void HandleTouches(BuyButton& button);
    void OfferCancel();
    void ExplainEmptySelection();

    std::vector<Engine::Handle<BuyButton>> buttons;
    bool isTooExpensive = false;
    Engine::Vec2 crossedAt;
    float crossedSeconds = 0;
    std::optional<int> placingTouch;  // the finger that holds the object
    bool isCarried = false;           // whether the object was dragged from the HUD
    bool isCovered = false;           // whether a menu is open
    float heldSeconds = 0;
    Engine::Handle<BuyButton> lastPlacing;  // the last selected button
    double lastHeld = 0;
    double lastInSeries = 0;  // the time of the last click that placed an object, or tried to
    Engine::Handle<Engine::Node> cancelTarget;
};

}  // namespace Gushmere::Client
