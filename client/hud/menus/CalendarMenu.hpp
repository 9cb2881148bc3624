#pragma once
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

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
