#pragma once
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "core/level/Level.hpp"

// What stands still in a level although it looks as if it should earn.
namespace Gushmere::Client {

struct IdleWell {
    int Well = -1;
    GamePosition At;     // its middle, or the joint that misses it
    Fix32 Radius;        // of what lies there; none for a joint
    const char* Words;   // the key that says why
    bool Lasts = false;  // it won't flow by itself
};

// A joint in a well with oil that another well, nearer to the rig, keeps full.
bool IsWaiting(const Elbow& joint);
using ToldOfWell = std::pair<int, std::string_view>;  // its number, and in which words
// The first one of which this wasn't told yet: a joint that waits, or a well with oil that a pipe misses.
std::optional<IdleWell> FindIdleWell(Level& level, const std::vector<ToldOfWell>& told);
// Whether there is still something to say of this one.
bool IsIdle(Level& level, int well);

// Where a rig stands well, as far as the player can know: a dowser has found oil there, or it can be seen.
std::optional<Fix32> FindOilSpot(const Level& level);
// A rig's foot from which no pipe leads anywhere yet.
const Elbow* FindBareRig(const Level& level);
// Where to pipe gas that was struck and reaches no buyer yet: to the nearest who takes any.
const Elbow* FindInletForGas(const Level& level);
// All silos are empty, every wagon belongs to a buyer, and oil may fetch more later.
bool HasForgottenSilo(const Level& level);
// The same of refineries: nobody brings them oil.
bool HasForgottenRefinery(const Level& level);
// Some stand empty at a buyer of petrol, of which there is none. A full rig doesn't move them.
bool AreWagonsWaitingForPetrol(const Level& level);
const Refinery* FindDryRefinery(const Level& level);  // null where one has water

// One that carries all it can, too little to empty its wells before the lease ends, and could be made wider for a
// little of the player's money. No rig is filling up already.
const Pipe* FindFullPipe(const Level& level);
// From now on. Nothing flows through it meanwhile.
double CountSecondsToWiden(const Level& level, const Pipe& pipe);

bool AreAllWagonsSent(const Level& level);  // each has a buyer
// No silo takes any more, a wagon is left with its oil, and no buyer has one.
bool AreSilosFull(const Level& level);
// How many stand with oil that they can bring nowhere, whatever keeps them from it.
int CountStuckWagons(const Level& level);
// What helps a rig that runs over: a wagon only where none stands about.
enum class Relief {
    Wagon,  // one more
    Sell,   // what the wagons hold
    Store,  // it, since nobody buys any just now
    Fetch,  // with wagons that wait for petrol
    Shut,   // the pipe: there are no more wagons, or no money for one
    None    // not even money for that
};
Relief FindRelief(const Level& level);
// Free wagons stand there with oil that no store takes any more; null where none do.
const Refinery* FindQueue(const Level& level);
// Null if nobody buys any just now.
const Company* FindBestOilBuyer(const Level& level);

// How long it takes to bring all oil that was pumped to who pays best, if every wagon does nothing else.
double EstimateSecondsToSell(const Level& level);
// Whoever begins to sell only then won't sell all before the lease ends, with what the wells still give.
bool IsTimeToSell(const Level& level, double secondsAhead = 0);

// Pipes lie round a gas well, and it doesn't grow.
struct Ring {
    const Well* Round;
    const char* Words;  // the key that says why
};
std::optional<Ring> FindIdleRing(const Level& level);

// One is full, or holds oil while no buyer has any wagon, and there is nothing to unload it into.
bool HasIdleWagons(const Level& level);

// Neither money to go on with nor anything that will bring some.
bool IsStranded(const Level& level);

}  // namespace Gushmere::Client
