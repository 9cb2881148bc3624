#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "core/campaign/ArtifactMarket.hpp"
#include "core/campaign/CampaignTown.hpp"
#include "core/campaign/SaloonOffer.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Campaign {
class IHigherLower;
}

namespace Gushmere::Client {

struct UpgradeBoughtEventArgs {
    const Campaign::CampaignUpgrade& BoughtUpgrade;
};
struct CreateHigherLowerGameEventArgs {
    std::function<void(std::unique_ptr<Campaign::IHigherLower>)> Callback;
};
struct LoanEventArgs {
    int Units;  // how many loan units to borrow or repay, at least 1
};
struct CreateUndergroundEventArgs {
    std::function<void(std::vector<Campaign::ArtifactMarketOffer>&)> Callback;
};
struct ArtifactEventArgs {
    Campaign::ArtifactMarketOffer& Offer;
};
struct BuySaloonOfferEventArgs {
    const Campaign::SaloonOffer& Offer;
};
struct TownEventArgs {};

// Everything that happens in the town. Buildings and screens don't change the campaign themselves: they raise an event,
// and a single listener applies it, to the local data or by a request to the server. Then Changed is raised, and
// everything that shows the campaign updates itself. Auctions, dice and test drills are exceptions: they change and
// save the campaign directly.
//
//   TownEvents& town = TownEvents::Of(GetScene());
//   Listen(town.Changed, &Bank::Refresh);
//   town.Raise(town.IncreaseLoan, {2});
class TownEvents {
public:
    static TownEvents& Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<TownEvents>(); }

    template <class Args>
    using Channel = Base::Event<TownEvents, Args>;

    // --- The player's actions
    Channel<UpgradeBoughtEventArgs> UpgradeBought;
    Channel<CreateHigherLowerGameEventArgs> CreateHigherLowerGame;
    Channel<LoanEventArgs> IncreaseLoan, DecreaseLoan;
    Channel<CreateUndergroundEventArgs> CreateUnderground;
    Channel<ArtifactEventArgs> BuyArtifact, SellArtifact;
    Channel<BuySaloonOfferEventArgs> BuySaloonOffer;
    Channel<TownEventArgs> SellDiamond, UseDiamond, BuyDynamite, StartCampaignLevel, RecapWanted;

    // --- The stages of a visit to the town, in this order
    Channel<TownEventArgs> StartOccasion;    // raised before the other events, if the player has just played a level
    Channel<TownEventArgs> TownInitialized;  // raised once per visit to the town
    Channel<TownEventArgs> TownEntered;      // raised when the town appears or the player returns from a screen
    Channel<TownEventArgs> Changed;          // raised after any change of the campaign, such as money or shares
    Channel<TownEventArgs> OnGameWin, OnGameLost;

    template <class Args>
    void Raise(const Channel<Args>& channel, const Args& args) {
        channel.Raise(*this, args);
    }
    void Raise(const Channel<TownEventArgs>& channel) { channel.Raise(*this, {}); }
};

}  // namespace Gushmere::Client
