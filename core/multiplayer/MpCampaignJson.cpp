#include <algorithm>
#include <stdexcept>

#include "core/multiplayer/MpCampaign.hpp"
#include "core/records/JsonFields.hpp"

namespace Gushmere::Multiplayer {
namespace {

void Expect(bool holds, const char* fault) {
    if (!holds) throw std::invalid_argument(std::string("The stored campaign doesn't fit its definition: ") + fault);
}

// Returns whether a count is plausible. The limit is far above any real count, but low enough that sums can't overflow.
bool IsCount(int value) { return value >= 0 && value < 1 << 24; }

// Checks the data on which the campaign's operations rely, and throws if it is invalid.
void CheckPlayable(const MpCampaign& game) {
    const Gushmere::Campaign::Campaign& definition = *game.Campaign;
    Expect(IsCount(game.CampaignOccasion), "the year is out of range.");
    Expect(std::ranges::all_of(game.LevelStocks, IsCount), "a number of shares is out of range.");
    for (const auto& [occasion, stocks] : game.EndgameStocks)
        Expect(IsCount(stocks), "a number of shares in the end game is out of range.");
    for (size_t i = 0; i < game.Estates.size(); ++i) {
        Expect(game.Estates[i].ID == static_cast<int>(i), "the estates are out of order.");
        Expect(static_cast<size_t>(game.Estates[i].AreaIndex) < definition.Areas.size(), "a province is missing.");
    }
    for (const auto* bids : {&game.EstateBids, &game.WinningEstateBids}) {
        for (const MpEstateBid& bid : *bids) {
            Expect(static_cast<size_t>(bid.EstateIndex) < game.Estates.size(), "an estate is missing.");
        }
    }
    for (const MpPlayer& player : game.CampaignPlayers) {
        Expect(player.Occasion >= 1 && IsCount(player.Occasion), "a player's year is out of range.");
        Expect(IsCount(player.Stocks) && IsCount(player.AfkOccasions) && IsCount(player.BankruptOccasions),
               "a player's shares or missed years are out of range.");
        for (const auto& [occasion, units] : player.LoanUnitsPerOccasion)
            Expect(IsCount(units), "a player's loans are out of range.");
    }
    for (const auto& [occasion, offers] : game.SaloonOffers) {
        for (const SaloonOffer& offer : offers) {
            const auto known = std::ranges::find(definition.SaloonOffers, offer.DefinitionName,
                                                 &Gushmere::Campaign::SaloonOfferDefinition::Name);
            if (known == definition.SaloonOffers.end()) continue;  // an offer without a definition has no effect
            Expect(static_cast<size_t>(offer.Group) < known->MinPrices.size() &&
                       offer.ModifierVariations.size() == known->LevelModifiers.size(),
                   "a saloon offer's price or effect is missing.");
        }
    }
}

}  // namespace

std::string MpCampaign::ToStoredText() const {
    using JsonFields::OrderedJson;
    OrderedJson record = OrderedJson::object();
    auto& members = record.get_ref<OrderedJson::object_t&>();
    members.emplace_back("Campaign", JsonFields::Write(*Campaign));
    OrderedJson state = JsonFields::Write(*this);
    for (auto& [name, value] : state.get_ref<OrderedJson::object_t&>()) members.emplace_back(name, std::move(value));
    return record.dump(-1, ' ', false, OrderedJson::error_handler_t::replace);
}

// Reads an online campaign from its stored text. The definition in this text isn't used: it lacks the level rules, and
// is meant for readers without access to the server.
MpCampaign MpCampaign::FromStoredText(std::string_view text, const DefinitionSource& definitions) {
    auto game = JsonFields::Parse<MpCampaign>(text, false);
    game.Campaign = definitions(game.CampaignDefinitionID);
    CheckPlayable(game);
    return game;
}

}  // namespace Gushmere::Multiplayer
