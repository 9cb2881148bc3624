#pragma once
#include <string_view>

#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// Leads whoever has never sold any oil from one step to the next: a rig, a pipe, a wagon, a buyer. What he has done
// once, on any land, he knows, and hears no more of. Beginners' campaigns have lessons in place of it.
class FirstSteps : public LevelComponent {
public:
    static FirstSteps& Of(Engine::Scene& scene);  // beside the hints

    void Lead();  // now that nobody else speaks
    // He is on his way to his first sale, and has no head for the rest.
    bool IsNeeded() const;
    // Of how to send wagons to a buyer: again after a while, until he does.
    bool MayTellOfBuyers() { return MayTell("Buyer"); }

    void Created() override;

private:
    bool TakesNoHelp() const;  // he has lessons, wants none, or has had them all
    bool Knows(std::string_view step) const;
    void Learn(std::string_view step);
    bool MayTell(std::string_view step);
    void LeadToRig();
    void LeadToPipe();
    bool Holds(std::string_view button) const;  // what it sells
    void WatchHand();
    void ShowWhereToBuild();

    std::string_view told;  // the step that he heard of last
    double toldAt = 0;
    bool wasBare = false;  // a rig, at the last check: he may just be about to drag a pipe
};

}  // namespace Gushmere::Client
