#pragma once
#include <memory>
#include <string_view>

#include "base/Event.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/campaign/TownState.hpp"
#include "core/campaign/CampaignData.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Base of what covers the whole street: auctions, games, maps. The town opens it with a layout of this component,
//
//   MainStreet::Of(GetScene()).OpenScreen("screens/land_auction");
//
// and comes back when it closes. It works on the current campaign: rules in core/campaign, trades through TownEvents.
class TownScreen : public Engine::Component {
public:
    Base::Event<TownScreen, int> Closed;
    Base::Event<TownScreen, int> PauseWanted;  // where one can't go back to the street now

    // Back to the street; the screen is gone with the end of the frame.
    void Close();
    bool IsClosing() const { return isClosing; }
    // What Escape does. Override it where leaving needs a question, or can't be allowed now.
    virtual void Leave() { Close(); }
    // What is played meanwhile; empty: the street's tune goes on.
    virtual std::string_view GetTune() const { return {}; }

protected:
    std::unique_ptr<const TownState> Town() const;  // how things stand now
    Campaign::CampaignData& Data() const;
    Campaign::TenantData& Player() const { return Data().ActivePlayer(); }
    TownEvents& Events() const;

private:
    bool isClosing = false;
};

}  // namespace Gushmere::Client
