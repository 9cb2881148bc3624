#pragma once
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// An upgrade's place on the scroll, which stays empty until the tenant owns the upgrade.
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

// Shows all upgrades of the campaign's shops for one tenant. It opens from behind the tenant's card.
// The misspelling of labellDownImage is required.
class InventionScroll : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, categories), (Engine::Child<Engine::Button>, handle),
                     (Engine::Child<Engine::Image>, scrollLabel), (const Engine::Sprite*, labellDownImage),
                     (const Engine::Sprite*, labelUpImage), (std::string, categoryTemplate, "town/cards/category"),
                     (std::string, inventionPrefab, "town/cards/invention"),
                     (float, margin, 80),     // the margin above and below the upgrades
                     (float, closedPos, 30))  // the position of the closed scroll's upper edge

    static constexpr float SCROLL_ANIM_DURATION = 0.45f;

    // Raised with the name of the upgrade under the pointer, and with an empty text when the pointer has left it.
    Base::Event<InventionScroll, std::string> InventionPointed;

    void GenerateInventionTiles(const Campaign::Campaign& campaign);
    void ShowInventions(const std::vector<std::string>& owned, bool pops = false);
    void Reveal(const std::string& invention) { ShowInventions({invention}, true); }
    // Returns whether the scroll already shows this upgrade, or has no place for it.
    bool Shows(const std::string& invention) const;

    void Slide(bool opens);
    // Whether the scroll has opened without the player's doing. Clicks then reach what is behind it.
    bool IsAnnouncement = false;
    bool IsOpen() const { return isOpen; }  // also true while the scroll is opening
    bool IsMoving() const { return time < SCROLL_ANIM_DURATION; }

    void Start() override;
    void Update() override;

private:
    struct Category {
        std::string Title;
        Engine::Handle<Engine::Label> CompletedText;
        Engine::Handle<Engine::Node> Places;
        std::vector<Engine::Handle<ScrollInvention>> Inventions;
    };
    void AddInvention(const Campaign::CampaignUpgrade& upgrade);
    void UpdateCompletionCounter();

    std::vector<Category> houses;
    bool isOpen = false;
    float out = 0, from = 0;  // the current and the initial position of the animation, from 0 to 1
    float time = SCROLL_ANIM_DURATION;
};

}  // namespace Gushmere::Client
