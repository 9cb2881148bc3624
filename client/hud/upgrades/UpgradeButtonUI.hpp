#pragma once
#include <functional>
#include <string>

#include "client/level/LevelView.hpp"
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
    // The position in the world that the button points at. If it isn't set, the button points at Owner.
    std::optional<Engine::Vec2> TargetPosition{};
};

// Returns the text with this key, with the improvement from `now` to `then` in percent.
std::string DescribeGain(std::string_view key, Fix32 now, Fix32 then);

// A floating button that sells an upgrade for the object that the player has clicked: a rig, a silo, a pipe or the
// wagons. A second click on the object buys the upgrade as well. A click elsewhere closes the button.
//
//   UpgradeButtonUI::Of(GetScene()).Show(config);
class UpgradeButtonUI : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, floating), (Engine::Child<Engine::Label>, buttonText),
                     (Engine::Child<Engine::Node>, arrowDown), (Engine::Child<Engine::Node>, arrowUp),
                     (float, distance, 44),    // the distance between the button and its target
                     (float, barHeight, 130))  // the height of the toolbar, which the button must not cover

    static UpgradeButtonUI& Of(Engine::Scene& scene);  // returns the component "upgrades" in the scene's layout

    void Show(UpgradeButtonConfig offer);
    void Hide();
    bool IsShown() const { return floating->GetNode().IsActive(); }
    // Returns whether the object's upgrade button had already been visible for a while when the player last clicked or
    // tapped.
    bool WasOffering(const Engine::Node& owner) const { return offeredAtPress == &owner; }

    void Created() override;
    void Update() override;

private:
    void NotePress();
    bool IsPressedOutside() const;
    void Refresh();
    void Place();
    void MoveOffWells();
    bool IsUnderSpeech() const;
    void MoveOffBuyers();
    void Highlight();
    void Buy();
    UpgradeButtonConfig config;
    Engine::Handle<Engine::Node> offeredAtPress;
    float shownSeconds = 0;
    bool isNew = false;    // true in the first frame, so that the click that opened the button doesn't close it
    bool isUnder = false;  // whether the button is below its target
    float slide = 0;       // the horizontal offset, from -1 to 1
};

}  // namespace Gushmere::Client
