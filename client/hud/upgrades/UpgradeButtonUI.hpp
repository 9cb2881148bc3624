#pragma once
#include <functional>
#include <string>

#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// What the floating button offers. All of it is asked anew each frame, so text and price are always true.
struct UpgradeButtonConfig {
    std::function<std::string()> Description;
    std::function<double()> Price;       // below 0: it has none, and can't be bought now
    std::function<bool()> BuyCallback;   // false if the level refused: the offer stays
    std::function<bool()> IsOffered;     // the button closes with what it speaks of
    Engine::Handle<Engine::Node> Owner;  // so it does when this is gone
    // Where it points: at the owner, or at a place of the world.
    std::optional<Engine::Vec2> TargetPosition{};
};

// What an offer brings, in percent: the text's "percent".
std::string DescribeGain(std::string_view key, Fix32 now, Fix32 then);

// The one button that floats over the level and sells what was tapped: an upgrade of a rig, a silo, a pipe, the wagons.
// A second tap on what it points at buys as well. A tap beside both closes it.
//
//   UpgradeButtonUI::Of(GetScene()).Show(config);
class UpgradeButtonUI : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, floating), (Engine::Child<Engine::Label>, buttonText),
                     (Engine::Child<Engine::Node>, arrowDown), (Engine::Child<Engine::Node>, arrowUp),
                     (float, distance, 44),    // from what it points at
                     (float, barHeight, 130))  // of the HUD, which it keeps off

    static UpgradeButtonUI& Of(Engine::Scene& scene);  // the scene's layout has one, "upgrades"

    void Show(UpgradeButtonConfig offer);
    void Hide();
    bool IsShown() const { return floating->GetNode().IsActive(); }
    // Whether the last press came while the button had been pointing at this for a while.
    bool WasOffering(const Engine::Node& owner) const { return offeredAtPress == &owner; }

    void Created() override;
    void Update() override;

private:
    void NotePress();
    bool IsTouchedBeside() const;
    void Refresh();
    void Place();
    void KeepOffWells();
    bool IsUnderSpeech() const;
    void KeepOffBuyers();
    void Beckon();
    void Buy();
    UpgradeButtonConfig config;
    Engine::Handle<Engine::Node> offeredAtPress;
    float shownSeconds = 0;
    bool isNew = false;    // the touch that opened it doesn't close it
    bool isUnder = false;  // what it points at
    float slide = 0;       // aside of it, from -1 to 1
};

}  // namespace Gushmere::Client
