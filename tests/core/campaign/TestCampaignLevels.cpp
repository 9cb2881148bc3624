/*
 * Checks how a campaign determines a level's rules and how a finished level changes the campaign.
 * The first tests let modifiers from upgrades, deals and characters compete for one value. The
 * others create a level from the campaign, sometimes play it, and hand it to FinishLevel, which
 * books the result.
 */
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/ConfigEdits.hpp"
#include "core/level/Level.hpp"
#include "core/level/Replay.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"

using namespace Gushmere;
using namespace Gushmere::Campaign;

namespace {

// Creates a campaign with the rules of the recorded levels, since the test definitions have no playable ones.
CampaignData PlayableCampaign(const char* name) {
    Gushmere::Campaign::Campaign campaign = Testing::TestCampaign(name);
    campaign.Config = Testing::RecordedRules("classic");
    campaign.DeepModeConfig = Testing::RecordedRules("deep");
    campaign.BonusIslandInput = LevelGenInput::SampleInput(1);
    return Testing::NewCampaign(campaign);
}

SerializableModifier Replace(int value) { return {"replacement", "DowserPrice", Fix32(value), 0}; }

}  // namespace

TEST_CASE("a level's rules: upgrades, then deals, then the character") {
    Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("classic");
    campaign.Upgrades[0].LevelConfigModifiers = {Replace(4)};
    campaign.SaloonOffers[0].LevelModifiers = {{"", "replacement", "DowserPrice", {Fix32(3)}, {Fix32(3)}, 0, false}};
    const auto price = [&](bool saloon, bool character) {
        // The definition is shared by all calls, so the modifier of an earlier call has to be
        // removed.
        campaign.PossibleTenants[1].LevelConfigModifiers.clear();
        if (character) campaign.PossibleTenants[1].LevelConfigModifiers = {Replace(5)};
        CampaignData data = Testing::NewCampaign(campaign);
        data.ActivePlayer().OwnedUpgrades = {campaign.Upgrades[0].Name};
        // The deal is on offer in every case, but it only has an effect once its ID is among the
        // purchased ones.
        data.SaloonOffers = {SaloonOffer(0, campaign.SaloonOffers[0], 0, 0, {}, {Fix32::Zero()})};
        if (saloon) data.ActivePlayer().PurchasedSaloonOfferIDs = {0};
        return static_cast<int>(data.CreateLevelConfig(data.ActivePlayer()).DowserPrice);
    };
    // Each source replaces the same price by its own number, so the result shows which one came
    // last: 4 from the upgrade, 3 from the deal, 5 from the character.
    CHECK(price(false, false) == 4);
    CHECK(price(true, false) == 3);
    CHECK(price(true, true) == 5);
}

TEST_CASE("an online level's rules don't depend on the order of purchases") {
    Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("classic");
    campaign.Upgrades[0].LevelConfigModifiers = {Replace(2)};
    campaign.Upgrades[1].LevelConfigModifiers = {{"multiplier", "DowserPrice", Fix32(5), 0}};
    const std::string first = campaign.Upgrades[0].Name;
    const std::string second = campaign.Upgrades[1].Name;
    // The replacement must come first in both cases: 2 times 5 gives 10, whereas a multiplication
    // before the replacement would leave 2.
    CHECK(campaign.CreateMultiplayerLevelConfig(std::vector{first, second}, {}).DowserPrice == 10);
    CHECK(campaign.CreateMultiplayerLevelConfig(std::vector{second, first}, {}).DowserPrice == 10);
}

