#pragma once
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "core/level/Level.hpp"

// Detects problems that prevent a player from earning money although everything seems to work.
namespace Gushmere::Client {

struct IdleWell {
    int Well = -1;
    GamePosition At;            // the position of the well, or of the joint that misses it
    Fix32 Radius;               // the radius of the well at this position; 0 for a joint
    const char* Words;          // the text key of the explanation
    bool IsPersistent = false;  // true if the problem won't solve itself
};

// Returns whether the joint's oil can't flow yet, because a well nearer to the rig still fills the pipes.
bool IsWaiting(const Elbow& joint);
using ToldOfWell = std::pair<int, std::string_view>;  // identifies a shown hint: the well's index and the text's key
// Returns the first unexplained problem with a well: a joint that has to wait, or a pipe that has missed the well.
std::optional<IdleWell> FindIdleWell(Level& level, const std::vector<ToldOfWell>& told);
// Returns whether the well still yields nothing, because its joint has to wait or its pipe has missed it.
bool IsIdle(Level& level, int well);

// Returns the joint below a rig that has no pipe yet, or null.
const Elbow* FindBareRig(const Level& level);
// Returns the buyer's joint to which the player should connect gas: the one nearest to a gas well that isn't connected
// to any buyer. Null if there is no such well.
const Elbow* FindInletForGas(const Level& level);
// Returns whether the price is so high that storing oil would gain nothing.
bool IsOilDear(const Level& level);
// Returns whether the silos are empty because all wagons serve buyers.
bool HasForgottenSilo(const Level& level);
// Returns whether a refinery gets no oil because no wagon brings any.
bool HasForgottenRefinery(const Level& level);
// Returns whether wagons are waiting for petrol although there is none, instead of emptying rigs that overflow.
bool AreWagonsWaitingForPetrol(const Level& level);
const Refinery* FindDryRefinery(const Level& level);  // returns the newest refinery if it has no water, or null

// Returns a pipe that limits production: it is always full, can't empty its wells before the lease ends, and could be
// widened for a small part of the player's money. Null while any rig is filling up.
const Pipe* FindFullPipe(const Level& level);
// Returns how many seconds it takes to finish widening the pipe. Nothing flows through the pipe during that time.
double CountSecondsToWiden(const Level& level, const Pipe& pipe);

bool AreAllWagonsSent(const Level& level);  // returns whether every wagon serves a buyer
// Returns whether all silos are full, a wagon can't unload its oil, and no wagon serves a buyer.
bool AreSilosFull(const Level& level);
// Returns how many wagons with oil have nowhere to unload it, for any reason.
int CountStuckWagons(const Level& level);
// What the player should do about a rig that is overflowing. Buying another wagon is only advised if none is idle.
enum class Relief {
    Wagon,  // buy another wagon
    Sell,   // sell what the wagons contain
    Store,  // store the oil, because nobody buys any at the moment
    Fetch,  // let wagons that are waiting for petrol fetch oil instead
    Shut,   // close the pipe, because there are no more wagons, or no money for one
    None    // no advice, because the player can't even afford to close the pipe
};
Relief FindRelief(const Level& level);
// Returns a refinery at which free wagons are waiting with oil that no store accepts, or null.
const Refinery* FindCrowdedRefinery(const Level& level);
// Returns the buyer who pays best for oil, or null if nobody buys any at the moment.
const Company* FindBestOilBuyer(const Level& level);

// Estimates how long it takes to bring all oil to the buyer who pays best, if every wagon helps.
double EstimateSecondsToSell(const Level& level);
// Returns whether the player must start selling now, or within `secondsAhead`, to sell everything before the lease
// ends. Includes the oil that will still be pumped.
bool IsTimeToSell(const Level& level, double secondsAhead = 0);

// A gas well that doesn't grow although a ring of pipes surrounds it, and the reason for this.
struct Ring {
    const Well* Round;
    const char* Words;  // the text key of the explanation
};
std::optional<Ring> FindIdleRing(const Level& level);

// Returns whether a wagon can't unload its oil, because it isn't assigned to a buyer and there is no silo or refinery.
// Partly filled wagons only count if no wagon is assigned to a buyer.
bool HasIdleWagons(const Level& level);

// Returns whether all wells that the player has reached are empty, although there is enough time to search for more
// oil.
bool HasRunDry(const Level& level);

// Returns whether the player has no money to continue, and nothing that will bring any.
bool IsOutOfMoney(const Level& level);

}  // namespace Gushmere::Client
