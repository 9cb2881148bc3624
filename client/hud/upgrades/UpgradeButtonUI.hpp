#pragma once
#include <functional>
#include <string>

#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Describes an offer for the floating button. The functions are called in each frame, so text and price are always up
// to date.
struct UpgradeButtonConfig {
    std::function<std::string()> Description;
    std::function<double()> Price;       // below 0: not for sale at the moment
    std::function<bool()> BuyCallback;   // returns false if the level refused; the offer then stays open
    std::function<bool()> IsOffered;     // the button closes when this returns false
    Engine::Handle<Engine::Node> Owner;  // the button also closes when this node is gone
    // The position in the world that the button points at. Without it, the button points at the owner.
    std::optional<Engine::Vec2> TargetPosition{};
};

// Describes the improvement in percent, for the text's placeholder "percent".
std::string DescribeGain(std::string_view key, Fix32 now, Fix32 then);

// The one button that floats over the level and sells what was tapped: an upgrade of a rig, a silo, a pipe, the wagons.
// A second tap on what it points at buys as well. A tap beside both closes it.
//
//   UpgradeButtonUI::Of(GetScene()).Show(config);
class UpgradeButtonUI : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, floating), (Engine::Child<Engine::Label>, buttonText),
                     (Engine::Child<Engine::Node>, arrowDown), (Engine::Child<Engine::Node>, arrowUp),
                     (float, distance, 44),    // the distance from its target
                     (float, barHeight, 130))  // the height of the toolbar, which it avoids

    static UpgradeButtonUI& Of(Engine::Scene& scene);  // part of the scene's layout, as "upgrades"

    void Show(UpgradeButtonConfig offer);
    void Hide();
    bool IsShown() const { return floating->GetNode().IsActive(); }
    // Whether the last press came while the button had been pointing at this for a while.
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
    bool isNew = false;    // prevents the click that opened the button from closing it
    bool isUnder = false;  // below its target
    float slide = 0;       // the horizontal offset, from -1 to 1
};

}  // namespace Gushmere::Client
