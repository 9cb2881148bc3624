#pragma once
#include "core/campaign/TenantProgress.hpp"
#include "server/games/Campaigns.hpp"

// Messages for the host about players' campaigns: a line for each finished year.
namespace Gushmere::Server {

Campaign::TenantProgress LookAt(const MpPlayer& player);
void SendNews(Call& call, const Game& game, Campaign::TenantProgress& seen, const MpPlayer& player);

}  // namespace Gushmere::Server