TEST_CASE("an online level from before the faster rig became cheaper keeps its effects") {
    Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("classic");
    campaign.Upgrades[0].Name = "rig_speed_2";
    campaign.Upgrades[0].LevelConfigModifiers = {{"settier", "PipeDrillSpeed", Fix32(80), 2}};
    const auto fastest = [&](int second, int third) {
        LevelConfig rules;
        rules.RigSpeedPrice = {Fix32(250)};
        rules.PipeDrillSpeed = {Fix32(14), Fix32(second), Fix32(third)};
        ApplyUpgrades(rules, "mole,rig_speed_2", campaign.Upgrades);
        return static_cast<int>(rules.PipeDrillSpeed[2]);
    };
    // The modifier asks for 80, but with the older speeds 14, 22 and 32 the upgrade has to give
    // 60. The speeds 14, 26 and 42 lead to the modifier's own number.
    CHECK(fastest(22, 32) == 60);
    CHECK(fastest(26, 42) == 80);
}

TEST_CASE("an ordinary level is played and recorded") {
    CampaignData data = PlayableCampaign("classic");
    TenantData& human = data.ActivePlayer();
    CHECK_THROWS(data.CreateCampaignLevel(human, true, true));  // fails, because the player has no estate
    // The estate's ID is also its index in the list, which the next line and the checks below rely
    // on.
    human.CurrentEstateID = 2;
    data.Estates[2].Price = 3000;
    human.Dynamites = 4;
    const auto level = data.CreateCampaignLevel(human, true, true);
    CHECK(level->Data().EstatePrice == 3000);
    CHECK(level->Data().Money == data.ActivePlayerLevelStartingMoney());
    CHECK(level->Config().LastMonth == 3);
    REQUIRE(level->BuyRig(Fix32(0)));
    while (!level->Data().Done) level->DoTick();
    level->Replay->LastTick = level->Data().CurrentTick;

    // The balance is read before FinishLevel, which adds the level's profit to it rather than the
    // money that the level ended with.
    const int money = human.Money();
    const int profit = level->Stats->CalcMoneyEarned();
    data.FinishLevel(*level);
    CHECK(human.Money() == money + profit);
    CHECK(data.Occasion == 2);
    CHECK(data.Estates[2].Played());
    CHECK(human.Dynamites == 4 + static_cast<int>(data.Campaign->FreeDynamitePerLevel));
    CHECK(data.TotalCampaignStats->SpentOnRig == level->Stats->SpentOnRig);

    const auto replay = Replay::FromData(level->Replay, 3000);
    // Playing the record again must give the same profit, which requires that a level's course
    // depends on nothing but its record.
    replay->DoTicksUntilLevelDone();
    CHECK(replay->Level().Stats->CalcMoneyEarned() == profit);
}

TEST_CASE("a deep level doesn't end the year, and each attempt differs") {
    CampaignData data = PlayableCampaign("underground");
    TenantData& human = data.ActivePlayer();
    CHECK_THROWS(data.CreateCampaignDeepModeLevel(human, false, true));  // a campaign's first year has no deep level
    data.Occasion = 2;
    const auto first = data.CreateCampaignDeepModeLevel(human, false, true);
    // Both levels are created before either is finished, so creating one must already change the
    // seed of the next. Leaving a level and starting again therefore doesn't bring back the same
    // one.
    const auto second = data.CreateCampaignDeepModeLevel(human, false, true);
    CHECK(first->Data().SourceDeepModeLevelGenInput->Seed != second->Data().SourceDeepModeLevelGenInput->Seed);
    data.FinishLevel(*second);
    CHECK(data.Occasion == 2);
    // One finished deep level uses up the chance for this year.
    CHECK_THROWS(data.CreateCampaignDeepModeLevel(human, false, true));
}

TEST_CASE("the bonus island doesn't count as a year") {
    CampaignData data = PlayableCampaign("classic");
    const uint64_t seed = data.CurrentSeed;
    const auto level = data.CreateBonusIslandLevel(data.ActivePlayer(), false, true);
    // The seed changes when the level is created, not when it is finished.
    CHECK(data.CurrentSeed != seed);
    data.FinishLevel(*level);
    CHECK(data.Occasion == 1);
    CHECK(data.BonusIslandPlayed);
    CHECK_FALSE(data.IsPlayingBonusIsland);
}
