#pragma once
#include "core/campaign/TenantProgress.hpp"
#include "server/games/Campaigns.hpp"

// What the host reads of his players' campaigns: a line for each year that somebody has played.
//
//   auto seen = LookAt(player);            // before a change
//   TellNews(call, game, seen, player);    // after it
namespace Gushmere::Server {

Campaign::TenantProgress LookAt(const MpPlayer& player);
void TellNews(Call& call, const Game& game, Campaign::TenantProgress& seen, const MpPlayer& player);

}  // namespace Gushmere::Server
