#pragma once
#include <string>

#include "client/hud/GushmereButton.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The date in the HUD: opens the calendar, shows how much extra time is left, and what was found in this ground.
class CalendarButton : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton, (Engine::Child<Engine::Label>, date), (Engine::Child<Engine::Node>, tip),
                             (Engine::Child<Engine::Node>, extraTimeRoot),
                             (Engine::Child<Engine::Image>, extraTimeFill),
                             (Engine::Child<Engine::Image>, diamondDisplay))

    void Start() override;
    void Update() override;

protected:
    void OnClick() override;

private:
    void ShowFind(const Engine::Sprite* picture);
    void UpdateText();
};

// What giving back the remaining months brings, and what a buyer wants back for them; each on a line of its own.
std::string DescribeReturn(const Level& level);

// What whoever ends his year has to pay for spilt oil, on a line of its own; empty if nothing.
std::string DescribeFine(const Level& level);
// And the bonuses that he gets for the state of his land, each on its line.
std::string DescribeBonuses(const Level& level);
// A question with these lines set apart below it.
std::string AddSums(std::string question, const std::string& lines);

// Whether there are months to give back: none once the last one runs.
bool HasLeaseLeft(const Level& level);

// The months of the lease: those gone are crossed out, those beyond its end are grey. Here the rest of it is given
// back, and a diamond buys days.
class CalendarMenu : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, months), (Engine::Child<Engine::Label>, leaseValue),
                     (Engine::Child<Engine::Button>, withdrawLease), (Engine::Child<Engine::Button>, endNow),
                     (Engine::Child<Engine::Button>, useDiamond), (Engine::Child<Engine::Label>, diamondButtonText),
                     (Engine::Child<Engine::Image>, diamondImage), (float, greyOpacity, 0.35f))

    void Created() override;
    void Enabled() override { Refresh(); }

private:
    void Refresh();
    void ShowMonths();
    void ShowDiamond();
    bool SellsTime() const;  // for a diamond, found or still to be found
    void AskForReturn();
    void AskForEnd();
};

}  // namespace Gushmere::Client
