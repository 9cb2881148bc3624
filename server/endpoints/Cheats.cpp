#include "server/endpoints/Endpoints.hpp"
#include "server/games/Campaigns.hpp"

// Cheats for developers, available only inside their own game.
namespace Gushmere::Server {

// The parameter "who" selects the player, their rivals, or all.
void CheatMoney(Call& call) {
    constexpr int Gift = 25000;
    if (!call.Server.Options.MayCheat) throw Refusal(404);
    const std::string who = call.Text("who");
    Decide(call, [&](MpCampaign& campaign, const MpPlayer& own) {
        for (MpPlayer& player : campaign.CampaignPlayers) {
            if (who == "all" || who == (&player == &own ? "player" : "rivals")) player.AddMoney(Gift);
        }
    });
}

}  // namespace Gushmere::Server
