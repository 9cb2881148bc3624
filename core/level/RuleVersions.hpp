#pragma once

namespace Gushmere {

// The changes to the rules, each with the version that introduced it. A recording stores its version and is always
// replayed by those rules, so the code tests for a change wherever old and new rules differ.
enum class RuleChange {
    // Version 11 is the oldest one that can be played, so the list begins with the changes of version 12.

    JointsHoldStock = 12,  // the content of joints counts as unsold and is valued when the level ends
    MolesSmellGasEdge = 12,

    WagonsShunEmptyRigs = 13,
    WagonsSeekFullSilos = 13,

    LandHoldsWater = 14,  // adds water, hard rock, bonus wells, and prices for petrol and water

    WagonsLeaveGoneSilos = 15,

    // From this version on, the seed of the price curves is scrambled, because similar seeds gave equal curves.
    OwnPricesEachYear = 16,
    StoppedCalendarStopsAll = 16,   // buyers, banks and wells also wait while a tutorial stops the calendar
    CommandsMustBeOffered = 16,     // refuses commands that the rules don't offer
    FreeDrillingNeedsNoMoney = 16,  // players in debt can still drill if it costs nothing
    WaterSavingIsBooked = 16,       // records what water saves on pipes, and subtracts it from their refunds
    PlansNeedDrills = 16,           // removes planned pipes at buyers and refineries, where nothing could drill them
    RefineriesHoldStock = 16,       // a converted silo's oil moves to the refinery and counts as unsold
    RefundCoversUnusedLease = 16,   // only leased months that haven't begun yet are refunded
    // Giving back the land ends a buyer's contract, and the buyer reclaims a part of the payment.
    BuyersArePaidBack = 16,
    ExtraTimeDelaysFogRemoval = 16,  // extra time also postpones the fog's removal, even if it has begun

    Latest = 16
};

constexpr bool Includes(int replayVersion, RuleChange change) { return replayVersion >= static_cast<int>(change); }

}  // namespace Gushmere
