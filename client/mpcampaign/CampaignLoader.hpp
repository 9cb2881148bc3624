#pragma once

namespace Gushmere::Client {

// Opens online campaigns, from the list of games, from a notification, or after a level. A finished level is sent
// first. Then the loading screen waits for the server's data about the town.
struct CampaignLoader {
    static void Begin();  // must be called once at the start; sets MultiplayerCampaign::LoadCampaign
};

}  // namespace Gushmere::Client
