#pragma once
#include <memory>
#include <string_view>

#include "base/Event.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/campaign/TownState.hpp"
#include "core/campaign/CampaignData.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Base class for screens that cover the whole street, such as auctions, games and maps. The town opens them by the name
// of their layout, and is shown again when they close:
//
//   MainStreet::Of(GetScene()).OpenScreen("screens/land_auction");
//
// They use the current campaign. Auctions, dice and test drills change and save it directly; everything else goes
// through TownEvents.
class TownScreen : public Engine::Component {
public:
    Base::Event<TownScreen, int> Closed;
    // Raised when the pause menu should open.
    Base::Event<TownScreen, int> PauseWanted;

    // Returns to the street. The screen is destroyed at the end of the frame.
    void Close();
    bool IsClosing() const { return isClosing; }
    // Leaves the screen when Escape is pressed. Override it if leaving needs confirmation or isn't possible at the
    // moment.
    virtual void Leave() { Close(); }
    // Returns the music for this screen. If the text is empty, the street's music continues.
    virtual std::string_view GetTune() const { return {}; }
    // Returns whether the screen appears instead of the street, and not as a window in front of it.
    virtual bool HidesStreet() const { return true; }

protected:
    std::unique_ptr<const TownState> Town() const;  // the current state of the campaign
    Campaign::CampaignData& Data() const;
    Campaign::TenantData& Player() const { return Data().ActivePlayer(); }
    TownEvents& Events() const { return TownEvents::Of(GetScene()); }

private:
    bool isClosing = false;
};

}  // namespace Gushmere::Client
