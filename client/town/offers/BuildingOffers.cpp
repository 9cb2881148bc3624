#include "client/town/offers/BuildingOffers.hpp"

#include <algorithm>
#include <map>
#include <memory>
#include <stdexcept>
#include <utility>

#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {

static std::unique_ptr<const BuildingOffers> MakeOffers(const Campaign::TownBuilding& building) {
    using enum Campaign::BuildingKind;
    switch (building.Kind) {
        case Bank:
            return std::make_unique<Client::Bank>(building.Type);
        case TownHall:
            return std::make_unique<Client::TownHall>(building.Type);
        case Shop:
            return std::make_unique<InventionBuilding>(building.Type);
        case WaterShop:
            return std::make_unique<WaterBuilding>(building.Type);
        case Saloon:
            return std::make_unique<Client::Saloon>(building.Type);
        case Balloon:
            return std::make_unique<Client::Balloon>(building.Type);
        case Market:
            return std::make_unique<Underground>(building.Type);
    }
    throw std::logic_error(std::string("no offers are defined for the building ") + building.Name);
}

const BuildingOffers& BuildingOffers::Of(BuildingType type) {
    static const auto all = [] {
        std::map<BuildingType, std::unique_ptr<const BuildingOffers>> offers;
        for (const Campaign::TownBuilding& one : Campaign::TownBuildings) offers.emplace(one.Type, MakeOffers(one));
        return offers;
    }();
    return *all.at(type);
}

std::vector<TicketInfo> BuildingOffers::GetTickets(const TownState& town) const {
    auto tickets = MakeTickets(town);
    std::erase_if(tickets, [&](const TicketInfo& ticket) { return !town.Allows(ticket.Action); });
    return tickets;
}

TicketInfo BuildingOffers::MakeTicket(const std::string& label, TicketAction action, const std::string& picture,
                                      std::string words, const char* confirm) {
    return {.Label = label,
            .Action = action,
            .ButtonLabel = Localization::GetString("ticket_" + label),
            .SheetText = std::move(words),
            .Picture = "ticket/" + picture,
            .ConfirmText = confirm ? Localization::GetString(confirm) : ""};
}

TicketInfo BuildingOffers::OfferTotalReport() {
    return MakeTicket("bank_totalexcerpt", TicketAction::ShowTotalReport, "report",
                      Localization::GetString("narrative_bank_totalexcerpt"), "tooltip_street_goto_totalexcerpt");
}

std::string BuildingOffers::GetSheetText(const TownState& town) const {
    const Campaign::CampaignBuilding* building = town.Find(type);
    if (!building) return {};
    const auto say = [](const std::string& key) { return Localization::GetString(key); };
    // Online, it doesn't matter to players who were knocked out when a building opens.
    const bool isOut = town.HasSeat() && town.HasLost();
    if (!isOut && town.GetStage(type) != BuildingStage::Open) return say(building->ConstructionLocalization());
    if (town.HasLost()) return say(building->LostLocalization());
    if (type == BuildingType::BANK && !town.HasLoans() && !town.IsOver()) return say("fest_no_loans");
    if (!town.HasWon()) {
        const std::string introduction = FindIntroduction(town);
        return say(introduction.empty() ? building->WelcomeLocalization() : introduction);
    }
    const bool isIslandKnown = town.Data.BonusIslandPlayed && town.Kind().HidesIsland;
    return say(isIslandKnown ? building->AfterIslandLocalization() : building->WonLocalization());
}

std::string BuildingOffers::FindIntroduction(const TownState& town) const {
    const Campaign::CampaignBuilding* building = town.Find(type);
    // A bank that offers no loans counts as busy, so that its introduction isn't shown.
    const bool isBusy = type == BuildingType::BANK && !town.HasLoans();
    if (!building || type == BuildingType::TOWNHALL || isBusy || town.IsOver()) return {};
    std::string introduction = town.Kind().GetIntroduction(*building);
    const auto& heard = town.Save.TutorialData.CompletedTutorials;
    return std::ranges::find(heard, introduction) == heard.end() ? introduction : "";
}

}  // namespace Gushmere::Client
