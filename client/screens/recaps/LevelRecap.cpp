#include "client/screens/recaps/LevelRecap.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"

namespace Gushmere::Client {

using Multiplayer::Models::OccasionRecap;
using Multiplayer::Models::PlayerRecap;

static std::vector<Campaign::SaloonOffer> GetTakenOffers(const OccasionRecap& recap, const PlayerRecap& player,
                                                         const Campaign::Campaign& definition) {
    std::vector<Campaign::SaloonOffer> taken;
    for (const auto& offer : recap.SaloonOffers) {
        const auto& all = player.TakenSaloonOffers;
        if (std::ranges::find(all, offer.ID) == all.end()) continue;
        const auto* known = Campaign::FindSaloonOfferDefinition(definition.SaloonOffers, offer.DefinitionName);
        if (!known) {
            Base::Log("LevelRecap")
                .Error("No SaloonOfferDefinition with name {} found in campaign", offer.DefinitionName);
            break;
        }
        try {
            taken.push_back(offer.ToOffer(*known, definition.GetAreaIndex(player.Occasion)));
        } catch (const std::logic_error&) {  // an offer with impossible values is left out
            continue;
        }
    }
    return taken;
}

std::vector<LevelRecapRow> GetLevelRecap(const OccasionRecap& recap,
                                         const std::vector<MultiplayerCampaign::PlayerInfo>& players,
                                         const Campaign::Campaign& definition) {
    std::vector<LevelRecapRow> rows;
    const auto earned = [](const PlayerRecap& player) { return player.Profit - player.LeaseRefund; };
    const auto winner = std::ranges::max_element(recap.PlayerRecaps, {}, earned);
    for (const auto& info : players) {
        const PlayerRecap* own = recap.FindPlayer(info.PlayerID);
        if (!own) continue;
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
                        .IsWinner = own == &*winner && (earned(*own) > 0 || own->LeaseRefund == 0)});
    }
    std::vector<LevelRecapRow*> order;
    for (LevelRecapRow& row : rows) order.push_back(&row);
    std::ranges::stable_sort(order, {}, [](const LevelRecapRow* row) { return row->Profit - row->Refund; });
    for (size_t i = 0; i < order.size(); ++i) order[i]->Entry = static_cast<int>(i);
    return rows;
}

}  // namespace Gushmere::Client
