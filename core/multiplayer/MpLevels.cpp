#include "base/Log.hpp"
#include "core/campaign/ConfigEdits.hpp"
#include "core/campaign/RivalAI.hpp"
#include "core/multiplayer/MpCampaign.hpp"

namespace Gushmere::Multiplayer {
namespace {

std::vector<int32_t> IDsOf(std::span<const SaloonOffer> offers) {
    std::vector<int32_t> ids;
    for (const SaloonOffer& offer : offers) ids.push_back(offer.ID);
    return ids;
}

}  // namespace

bool MpCampaign::MaySubmitLevel(const MpPlayer& player) const {
    return player.InGame() && GetPlayerOwnedEstate(player.PlayerID, player.Occasion) &&
           (GetStocks(player.Occasion) < 1 || StockAuctionWinners.contains(player.Occasion)) &&
           !player.LevelReplays.contains(player.Occasion);
}

SubmitLevelResult MpCampaign::SubmitLevel(int playerID, const Models::SubmitGameModel& replayData,
                                          const std::string& onErrorSavePath) {
    std::optional<LevelCheck> check = BeginSubmission(playerID, replayData);
    if (!check) return {};
    check->Run(onErrorSavePath);
    return EndSubmission(std::move(*check));
}

std::optional<LevelCheck> MpCampaign::BeginSubmission(int playerID, const Models::SubmitGameModel& replayData) const {
    const MpPlayer* player = FindPlayer(playerID);
    if (!player || !MaySubmitLevel(*player)) return std::nullopt;
    const Estate& estate = *GetPlayerOwnedEstate(playerID, player->Occasion);
    LevelCheck check;
    check.playerID = playerID;
    check.userID = player->UserID;
    check.occasion = player->Occasion;
    check.upgrades = player->GetUpgradeNames(player->Occasion);
    check.takenOffers = IDsOf(GetPlayerSaloonOffers(playerID, player->Occasion));
    check.rules = GetLevelConfig(playerID, player->Occasion);
    check.input = estate.ToLevelGenInput(*Campaign);
    check.estatePrice = estate.Price;
    check.replayVersion = ReplayVersion;
    check.submission = replayData;
    return check;
}

SubmitLevelResult MpCampaign::EndSubmission(LevelCheck check) {
    MpPlayer* player = FindPlayer(check.playerID);
    if (!check.accepted || !player || !MaySubmitLevel(*player)) return {};
    const std::vector<SaloonOffer> takenOffers = GetPlayerSaloonOffers(player->PlayerID, player->Occasion);
    // Refuses the result if the user, the level or the rules have changed since the check began.
    if (player->UserID != check.userID || player->Occasion != check.occasion ||
        player->GetUpgradeNames(player->Occasion) != check.upgrades || IDsOf(takenOffers) != check.takenOffers) {
        return {};
    }
    MpCampaignStats::ResolveCampaignStats(*player, check.readings);
    player->LevelReplays[player->Occasion] = {std::move(check.commands), check.submission.ReplayVersion};
    const int profit = check.stats->CalcMoneyEarned();
    if (profit != check.submission.Profit) {
        Base::Log("MpCampaign")
            .Error(
                "Submitted replay validated score {} does not match submitted score {}, using calculated earnings "
                "instead! PlayerID={},PlayerOccasion={}",
                profit, check.submission.Profit, player->PlayerID, player->Occasion);
    }
    if (const int refund = Fix64::FloorToInt(check.stats->LandLeasePayback))
        player->LeaseRefunds.Value[player->Occasion] = refund;
    RecordLevel(*player, profit, takenOffers);
    return {true, std::move(check.stats)};
}

void MpCampaign::RecordLevel(MpPlayer& player, int profit, std::span<const SaloonOffer> takenOffers) {
    const int occasion = player.Occasion;
    player.LevelProfits[occasion] = profit;
    const int debt = Campaign->GetTenantDebt(takenOffers, player.GetLoanUnits(occasion));
    player.AddMoney(int64_t{profit} - debt);
    player.UpdateStat(MpStatKeys::TOTAL_TOWN_LOANS, debt, MpCampaignStatType::Additive);
    player.BankruptOccasions = player.Money < 0 ? player.BankruptOccasions + 1 : 0;
    Estate& estate = *GetPlayerOwnedEstate(player.PlayerID, occasion);
    estate.Profit = profit;
    estate.Occasion = occasion;
    ++player.Occasion;
    player.StartOfOccasionMoney[player.Occasion] = player.Money;
}

void MpCampaign::SubmitLevelAI(MpPlayer& player) {
    if (!player.InGame() || !GetPlayerOwnedEstate(player.PlayerID, player.Occasion) ||
        player.LevelReplays.contains(player.Occasion)) {
        return;
    }
    player.LevelReplays[player.Occasion] = {std::nullopt, MpLevelReplay::ESTIMATED_BY_AI};
    RecordLevel(player, EstimateAIProfit(player), {});
}

int MpCampaign::EstimateAIProfit(const MpPlayer& player) const {
    namespace RivalAI = Gushmere::Campaign::RivalAI;
    const Estate* estate = GetPlayerOwnedEstate(player.PlayerID, player.Occasion);
    if (!estate) {
        Base::Log("MpCampaign").Warn("AI has to own an estate");
        return 0;
    }
    LevelConfig config = Campaign->Config;
    Gushmere::Campaign::LevelAIConfig aiConfig = Campaign->AIConfig;
    for (const CampaignUpgrade* upgrade : GetPlayerOwnedUpgrades(player.PlayerID, player.Occasion)) {
        Gushmere::Campaign::ApplyEdits(config, upgrade->LevelConfigModifiers);
        Gushmere::Campaign::ApplyEdits(aiConfig, upgrade->AIConfigModifiers);
    }
    const Fix64 factor = RivalAI::GetProfitFactor(aiConfig, player.Occasion, Campaign->GetMaxOccasions());
    const int spendings = static_cast<int>(RivalAI::CalculateSpendings(aiConfig, config, estate->Seed) * factor);
    const int earnings =
        static_cast<int>(RivalAI::CalculateEarnings(aiConfig, config, estate->OilSupply, estate->GasSupply,
                                                    estate->WaterSupply, estate->Seed, Fix64::One()) *
                         factor);
    Base::Log("MpCampaign").Trace("AI income earnings {}; spendings {}", earnings, spendings);
    return Raw::Sub(earnings, spendings);
}

}  // namespace Gushmere::Multiplayer
