#pragma once

namespace Gushmere::Client {

// The way into an online campaign: from the notice board, a notification, or back from a level. A finished level is
// sent first; then the town is made of what the server tells, behind the loading screen.
struct CampaignLoader {
    static void Begin();  // once: from then on MultiplayerCampaign::LoadCampaign works
};

}  // namespace Gushmere::Client
