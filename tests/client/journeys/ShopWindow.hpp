#pragma once
#include <algorithm>
#include <map>
#include <regex>
#include <string>

#include "client/town/offers/BuildingOffers.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "core/campaign/TownBuildings.hpp"

// Checks the texts of shops that have nothing to sell at the moment: each names the year of the shop's next offer,
// which must be correct.
class ShopWindow {
public:
    // Simulates the campaign for a player who waits until `year`. Returns the first shop whose text is wrong.
    static std::string Look(const Gushmere::Client::TownState& town, int year) {
        if (!town.HasIntroductions() || town.IsOver() || town.HasNoOffers()) return "";
        auto then = Copy(town.Data);
        then.Occasion = year;
        std::map<BuildingType, int> said;
        for (const auto& building : Gushmere::Campaign::TownBuildings) {
            const auto& shop = BuildingOffers::Of(building.Type);
            const auto state = At(town, then);
            const bool isOpen = state.GetStage(building.Type) == Gushmere::Client::BuildingStage::Open;
            const bool isShop = dynamic_cast<const Gushmere::Client::InventionBuilding*>(&shop) != nullptr;
            if (isOpen && isShop && !Sells(shop, state)) said[building.Type] = ReadYear(shop.GetSheetText(state));
        }
        // Determines the first year in which each shop has something to sell. Assumes that the player buys everything
        // available until then, since some upgrades depend on others.
        std::map<BuildingType, int> due;
        for (; then.Occasion <= then.Campaign->GetMaxOccasions(); ++then.Occasion) {
            for (const auto& [type, promised] : said) {
                if (Sells(BuildingOffers::Of(type), At(town, then))) due.emplace(type, then.Occasion);
            }
            BuyAll(At(town, then));
        }
        for (const auto& [type, promised] : said) {
            if (promised == due[type]) continue;
            return Gushmere::Client::NameOf(type) + " of " + then.Campaign->Name + " in year " + std::to_string(year) +
                   ": promised for year " + std::to_string(promised) + ", sold from year " + std::to_string(due[type]);
        }
        return "";
    }

private:
    using BuildingOffers = Gushmere::Client::BuildingOffers;
    using BuildingType = Gushmere::Client::BuildingType;
    using TownState = Gushmere::Client::TownState;

    static Gushmere::Campaign::CampaignData Copy(const Gushmere::Campaign::CampaignData& data) {
        Base::BinaryWriter bytes;
        Write(bytes, data);
        const auto all = bytes.Take();
        Base::BinaryReader reader(all);
        auto copy = Gushmere::Campaign::ReadCampaignData(reader);
        Gushmere::Campaign::BindDefinition(copy, data.Campaign);
        return copy;
    }
    static Gushmere::Client::OwnTown At(const TownState& town, Gushmere::Campaign::CampaignData& then) {
        return {then, town.Save};
    }
    static bool IsForSale(const Gushmere::Client::TicketInfo& ticket) {
        return ticket.Action == Gushmere::Client::TicketAction::BuyUpgrade && !ticket.IsDone;
    }
    static bool Sells(const BuildingOffers& shop, const TownState& town) {
        return std::ranges::any_of(shop.GetTickets(town), IsForSale);
    }
    static void BuyAll(const TownState& town) {
        for (bool hasBought = true; std::exchange(hasBought, false);) {
            for (const auto& building : Gushmere::Campaign::TownBuildings) {
                for (const auto& ticket : BuildingOffers::Of(building.Type).GetTickets(town)) {
                    if (!IsForSale(ticket)) continue;
                    town.Player().OwnedUpgrades.push_back(ticket.Subject);
                    hasBought = true;
                }
            }
        }
    }
    // Returns the year that the text names, or 0 if there is none.
    static int ReadYear(const std::string& text) {
        std::smatch year;
        return std::regex_search(text, year, std::regex("19([0-9][0-9])")) ? std::stoi(year[1]) : 0;
    }
};
