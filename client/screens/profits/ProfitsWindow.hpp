#pragma once
#include <vector>

#include "client/screens/TownScreen.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// One player's profit of the last year, as a stack of up to MAXSTACKS banknotes with the player's card above it. After
// a deep level, the card is higher if the player has reached a great depth. Refunds for returned land don't count.
struct ProfitStack {
    int Amount = 0;  // the displayed amount
    int Depth = -1;  // the depth reached in the deep level; -1 if there was none
    int Bills = 0;
    int Height = 0;  // the number of banknotes below the profit card
};
std::vector<ProfitStack> CountProfits(const Campaign::CampaignData& data, int refund = 0);

// Shows all results after a level.
class ProfitsWindow : public TownScreen {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, title), (Engine::Child<Engine::Node>, tenants),
                     (Engine::Child<Engine::Button>, close), (std::string, column, "screens/profits/column"),
                     (std::string, bill, "screens/profits/bill"))

    static constexpr int MAXSTACKS = 13;
    static constexpr float STACKTIME = 1.5f, YOFFSET = 18, STACKJIGGLE = 10;

    bool HidesStreet() const override { return false; }
    void Start() override;

private:
    Engine::Routine StackMoney(Engine::Node& pile, int bills);
    Engine::Routine WaitForStacks(std::vector<ProfitStack> stacks);
    void ShowNotes(Engine::Node& card, int price, int refund, int loan);
    void FillCard(Engine::Node& card, size_t tenant, const ProfitStack& stack);
    size_t stacksDone = 0;
};

}  // namespace Gushmere::Client
