/*
 * Builds the lines that follow a question about giving back the land. AppendReturnTerms uses
 * DescribeReturn alone, while AppendYearEndTerms also finalizes a copy of the level's stats and
 * adds bonuses, fine and loans from it and the level. The helpers return either an empty string or
 * text in which each line starts with a break, so their results can be joined without separators.
 * Loans taken in town come from the open campaign, which is null in other kinds of game.
 */
#include "client/hud/menus/YearEndTerms.hpp"

#include <algorithm>

#include "client/app/GameKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/BonusTexts.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/level/SpillWatch.hpp"

namespace Gushmere::Client {

static const Campaign::CampaignData* FindOpenCampaign() {
    return GameKind::Now().IsCampaign() ? CampaignManager::Instance()->CampaignData() : nullptr;
}

static std::string DescribeReturn(const Level& level) {
    std::string lines;
    const auto add = [&](const std::string& key, Fix64 amount) {
        // Amounts below 1 get no line, so 0.5 is left out and 1 is shown.
        if (amount >= 1) lines += "<br>" + Localization::GetString(key, {"amount", FormatMoney(amount.Double())});
    };
    add("return_refund", level.LandLeaseValueRemaining());
    // The stats can be missing here, because AppendYearEndTerms calls this without them too.
    // DescribeLoans counts the bonus under the same condition, a sale; change both together.
    if (level.Stats && level.Stats->HasSold()) add("return_bonus", level.EarlyWithdrawalBonus());
    const auto& buyers = level.Data().Companies;
    // The first company's deal decides the wording. Without companies, the right-hand text is
    // used.
    const bool isLeft = !buyers.Empty() && buyers[0].DealTaken;
    add(isLeft ? "return_deal_left" : "return_deal_right", level.CompanyDealRemaining());
    return lines;
}

// Describes the current fine for spilt oil. Oil that is spilt before the land has been cleared will increase it.
static std::string DescribeFine(const Level& level) {
    const double fine = GetSpillageFine(level);
    // A rig counts as spilling once its overflow timer has reached the configured limit.
    const bool spills = std::ranges::any_of(
        level.Data().Rigs, [&](const Rig& rig) { return rig.OverflowTimer >= level.Config().RigTimer; });
    // Without a fine so far, a spilling rig still gets a warning, but without an amount.
    if (fine <= 0) return spills ? "<br>" + Localization::GetString("pause_end_level_spills") : "";
    return "<br>" + Localization::GetString(spills ? "pause_end_level_fine_grows" : "pause_end_level_fine",
                                            {"fine", FormatMoney(fine)});
}

static std::string DescribeBonuses(const LevelStats& result) {
    std::string text;
    for (const ShownBonus& bonus : ListBonuses(result)) {
        if (bonus.IsRefund) continue;
        text += "<br>" + Localization::GetString("return_bonus_of_land",
                                                 {"bonus", bonus.Text, "amount", FormatMoney(bonus.Amount)});
    }
    return text;
}

// Describes the loans that the bank collects at the end of the year, and what is left after that. `result` is the
// level's result if it ended now.
static std::string DescribeLoans(const Level& level, const LevelStats& result) {
    const Campaign::CampaignData* campaign = FindOpenCampaign();
    const bool isYearOver = campaign && !campaign->IsPlayingBonusIsland;  // the island is an additional level
    const int dueInTown = isYearOver ? GetDebtInTown() : 0;
    const double due = TotalDebt(level.Data()).Double() + dueInTown;
    // The open company deal counts against the player. With 500 of lease value, 200 of open deal
    // and a bonus of 50, this gives 350 after a sale and 300 without one.
    const Fix64 returned = level.LandLeaseValueRemaining() - level.CompanyDealRemaining() +
                           (result.HasSold() ? level.EarlyWithdrawalBonus() : Fix64::Zero());
    // In a campaign the player's own money counts, otherwise the money that the level started
    // with.
    const double before = campaign ? campaign->ActivePlayer().Money() : result.StartingMoney.Double();
    const double left = before + result.CalcMoneyEarned() + returned.Double() - dueInTown;
    std::string text;
    if (due > 0) text = "<br>" + Localization::GetString("return_debt", {"amount", FormatPrice(due)});
    if (left >= 0)
        return due > 0 ? text + " " + Localization::GetString("return_left", {"amount", FormatMoney(left)}) : text;
    // Zero stands for no limit, and also keeps the next line from using a null campaign. With a
    // limit of 3, two earlier bankruptcies make this the last (2 + 1 >= 3), but one doesn't.
    const int most = isYearOver ? campaign->Campaign->MaxBankruptOccasions : 0;
    const bool isLastYear = most > 0 && campaign->BankruptOccasions + 1 >= most;
    return text + "<br>" +
           Localization::GetString(isLastYear ? "return_bankrupt" : "return_short", {"amount", FormatPrice(-left)});
}

// The lines already start with a break, so the one added here leaves an empty line below the
// question.
static std::string Append(const std::string& question, const std::string& lines) {
    return lines.empty() ? question : question + "<br>" + lines;
}

bool HasLeaseLeft(const Level& level) { return level.CurrentDate().Month < level.Data().LastMonth; }

// Includes the debt on the bonus island too; DescribeLoans is what leaves it out there.
int GetDebtInTown() {
    const Campaign::CampaignData* campaign = FindOpenCampaign();
    return campaign ? campaign->GetTenantDebt(campaign->ActivePlayer()) : 0;
}

std::string AppendReturnTerms(const std::string& question, const Level& level) {
    return Append(question, DescribeReturn(level));
}

std::string AppendYearEndTerms(const std::string& question, const Level& level) {
    if (!level.Stats) return Append(question, DescribeReturn(level));
    // Finalize works on a copy, so the running level keeps its own stats if the player declines.
    LevelStats result = *level.Stats;
    result.Finalize(level);
    return Append(question,
                  DescribeReturn(level) + DescribeBonuses(result) + DescribeFine(level) + DescribeLoans(level, result));
}

}  // namespace Gushmere::Client
