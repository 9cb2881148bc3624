/*
 * Creates online campaigns and answers questions about their state. A new campaign is built in a
 * fixed order: first estates, seeds and shares, then the seats, the starting estates and the
 * saloon's offers, and finally the first turns of the AIs, which rely on all of these. The queries
 * find players by their ID and estates through WinningEstateBids, and combine what a player owned
 * in a year into the configuration and recording of that level.
 */
#include "core/multiplayer/MpCampaign.hpp"

#include <algorithm>

#include "base/Chance.hpp"
#include "core/campaign/EstateGenerator.hpp"
#include "core/campaign/StockGenerator.hpp"
#include "core/level/Replay.hpp"
#include "core/multiplayer/OnlineSeeds.hpp"
#include "core/multiplayer/RoomLimits.hpp"

namespace Gushmere::Multiplayer {
namespace {

// Hands out the starting estates, but only if there is one for each seat.
void HandOutStartingEstates(MpCampaign& game) {
    const auto isStarting = [](const Estate& estate) { return estate.IsStartingEstate.value_or(false); };
    if (std::ranges::count_if(game.Estates, isStarting) < std::ssize(game.CampaignPlayers)) return;
    for (const MpPlayer& player : game.CampaignPlayers) {
        // The search always succeeds if no starting estate has a tenant yet, because there are at
        // least as many of them as seats and each pass takes one. That is why the iterator is used
        // without a check.
        const auto free = std::ranges::find_if(
            game.Estates, [&](const Estate& estate) { return isStarting(estate) && estate.TenantName.empty(); });
        free->TenantName = player.TenantName;
        // Recorded like a land auction won for a price of 0, so that GetPlayerOwnedEstate also
        // works in the first year.
        game.WinningEstateBids.push_back({player.PlayerID, MpCampaign::STARTING_OCCASION, 0, 0, free->ID});
    }
}

}  // namespace

Models::MpCampaignSettings Limit(Models::MpCampaignSettings settings) {
    // The binding must name every field in its order, so this line has to change with the fields
    // of the settings. The names refer to the copy that is returned.
    auto& [money, difficulty, minutes, name, isWithoutAI] = settings;
    if (money) money = std::clamp(*money, RoomLimits::LeastMoney, RoomLimits::MostMoney);
    // Zero is a value of its own and isn't raised to the shortest turn; negative values become 0
    // as well. A missing value stays missing.
    if (minutes) minutes = *minutes <= 0 ? 0 : std::clamp(*minutes, RoomLimits::ShortestTurn, RoomLimits::LongestTurn);
    return settings;
}

// Each thread has its own source, so campaigns on several threads don't share its state. Assigning
// to the returned reference replaces the source for the current thread only.
SeedSource& OnlineSeeds() {
    thread_local SeedSource source = Base::RandomBits;
    return source;
}

MpCampaign MpCampaign::StartNewCampaign(CampaignPtr campaign, int campaignDefinitionID, int gameID,
                                        std::span<const int32_t> userIDs, std::span<const int32_t> playerIDs,
                                        int numBots, std::optional<int32_t> startingMoney) {
    const SeedSource& draw = OnlineSeeds();
    MpCampaign game;
    game.Campaign = std::move(campaign);
    // Refers to the stored pointer, because the parameter must no longer be read after the move.
    const Gushmere::Campaign::Campaign& definition = *game.Campaign;
    const int occasions = definition.GetMaxOccasions();
    game.CampaignGameID = gameID;
    game.CampaignName = definition.Name;
    game.CampaignDefinitionID = campaignDefinitionID;
    game.CreationDate = DateTime::Now();
    // The limits also apply to the definition's own amount, which is used if no amount is given.
    const int money = std::clamp(startingMoney.value_or(definition.TenantStartingMoney), RoomLimits::LeastMoney,
                                 RoomLimits::MostMoney);
    game.GameSettings.TenantStartingMoney = money;
    // Estates, shares and the offers below draw from the same source one after the other. With a
    // repeatable source, a changed order of the draws would give a different campaign.
    game.Estates = definition.GetEstateGenerator()->GenerateEstates(draw(), draw);
    const std::vector<uint64_t> seeds = SpreadSeeds(game.Estates.size(), draw);
    for (size_t i = 0; i < seeds.size(); ++i) game.Estates[i].Seed = seeds[i];
    game.LevelStocks = definition.GetStockGenerator()->GenerateLevelStocks(draw());

    const auto preferenceCount = static_cast<uint32_t>(definition.AIUpgradePreferences.size());
    const auto seats = static_cast<int>(playerIDs.size());
    for (int i = 0; i < seats; ++i) {
        const auto index = static_cast<size_t>(i);
        MpPlayer& player =
            game.CampaignPlayers.emplace_back(occasions, money, definition.PossibleTenants.at(index).Name);
        player.PlayerID = playerIDs[index];
        // A definition without preferences gets 0, which also avoids a division by zero.
        player.AIUpgradePreference =
            preferenceCount == 0 ? 0 : static_cast<int32_t>(Base::RandomBits() % preferenceCount);
        if (index < userIDs.size()) {
            player.UserID = userIDs[index];
        } else {
            // With 4 seats, 1 user and 2 AIs, seat 0 belongs to the user, seat 1 stays open, and
            // seats 2 and 3 are AIs. If the numbers overlap, users take precedence.
            player.IsBot = i >= seats - numBots;
        }
    }
    if (std::ranges::none_of(game.CampaignPlayers, [](const MpPlayer& player) { return player.UserID == -1; })) {
        game.FillDate = DateTime::Now();
    }
    HandOutStartingEstates(game);
    for (int occasion = 1; occasion <= occasions; ++occasion) {
        game.SaloonOffers[occasion] =
            definition.GenerateSaloonOffers(draw(), definition.GetAreaIndex(occasion), occasion);
    }
    game.DoAiStuff();
    return game;
}

void MpCampaign::FixCompatibilityErrors() {
    for (MpPlayer& player : CampaignPlayers) {
        // Only a completely empty record is filled with zeros; one with any entry stays as it is.
        if (player.LoanUnitsPerOccasion.empty()) {
            for (int occasion = 1; occasion <= Campaign->GetMaxOccasions(); ++occasion) {
                player.LoanUnitsPerOccasion[occasion] = 0;
            }
        }
        // The value -1 stands for no user, as in KickPlayer.
        if (player.OldUserID == 0) player.OldUserID = -1;
    }
}

// ---- Queries

MpPlayer* MpCampaign::FindPlayer(int playerID) {
    const auto found = std::ranges::find(CampaignPlayers, playerID, &MpPlayer::PlayerID);
    return found == CampaignPlayers.end() ? nullptr : &*found;
}
const MpPlayer* MpCampaign::FindPlayer(int playerID) const {
    // The cast is allowed because the other overload changes nothing, and the result is const
    // again.
    return const_cast<MpCampaign*>(this)->FindPlayer(playerID);
}

int MpCampaign::NumPlayersInGame() const {
    return static_cast<int>(std::ranges::count_if(CampaignPlayers, &MpPlayer::InGame));
}

int MpCampaign::GetStocks(int occasion) const {
    if (IsEndgame(occasion)) return FindValue(EndgameStocks, occasion).value_or(0);
    // Occasion 1 is at index 0. Occasion 0 wraps around to the largest index and fails the size
    // check, so the result is 0.
    const auto index = static_cast<size_t>(occasion) - 1;
    return index < LevelStocks.size() ? LevelStocks[index] : 0;
}

Estate* MpCampaign::GetPlayerOwnedEstate(int playerID, int occasion) {
    // TenantName wouldn't be enough here, since a player gains another estate each year; only the
    // winning bid ties an estate to its occasion.
    const auto held = std::ranges::find_if(WinningEstateBids, [&](const MpEstateBid& bid) {
        return bid.PlayerID == playerID && bid.Occasion == occasion;
    });
    return held == WinningEstateBids.end() ? nullptr : &Estates.at(static_cast<size_t>(held->EstateIndex));
}
const Estate* MpCampaign::GetPlayerOwnedEstate(int playerID, int occasion) const {
    return const_cast<MpCampaign*>(this)->GetPlayerOwnedEstate(playerID, occasion);
}

std::vector<SaloonOffer> MpCampaign::GetPlayerSaloonOffers(int playerID, int occasion) const {
    std::vector<SaloonOffer> taken;
    const MpPlayer* player = FindPlayer(playerID);
    const auto offers = SaloonOffers.find(occasion);
    if (!player || offers == SaloonOffers.end()) return taken;
    const auto ids = player->TakenSaloonOffers.find(occasion);
    if (ids == player->TakenSaloonOffers.end()) return taken;
    // The offers are copied in the order of the stored IDs, and an ID without a matching offer is
    // left out.
    for (const int32_t id : ids->second) {
        const auto offer = std::ranges::find(offers->second, id, &SaloonOffer::ID);
        if (offer != offers->second.end()) taken.push_back(*offer);
    }
    return taken;
}

std::vector<const CampaignUpgrade*> MpCampaign::GetPlayerOwnedUpgrades(int playerID, int occasion) const {
    std::vector<const CampaignUpgrade*> owned;
    const MpPlayer* player = FindPlayer(playerID);
    if (!player) return owned;
    const std::vector<std::string> names = player->GetUpgradeNames(occasion);
    // The result follows the order of the definition, not that of the purchases. Its pointers
    // refer to the definition and must not outlive it.
    for (const CampaignUpgrade& upgrade : Campaign->Upgrades) {
        if (std::ranges::find(names, upgrade.Name) != names.end()) owned.push_back(&upgrade);
    }
    return owned;
}

std::optional<int32_t> MpCampaign::GetPlayerOccasionMoney(int playerID, int occasion) const {
    const MpPlayer* player = FindPlayer(playerID);
    return player ? FindValue(player->StartOfOccasionMoney, occasion) : std::nullopt;
}

std::optional<int32_t> MpCampaign::GetPlayerStockAuctionBid(int playerID, int occasion) const {
    const MpPlayer* player = FindPlayer(playerID);
    return player ? FindValue(player->StockAuctionBids, occasion) : std::nullopt;
}

LevelConfig MpCampaign::GetLevelConfig(int playerID, int occasion) const {
    const MpPlayer* player = FindPlayer(playerID);
    // An unknown player gets a configuration without upgrades or offers, not an error.
    return Campaign->CreateMultiplayerLevelConfig(
        player ? player->GetUpgradeNames(occasion) : std::vector<std::string>(),
        GetPlayerSaloonOffers(playerID, occasion));
}

std::unique_ptr<Replay> MpCampaign::GetReplay(int playerID, int occasion) const {
    const MpPlayer* player = FindPlayer(playerID);
    const Estate* estate = GetPlayerOwnedEstate(playerID, occasion);
    if (!player || !estate) return nullptr;
    const auto level = player->LevelReplays.find(occasion);
    if (level == player->LevelReplays.end() || !level->second.LevelCommands) return nullptr;
    // The level is rebuilt from the upgrades and offers of that year and from the campaign's own
    // rule version, since the commands fit only the conditions under which they were recorded.
    return Replay::FromData(OnlineRecording(GetLevelConfig(playerID, occasion), estate->ToLevelGenInput(*Campaign),
                                            *level->second.LevelCommands, ReplayVersion),
                            estate->Price);
}

const Estate* MpCampaign::GetBestFreeEstate(int areaIndex) const {
    const Estate* best = nullptr;
    for (const Estate& estate : Estates) {
        if (estate.AreaIndex != areaIndex || !estate.TenantName.empty()) continue;
        // If several estates have the same supply, the first one in the list is kept.
        if (!best || estate.OilSupply > best->OilSupply) best = &estate;
    }
    return best;
}

}  // namespace Gushmere::Multiplayer
