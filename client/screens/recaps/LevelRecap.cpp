#include "client/screens/recaps/LevelRecap.hpp"

#include <algorithm>
#include <stdexcept>

namespace Gushmere::Client {

using Multiplayer::Models::OccasionRecap;
using Multiplayer::Models::PlayerRecap;

namespace {

std::vector<Campaign::SaloonOffer> GetTakenOffers(const OccasionRecap& recap, const PlayerRecap& player,
                                                  const Campaign::Campaign& definition) {
    std::vector<Campaign::SaloonOffer> taken;
    for (const auto& offer : recap.SaloonOffers) {
        const auto known =
            std::ranges::find(definition.SaloonOffers, offer.DefinitionName, &Campaign::SaloonOfferDefinition::Name);
        const bool isTaken = std::ranges::find(player.TakenSaloonOffers, offer.ID) != player.TakenSaloonOffers.end();
        if (!isTaken || known == definition.SaloonOffers.end()) continue;
        try {
            taken.push_back(offer.ToOffer(*known, definition.GetAreaIndex(player.Occasion)));
        } catch (const std::out_of_range&) {  // an offer with an unknown definition is left out
            continue;
        }
    }
    return taken;
}

}  // namespace

std::vector<LevelRecapRow> GetLevelRecap(const OccasionRecap& recap,
                                         const std::vector<MultiplayerCampaign::PlayerInfo>& players,
                                         const Campaign::Campaign& definition) {
    std::vector<LevelRecapRow> rows;
    const auto earned = [](const PlayerRecap& player) { return player.Profit - player.LeaseRefund; };
    const auto winner = std::ranges::max_element(recap.PlayerRecaps, {}, earned);
    for (const auto& info : players) {
        const auto own = std::ranges::find(recap.PlayerRecaps, info.PlayerID, &PlayerRecap::PlayerID);
        if (own == recap.PlayerRecaps.end()) continue;
        auto offers = GetTakenOffers(recap, *own, definition);
        const int borrowed = own->LoanUnits * definition.LoanUnitSize;
        const int interest = definition.GetTenantDebt(offers, own->LoanUnits) - borrowed;
        rows.push_back({.Info = info,
                        .Profit = own->Profit,
                        .Refund = own->LeaseRefund,
                        .Occasion = own->Occasion,
                        .Interest = interest,
                        .Offers = std::move(offers),
                        .Upgrades = own->BoughtUpgrades,
                        .Badge = own->EarnedBadge,
                        .IsWinner = own == winner && (earned(*own) > 0 || own->LeaseRefund == 0)});
    }
    std::vector<LevelRecapRow*> order;
    for (LevelRecapRow& row : rows) order.push_back(&row);
    std::ranges::stable_sort(order, {}, [](const LevelRecapRow* row) { return row->Profit - row->Refund; });
    for (size_t i = 0; i < order.size(); ++i) order[i]->Entry = static_cast<int>(i);
    return rows;
}

}  // namespace Gushmere::Client
