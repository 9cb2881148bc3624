#pragma once

namespace Gushmere {

// The rules' versions, by what each of them changed. A recording names its version and is played by those rules for
// ever, so the core asks for a change by its name wherever the old way and the new one part.
enum class RuleChange {
    // 11: the oldest that can be played.

    JointsHoldStock = 12,  // what lies in joints is unsold, too, and is looked at when the level ends
    MolesSmellGasEdge = 12,

    WagonsShunEmptyRigs = 13,
    WagonsSeekFullSilos = 13,

    LandHoldsWater = 14,  // and hard rock, bonus wells, and buyers with prices for petrol and water

    WagonsLeaveGoneSilos = 15,

    OwnPricesEachYear = 16,     // drawn for themselves: neighbouring seeds gave the same ones
    HeldTimeHoldsAll = 16,      // while a lesson holds the calendar, buyers, banks and wells wait as well
    OnlyOffersAreSold = 16,     // no tool that the rules don't offer
    FreeStepsNeedNoMoney = 16,  // who is in debt still drills where it costs nothing
    WaterSavingIsBooked = 16,   // and given back with a stopped pipe
    PlansNeedDrills = 16,       // a stopped pipe leaves none at a buyer's or a refinery's
    RefineriesHoldStock = 16,   // oil moves from the silo to its refinery, and what lies there is unsold
    LeaseIsPaidBackOnce = 16,   // for months that were leased, and not in the last one
    BuyersArePaidBack = 16,     // by who gives his land back after he signed with one
    DiamondsMoveTheEnd = 16,    // with the fog's, which may have begun to lift

    Latest = 16
};

constexpr bool Includes(int replayVersion, RuleChange change) { return replayVersion >= static_cast<int>(change); }

}  // namespace Gushmere
