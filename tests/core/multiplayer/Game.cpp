/*
 * Sets up reproducible online campaigns, plays their levels and recomputes their accounts. NewGame
 * must come first, as it also resets the process-wide source of seeds and the log that Logged
 * returns. PlayLevel then turns an estate into a finished level and a submission, BidsForLand
 * prepares offers, Store sends the game through its text form, and ComputeRecordedMoney gives a
 * sum to compare with a player's money. Games share constant definitions, which are loaded once.
 */
#include "tests/core/multiplayer/Game.hpp"

#include <algorithm>
#include <iterator>
#include <map>
#include <stdexcept>
#include <utility>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "core/multiplayer/OnlineSeeds.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "core/records/Json.hpp"
#include "tests/folders/Folders.hpp"

namespace Gushmere::Testing {

using namespace Gushmere::Multiplayer;

namespace {

std::string ReadText(const std::string& path) { return Base::ReadText(SourceFolder + "/" + path); }

// Shared by the whole process: NewGame empties it and installs the log handler that fills it.
// References from Logged therefore show the messages of the latest game.
std::vector<std::string> logged;

}  // namespace

const std::vector<std::string>& Logged() { return logged; }

// Calls the overload that takes a level and a play style, not the PlayLevel below, which takes a
// game and a player ID.
void PlaySensibly(Level& level) { PlayLevel(level, *FindPlayStyle("sound")); }

CampaignPtr OnlineDefinition() {
    static const CampaignPtr definition = [] {
        auto campaign = Campaign::LoadCampaign("multiplayer", [](const std::string& path) {
            // Replaces the leading "Configs" by the folder of the test rules: "Configs/a" is read
            // from "tests/core/campaign/rules/a.json".
            return ReadText("tests/core/campaign/rules" + path.substr(std::string_view("Configs").size()) + ".json");
        });
        campaign.Config = FromJson<LevelConfig>(ReadText("data/rules/Configs/level/classic.json"));
        campaign.LevelStartingMoney = 2000;
        return std::make_shared<const Campaign::Campaign>(std::move(campaign));
    }();
    return definition;
}

CampaignPtr ReleasedDefinition(const std::string& name) {
    static std::map<std::string, CampaignPtr> definitions;
    // A new name creates a null entry, which is filled below. If loading throws, the entry stays
    // null and the next call tries again.
    CampaignPtr& definition = definitions[name];
    if (!definition) {
        definition = std::make_shared<const Campaign::Campaign>(Campaign::LoadCampaign(
            name, [](const std::string& path) { return ReadText("data/rules/" + path + ".json"); }));
    }
    return definition;
}

MpCampaign NewGame(int users, int seats, CampaignPtr definition) {
    std::vector<int32_t> userIDs;
    std::vector<int32_t> playerIDs;
    for (int i = 1; i <= users; ++i) userIDs.push_back(100 + i);
    for (int i = 1; i <= seats; ++i) playerIDs.push_back(10 + i);
    // Has to happen before the campaign starts. The generator restarts from 7 for each game, so
    // equal arguments lead to equal seeds.
    OnlineSeeds() = [random = LCPrng::GushmereClassic(7)]() mutable { return random.NextULong(); };
    logged.clear();
    Base::ConfigureLogging([](auto, std::string_view line) { logged.emplace_back(line); }, Base::LogLevel::Warn);
    return MpCampaign::StartNewCampaign(std::move(definition), 1, 5, userIDs, playerIDs, seats - users, {});
}

// Stores the game without its definition, which would be most of the text.
void Store(MpCampaign& game) {
    static const auto nothing = std::make_shared<const Campaign::Campaign>();
    // Takes the definition out before writing. It is put back at the end, or not at all if the
    // comparison throws.
    const CampaignPtr definition = std::exchange(game.Campaign, nothing);
    const std::string text = game.ToStoredText();
    // The reader asks for the definition by a callback and gets the original one, whatever number
    // it passes. It is removed again below so that both texts are written under the same
    // conditions.
    game = MpCampaign::FromStoredText(text, [&](int) { return definition; });
    game.Campaign = nothing;
    if (game.ToStoredText() != text) throw std::runtime_error("Something gets lost when a campaign is stored.");
    game.Campaign = definition;
}

Models::SubmitGameModel PlayLevel(const MpCampaign& game, int playerID, const std::function<void(Level&)>& play) {
    // The player must exist and own an estate for the current occasion, since neither pointer is
    // checked.
    const MpPlayer& player = *game.FindPlayer(playerID);
    const Estate& estate = *game.GetPlayerOwnedEstate(playerID, player.Occasion);
    // Creates the level from the server's message alone, as a real client does.
    auto message = Models::LevelInputConfig::FromLevelGenInput(estate.ToLevelGenInput(*game.Campaign));
    const auto level = Campaign::CampaignData(game.Campaign)
                           .CreateMultiplayerCampaignLevel(message.ToLevelGenInput(*game.Campaign), estate.Price,
                                                           player.GetUpgradeNames(player.Occasion),
                                                           game.GetPlayerSaloonOffers(playerID, player.Occasion), true,
                                                           true, Campaign::TenantData());
    // The callback may stop early; the loop below runs the level to its end in either case.
    play(*level);
    while (!level->Data().Done) level->DoTick();
    // Must come before the replay is encoded, as commands stored later would be absent from the
    // message.
    level->StoreWagonAssignmentCommands();
    Models::SubmitGameModel submission;
    submission.Profit = level->Stats->CalcMoneyEarned();
    submission.ReplayCommandsBase64 = ToBase64(level->Replay->Commands);
    submission.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    return submission;
}

std::vector<MpEstateBid> BidsForLand(const MpCampaign& game, int playerID, int bid) {
    const int occasion = game.FindPlayer(playerID)->Occasion;
    std::vector<MpEstateBid> bids;
    for (const Estate& estate : game.Estates) {
        if (std::ssize(bids) == game.Campaign->NumPlayers) break;
        // Skips estates that are leased or lie outside the area of the player's current occasion.
        if (!estate.TenantName.empty() || estate.AreaIndex != game.Campaign->GetAreaIndex(occasion)) continue;
        // The number of bids so far serves as the priority, which gives 0, 1, 2 and so on without
        // duplicates.
        bids.push_back({playerID, occasion, bid, static_cast<int32_t>(bids.size()), estate.ID});
    }
    return bids;
}

int64_t ComputeRecordedMoney(const MpCampaign& game, const MpPlayer& player) {
    int64_t money = *game.GameSettings.TenantStartingMoney;
    for (const auto& [occasion, profit] : player.LevelProfits) money += profit;
    for (const auto& [occasion, units] : player.LoanUnitsPerOccasion) {
        money += int64_t{units} * game.Campaign->LoanUnitSize;
        const auto offers =
            player.IsBot ? std::vector<SaloonOffer>() : game.GetPlayerSaloonOffers(player.PlayerID, occasion);
        // A loan is paid back with the profit of its occasion. Until that profit is recorded, the
        // borrowed money still counts in full.
        if (player.LevelProfits.contains(occasion)) money -= game.Campaign->GetTenantDebt(offers, units);
    }
    for (const MpUpgradePurchase& purchase : player.OwnedUpgrades) {
        money -= game.Campaign->FindUpgrade(purchase.UpgradeName)->Price;
    }
    for (const auto& [occasion, ids] : player.TakenSaloonOffers) {
        for (const SaloonOffer& offer : game.GetPlayerSaloonOffers(player.PlayerID, occasion)) money -= offer.Price;
    }
    for (const MpEstateBid& won : game.WinningEstateBids) money -= won.PlayerID == player.PlayerID ? won.Bid : 0;
    // Only the highest open bid is reserved, not the sum: bids of 2000 and 3000 hold back 3000.
    // Bids for an occasion whose estate the player already owns no longer count.
    int atStake = 0;
    for (const MpEstateBid& bid : game.EstateBids) {
        const bool open = bid.PlayerID == player.PlayerID && !game.GetPlayerOwnedEstate(player.PlayerID, bid.Occasion);
        if (open) atStake = std::max(atStake, bid.Bid);
    }
    for (const auto& [occasion, bid] : player.StockAuctionBids) {
        const auto winner = game.StockAuctionWinners.find(occasion);
        // A share bid is held back while the auction is undecided and stays paid if the player
        // won. Losers have it returned.
        if (winner == game.StockAuctionWinners.end() || winner->second == player.PlayerID) money -= bid;
    }
    return money - atStake;
}

}  // namespace Gushmere::Testing
