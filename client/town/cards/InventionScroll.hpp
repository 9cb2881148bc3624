#pragma once
#include <map>
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"
#include "engine/input/Closing.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// One invention's place on a scroll: empty until its tenant owns it. Whoever points at it reads its name.
class ScrollInvention : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, inventionImg), (const Engine::Sprite*, ownedTile))

    static constexpr float INVENTIONTILE_ANIM_DURATION = 0.3f, InventionImageEnlargeSize = 1.3f;

    std::string inventionName;
    void Setup(const std::string& inventName, const Engine::Sprite* inventionSprite);
    void Show(bool pops);
    bool IsShown() const { return inventionImg->GetNode().IsActive(); }

private:
    Engine::Routine Pop();
};

// All that the campaign's houses sell, for one tenant. Rolls up from behind his card.
class InventionScroll : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, categories), (Engine::Child<Engine::Button>, handle),
                     (Engine::Child<Engine::Image>, scrollLabel), (const Engine::Sprite*, labellDownImage),
                     (const Engine::Sprite*, labelUpImage), (std::string, categoryTemplate, "town/cards/category"),
                     (std::string, inventionPrefab, "town/cards/invention"),
                     (float, margin, 80),     // of paper above and below the inventions
                     (float, closedPos, 30))  // of its upper edge; the lower one is there when it is open

    static constexpr float SCROLL_ANIM_DURATION = 0.45f;

    void GenerateInventionTiles(const Campaign::Campaign& campaign);
    void ShowInventions(const std::vector<std::string>& owned);
    void Reveal(const std::string& invention);
    bool Shows(const std::string& invention) const;  // also what has no place here

    void Slide(bool opens);
    bool ClosesOnTouch = false;             // it opened by itself, over what the player may want to reach
    bool IsOpen() const { return isOpen; }  // or about to be
    bool IsMoving() const { return time < SCROLL_ANIM_DURATION; }

    void Start() override;
    void Update() override;

private:
    struct Category {
        std::string Title;
        Engine::Handle<Engine::Label> TitleText, CompletedText;
        Engine::Handle<Engine::Node> Places;
        std::vector<Engine::Handle<ScrollInvention>> Inventions;
    };
    void AddInvention(const Campaign::CampaignUpgrade& upgrade);
    void UpdateCompletionCounter();

    std::vector<Category> houses;
    bool isOpen = false;
    float out = 0, from = 0;  // how far: 0 to 1
    float time = SCROLL_ANIM_DURATION;
    Engine::Closing closing;  // of one that opened by itself: late presses were meant for what lies behind
};

}  // namespace Gushmere::Client
