#pragma once
#include "core/multiplayer/Endpoints.hpp"

// Requests for developers. Only the server that runs inside a developer's own game answers them; all others reply that
// the address doesn't exist.
namespace Gushmere::Multiplayer {

// clang-format off
#define GUSHMERE_CHEAT_ENDPOINTS(E) \
    E(CheatMoney,                    GetOnce, "/campaign/{game}/cheatmoney?who",            User,   Nothing, Nothing)
// clang-format on

namespace Endpoints {
#define GUSHMERE_DECLARE_ENDPOINT(Name, Method, Path, May, Request, Answer) \
    inline constexpr Endpoint<Request, Answer> Name{#Name, Verb::Method, Path, Who::May};
GUSHMERE_CHEAT_ENDPOINTS(GUSHMERE_DECLARE_ENDPOINT)
#undef GUSHMERE_DECLARE_ENDPOINT
}  // namespace Endpoints

}  // namespace Gushmere::Multiplayer
