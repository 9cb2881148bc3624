#pragma once
#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <string>
#include <utility>

#include "client/town/offers/BuildingOffers.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/records/Json.hpp"

// Checks every upgrade and deal that the town offers to the player. None may be useless, or make levels more expensive
// or slower.
class Bargain {
public:
    // Checks all offers. Must be called after each purchase. Returns the first bad offer and the reason.
    std::string Look(const Gushmere::Client::TownState& town) {
        using namespace Gushmere;
        const auto& player = town.Player();
        const std::array now{static_cast<size_t>(town.Data.Occasion), player.OwnedUpgrades.size(),
                             player.PurchasedSaloonOfferIDs.size(), size_t{town.Data.ReadyToPlayDeepMode()}};
        if (std::exchange(looked, now) == now) return "";
        for (const auto& building : Campaign::TownBuildings) {
            if (town.GetStage(building.Type) != Client::BuildingStage::Open) continue;
            for (const auto& ticket : Client::BuildingOffers::Of(building.Type).GetTickets(town)) {
                auto before = player, after = player;
                if (ticket.IsDone) continue;
                if (ticket.Action == Client::TicketAction::BuyUpgrade) {
                    before.PurchasedSaloonOfferIDs.clear();  // this year's deals expire before the upgrade takes effect
                    after = before;
                    after.OwnedUpgrades.push_back(ticket.Subject);
                } else if (ticket.Action == Client::TicketAction::TakeOffer) {
                    after.PurchasedSaloonOfferIDs.push_back(std::stoi(ticket.Subject));
                } else {
                    continue;
                }
                const std::string worse = Compare(Tell(town.Data, before), Tell(town.Data, after));
                if (!worse.empty()) return ticket.ButtonLabel + " \"" + ticket.SheetText + "\": " + worse;
            }
        }
        return "";
    }

private:
    // Returns the rules of the player's next level, and the price of loans.
    static nlohmann::json Tell(const Gushmere::Campaign::CampaignData& data,
                               const Gushmere::Campaign::TenantData& buyer) {
        auto rules = nlohmann::json::parse(ToJson(data.CreateLevelConfig(buyer)));
        rules["LoanPrice"] = data.GetTenantInterest(buyer, 1);
        return rules;
    }
    static std::string Compare(const nlohmann::json& before, const nlohmann::json& after) {
        if (before == after) return "has no effect";
        for (const auto& [name, was] : before.items()) {
            const auto& is = after.at(name);
            if (was == is || name.starts_with("Company")) continue;
            const bool isPrice = name.ends_with("Price"), isSpeed = name.ends_with("Speed");
            if (!isPrice && !isSpeed) continue;
            const bool isWorse = was.is_array() ? HasWorse(was, is, isPrice) : IsWorse(was, is, isPrice);
            if (isWorse) return name + ": " + was.dump() + ", then " + is.dump();
        }
        return "";
    }
    static bool HasWorse(const nlohmann::json& was, const nlohmann::json& is, bool isPrice) {
        for (size_t i = 0; i < std::min(was.size(), is.size()); ++i) {
            if (IsWorse(was[i], is[i], isPrice)) return true;
        }
        return false;
    }
    // Returns whether a value has got worse. A price that is missing counts as worse, because the item can't be bought.
    static bool IsWorse(const nlohmann::json& was, const nlohmann::json& is, bool isPrice) {
        const double before = Count(was), after = Count(is);
        return before > 0 && (isPrice ? after > before : after < before);
    }
    static double Count(const nlohmann::json& value) {
        return value.is_object() ? value.at("m_rawValue").get<double>() : value.get<double>();
    }

    std::array<size_t, 4> looked{};
};
