#pragma once
#include <functional>
#include <string>

#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Describes an offer that the level's upgrade button shows. The functions are called in each frame, so text and price
// are always up to date.
struct UpgradeButtonConfig {
    std::function<std::string()> Description;
    std::function<double()> Price;       // below 0: not for sale at the moment
    std::function<bool()> BuyCallback;   // returns false if the level refused; the offer then stays open
    std::function<bool()> IsOffered;     // the button closes when this returns false
    Engine::Handle<Engine::Node> Owner;  // if this node is destroyed, the button closes
    bool IsSilo = false;  // silos refuse with the sound of an invalid place, also if the player can't pay
    // The position in the world that the button points at. If it isn't set, the button points at Owner.
    std::optional<Engine::Vec2> TargetPosition{};
};

// Returns the improvement from `now` to `then` in percent.
std::string CalcGain(Fix32 now, Fix32 then);
// Returns the text with this key, with that improvement.
std::string DescribeGain(std::string_view key, Fix32 now, Fix32 then);

// A floating button that sells an upgrade for the object that the player has clicked: a rig, a silo, a pipe or the
// wagons. Only a click on the button itself buys; a click elsewhere closes it.
//
//   UpgradeButtonUI::Of(GetScene()).Show(config);
class UpgradeButtonUI : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, floating), (Engine::Child<Engine::Label>, buttonText),
                     (Engine::Child<Engine::Node>, arrowDown), (Engine::Child<Engine::Node>, arrowUp),
                     (float, distance, 44),    // the distance between the button and its target
                     (float, barHeight, 130))  // the height of the toolbar, which the button must not cover

    // Returns the component "upgrades" in the scene's layout.
    static UpgradeButtonUI& Of(Engine::Scene& scene) { return RequireInScene<UpgradeButtonUI>(scene, "upgrades"); }

    void Show(UpgradeButtonConfig offer);
    void Hide();
    bool IsShown() const { return floating->GetNode().IsActive(); }

    void Created() override;
    void Update() override;

private:
    bool IsPressedOutside() const;
    void Refresh();
    void Place();
    size_t CountOffersUnder() const;
    bool IsOverMark() const;
    void MoveOffMarks();
    void MoveOffWells();
    void MoveOffBuyers();
    void Highlight();
    void Buy();
    UpgradeButtonConfig config;
    float shownSeconds = 0;
    bool isNew = false;    // true in the first frame, so that the click that opened the button doesn't close it
    bool isUnder = false;  // whether the button is below its target
    float slide = 0;       // the horizontal offset, from -1 to 1
};

}  // namespace Gushmere::Client
