/*
 * Plays an online campaign through the server's endpoints. Each call of Act asks for the current
 * status and performs one step that is still due: first the offer for land, then the one for
 * stocks, then the level. Since progress is read from the server each time, only the campaign's
 * definition is kept between calls. ReadCampaign and CheckBooks use the stored record instead, so
 * that tests can compare it with what the players did.
 */
#include "tests/server/CampaignPlayer.hpp"
#include "tests/Test.hpp"

#include <algorithm>
#include <set>

#include "core/campaign/CampaignData.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/EstateGenerator.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "server/store/Tables.hpp"
#include "tests/core/multiplayer/Game.hpp"

namespace Gushmere::Testing {

// Extends a copy, because Game is sent with other requests too. For game 12, With("occasion", 3)
// gives game=12 and occasion=3.
Multiplayer::Parameters CampaignPlayer::With(std::string name, int value) const {
    Multiplayer::Parameters parameters = Game;
    parameters.emplace_back(std::move(name), std::to_string(value));
    return parameters;
}

Campaign::CampaignPtr CampaignPlayer::GetDefinition() {
    if (definition) return definition;
    // The constructor puts the game's id first in Game. This endpoint expects it under another
    // name.
    const auto info = Player.Ask(Endpoints::GetActiveGame, {{"id", Game[0].second}});
    const auto text = Player.Ask(Endpoints::GetCampaignDefinitionByName,
                                 {{"name", info.CampaignName}, {"version", std::to_string(info.CampaignVersion)}});
    const auto rules = Player.Ask(Endpoints::GetLevelConfig, {{"id", std::to_string(text.LevelConfigID)}});
    auto campaign = Campaign::ReadCampaign(text.CampaignDefinition);
    // The definition's text comes without the level rules, which are requested by their id. They
    // must be added before the campaign is shared as const.
    campaign.Config = FromJson<LevelConfig>(rules.LevelConfig);
    return definition = std::make_shared<const Campaign::Campaign>(std::move(campaign));
}

std::optional<Models::SubmitGameModel> CampaignPlayer::PlayLevel(std::string_view style) {
    // Uses Try because a refusal is normal here: the level may not be available yet.
    const WebAnswer estate = Player.Try(Endpoints::GetCurrentEstateLevelConfig, Game, Multiplayer::Nothing());
    if (estate.Status != 200) return std::nullopt;
    auto input = FromJson<Models::LevelInputConfig>(estate.Body);
    const auto now = Player.Ask(Endpoints::GetOccasionData, Game);
    // The server lists taken offers only by id. The id leads to the offer, and the offer's name to
    // its definition, which is needed to rebuild the offer for this area.
    std::vector<Campaign::SaloonOffer> taken;
    for (const int32_t id : now.PlayerTakenSaloonOffers) {
        const auto offer = std::ranges::find(now.SaloonOffers, id, &Models::SaloonOffer::ID);
        const auto& offers = GetDefinition()->SaloonOffers;
        const auto known = std::ranges::find(offers, offer->DefinitionName, &Campaign::SaloonOfferDefinition::Name);
        taken.push_back(offer->ToOffer(*known, input.CampaignAreaIndex));
    }
    const auto level =
        Campaign::CampaignData(GetDefinition())
            .CreateMultiplayerCampaignLevel(input.ToLevelGenInput(*GetDefinition()), input.Price,
                                            now.PlayerOwnedUpgrades, taken, true, true, Campaign::TenantData());
    Models::SubmitGameModel submission;
    submission.Profit = Gushmere::PlayLevel(*level, *FindPlayStyle(style));
    // Must come before the commands are encoded, or the submission would lack what this stores.
    level->StoreWagonAssignmentCommands();
    submission.ReplayCommandsBase64 = ToBase64(level->Replay->Commands);
    submission.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    return submission;
}

std::vector<Campaign::DesiredBid> CampaignPlayer::ChooseLand(int bid) {
    const auto now = Player.Ask(Endpoints::GetOccasionData, Game);
    std::set<int> sold;
    for (const auto& estate : now.AuctionedEstates) sold.insert(estate.EstateIndex);
    std::vector<Campaign::DesiredBid> bids;
    const int area = GetDefinition()->GetAreaIndex(now.PlayerOccasion);
    // Any seed will do, since the estates have the same positions in every game.
    for (const auto& estate : GetDefinition()->GetEstateGenerator()->GenerateEstates(uint64_t{0})) {
        // Makes at most one bid per player of the campaign, numbered from 0 in the order of the
        // estates.
        if (std::ssize(bids) == GetDefinition()->NumPlayers) break;
        if (estate.AreaIndex == area && !sold.contains(estate.ID)) {
            bids.push_back({estate.ID, bid, static_cast<int>(bids.size())});
        }
    }
    return bids;
}

bool CampaignPlayer::Act() {
    const auto status = Player.Ask(Endpoints::GetCampaignStatus, Game);
    const auto own = std::ranges::find(status.PlayerStatuses, Player.ID, &Models::PlayerStatus::UserID);
    // A knockout occasion below 1 means that the player is still in the game. With fewer than two
    // such players, the game is over.
    const auto isIn = [](const auto& player) { return player.KnockoutOccasion < 1; };
    if (own == status.PlayerStatuses.end() || !isIn(*own) || std::ranges::count_if(status.PlayerStatuses, isIn) < 2) {
        return false;
    }
    const int last = GetDefinition()->GetMaxOccasions();
    // After the last occasion there is no land offer. If the last is 10 and the player is at 11,
    // only the stock offer and the level remain.
    if (own->PlayerOccasion <= last && own->LatestLandOccasion < own->PlayerOccasion) {
        // Refusal returns "200" if the server accepted the request. If the high bid is refused,
        // the default bid is tried.
        const bool isRich = Player.Refusal(Endpoints::OfferOnEstates, Game, {ChooseLand(3000)}) == "200";
        if (!isRich) Player.Ask(Endpoints::OfferOnEstates, Game, {ChooseLand()});  // possible even without money
        return true;
    }
    if (own->LatestStockOccasion < own->PlayerOccasion) {
        const int money = Player.Ask(Endpoints::GetOccasionData, Game).PlayerMoney;
        const auto auction = With("occasion", own->PlayerOccasion);
        // Bids a third of the money, but at least 1: 1000 gives 333, and a debt gives 1. If that
        // is refused, 1 is offered.
        if (Player.Refusal(Endpoints::StockAuctionOffer, auction, {std::max(1, money / 3)}) == "200") return true;
        Player.Ask(Endpoints::StockAuctionOffer, auction, {1});
        return true;
    }
    const auto level = PlayLevel(Style);
    if (level) Player.Ask(Endpoints::SubmitReplay, With("occasion", own->PlayerOccasion), *level);
    return level.has_value();
}

Multiplayer::MpCampaign ReadCampaign(const TestServer& server, int game) {
    auto db = server.OpenStore();
    // Throws if the game isn't stored. The definitions are loaded through the same connection,
    // which must therefore stay open until the campaign is read.
    return Multiplayer::MpCampaign::FromStoredText(db.Find<Server::GameRecord>("WHERE ID = ?", game).value().Record,
                                                   [&](int id) { return server.Game->Definitions.Get(db, id); });
}

void CheckBooks(const Multiplayer::MpCampaign& campaign) {
    for (const auto& player : campaign.CampaignPlayers) {
        CAPTURE(campaign.CampaignOccasion);
        CAPTURE(player.PlayerID);
        // Players who have left the game are skipped. For the others, the money must equal the sum
        // computed from the records.
        if (player.InGame()) CHECK(player.Money == ComputeRecordedMoney(campaign, player));
    }
}

}  // namespace Gushmere::Testing
