#pragma once
#include <string>
#include <vector>

#include "client/campaign/TownState.hpp"

namespace Gushmere::Client {

// One line of a building's panel, with all its texts in the player's language.
struct TicketInfo {
    std::string Label;  // a name for who withholds it: "bank_loan"
    TicketAction Action = TicketAction::None;
    std::string ButtonLabel{};  // on the ticket
    std::string SheetText{};    // what is said while it is chosen
    std::string Picture{};      // a sprite; empty for none
    std::string ConfirmText{};  // on the button that does it; none for what acts at once
    std::string Subject{};      // of a purchase: the upgrade's name, the offer's number
    int Price = -1;             // -1: free, and none is shown
    bool CanPay = true;
    bool IsNew = false;       // marked until the player has looked at it
    bool IsDone = false;      // bought already, or owned: it stays to be read
    bool ActsAtOnce = false;  // without a confirmation
    std::string Header{};     // of the group that begins with it
    std::string Speaker{};    // who says it: a guy; empty is the keeper
};

// What stands behind a door: what its keeper says, what he offers, whether he wants to be visited. All of it follows
// from the state of the campaign, so a table of states tests it, and views only show it.
class BuildingOffers {
public:
    explicit BuildingOffers(BuildingType type) : type(type) {}
    virtual ~BuildingOffers() = default;
    static const BuildingOffers& Of(BuildingType type);

    std::vector<TicketInfo> GetTickets(const TownState& town) const;  // that the town allows
    virtual bool WantsAttention(const TownState&) const { return false; }
    virtual std::string GetSheetText(const TownState& town) const;
    std::string FindIntroduction(const TownState& town) const;  // its key; empty once the player has heard it
    // What he says after a purchase; empty if he goes on as before.
    virtual std::string GetPurchaseText() const { return {}; }
    // The tenant who speaks in its keeper's place; mostly none.
    virtual const Campaign::TenantData* FindStandIn(const TownState&) const { return nullptr; }
    // Who speaks when it is clicked: its own keeper, or somebody who explains it.
    virtual BuildingType GetSpeaker(const TownState&) const { return type; }

protected:
    virtual std::vector<TicketInfo> MakeTickets(const TownState&) const { return {}; }

    const BuildingType type;
};

class Bank : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;
    static constexpr int REPORT_OCCASION_FIRST = 3;
    static constexpr int loanWarningAmount = 2500;  // a loan above it is asked about

    bool WantsAttention(const TownState& town) const override;

    // Of a loan of so many units: its interest in whole percent, and all that is due when the lease ends.
    static int GetLoanPercentage(const TownState& town, int units);
    static int GetDebt(const TownState& town, int units);

protected:
    std::vector<TicketInfo> MakeTickets(const TownState& town) const override;
};

class TownHall : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;

    bool WantsAttention(const TownState& town) const override;
    std::string GetSheetText(const TownState& town) const override;
    const Campaign::TenantData* FindStandIn(const TownState& town) const override;

    // How the campaign is won, and who owns how much; or who has won.
    static std::string TellAim(const TownState& town);

protected:
    std::vector<TicketInfo> MakeTickets(const TownState& town) const override;
};

// Sells the campaign's upgrades of its own kind.
class InventionBuilding : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;
    std::string GetSheetText(const TownState& town) const override;  // with what is to come to an empty shop
    bool WantsAttention(const TownState& town) const override;
    std::string GetPurchaseText() const override;

protected:
    std::vector<TicketInfo> MakeTickets(const TownState& town) const override;
};

class WaterBuilding : public InventionBuilding {
public:
    using InventionBuilding::InventionBuilding;

protected:
    std::vector<TicketInfo> MakeTickets(const TownState& town) const override;
};

class Saloon : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;
    std::string GetSheetText(const TownState& town) const override;  // where nobody has a deal, when somebody will
    bool WantsAttention(const TownState& town) const override;

    static std::string SaloonOfferText(const TownState& town, const Campaign::SaloonOffer& offer);

protected:
    std::vector<TicketInfo> MakeTickets(const TownState& town) const override;
};

// Takes the player to a deep level in the years that have one.
class Balloon : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;
    bool WantsAttention(const TownState& town) const override;
    std::string GetSheetText(const TownState& town) const override;
    BuildingType GetSpeaker(const TownState& town) const override;

protected:
    std::vector<TicketInfo> MakeTickets(const TownState& town) const override;
};

// Its shop is a screen of its own.
class Underground : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;
    bool WantsAttention(const TownState& town) const override;
};

}  // namespace Gushmere::Client
