#pragma once
#include <string_view>

#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"

namespace Gushmere::Client {

// Guides players who have never sold any oil from step to step: a rig, a pipe, a wagon, a buyer. Steps that they have
// done once on any land aren't explained again. Campaigns for beginners have lessons instead.
class FirstSteps : public LevelComponent {
public:
    // Returns the component, which is on the node "hints" in the scene's layout.
    static FirstSteps& Of(Engine::Scene& scene) { return RequireInScene<FirstSteps>(scene, "hints"); }

    void ShowNextHint();  // gives the next hint; call this only while no other text is shown
    // Returns whether the player still has to learn some of the steps to the first sale. Until they know all steps, no
    // other hints are shown.
    bool IsNeeded() const;
    // Returns whether to explain how to send wagons to a buyer now, and counts this as explained. The explanation is
    // repeated at intervals until the player has sent one.
    bool TakeBuyerHint() { return TakeHint("Buyer"); }

    void Created() override;

private:
    bool NeedsNoHints() const;  // true if the player has lessons, had them all, or wants no hints
    bool Knows(std::string_view step) const;
    void Learn(std::string_view step);
    bool TakeHint(std::string_view step);  // returns whether to explain the step now, and counts it as explained
    void ShowHowToBuildRig();
    void ShowHowToDrill();
    bool Holds(std::string_view button) const;  // returns whether the player holds the object that this button sells
    void HintAtSelection();
    void ShowWhereToBuild();

    std::string_view told;  // the step that was explained last
    double toldAt = 0;
    // Whether there was a rig without a pipe at the last check. The hint only appears at the second check, because the
    // player may be about to drag a pipe.
    bool wasBare = false;
};

}  // namespace Gushmere::Client
