#include "server/endpoints/Endpoints.hpp"
#include "server/games/Campaigns.hpp"

// Cheats for developers. The server only allows them if it runs inside the developer's own game.
namespace Gushmere::Server {

// Gives money to the player, their rivals or all of them, depending on the parameter "who".
void CheatMoney(Call& call) {
    constexpr int Gift = 25000;
    if (!call.Server.Options.AllowsCheats) throw Refusal(404);
    const std::string who = call.Text("who");
    Decide(call, [&](MpCampaign& campaign, const MpPlayer& own) {
        for (MpPlayer& player : campaign.CampaignPlayers) {
            if (who == "all" || who == (&player == &own ? "player" : "rivals")) player.AddMoney(Gift);
        }
    });
}

}  // namespace Gushmere::Server
