#pragma once
#include <string>
#include <vector>

#include "client/campaign/TownState.hpp"

namespace Gushmere::Client {

// An entry in a building's list of offers, with translated texts.
struct TicketInfo {
    std::string Label;  // a name by which lessons can hide the entry, such as "bank_loan"
    TicketAction Action = TicketAction::None;
    std::string ButtonLabel{};  // the text on the ticket
    std::string SheetText{};    // what the building's owner says while the entry is selected
    std::string Picture{};      // the name of a sprite; empty for none
    std::string ConfirmText{};  // the text on the confirm button; empty if the action happens at once
    std::string Subject{};      // the upgrade's name or the offer's number
    int Price = -1;             // -1: no price tag
    bool CanPay = true;
    bool IsNew = false;            // whether the entry is marked as new, because the player hasn't seen it yet
    bool IsDone = false;           // already bought; the entry remains visible for information
    bool IsInteractable = true;    // if false, the entry only shows something and can't be selected
    bool ActsImmediately = false;  // whether a click performs the action without a confirmation
    std::string Header{};          // the title of the group that begins with this entry; empty for none
    std::string Speaker{};         // the id of the speaker; if empty, the shopkeeper speaks
};

// The content of a building: what the shopkeeper says, what is for sale, and whether the player should visit it.
// Everything is derived from the state of the campaign, so it can be tested without a user interface.
class BuildingOffers {
public:
    explicit BuildingOffers(BuildingType type) : type(type) {}
    virtual ~BuildingOffers() = default;
    static const BuildingOffers& Of(BuildingType type);

    // Returns all tickets except those that this town hides.
    std::vector<TicketInfo> GetTickets(const TownState& town) const;
    // Returns the building's own offer, which can be confirmed while no ticket is selected. Its action is None if there
    // is none.
    virtual TicketInfo GetOwnOffer(const TownState&) const { return {}; }
    virtual bool HasCancelButton() const { return false; }  // whether a selected ticket can be dropped again
    virtual bool WantsAttention(const TownState&) const { return false; }
    // Returns whether the arrow disappears after the first visit. Otherwise it stays while something is due.
    virtual bool NeedsOneVisit() const { return true; }
    virtual std::string GetSheetText(const TownState& town) const;
    // Returns the key of the shopkeeper's introduction, or an empty text if the player has heard it.
    std::string FindIntroduction(const TownState& town) const;
    // Returns what the shopkeeper says after a purchase. If empty, the building keeps its usual text.
    virtual std::string GetPurchaseText() const { return {}; }
    // Returns the tenant who stands in for the building's shopkeeper, or null if the shopkeeper is present.
    virtual const Campaign::TenantData* FindSubstitute(const TownState&) const { return nullptr; }
    // Returns the building whose keeper speaks when this building is clicked. By default, this is the building itself.
    virtual BuildingType GetSpeaker(const TownState&) const { return type; }

protected:
    virtual std::vector<TicketInfo> MakeTickets(const TownState&) const { return {}; }
    // Returns a ticket whose name has the key "ticket_" + label. `confirm` is the key of the text on the confirm
    // button.
    static TicketInfo MakeTicket(const std::string& label, TicketAction action, const std::string& picture,
                                 std::string words, const char* confirm = nullptr);
    static TicketInfo OfferTotalReport();  // returns the ticket for the report about the whole campaign

    const BuildingType type;
};

class Bank : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;
    static constexpr int REPORT_OCCASION_FIRST = 3;
    static constexpr int loanWarningAmount = 2500;  // loans above this amount need confirmation

    bool HasCancelButton() const override { return true; }
    bool WantsAttention(const TownState& town) const override;
    bool NeedsOneVisit() const override { return false; }

    // Returns the interest in percent for a number of loans. GetDebt returns the total amount that is due when the
    // lease ends.
    static int GetLoanPercentage(const TownState& town, int units);
    static int GetDebt(const TownState& town, int units);
    static std::string DescribeLoan(const TownState& town, int units);  // returns the banker's words about such a loan

protected:
    std::vector<TicketInfo> MakeTickets(const TownState& town) const override;
};

class TownHall : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;

    bool WantsAttention(const TownState& town) const override;
    bool NeedsOneVisit() const override { return false; }
    std::string GetSheetText(const TownState& town) const override;
    const Campaign::TenantData* FindSubstitute(const TownState& town) const override;

    // Explains how to win, with the current shares of all tenants, or names the winner.
    static std::string ExplainGoal(const TownState& town);

protected:
    std::vector<TicketInfo> MakeTickets(const TownState& town) const override;
};

// A shop that sells one kind of upgrade.
class InventionBuilding : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;
    // Returns the text on the shop's sheet. If the shop is empty, the text announces future upgrades.
    std::string GetSheetText(const TownState& town) const override;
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
    // Returns the text beside the offers or, if there are none, an announcement of the next ones.
    std::string GetSheetText(const TownState& town) const override;
    bool HasCancelButton() const override { return true; }
    bool WantsAttention(const TownState& town) const override;

    static std::string SaloonOfferText(const TownState& town, const Campaign::SaloonOffer& offer);

protected:
    std::vector<TicketInfo> MakeTickets(const TownState& town) const override;
};

// Offers the trip to the deep level in years that have one. Its tickets show how deep everybody has been.
class Balloon : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;
    TicketInfo GetOwnOffer(const TownState& town) const override;
    bool WantsAttention(const TownState& town) const override;
    bool NeedsOneVisit() const override { return false; }
    std::string GetSheetText(const TownState& town) const override;
    BuildingType GetSpeaker(const TownState& town) const override;

protected:
    std::vector<TicketInfo> MakeTickets(const TownState& town) const override;
};

// The cellar, whose content is shown on a separate screen.
class Underground : public BuildingOffers {
public:
    using BuildingOffers::BuildingOffers;
    bool WantsAttention(const TownState& town) const override;
};

}  // namespace Gushmere::Client
