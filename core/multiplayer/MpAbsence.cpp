/*
 * Keeps a campaign moving when players leave or don't act. A player who leaves either frees the
 * seat or is replaced by an AI. Skipping a turn submits an untouched level and the cheapest bids
 * wherever they are still accepted, counts the missed turn and kicks players above the limit. The
 * slow replays can be run beforehand with PlayUntouchedLevels, and SkipTurn then only has to
 * record them.
 */
#include <algorithm>

#include "base/Log.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/multiplayer/MpCampaign.hpp"

namespace Gushmere::Multiplayer {
namespace {

Models::SubmitGameModel UntouchedLevel() {
    Models::SubmitGameModel untouched;
    untouched.ReplayCommandsBase64 = ToBase64(std::vector<LevelCommand>());
    untouched.ReplayVersion = MpLevelReplay::EMPTY_SUBMISSION;
    return untouched;
}

}  // namespace

// Returns false only if the player ID is unknown. A seat that isn't reset keeps its progress, and
// the AI continues from there.
bool MpCampaign::KickPlayer(int playerID, bool resetIfStartingOccasion, LeaveReason reason) {
    MpPlayer* player = FindPlayer(playerID);
    if (!player) return false;
    if (CampaignOccasion == STARTING_OCCASION && resetIfStartingOccasion) {
        ResetSeat(*player);
        return true;
    }
    player->LeaveReason = reason;
    if (!player->InGame()) return true;  // players who were knocked out keep their results and need no AI
    // The ID must be saved before it is overwritten, since UserID is -1 from here on.
    player->OldUserID = player->UserID;
    player->UserID = -1;
    player->IsBot = true;
    // IsBot is already set for this seat, so the check asks whether a seat that isn't an AI
    // remains. If none does, no turn is played.
    if (!std::ranges::all_of(CampaignPlayers, &MpPlayer::IsBot)) DoAiTurn(*player);
    return true;
}

// Clears the seat for another user, who starts from the beginning on the same estate.
void MpCampaign::ResetSeat(MpPlayer& player) {
    const auto isStarting = [](const Estate& estate) { return estate.IsStartingEstate.value_or(false); };
    for (Estate& estate : Estates) {
        if (!isStarting(estate) || estate.TenantName != player.TenantName) continue;
        estate.Occasion.reset();
        estate.Profit.reset();
    }
    // A bid left in place would make HasBidForLand true, and the next user's first offer would be
    // refused. Its reserved money needs no refund, because the player is created anew below.
    std::erase_if(EstateBids, [&](const MpEstateBid& bid) {
        return bid.PlayerID == player.PlayerID && !isStarting(Estates.at(static_cast<size_t>(bid.EstateIndex)));
    });
    std::erase_if(LevelBadges, [&](const MpLevelBadge& badge) { return badge.PlayerID == player.PlayerID; });
    // The assignment below replaces the whole player, but WinningEstateBids still refers to the
    // seat by this ID.
    const int playerID = player.PlayerID;
    // Only public games free seats, and they always start with the definition's money.
    player = MpPlayer(Campaign->GetMaxOccasions(), Campaign->TenantStartingMoney, player.TenantName);
    player.PlayerID = playerID;
}

bool MpCampaign::ResolveAfkPlayer(int playerID, int maxAfkOccasions) {
    const MpPlayer* player = FindPlayer(playerID);
    // The limit itself is still allowed: with a maximum of 2, the third missed turn in a row leads
    // to the kick.
    if (!player || player->IsBot || player->AfkOccasions <= maxAfkOccasions) return false;
    return KickPlayer(playerID, false, LeaveReason::AfkKicked);
}

std::vector<MpPlayer*> MpCampaign::SkipTurn(int maxAfkOccasions, const std::string& onErrorSavePath,
                                            std::span<const LevelCheck> untouched) {
    constexpr Base::Log log("MpCampaign");
    std::vector<MpPlayer*> kickedPlayers;
    for (MpPlayer& player : CampaignPlayers) {
        if (!player.InGame()) continue;  // knocked out, so nobody waits for this player
        // Copied now, because the automatic steps below may change the player.
        const int occasion = player.Occasion;
        // Remembers the count of missed turns, because automatically played turns must not reset it.
        const int missedBefore = player.AfkOccasions;
        const bool levelPlayed = player.LevelReplays.contains(occasion);
        // All three steps must run, so their results are stored first; joining the calls with ||
        // would skip the bids after a submitted level. The level comes first, because both bids
        // are made for the occasion that the player has then reached.
        const bool submitted = AutoResolveSubmitLevel(player, onErrorSavePath, untouched);
        const bool bidForLand = AutoResolveLandAuctionOffer(player);
        const bool bidForStocks = AutoResolveStockAuctionOffer(player);
        // If nothing was left to do automatically, the player had finished the turn in time.
        if (!submitted && !bidForLand && !bidForStocks) {
            player.AfkOccasions = 0;
            continue;
        }
        player.AfkOnOccasions.push_back(occasion - (levelPlayed ? 1 : 0));
        // The automatic bids may have set the count to 0 through ClearMissedTurns. Starting from
        // the saved value, 2 missed turns become 3 here and not 1.
        player.AfkOccasions = missedBefore + 1;
        // Logged before a kick can replace UserID with -1.
        log.Info("Skipping user: {}", player.UserID);
        // The pointer refers to the seat in CampaignPlayers. After an AI has taken over, the
        // user's ID is found in OldUserID.
        if (ResolveAfkPlayer(player.PlayerID, maxAfkOccasions)) kickedPlayers.push_back(&player);
    }
    return kickedPlayers;
}

std::vector<LevelCheck> MpCampaign::PlayUntouchedLevels(const std::string& onErrorSavePath) const {
    std::vector<LevelCheck> levels;
    for (const MpPlayer& player : CampaignPlayers) {
        // Yields nothing for a player who can't submit a level now, so the result may be shorter
        // than the list of players.
        auto level = BeginSubmission(player.PlayerID, UntouchedLevel());
        if (!level) continue;
        level->Run(onErrorSavePath);
        levels.push_back(*std::move(level));
    }
    return levels;
}

bool MpCampaign::AutoResolveSubmitLevel(const MpPlayer& player, const std::string& onErrorSavePath,
                                        std::span<const LevelCheck> untouched) {
    for (const LevelCheck& level : untouched) {
        // If EndSubmission refuses the prepared level, the level is replayed from scratch below.
        if (level.playerID == player.PlayerID && EndSubmission(level).Succeeded) return true;
    }
    return SubmitLevel(player.PlayerID, UntouchedLevel(), onErrorSavePath).Succeeded;
}

bool MpCampaign::AutoResolveLandAuctionOffer(const MpPlayer& player) {
    const int area = Campaign->GetAreaIndex(player.Occasion);
    std::vector<MpEstateBid> bids;
    for (const Estate& estate : Estates) {
        if (std::ssize(bids) >= Campaign->NumPlayers) break;
        if (estate.AreaIndex != area || !estate.TenantName.empty()) continue;
        // The priority is the size before the insertion, so the estates get 0, 1, 2 and so on in
        // their stored order. At the starting price the offer needs no money of the player's own.
        bids.push_back({player.PlayerID, player.Occasion, Campaign->LandAuctionConfig.BidStart,
                        static_cast<int32_t>(bids.size()), estate.ID});
    }
    return !bids.empty() && MakeLandAuctionOffer(player.PlayerID, bids);
}

bool MpCampaign::AutoResolveStockAuctionOffer(const MpPlayer& player) {
    // An offer of 1 is accepted without a look at the money, so even a player in debt can complete
    // the turn.
    return MakeStockAuctionOffer(player.PlayerID, 1);
}

}  // namespace Gushmere::Multiplayer
