#pragma once
#include <vector>

#include "client/screens/TownScreen.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// One player's profit of the last year, shown as a stack of banknotes. The largest profit has MAXSTACKS of them. After
// deep levels, the portraits of players who reached a greater depth are placed higher. Loans and refunds for land don't
// affect the height of the stacks.
struct ProfitStack {
    int Amount = 0;  // the displayed amount
    int Depth = -1;  // -1: no deep level
    int Bills = 0;
    int Height = 0;  // the height of the card above the table, in banknotes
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

    void Start() override;

private:
    Engine::Routine StackMoney(Engine::Node& pile, ProfitStack stack);
    void ShowNotes(Engine::Node& board, int refund, int loan);
    void FillCard(Engine::Node& card, size_t tenant, const ProfitStack& stack);
};

}  // namespace Gushmere::Client
