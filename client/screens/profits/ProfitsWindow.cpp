#include "client/screens/profits/ProfitsWindow.hpp"

#include <algorithm>
#include <cmath>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ProfitsWindow);

std::vector<ProfitStack> CountProfits(const Campaign::CampaignData& data, int refund) {
    const bool hasDepths = data.LastDeepModeOccasion >= 1;
    const float worth = data.Campaign->DeepModeConfig.DeepModeDepthRewardMultiplier.Float();
    std::vector<float> profits, depths;
    for (const Campaign::TenantData& tenant : data.Tenants) {
        profits.push_back(tenant.LastProfit);
        depths.push_back(hasDepths ? tenant.LastDepthReached * worth : 0.f);
    }
    profits.front() -= static_cast<float>(refund);
    const float most = std::max(*std::ranges::max_element(profits), *std::ranges::max_element(depths));
    const auto count = [&](float value) {
        return most > 0 ? std::max(0, static_cast<int>(value / most * ProfitsWindow::MAXSTACKS)) : 0;
    };
    std::vector<ProfitStack> stacks;
    for (size_t i = 0; i < profits.size(); ++i) {
        const int bills = std::max(count(profits[i]), profits[i] > 0 ? 1 : 0);
        stacks.push_back({.Amount = static_cast<int>(data.Tenants[i].LastProfit),
                          .Depth = static_cast<int>(std::floor(data.Tenants[i].LastDepthReached)),
                          .Bills = bills,
                          .Height = std::max(bills, count(depths[i]))});
    }
    return stacks;
}

void ProfitsWindow::Start() {
    Listen(close->Clicked, &ProfitsWindow::Leave);
    const Campaign::CampaignData& data = Data();
    const bool wasDeep = data.Occasion == data.LastDeepModeOccasion;
    title->Text = Localization::GetString(wasDeep ? "results" : "profits");
    // Shows no loan or refund after a deep level, because the saved values still belong to the previous year.
    const CampaignSave& save = *CampaignManager::Instance()->CampaignSave;
    const int loan = wasDeep ? 0 : save.LastOccasionDebt;
    const int refund = wasDeep || !save.LastLevelStats ? 0 : Fix64::FloorToInt(save.LastLevelStats->LandLeasePayback);
    const Campaign::Estate* land = Player().GetLastEstate(Data());
    const auto stacks = CountProfits(data, refund);
    for (size_t i = 0; i < stacks.size(); ++i) {
        Node& place = tenants->AddTemplate(column);
        FillCard(*place.Find("card"), i, stacks[i]);
        if (i == 0) ShowNotes(*place.Find("card"), wasDeep || !land ? 0 : land->Price, refund, loan);
        StartRoutine(StackMoney(*place.Find("pile"), stacks[i].Bills));
    }
    StartRoutine(WaitForStacks(stacks));
}

// Shows what the player had paid for the land, which part of the profit was a refund for it, and how much of the profit
// the bank took.
void ProfitsWindow::ShowNotes(Node& card, int price, int refund, int loan) {
    constexpr float Line = 30;
    Node& board = *card.Find("notes");
    std::string text;
    const auto add = [&](const char* key, int amount) {
        if (amount <= 0) return;
        if (!text.empty()) {
            text += "<br>";
            board.SetSize(board.GetSize() + Vec2{0, Line});
            card.SetPosition(card.GetPosition() + Vec2{0, Line});  // otherwise the notes would cover the money
        }
        text += Localization::GetString(key, {"amount", FormatMoney(amount)});
    };
    add("profits_land", price);
    add("profits_refund", refund);
    add("profits_loan", loan);
    board.SetActive(!text.empty());
    board.Find<Label>("text")->Text = text;
}

void ProfitsWindow::FillCard(Node& card, size_t index, const ProfitStack& stack) {
    const Campaign::TenantData& tenant = Data().Tenants[index];
    card.Find("goldFrame")->SetActive(index == 0);
    Label& profit = *card.Find<Label>("profitText");
    profit.Text = FormatMoney(stack.Amount);
    card.Find("depthReachedBoard")->SetActive(stack.Depth >= 0);
    card.Find<Label>("depthReachedText")->Text =
        Localization::GetString("show_depth", {"depth", std::to_string(stack.Depth)});
    const TenantMap* look = TenantMapping::Get().Find(tenant.Name);
    if (!look) return;
    card.Find<Image>("frameImage")->Picture = look->portraitSprite;
    card.Find<Image>("backGround")->Tint = look->tenantColor;
    profit.Tint = tenant.LastProfit < 0 ? Color{0.66f, 0.1f, 0.08f, 1} : look->tenantColor;
}

// Adds the banknotes one by one. Half of them are rotated, and half lie a little to the side.
Routine ProfitsWindow::StackMoney(Node& pile, int bills) {
    Random& random = GetScene().Random;
    co_await Seconds{1};
    for (int i = 0; i < bills; ++i) {
        Node& note = pile.AddTemplate(bill);
        if (random.Chance(0.5f)) {
            note.SetAngle(std::sin(static_cast<float>(i)) * static_cast<float>(random.Range(-1, 2)) * STACKJIGGLE);
        }
        const float shift = random.Chance(0.5f) ? random.Range(-YOFFSET, YOFFSET) : 0;
        note.SetPosition({shift, static_cast<float>(i) * YOFFSET});
        PlaySound(*this, "money/bill", {.Volume = random.Range(0.8f, 1.f), .Pitch = random.Range(0.8f, 1.2f)});
        co_await Seconds{STACKTIME / static_cast<float>(bills)};
    }
    ++stacksDone;
}

// Shows the cards above the banknotes when all stacks are complete.
Routine ProfitsWindow::WaitForStacks(std::vector<ProfitStack> stacks) {
    co_await Until{[this, required = stacks.size()] { return stacksDone == required; }};
    for (size_t i = 0; i < stacks.size(); ++i) {
        Node& card = *tenants->GetChild(i).Find("card");
        card.SetPosition(card.GetPosition() + Vec2{0, static_cast<float>(stacks[i].Height) * YOFFSET});
        card.SetActive(true);
    }
}

}  // namespace Gushmere::Client
