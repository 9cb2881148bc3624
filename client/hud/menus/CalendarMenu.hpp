#pragma once
#include <string>

#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Lists what the player receives and has to pay back when returning the land now, one amount per line.
std::string DescribeReturn(const Level& level);

// Describes the fine for spilt oil that is due if the player ends the year now; empty if there is none.
std::string DescribeFine(const Level& level);
// Lists the bonuses that the player gets for the state of the land, one per line.
std::string DescribeBonuses(const Level& level);
// Returns the question with these lines below it.
std::string AppendAmounts(std::string question, const std::string& lines);

// Returns whether the player can still return unused months of the lease. This isn't possible in the last month.
bool HasLeaseLeft(const Level& level);

// Shows the months of the lease: past ones are crossed out, and those after its end are grey. The player can return the
// remaining months or buy extra days for a diamond.
class CalendarMenu : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, months), (Engine::Child<Engine::Label>, leaseValue),
                     (Engine::Child<MoneyCounterDisplay>, displayLeaseValue),
                     (Engine::Child<Engine::Button>, withdrawLease), (Engine::Child<Engine::Button>, endNow),
                     (Engine::Child<Engine::Button>, useDiamond), (Engine::Child<Engine::Label>, diamondButtonText),
                     (Engine::Child<Engine::Image>, diamondImage), (float, greyOpacity, 0.35f))

    void Created() override;
    void Enabled() override { Refresh(); }

private:
    void Refresh();
    void ShowMonths();
    void ShowDiamond();
    bool OffersExtension() const;  // whether to show the offer of extra days, which cost a diamond
    void ConfirmLeaseReturn();
    void ConfirmLevelEnd();
};

}  // namespace Gushmere::Client
