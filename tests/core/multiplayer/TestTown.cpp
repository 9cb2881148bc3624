/*
 * Checks the start of a campaign and what a player can do with money outside the levels: buy
 * upgrades, take loans and repay them. Each test has its own game and calls MpCampaign directly.
 * Where a limit matters, the test sets the player's money through the reference from FindPlayer,
 * to land exactly on the limit or one below it.
 */
#include "tests/Test.hpp"
#include "tests/core/multiplayer/Game.hpp"

using namespace Gushmere;
using namespace Gushmere::Multiplayer;

TEST_CASE("a new game seats players, leaves room for others, and adds AIs") {
    // Two users and one AI don't fill the four seats. The third seat stays open, with the user ID
    // -1 but without being an AI, and so FillDate remains unset.
    const int32_t users[] = {1, 2};
    const int32_t seats[] = {20, 21, 22, 23};
    const auto start = [&](std::optional<int32_t> money) {
        return MpCampaign::StartNewCampaign(Testing::OnlineDefinition(), 3, 4, users, seats, 1, money);
    };
    const MpCampaign game = start({});
    CHECK(game.CampaignPlayers[1].UserID == 2);
    CHECK(game.CampaignPlayers[2].UserID == -1);
    CHECK_FALSE(game.CampaignPlayers[2].IsBot);
    CHECK(game.CampaignPlayers[3].IsBot);
    CHECK(game.CampaignPlayers[3].Occasion == 2);  // the AI has already played its level
    CHECK(game.FillDate == DateTime());
    CHECK(game.SaloonOffers.size() == 10);
    for (const MpPlayer& player : game.CampaignPlayers) CHECK(game.GetPlayerOwnedEstate(player.PlayerID, 1));

    // Starting money is limited to the range from 5000 to 100000: 1000 is raised, 250000 is
    // lowered and 30000 is kept.
    const std::pair<int, int> clamped[] = {{1000, 5000}, {250000, 100000}, {30000, 30000}};
    for (const auto& [wanted, given] : clamped) {
        CHECK(start(wanted).CampaignPlayers[0].Money == given);
    }

    auto crowded = *Testing::OnlineDefinition();
    // With three starting positions for four seats, nobody gets an estate, not even the first
    // three players.
    crowded.EstateGeneratorConfig->MultiplayerConfig->StartingEstates = {GamePosition(), GamePosition(),
                                                                         GamePosition()};
    const auto without =
        MpCampaign::StartNewCampaign(std::make_shared<const Campaign::Campaign>(crowded), 3, 4, users, seats, 1, {});
    CHECK(without.WinningEstateBids.empty());
}

TEST_CASE("upgrades require their conditions and their price") {
    MpCampaign game = Testing::NewGame(1);
    // The game shares its definition as const, so the test changes a copy and puts that in its
    // place.
    auto definition = *game.Campaign;
    definition.Upgrades = {{}, {}};
    definition.Upgrades[0].Name = "first";
    definition.Upgrades[0].Price = 3000;
    definition.Upgrades[1].Name = "second";
    definition.Upgrades[1].UpgradeRequirements = {"first"};
    game.Campaign = std::make_shared<const Campaign::Campaign>(definition);
    MpPlayer& player = *game.FindPlayer(11);
    player.Money = 2999;
    // With 2999, one less than the price of "first", these calls fail for four different reasons.
    // The missing prerequisite of "second" is reported although the purchase is otherwise known
    // and the player exists.
    CHECK(game.BuyUpgrade(99, "first") == BuyUpgradeResult::BadPlayerID);
    CHECK(game.BuyUpgrade(11, "third") == BuyUpgradeResult::BadUpgradeName);
    CHECK(game.BuyUpgrade(11, "second") == BuyUpgradeResult::PrerequisitesFailed);
    CHECK(game.BuyUpgrade(11, "first") == BuyUpgradeResult::InsufficientFunds);
    player.Money = 3000;
    CHECK(game.BuyUpgrade(11, "first") == BuyUpgradeResult::Success);
    // Repeating the purchase succeeds, but the player isn't charged again.
    CHECK(game.BuyUpgrade(11, "first") == BuyUpgradeResult::Success);
    CHECK(player.Money == 0);
    // The purchase counts from occasion 1 on, and repeating it has added no second entry.
    CHECK(game.GetPlayerOwnedUpgrades(11, 1).size() == 1);
    CHECK(game.GetPlayerOwnedUpgrades(11, 0).empty());
}

TEST_CASE("loans have a limit and can be repaid in parts") {
    MpCampaign game = Testing::NewGame(1);
    MpPlayer& player = *game.FindPlayer(11);
    const int unit = game.Campaign->LoanUnitSize;
    const int start = player.Money;
    CHECK(game.TakeLoan(11, 0) == TakeLoanResult::InvalidLoanUnitAmount);
    // 21 units exceed the limit even without a loan, and so do 19 and 2 together below. INT32_MAX
    // must be refused as well, although adding to it or multiplying it would overflow 32 bits.
    CHECK(game.TakeLoan(11, 21) == TakeLoanResult::LoanLimitReached);
    CHECK(game.TakeLoan(11, INT32_MAX) == TakeLoanResult::LoanLimitReached);
    CHECK(game.TakeLoan(11, 19) == TakeLoanResult::Success);
    CHECK(game.TakeLoan(11, 2) == TakeLoanResult::LoanLimitReached);
    CHECK(player.Money == start + 19 * unit);
    CHECK(game.RepayLoan(11, 17) == RepayLoanResult::Success);
    // 19 units minus 17 leave 2. A request to repay 5 is reduced to these 2, so it fails with one
    // coin less than 2 units, and takes exactly 2 units otherwise.
    player.Money = 2 * unit - 1;
    CHECK(game.RepayLoan(11, 5) == RepayLoanResult::CannotAfford);
    player.Money = 2 * unit;
    CHECK(game.RepayLoan(11, 5) == RepayLoanResult::Success);
    CHECK(player.Money == 0);
    CHECK(game.RepayLoan(11, 5) == RepayLoanResult::AllLoansRepaid);
    // An amount of 0 is reported as invalid even when no loan is left.
    CHECK(game.RepayLoan(11, 0) == RepayLoanResult::InvalidLoanUnitAmount);
}
